/*
 * Serves many connections without threads: each call of handleRequests() accepts new visitors and
 * advances every open one a little. A visitor collects its request until it is complete, gets one
 * response, and is removed once that is sent.
 */
#include "gameserver/WebServer.h"

void WebServer::handleRequests()
{
	while(visitors.size() < MAX_VISITORS) {
		auto stream = listener->accept();
		if(!stream)
			break;
		visitors.push_back({std::move(stream)});
	}
	std::erase_if(visitors, [this](auto &visitor) { return handleVisitor(visitor); });
}

namespace {
bool isComplete(const std::string &request)
{
	const std::string headEnd = "\r\n\r\n", lengthField = "Content-Length: ";
	const size_t headSize = request.find(headEnd);
	if(headSize == request.npos)
		return false;
	// Without this field the search returns npos, which is larger than any head size, so the body
	// counts as empty.
	const size_t length = request.find(lengthField);
	const int bodySize = length < headSize ? std::atoi(request.c_str() + length + lengthField.size()) : 0;
	return request.size() >= headSize + headEnd.size() + bodySize;
}
}

bool WebServer::handleVisitor(Visitor &visitor)
{
	std::string chunk;
	if(!visitor.stream->read(chunk))
		return true; // disconnected

	if(!visitor.isAnswered) {
		visitor.request += chunk;
		if(!isComplete(visitor.request))
			return visitor.request.size() > MAX_REQUEST_SIZE;
		const bool isHttp = visitor.request.find('/') != visitor.request.npos;
		if(!isHttp)
			return true; // maybe a port scan
		requests.push_back(visitor.request);
		visitor.response = findResponse(visitor.request);
		visitor.isAnswered = true;
	}

	// The stream may take only a part. The rest stays in `response` for the next call.
	const size_t sentBytes = visitor.stream->write(visitor.response);
	visitor.response.erase(0, sentBytes);
	if(!visitor.response.empty())
		return false;
	visitor.stream->shutDown();
	return true;
}

std::string WebServer::findResponse(const std::string &request) const
{
	// "GET /a?b=1 HTTP/1.1" gives the path "/a".
	const size_t pathStart = request.find('/'), pathEnd = request.find_first_of(" ?", pathStart);
	const auto page = pages.find(request.substr(pathStart, pathEnd - pathStart));
	if(page != pages.end())
		return page->second;
	return respond ? respond(request) : "";
}

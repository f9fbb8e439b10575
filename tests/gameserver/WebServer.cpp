#include "gameserver/WebServer.h"
#include <cstring>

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
	const size_t head = request.find("\r\n\r\n"), length = request.find("Content-Length: ");
	const int body = length < head ? std::atoi(request.c_str() + length + std::strlen("Content-Length: ")) : 0;
	return head != request.npos && request.size() >= head + 4 + body;
}
}

bool WebServer::handleVisitor(Visitor &visitor)
{
	std::string chunk;
	if(!visitor.stream->read(chunk))
		return true; // disconnected
	if(!visitor.answered) {
		visitor.request += chunk;
		if(!isComplete(visitor.request))
			return visitor.request.size() > MAX_REQUEST_SIZE;
		const size_t path = visitor.request.find('/');
		if(path == visitor.request.npos)
			return true; // no HTTP request, maybe a port scan
		requests.push_back(visitor.request);
		const auto page = pages.find(visitor.request.substr(path, visitor.request.find_first_of(" ?", path) - path));
		if(page != pages.end())
			visitor.response = page->second;
		else if(respond)
			visitor.response = respond(visitor.request);
		visitor.answered = true;
	}
	visitor.response.erase(0, visitor.stream->write(visitor.response));
	if(!visitor.response.empty())
		return false;
	visitor.stream->shutDown();
	return true;
}

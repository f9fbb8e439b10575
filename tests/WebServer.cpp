/*
 * Answers HTTP requests from a table of pages. Each call of serve() accepts new visitors up to a
 * limit, then moves every visitor one step on.
 */
#include "WebServer.h"

void WebServer::serve()
{
	while(visitors.size() < MOST_VISITORS) {
		auto stream = listener->accept();
		if(!stream)
			break;
		visitors.push_back({std::move(stream)});
	}
	std::erase_if(visitors, [this](auto &visitor) { return attend(visitor); });
}

bool WebServer::attend(Visitor &visitor)
{
	std::string chunk;
	if(!visitor.stream->read(chunk))
		return true; // gone
	if(!visitor.answered) {
		visitor.request += chunk;
		if(visitor.request.find("\r\n\r\n") == std::string::npos)
			return visitor.request.size() > LONGEST_REQUEST;
		requests.push_back(visitor.request);
		const size_t path = visitor.request.find('/');
		// "GET /list?x=1 HTTP/1.1" asks for the page "/list".
		visitor.response = pages[visitor.request.substr(path, visitor.request.find_first_of(" ?", path) - path)];
		visitor.answered = true;
	}
	// A partial write keeps the rest for the next call.
	visitor.response.erase(0, visitor.stream->write(visitor.response));
	if(!visitor.response.empty())
		return false;
	visitor.stream->shutDown();
	return true;
}

#pragma once
#include "engine/Tcp.h"
#include <functional>
#include <map>
#include <vector>

// A small web server on this computer. Responses are complete texts, including the HTTP header. Requests are only
// handled during calls of handleRequests().
class WebServer {
public:
	explicit WebServer(Tcp &tcp) : listener(tcp.listen(0)) {}

	int port() const { return listener->port(); }
	std::string url() const { return "http://127.0.0.1:" + std::to_string(port()); }
	void handleRequests();

	// The responses by path, without the query. If neither `pages` nor `respond` has a response, the connection just
	// closes.
	std::map<std::string, std::string> pages;
	std::function<std::string(const std::string &request)> respond; // for paths without a page
	std::vector<std::string> requests; // all requests, the oldest first

private:
	static constexpr size_t MAX_VISITORS = 100, MAX_REQUEST_SIZE = 1 << 16;
	struct Visitor {
		std::unique_ptr<TcpStream> stream;
		std::string request, response;
		bool isAnswered = false;
	};
	bool handleVisitor(Visitor &visitor); // true when the connection can be removed
	std::string findResponse(const std::string &request) const; // empty if there is none

	std::unique_ptr<TcpListener> listener;
	std::vector<Visitor> visitors;
};

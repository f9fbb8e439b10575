#pragma once
#include "engine/Tcp.h"
#include <functional>
#include <map>
#include <vector>

// A small web server on this computer. Responses are complete texts, including the HTTP header. Requests are only
// handled during calls of serve().
class WebServer {
public:
	explicit WebServer(Tcp &tcp) : listener(tcp.listen(0)) {}

	int port() const { return listener->port(); }
	std::string address() const { return "http://127.0.0.1:" + std::to_string(port()); }
	void serve();

	// The responses by path, without the query. If neither `pages` nor `answer` has a response, the connection just
	// closes.
	std::map<std::string, std::string> pages;
	std::function<std::string(const std::string &request)> answer; // for paths without a page
	std::vector<std::string> requests; // all requests, the oldest first

private:
	static constexpr size_t MOST_VISITORS = 100, LONGEST_REQUEST = 1 << 16;
	struct Visitor {
		std::unique_ptr<TcpStream> stream;
		std::string request, response;
		bool answered = false;
	};
	bool attend(Visitor &visitor); // true when the connection can be removed

	std::unique_ptr<TcpListener> listener;
	std::vector<Visitor> visitors;
};

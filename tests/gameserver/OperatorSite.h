#pragma once
#include <functional>
#include <map>
#include <string>

// The operator's web pages beside the game server: the list of servers, the checks of store logins, order numbers,
// receipts, a notice, the customer service, and those that only listen.
class OperatorSite {
public:
	struct Page {
		int status = 200;
		std::string body;
	};
	explicit OperatorSite(int gamePort) : gamePort(gamePort) {}

	Page answer(const std::string &address, const std::string &posted = {}); // without the host
	std::string respond(const std::string &request); // the same for a whole request

	std::map<std::string, Page> instead; // of the good pages, by path
	std::function<bool(const std::string &order, int amount, bool monthCard)> paid; // whether the order is known

private:
	std::string serverList() const;
	std::string help(const std::string &query);

	const int gamePort;
};

#pragma once
#include <functional>
#include <map>
#include <string>

// The operator's web pages: server list, login check, order numbers, receipts, payments, notice and customer service.
// The pages for client reports accept everything.
class OperatorSite {
public:
	struct Page {
		int status = 200;
		std::string body;
	};
	explicit OperatorSite(int gamePort) : gamePort(gamePort) {}

	// `address` is the part of the URL after the host.
	Page answer(const std::string &address, const std::string &body = {});
	std::string respondToHttp(const std::string &request);

	std::map<std::string, Page> replacedPages; // pages that replace the normal ones, by path
	// Called for each payment; returns whether the order is known.
	std::function<bool(const std::string &order, int amount, bool monthCard)> onPayment;

private:
	std::string serverList() const;
	std::string answerHelpRequest(const std::string &query);

	const int gamePort;
};

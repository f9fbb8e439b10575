#pragma once
#include <functional>
#include <map>
#include <string>

// The operator's web pages: server list, login check, order numbers, receipts, payments, notice and customer service.
// The pages for client reports accept everything.
class OperatorSite {
public:
	enum Status { OK = 200, NOT_FOUND = 404 };
	struct Page {
		int status = OK;
		std::string body;
	};
	explicit OperatorSite(int gamePort) : gamePort(gamePort) {}

	// `address` is the part of the URL after the host.
	Page answer(const std::string &address, const std::string &body = {});
	std::string respondToHttp(const std::string &request);

	std::map<std::string, Page> replacedPages; // pages that replace the normal ones, by path
	// Called for each payment; returns whether the order is known.
	std::function<bool(const std::string &order, int amount, bool isMonthCard)> onPayment;

private:
	std::string serverList() const;
	bool reportPayment(const std::string &form) const; // returns whether the order is known

	const int gamePort;
};

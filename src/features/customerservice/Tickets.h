#pragma once
#include <optional>
#include <string>
#include <vector>

// A question to the customer service with its answer.
struct Ticket {
	double submit_time = 0, reply_time = 0; // in seconds since 1970; reply_time is 0 until there is an answer
	int type = 0;
	std::string content, reply;
	bool unread = false;
};

// The phone and QQ numbers of the customer service.
struct ContactInfo {
	std::string phone_num, qq_num, qq_group;
};

// Read an answer of the service, which is the word "return" followed by data. Return nullopt for any other format.
std::optional<std::vector<Ticket>> parseTickets(const std::string &answer);
std::optional<ContactInfo> parseContactInfo(const std::string &answer);

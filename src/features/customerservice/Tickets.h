#pragma once
#include <optional>
#include <string>
#include <vector>

// A question to the customer service with its answer.
struct Ticket {
	double submit_time = 0, reply_time = 0; // seconds since 1970; 0: not yet
	int type = 0;
	std::string content, reply;
	bool unread = false;
};

// How a player reaches somebody by phone or letter.
struct ContactInfo {
	std::string phone_num, qq_num, qq_group;
};

// What the service answers: data after the word "return". Nothing when it is anything else.
std::optional<std::vector<Ticket>> readTickets(const std::string &answer);
std::optional<ContactInfo> readContact(const std::string &answer);

/*
 * Turns the text answers of the customer service into tickets or contact data after checking their
 * shape.
 */
#include "features/customerservice/Tickets.h"
#include "config/Literal.h"

namespace {
Ticket parseTicket(const Literal &entry)
{
	// The type is clamped before the cast, so that it fits into an int: 250 becomes 100.
	return {.submit_time = entry["submit_time"].num(),
			.reply_time = entry["reply_time"].num(),
			.type = static_cast<int>(std::clamp(entry["type"].num(), 0.0, 100.0)),
			.content = entry["content"].text(),
			.reply = entry["reply"].text(),
			.unread = entry["read_state"].num(1) == 0};
}
}

std::optional<std::vector<Ticket>> parseTickets(const std::string &answer)
{
	const auto data = parseReturnStatement(answer);
	// An empty table passes and gives an empty list.
	if(!data || data->kind() != Literal::Kind::table || !data->namedEntries().empty())
		return {};
	std::vector<Ticket> tickets;
	for(auto &entry : data->list()) {
		// One wrong entry rejects the whole answer, so callers never get a partial list.
		if(entry.kind() != Literal::Kind::table)
			return {};
		tickets.push_back(parseTicket(entry));
	}
	return tickets;
}

std::optional<ContactInfo> parseContactInfo(const std::string &answer)
{
	const auto data = parseReturnStatement(answer);
	// Unlike for tickets, an empty table is refused here.
	if(!data || data->kind() != Literal::Kind::table || data->namedEntries().empty())
		return {};
	return ContactInfo{(*data)["phone_num"].text(), (*data)["qq_num"].text(), (*data)["qq_group"].text()};
}

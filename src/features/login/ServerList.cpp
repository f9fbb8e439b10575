/*
 * Turns the list server's answer into a ServerList and sorts its servers into groups for display.
 * Parsing is strict: one bad server record rejects the whole answer, so later code can rely on
 * complete records. An accepted list has at least one recent or recommended id, and each such id
 * has a record.
 */
#include "features/login/ServerList.h"
#include "config/Literal.h"
#include "core/Enums.h"
#include "core/MultiLang.h"

namespace {
using Kind = Literal::Kind;

// Both bounds are allowed. As a port, 80 passes, while 80.5, 70000 and the text "80" are refused.
std::optional<int> parseInteger(const Literal &value, int min, int max)
{
	const double number = value.num();
	const bool isInteger = value.kind() == Kind::number && number == std::floor(number);
	if(!isInteger || number < min || number > max)
		return {};
	return number;
}

std::optional<ServerRecord> parseServer(const Literal &fields)
{
	const auto sn = parseInteger(fields["sn"], INT16_MIN, INT16_MAX);
	const auto state = parseInteger(fields["state"], ServerState::eGreen, ServerState::eMaintain);
	const auto port = parseInteger(fields["port"], 1, 65535);
	// The host is required, but a server without a name is accepted.
	if(!sn || !state || !port || fields["host"].text().empty())
		return {};
	return ServerRecord{*sn, fields["name"].text(), *state, fields["host"].text(), *port};
}

// Servers with the ids 1, 2, 3 and so on are parsed as an array, all others as named fields.
bool parseServers(const Literal &table, std::map<int, ServerRecord> &servers)
{
	const auto parseAndKeep = [&](int id, const Literal &fields) {
		const auto server = parseServer(fields);
		if(!server || id <= 0)
			return false;
		servers[id] = *server;
		return true;
	};

	// Array positions start at 0 and ids at 1, so the first entry is server 1.
	for(size_t index = 0; index < table.list().size(); index++)
		if(!parseAndKeep(index + 1, table.list()[index]))
			return false;
	for(auto &[name, fields] : table.namedEntries()) {
		const int id = std::atoi(name.c_str());
		// Converting back exposes names that aren't plain numbers: "12a" gives 12 and "007" gives
		// 7, and neither matches its name.
		const bool isNumber = std::to_string(id) == name;
		if(!isNumber || !parseAndKeep(id, fields))
			return false;
	}
	return true;
}

std::vector<int> parseIds(const Literal &list)
{
	std::vector<int> ids;
	for(const Literal &id : list.list())
		ids.push_back(id.num());
	return ids;
}
}

const ServerRecord &ServerList::getDefaultServer() const
{
	// parseServerList guarantees that one of the two lists has an entry and that its id is in
	// `servers`. A list built elsewhere must keep this rule too.
	return servers.at(recent.empty() ? recommend.front() : recent.front());
}

std::optional<ServerList> parseServerList(const std::string &answer)
{
	const auto parsed = parseReturnStatement(answer);
	if(!parsed)
		return {};
	const Literal &recent = (*parsed)["recent"], &recommend = (*parsed)["recommend"], &servers = (*parsed)["servers"];
	if(recent.kind() != Kind::table || recommend.kind() != Kind::table || servers.kind() != Kind::table)
		return {};

	ServerList list{parseIds(recent), parseIds(recommend)};
	if(!parseServers(servers, list.servers))
		return {};
	// A recent server may have disappeared, so its id is dropped quietly. An unknown recommended
	// id below rejects the answer instead.
	std::erase_if(list.recent, [&](int id) { return !list.servers.contains(id); });
	for(const int id : list.recommend) {
		const auto server = list.servers.find(id);
		if(server == list.servers.end())
			return {};
		server->second.is_recommend = true;
	}

	// Checked after the removal above, which can empty `recent`; getDefaultServer needs an entry
	// in one of the lists.
	if(list.recent.empty() && list.recommend.empty())
		return {};
	return list;
}

std::string getServerStateText(int state)
{
	return text("login.server_state_" + std::to_string(state));
}

std::vector<ServerGroup> groupServersByTens(const ServerList &list)
{
	constexpr int GROUP_SIZE = 10;
	// Sorted by descending key, so the group with the highest ids comes first.
	std::map<int, ServerGroup, std::greater<>> groups;
	for(auto &[id, server] : list.servers) {
		// Rounds up, so that a group ends with a multiple of ten: id 10 gives (10 + 9) / 10 = 1,
		// id 11 gives 2.
		const int key = (id + GROUP_SIZE - 1) / GROUP_SIZE;
		ServerGroup &group = groups[key];
		if(group.zone_list.empty()) {
			// Key 2 gives 11-20. The name shows the full range, even if some of these ids have no
			// server.
			const int lastId = key * GROUP_SIZE, firstId = lastId - GROUP_SIZE + 1;
			group.name = fillPlaceholders("%d-%d%s", {firstId, lastId, text("login.zone")});
			group.is_normal_group = true;
		}
		group.zone_list.push_back(id);
	}

	std::vector<ServerGroup> sorted;
	for(auto &[key, group] : groups)
		sorted.push_back(std::move(group));
	return sorted;
}

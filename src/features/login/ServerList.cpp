#include "features/login/ServerList.h"
#include "config/Literal.h"
#include "core/Enums.h"
#include "core/MultiLang.h"

namespace {
using Kind = Literal::Kind;

std::optional<int> parseInteger(const Literal &value, int from, int to)
{
	const double number = value.num();
	if(value.kind() != Kind::number || number != std::floor(number) || number < from || number > to)
		return {};
	return number;
}

std::optional<ServerRecord> parseServer(const Literal &its)
{
	const auto sn = parseInteger(its["sn"], INT16_MIN, INT16_MAX);
	const auto state = parseInteger(its["state"], ServerState::eGreen, ServerState::eMaintain);
	const auto port = parseInteger(its["port"], 1, 65535);
	if(!sn || !state || !port || its["host"].text().empty())
		return {};
	return ServerRecord{*sn, its["name"].text(), *state, its["host"].text(), *port};
}

// Servers with the ids 1, 2, 3 and so on are parsed as an array, all others as named fields.
bool parseServers(const Literal &all, std::map<int, ServerRecord> &servers)
{
	const auto keep = [&](int id, const Literal &its) {
		const auto server = parseServer(its);
		if(server && id > 0)
			servers[id] = *server;
		return server && id > 0;
	};
	for(size_t i = 0; i < all.list().size(); i++)
		if(!keep(i + 1, all.list()[i]))
			return false;
	return std::all_of(all.namedEntries().begin(), all.namedEntries().end(), [&](auto &field) {
		const int id = std::atoi(field.first.c_str());
		return std::to_string(id) == field.first && keep(id, field.second);
	});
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
	return servers.at(recent.empty() ? recommend.front() : recent.front());
}

std::optional<ServerList> parseServerList(const std::string &answer)
{
	const auto read = parseReturnStatement(answer);
	if(!read)
		return {};
	for(const char *part : {"recent", "recommend", "servers"})
		if((*read)[part].kind() != Kind::table)
			return {};
	ServerList list{parseIds((*read)["recent"]), parseIds((*read)["recommend"])};
	if(!parseServers((*read)["servers"], list.servers))
		return {};
	std::erase_if(list.recent, [&](int id) { return !list.servers.contains(id); });
	for(const int id : list.recommend) {
		const auto server = list.servers.find(id);
		if(server == list.servers.end())
			return {};
		server->second.is_recommend = true;
	}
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
	constexpr int TENS = 10;
	std::map<int, ServerGroup, std::greater<>> groups;
	for(auto &[id, server] : list.servers) {
		const int key = (id + TENS - 1) / TENS;
		ServerGroup &group = groups[key];
		if(group.zone_list.empty())
			group = {
				key, fillPlaceholders("%d-%d%s", {key * TENS - TENS + 1, key * TENS, text("login.zone")}), {}, true};
		group.zone_list.push_back(id);
	}
	std::vector<ServerGroup> sorted;
	for(auto &[key, group] : groups)
		sorted.push_back(std::move(group));
	return sorted;
}

#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

// A game server that players may choose.
struct ServerRecord {
	int sn = 0; // the number of the server, needed for the login
	std::string name;
	int state = 0; // ServerState
	std::string host;
	int port = 0;
	bool is_recommend = false;
};

// The servers that the login-info service offers to an account.
struct ServerList {
	std::vector<int> recent; // servers the account has played on, the latest first
	std::vector<int> recommend;
	std::map<int, ServerRecord> servers; // by id

	// The server that the account has played on last, else the first recommended one. parseServerList() accepts no list
	// without either.
	const ServerRecord &getDefaultServer() const;
};

// Returns nothing if any part of the list is invalid. The check is strict because the account's token is sent to the
// hosts in this list.
std::optional<ServerList> parseServerList(const std::string &answer);

std::string getServerStateText(int state);

// The servers of one tab: a range of ten ids, or the recommended or recent servers.
struct ServerGroup {
	std::string name;
	std::vector<int> zone_list;
	bool is_normal_group = false; // a range of ids
};
std::vector<ServerGroup> groupServersByTens(const ServerList &list); // the newest servers first

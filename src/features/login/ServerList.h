#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

// A game server that players may choose.
struct ServerRecord {
	int sn = 0; // its number, for the login
	std::string name;
	int state = 0; // ServerState
	std::string host;
	int port = 0;
	bool is_recommend = false;
};

// What the login-info service offers an account.
struct ServerList {
	std::vector<int> recent; // servers it has played on, the latest first
	std::vector<int> recommend; //
	std::map<int, ServerRecord> servers; // by id

	const ServerRecord &defaultServer() const;
};

// Nothing when the answer isn't a sound list: the account's token travels to where it says.
std::optional<ServerList> readServerList(const std::string &answer);

std::string serverStateText(int state);

// A tab's servers: ten ids, or those chosen for the player.
struct ServerGroup {
	int key = 0; // of ten ids: the last one's tenth
	std::string name;
	std::vector<int> zone_list;
	bool is_normal_group = false;
};
std::vector<ServerGroup> groupsByTens(const ServerList &list); // the newest first

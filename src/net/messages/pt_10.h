#pragma once
#include "net/Message.h"

// Login.
struct CCMD10000 {
	static constexpr FromClient command{10000};
	int16_t sn = 0; // the chosen server's number
	std::string account;
	std::string pass; // login token of the store
	std::string platform;
	std::string channel;
};
struct SCMD10000 {
	static constexpr FromServer command{10000};
	uint8_t ret = 0;
};

struct DATA_ROLE10001 {
	ObjId player_id;
	int16_t level = 0;
	uint8_t career = 0; // Career
	uint8_t gender = 0; // GenderType
	std::string name;
};

// The account's roles.
struct CCMD10001 {
	static constexpr FromClient command{10001};
};
struct SCMD10001 {
	static constexpr FromServer command{10001};
	std::vector<DATA_ROLE10001> roles;
};

// Create a role.
struct CCMD10002 {
	static constexpr FromClient command{10002};
	uint8_t career = 0; // Career
	uint8_t gender = 0; // GenderType
	std::string name;
};
struct SCMD10002 {
	static constexpr FromServer command{10002};
	uint8_t ret = 0;
	ObjId playerid;
};

// Enter the game with a role.
struct CCMD10003 {
	static constexpr FromClient command{10003};
	ObjId playerid;
	std::string device_id;
	std::string jpush_registration_id;
	uint8_t hide_others = 0; // 1 hide the other players
};

// Heartbeat.
struct CCMD10006 {
	static constexpr FromClient command{10006};
};
struct SCMD10006 {
	static constexpr FromServer command{10006};
	int check = 0; // unused by this client
};

// Forced reset.
struct SCMD10008 {
	static constexpr FromServer command{10008};
	std::string reason;
};

// Login on the auxiliary connection for voice chat.
struct CCMD10010 {
	static constexpr FromClient command{10010};
	ObjId player_id;
	std::string token; // the same as in the login
};

// Whether the system panel can be opened.
struct SCMD10015 {
	static constexpr FromServer command{10015};
	uint8_t state = 0; // 1 the panel can be opened
};

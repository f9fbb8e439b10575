#pragma once
#include "net/Message.h"

// Log in to the game server.
struct CCMD10000 {
	static constexpr FromClient command{10000};
	int16_t sn = 0; // the chosen server's number
	std::string account;
	std::string pass; // login token from the store
	std::string platform;
	std::string channel;
};
using LogIn = CCMD10000;
struct SCMD10000 {
	static constexpr FromServer command{10000};
	uint8_t ret = 0;
};
using LoggedIn = SCMD10000;

struct DATA_ROLE10001 {
	ObjId player_id;
	int16_t level = 0;
	uint8_t career = 0; // a Career
	uint8_t gender = 0; // a GenderType
	std::string name;
};

// Request the list of the account's roles.
struct CCMD10001 {
	static constexpr FromClient command{10001};
};
using RequestAccountHeroes = CCMD10001;
struct SCMD10001 {
	static constexpr FromServer command{10001};
	std::vector<DATA_ROLE10001> roles;
};
using AccountHeroes = SCMD10001;

// Create a role.
struct CCMD10002 {
	static constexpr FromClient command{10002};
	uint8_t career = 0; // a Career
	uint8_t gender = 0; // a GenderType
	std::string name;
};
using CreateHero = CCMD10002;
struct SCMD10002 {
	static constexpr FromServer command{10002};
	uint8_t ret = 0;
	ObjId playerid;
};
using HeroCreated = SCMD10002;

// Enter the game with a role. The server replies with OwnHero.
struct CCMD10003 {
	static constexpr FromClient command{10003};
	ObjId playerid;
	std::string device_id;
	std::string jpush_registration_id;
	uint8_t hide_others = 0;
};
using EnterGame = CCMD10003;

// Heartbeat, which keeps the connection alive.
struct CCMD10006 {
	static constexpr FromClient command{10006};
};
using SendHeartbeat = CCMD10006;
struct SCMD10006 {
	static constexpr FromServer command{10006};
	int check = 0; // ignored by this client
};
using HeartbeatAnswered = SCMD10006;

// The server forces the client to restart the game.
struct SCMD10008 {
	static constexpr FromServer command{10008};
	std::string reason;
};
using GameRestartForced = SCMD10008;

// Log in on the auxiliary connection, which only carries voice chat.
struct CCMD10010 {
	static constexpr FromClient command{10010};
	ObjId player_id;
	std::string token; // same login token as in LogIn
};
using LogInToVoiceChat = CCMD10010;

// Whether the town shows a button for the system panel.
struct SCMD10015 {
	static constexpr FromServer command{10015};
	uint8_t state = 0; // 1 if the button is visible
};
using SystemPanelAccess = SCMD10015;

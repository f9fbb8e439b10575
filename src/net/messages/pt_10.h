#pragma once
#include "net/Message.h"

struct CCMD10000 {
	static constexpr FromClient command{10000};
	int16_t sn = 0;
	std::string account;
	std::string pass;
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
	uint8_t career = 0;
	uint8_t gender = 0;
	std::string name;
};

struct CCMD10001 {
	static constexpr FromClient command{10001};
};
struct SCMD10001 {
	static constexpr FromServer command{10001};
	std::vector<DATA_ROLE10001> roles;
};

struct CCMD10002 {
	static constexpr FromClient command{10002};
	uint8_t career = 0;
	uint8_t gender = 0;
	std::string name;
};
struct SCMD10002 {
	static constexpr FromServer command{10002};
	uint8_t ret = 0;
	ObjId playerid;
};

struct CCMD10003 {
	static constexpr FromClient command{10003};
	ObjId playerid;
	std::string device_id;
	std::string jpush_registration_id;
	uint8_t hide_others = 0;
};

struct CCMD10006 {
	static constexpr FromClient command{10006};
};
struct SCMD10006 {
	static constexpr FromServer command{10006};
	int check = 0;
};

struct SCMD10008 {
	static constexpr FromServer command{10008};
	std::string reason;
};

struct CCMD10010 {
	static constexpr FromClient command{10010};
	ObjId player_id;
	std::string token;
};

struct SCMD10015 {
	static constexpr FromServer command{10015};
	uint8_t state = 0;
};

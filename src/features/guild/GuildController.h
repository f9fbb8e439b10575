#pragma once
#include "net/ObjId.h"
#include <string>

// The player's guild. Nothing is known of it yet but what comes with his role.
class GuildController {
public:
	int getCurTechPerByType(int /*UnionTechAddType*/) const { return 0; } // percent that its technology adds

	struct {
		ObjId guild_id;
		std::string guild_name;
		int guild_pos = 0; // GUILD_POSITION
	} guild_data;
};

#pragma once
#include <string>

struct SCMD40223;

// The battle of the guilds for the cities. So far it only knows who holds the capital.
class GuildBattleController {
public:
	void start();

	int top_city_owner_career_gender = 0; // of its leader, as a statue's picture is called; 0 for nobody
	std::string top_city_owner_guild_name;

private:
	void onState(const SCMD40223 &state);
};

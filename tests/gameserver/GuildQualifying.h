#pragma once
#include "gameserver/Guilds.h"
#include "net/messages/pt_40.h"

// The fights by which guilds earn the right to attack a city. The best fight of each guild counts.
class GuildQualifying {
public:
	struct Result {
		int damage = 0, seconds = -1; // seconds: duration, -1 while the guild still fights
	};

	void addResult(ObjId guildId, Result result);
	void clear() { bestResults.clear(); }
	std::vector<std::shared_ptr<Guild>> rankGuilds(std::vector<std::shared_ptr<Guild>> guilds) const; // the best first
	GuildQualifyingResult makeRanking(const std::vector<std::shared_ptr<Guild>> &guilds) const;

private:
	std::map<ObjId, Result> bestResults; // by guild id
};

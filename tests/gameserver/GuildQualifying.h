#pragma once
#include "gameserver/Guilds.h"
#include "net/messages/pt_40.h"

// The fights by which guilds earn the right to attack a city. The best fight of each guild counts. Each guild fights
// its own guard, who has more life if more members fight. So guilds are compared by the part of his life that they
// took.
class GuildQualifying {
public:
	struct Result {
		double damageShare = 0; // part of the guard's life, from 0 to 1
		int seconds = -1; // duration, -1 while the guild still fights
	};

	void addResult(ObjId guildId, Result result);
	void clear() { bestResults.clear(); }
	std::vector<std::shared_ptr<Guild>> rankGuilds(std::vector<std::shared_ptr<Guild>> guilds) const; // the best first
	// `guardLife` is the full life of the guard that the recipients have fought. It converts all shares to damage.
	GuildQualifyingResult makeRanking(const std::vector<std::shared_ptr<Guild>> &guilds, int64_t guardLife) const;

private:
	std::map<ObjId, Result> bestResults; // by guild id
};

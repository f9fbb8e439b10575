/*
 * Keeps the best fight of each guild and derives from it an order of guilds and a ranking message.
 */
#include "gameserver/GuildQualifying.h"
#include <algorithm>
#include <cmath>

void GuildQualifying::addResult(ObjId guildId, Result result)
{
	// A new entry starts with share 0, so even a first result of 0 is stored. On a tie the later
	// result wins.
	Result &bestResult = bestResults[guildId];
	if(result.damageShare >= bestResult.damageShare)
		bestResult = result;
}

std::vector<std::shared_ptr<Guild>> GuildQualifying::rankGuilds(std::vector<std::shared_ptr<Guild>> guilds) const
{
	// Guilds without a fight count as 0, and equals keep their given order.
	std::ranges::stable_sort(guilds, std::greater(), [this](auto &guild) {
		const auto result = bestResults.find(guild->id);
		return result == bestResults.end() ? 0 : result->second.damageShare;
	});
	return guilds;
}

GuildQualifyingResult GuildQualifying::makeRanking(const std::vector<std::shared_ptr<Guild>> &guilds,
												   int64_t guardLife) const
{
	GuildQualifyingResult message;
	// Guilds without a result are left out.
	for(auto &guild : rankGuilds(guilds))
		if(const auto result = bestResults.find(guild->id); result != bestResults.end())
			message.rank_list.push_back({.rank = int16_t(message.rank_list.size() + 1),
										 .guild_id = guild->id,
										 .guild_name = guild->name,
										 .total_hurt = int(std::lround(guardLife * result->second.damageShare)),
										 .duration = result->second.seconds});
	return message;
}

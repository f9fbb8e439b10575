/*
 * Keeps track of which guild owns each city and which guilds fought for it last. The constructor
 * takes owners from the given names, or deals the cities out on a first run, and passes each
 * through setOwner, so that the guilds' battle rewards follow from the owners map. A guild without
 * members counts as owning nothing, though its entry stays in the map until another owner replaces
 * it.
 */
#include "gameserver/GuildCities.h"
#include "config/tables/GuildBattleCfg.h"
#include "gameserver/Progress.h"

namespace {
constexpr int FREE_CITY = 1; // the city that nobody holds at first
constexpr size_t FIRST_FIGHTERS = 3; // guilds that are said to have fought for each city before the first day
}

GuildCities::GuildCities(GameServer &server, std::map<int, std::string> ownerNames)
{
	const auto &allGuilds = guilds(server);
	const size_t fighterCount = std::min(allGuilds.size(), FIRST_FIGHTERS);
	const GuildItems firstFighters = makeGuildItems({allGuilds.begin(), allGuilds.begin() + fighterCount});
	const bool isFirstRun = ownerNames.empty();
	for(auto &[cityId, row] : table<GuildBattleCfg>().all()) {
		fighters[cityId] = firstFighters;
		// With 4 guilds, city 6 goes to the guild at index 6 % 4 = 2.
		if(isFirstRun && cityId != FREE_CITY)
			ownerNames[cityId] = allGuilds[cityId % allGuilds.size()]->name;
	}

	for(auto &[cityId, guildName] : ownerNames) {
		const auto guild = std::ranges::find(allGuilds, guildName, &Guild::name);
		// Names without a guild are skipped, and so are cities without a table row, because
		// updateWelfare dereferences the row of each city the guild owns.
		if(guild != allGuilds.end() && table<GuildBattleCfg>().get_conf(cityId))
			setOwner(cityId, *guild);
	}
}

std::shared_ptr<Guild> GuildCities::owner(int cityId) const
{
	const auto it = owners.find(cityId);
	if(it == owners.end() || !it->second)
		return nullptr;
	const bool isDisbanded = it->second->members.empty();
	return isDisbanded ? nullptr : it->second;
}

std::map<int, std::string> GuildCities::ownerNames() const
{
	std::map<int, std::string> names;
	for(auto &[cityId, guild] : owners)
		if(owner(cityId))
			names[cityId] = guild->name;
	return names;
}

void GuildCities::setOwner(int cityId, const std::shared_ptr<Guild> &guild)
{
	// Read before the assignment, because the old owner's rewards must be recomputed too.
	const auto oldOwner = owner(cityId);
	owners[cityId] = guild;
	for(auto &changedGuild : {oldOwner, guild})
		if(changedGuild)
			updateWelfare(*changedGuild);
}

// A guild with several cities gets the reward of the greatest, which has the highest id.
void GuildCities::updateWelfare(Guild &guild) const
{
	// Clearing first leaves no reward to a guild that has lost its last city. The map runs in
	// ascending order, so for cities 2 and 5 the reward of 5 remains.
	guild.battleWelfare.clear();
	for(auto &[cityId, ownerGuild] : owners)
		if(ownerGuild.get() == &guild)
			guild.battleWelfare = rewardsForCareer(table<GuildBattleCfg>().get_conf(cityId)->welfare, 0);
}

const GuildCities::GuildItems &GuildCities::lastFighters(int cityId) const
{
	static const GuildItems NO_GUILDS;
	const auto it = fighters.find(cityId);
	return it == fighters.end() ? NO_GUILDS : it->second;
}

GuildCities::GuildItems makeGuildItems(const std::vector<std::shared_ptr<Guild>> &guilds)
{
	GuildCities::GuildItems items;
	for(auto &guild : guilds)
		items.push_back({0, guild->id, guild->name, guild->power()});
	std::ranges::stable_sort(items, std::greater(), &DATA_GUILD_BATTLE_GUILD_ITEM::guild_power);
	for(size_t i = 0; i < items.size(); i++)
		items[i].rank = i + 1;
	return items;
}

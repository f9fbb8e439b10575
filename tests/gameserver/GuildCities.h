#pragma once
#include "gameserver/Guilds.h"
#include "net/messages/pt_40.h"

// The cities that guilds fight for, with their owners and the guilds that fought for them last.
class GuildCities {
public:
	using GuildItems = std::vector<DATA_GUILD_BATTLE_GUILD_ITEM>;

	// `ownerNames` are those of the last run of the server, by city; empty if it runs for the first time.
	GuildCities(GameServer &server, std::map<int, std::string> ownerNames);

	std::shared_ptr<Guild> owner(int cityId) const; // null if no guild holds the city
	std::map<int, std::string> ownerNames() const;
	void setOwner(int cityId, const std::shared_ptr<Guild> &guild); // also changes the guilds' daily rewards
	const GuildItems &lastFighters(int cityId) const;
	void setLastFighters(int cityId, GuildItems guilds) { fighters[cityId] = std::move(guilds); }

private:
	void updateWelfare(Guild &guild) const;

	std::map<int, std::shared_ptr<Guild>> owners;
	std::map<int, GuildItems> fighters;
};

GuildCities::GuildItems makeGuildItems(const std::vector<std::shared_ptr<Guild>> &guilds); // the most powerful first

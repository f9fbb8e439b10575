#include "core/Enums.h"
#include "features/guild/GuildPosts.h"
#include "gameserver/Company.h"
#include "gameserver/Guilds.h"
#include "gameserver/Kept.h"

// Lets guilds survive a restart of the server. Only roles are saved, so each player's role contains a copy of the guild.
namespace {
constexpr int64_t FIRST_GUILD_BOT_ID = GameServer::FIRST_BOT_ID + GameServer::GUILD_BOTS;
constexpr double SECONDS_PER_MINUTE = 60;

// A guild that was loaded with a role and hasn't been restored yet. Without a guild, the name is empty.
struct SavedGuild {
	std::string name, bulletin;
	int level = 1, wealth = 0, joinRule = 0, bossOption = 0, beastExp = 0;
	std::map<int, int> skills;
	std::map<int64_t, std::pair<int, int>> members; // post and total contribution by player id
	int beastCalledOn = 0;
	std::string beastCaller;
	// By player id. Only whole minutes, so that the file doesn't change every second. Files from older servers lack
	// them.
	std::map<int64_t, int> lastOnlineMinutes, applicationMinutes;
};

// Leaves out the bots that are in the guild from the beginning, because they are created again.
SavedGuild describeGuild(const Guild &guild)
{
	SavedGuild saved{.name = guild.name,
					 .bulletin = guild.bulletin,
					 .level = guild.level,
					 .wealth = guild.wealth,
					 .joinRule = guild.joinRule,
					 .bossOption = guild.bossOption,
					 .beastExp = guild.beast.exp,
					 .skills = guild.skills};
	for(auto &member : guild.members) {
		const int64_t id = member.player->id.value();
		if(id < FIRST_GUILD_BOT_ID) {
			saved.members[id] = {member.position, member.totalContribution};
			saved.lastOnlineMinutes[id] = member.lastOnline / SECONDS_PER_MINUTE;
		}
	}

	for(auto &[applicant, since] : guild.applications)
		saved.applicationMinutes[applicant->id.value()] = since / SECONDS_PER_MINUTE;

	const bool isHuntRunning = guild.beast.hunt != nullptr;
	if(isHuntRunning) { // it ends with the server, so the guild gets its wealth back and may call again
		saved.wealth += priceOfBeast(guild);
	} else {
		saved.beastCalledOn = guild.beast.calledOn;
		saved.beastCaller = guild.beast.caller;
	}
	return saved;
}

void serializeGuild(Player &player, Archive &archive)
{
	const auto guild = Guild::of(player);
	auto &unrestoredGuild = player.data<SavedGuild>();
	SavedGuild saved = guild ? describeGuild(*guild) : unrestoredGuild;
	archive(saved.name, saved.bulletin, saved.level, saved.wealth, saved.joinRule, saved.bossOption, saved.beastExp,
			saved.skills, saved.members, saved.beastCalledOn, saved.beastCaller, saved.lastOnlineMinutes,
			saved.applicationMinutes);
	if(!guild)
		unrestoredGuild = saved;
}

const Kept keptGuild("guild", serializeGuild);
const Kept keptToday("guildToday",
					 serializeToday<GuildDay, &GuildDay::contribution, &GuildDay::donatedCoins, &GuildDay::donatedGold,
									&GuildDay::worships, &GuildDay::mailsSent, &GuildDay::welfareClaimed>);

std::shared_ptr<Player> findRole(GameServer &server, int64_t id)
{
	for(auto &[account, roles] : server.rolesByAccount())
		for(auto &player : roles)
			if(player->id.value() == id)
				return player;
	return nullptr;
}

bool hasChief(const Guild &guild)
{
	return std::ranges::count(guild.members, GUILD_POSITION::CHIEF, &Guild::Member::position) > 0;
}

double findLastOnline(const SavedGuild &saved, const Player &player)
{
	if(!isHuman(player))
		return 0; // always online
	const auto minutes = saved.lastOnlineMinutes.find(player.id.value());
	return minutes == saved.lastOnlineMinutes.end() ? now() : minutes->second * SECONDS_PER_MINUTE;
}

void restoreMembers(GameServer &server, const std::shared_ptr<Guild> &guild, const SavedGuild &saved)
{
	for(auto &[id, postAndContribution] : saved.members) {
		const auto player = findRole(server, id);
		if(!player || Guild::of(*player))
			continue;

		const auto [post, contribution] = postAndContribution;
		if(post == GUILD_POSITION::CHIEF && hasChief(*guild)) // the player has replaced the first chief
			guild->chief().position = LAST_POST;
		player->data<std::shared_ptr<Guild>>() = guild;
		guild->members.push_back({.player = player.get(),
								  .position = uint8_t(post),
								  .totalContribution = contribution,
								  .lastOnline = findLastOnline(saved, *player)});
		updateGuildInRole(*player); // the guild may have another id now
	}
	if(!hasChief(*guild) && !guild->members.empty()) // the chief's role was deleted
		guild->members.front().position = GUILD_POSITION::CHIEF;
}
}

void restoreGuilds(GameServer &server)
{
	std::map<std::string, SavedGuild> savedGuilds; // by name; all members have the same copy
	for(auto &[account, roles] : server.rolesByAccount())
		for(auto &player : roles) {
			const SavedGuild saved = std::exchange(player->data<SavedGuild>(), {});
			if(!saved.name.empty())
				savedGuilds[saved.name] = saved;
		}
	if(savedGuilds.empty())
		return;

	bots(server); // creates the bots that may have joined a guild
	for(auto &[name, saved] : savedGuilds) {
		const auto &all = guilds(server);
		const auto existingGuild = std::ranges::find(all, name, &Guild::name);
		const auto guild = existingGuild == all.end() ? foundGuild(server, name) : *existingGuild;
		guild->bulletin = saved.bulletin;
		guild->level = saved.level;
		guild->wealth = saved.wealth;
		guild->joinRule = uint8_t(saved.joinRule);
		guild->bossOption = uint8_t(saved.bossOption);
		guild->beast.exp = saved.beastExp;
		guild->beast.calledOn = saved.beastCalledOn;
		guild->beast.caller = saved.beastCaller;
		guild->skills = saved.skills;
		restoreMembers(server, guild, saved);
		for(auto &[id, minutes] : saved.applicationMinutes)
			if(const auto applicant = findRole(server, id))
				guild->applications.push_back({applicant.get(), minutes * SECONDS_PER_MINUTE});
	}
}

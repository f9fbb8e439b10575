#include "gameserver/GuildWar.h"
#include "config/Registry.h"
#include "config/tables/GuildBattleCfg.h"
#include "core/Enums.h"
#include "gameserver/Progress.h"

namespace {
using namespace GUILD_BATTLE_STATE;
using Item = DATA_GUILD_BATTLE_GUILD_ITEM;

enum Refusal : uint8_t { NO_WEALTH = 1, TOO_LATE, APPLIED, TOO_SMALL, HOLDS_IT };
constexpr int SMALLEST = 3; // lowest level of a guild that may apply
constexpr size_t RIVALS = 3, PLACES = 4;
constexpr int FREE_CITY = 1; // the city that nobody holds at first

double wallClock()
{
	return the<WallClock>().now();
}

int phaseByTheHour()
{
	constexpr int FINAL_AT = 30, PREPARES_AT = 25; // minutes after the hour
	const std::tm date = the<Days>().date();
	const int begin = table<Registry>().get("guildbattle.begin_hour", 0),
			  end = table<Registry>().get("guildbattle.end_hour", 0);
	if(date.tm_hour >= end)
		return FINAL_END;
	if(date.tm_hour < begin)
		return INIT;
	return date.tm_min >= FINAL_AT ? FINAL : date.tm_min >= PREPARES_AT ? FINAL_PREPARE : QUALIFY;
}

int cityOfTheDay()
{
	for(auto &[level, row] : table<GuildBattleCfg>().all())
		if(row.open_day == the<Days>().date().tm_wday)
			return level;
	return 0;
}

std::vector<Item> itemsOf(const std::vector<std::shared_ptr<Guild>> &guilds)
{
	std::vector<Item> items;
	for(auto &guild : guilds)
		items.push_back({0, guild->id, guild->name, guild->power()});
	std::ranges::stable_sort(items, std::greater(), &Item::guild_power);
	for(size_t i = 0; i < items.size(); i++)
		items[i].rank = i + 1;
	return items;
}
}

// The battle's state is stored with the first guild member.
GuildWar &GuildWar::of(GameServer &server)
{
	auto &all = guilds(server);
	auto &war = server.rolesOf(Guild::ACCOUNT).front()->its<std::shared_ptr<GuildWar>>();
	if(war)
		return *war;
	war.reset(new GuildWar(server));
	for(auto &[level, row] : table<GuildBattleCfg>().all()) {
		war->history[level] = itemsOf({all.begin(), all.begin() + std::min(all.size(), RIVALS)});
		if(level != FREE_CITY) {
			war->owners[level] = all[level % all.size()];
			war->owners[level]->battleWelfare = rewardsOf(row.welfare, 0);
		}
	}
	war->beginDay(cityOfTheDay());
	while(war->now < phaseByTheHour())
		war->enter(war->now + 1);
	return *war;
}

void GuildWar::goOn()
{
	// Seconds: the shortest time in each phase, and between two points of the bots.
	constexpr double LEAST[] = {20, 100, 12, 150, 20}, MEANWHILE = 3;
	constexpr int POINTS = 10;
	if(now == FINAL && wallClock() >= scoredAt + MEANWHILE) { // bots score as well
		scoredAt = wallClock();
		defenders += POINTS;
		attackers += POINTS;
	}
	if(fights > 0 || wallClock() < since + LEAST[now])
		return;
	const bool newDay = day != the<Days>().today();
	if(level && now < FINAL_END && (newDay || now < phaseByTheHour()))
		enter(now + 1);
	else if(newDay)
		beginDay(cityOfTheDay());
}

// Some guilds led by bots apply for each city.
void GuildWar::beginDay(int city)
{
	level = city;
	day = the<Days>().today();
	wants.clear();
	tries.clear();
	points.clear();
	defenders = attackers = 0;
	for(auto &guild : guilds(*server))
		if(level && wants.size() < RIVALS && guild->level >= SMALLEST && guild != owner() &&
		   !isPlayed(*guild->chief().player))
			wants.push_back(guild);
	enter(INIT);
}

void GuildWar::enter(int phase)
{
	now = phase;
	since = wallClock();
	std::erase_if(wants, [](auto &guild) { return guild->members.empty(); });
	if(phase == FINAL_PREPARE) {
		std::ranges::stable_sort(wants, std::greater(), [this](auto &guild) { return tries[guild->id].hurt; });
		wants.resize(std::min(wants.size(), PLACES - (owner() ? 1 : 0)));
	} else if(phase == FINAL_END && level)
		award();
	server->pushAll(state());
}

const GuildBattleCityRow *GuildWar::row() const
{
	return table<GuildBattleCfg>().get_conf(level);
}

std::shared_ptr<Guild> GuildWar::owner(int ofCity) const
{
	const auto it = owners.find(ofCity);
	// A guild without members was dissolved.
	return it == owners.end() || !it->second || it->second->members.empty() ? nullptr : it->second;
}

bool GuildWar::attacks(const std::shared_ptr<Guild> &guild) const
{
	return std::ranges::count(wants, guild) > 0;
}

SCMD40223 GuildWar::state() const
{
	SCMD40223 told{
		.battle_state = uint8_t(now), .is_open = level > 0, .open_remain_time = level ? 0 : int(the<Days>().until(0))};
	const auto &cities = table<GuildBattleCfg>().all(); // none in tests without the game's tables
	if(const auto guild = owner(cities.empty() ? 0 : cities.rbegin()->first)) {
		constexpr int CAREER = 10; // the pictures are named by career and gender
		const auto &chief = guild->chief().player->role.ga;
		told.top_city_owner_career_gender = chief.career * CAREER + chief.gender;
		told.top_city_owner_guild_name = guild->name;
	}
	return told;
}

int GuildWar::price() const
{
	constexpr int EACH = 1000;
	return EACH * level;
}

uint8_t GuildWar::apply(Player &player)
{
	const auto guild = Guild::of(player);
	if(now != INIT || !level || !guild)
		return TOO_LATE;
	if(guild == owner())
		return HOLDS_IT;
	if(attacks(guild))
		return APPLIED;
	if(guild->level < SMALLEST)
		return TOO_SMALL;
	if(guild->wealth < price())
		return NO_WEALTH;
	guild->wealth -= price();
	wants.push_back(guild);
	return 0;
}

std::vector<Item> GuildWar::listFor(int ofCity) const
{
	if(ofCity == level && now < FINAL_END)
		return itemsOf(wants);
	const auto it = history.find(ofCity);
	return it == history.end() ? std::vector<Item>() : it->second;
}

// Stores a guild's result, and gives fixed results to guilds led by bots, for comparison.
void GuildWar::noteTry(const std::shared_ptr<Guild> &guild, Try its, int64_t guardsLife)
{
	constexpr struct {
		int percent, seconds;
	} OTHERS[] = {{84, 62}, {61, 75}, {43, -1}};
	auto &best = tries[guild->id];
	if(its.hurt >= best.hurt)
		best = its;
	int place = 0;
	for(auto &other : wants)
		if(!other->members.empty() && !isPlayed(*other->chief().player) && other != guild &&
		   place < std::ssize(OTHERS)) {
			const auto &how = OTHERS[place++];
			tries[other->id] = {int(guardsLife * how.percent / 100), how.seconds};
		}
}

SCMD40204 GuildWar::ranking() const
{
	SCMD40204 told;
	for(auto &guild : wants)
		if(const auto its = tries.find(guild->id); its != tries.end())
			told.rank_list.push_back({.guild_id = guild->id,
									  .guild_name = guild->name,
									  .total_hurt = its->second.hurt,
									  .duration = its->second.seconds});
	std::ranges::stable_sort(told.rank_list, std::greater(), &DATA_GUILD_BATTLE_QUALIFY_GUILD_RANK::total_hurt);
	for(size_t i = 0; i < told.rank_list.size(); i++)
		told.rank_list[i].rank = i + 1;
	return told;
}

void GuildWar::score(const std::shared_ptr<Guild> &guild, int gained)
{
	(guild == owner() ? defenders : attackers) += gained;
	points[guild->id] += gained;
}

// If the attackers have more points, or nobody holds the city, the best attacking guild gets it. Otherwise it stays
// with its owner.
void GuildWar::award()
{
	const auto before = owner();
	const bool falls = (attackers > defenders || !before) && !wants.empty();
	history[level] = itemsOf(wants);
	const auto best = std::ranges::max_element(wants, {}, [this](auto &guild) { return points[guild->id]; });
	const auto after = falls ? *best : before;
	if(before)
		before->battleWelfare.clear();
	owners[level] = after;
	if(after)
		after->battleWelfare = rewardsOf(row()->welfare, 0);
	for(auto &player : server->players()) {
		const auto guild = Guild::of(*player);
		if(!guild || (guild != before && !attacks(guild)))
			continue;
		const bool won = (guild == before) != falls;
		const int career = player->role.ga.career;
		give(*player, rewardsOf(won ? row()->final_winner_rewards : row()->final_loser_rewards, career));
		if(won && postOf(*player) == GUILD_POSITION::CHIEF)
			give(*player, rewardsOf(row()->chief_extra_welfare, career));
		player->push(SCMD40211{int16_t(defenders), attackers});
	}
}

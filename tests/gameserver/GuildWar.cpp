#include "gameserver/GuildWar.h"
#include "config/Registry.h"
#include "config/tables/GuildBattleCfg.h"
#include "core/Enums.h"
#include "gameserver/Progress.h"

namespace {
using namespace GUILD_BATTLE_STATE;
using Item = DATA_GUILD_BATTLE_GUILD_ITEM;

enum Refusal : uint8_t { NO_WEALTH = 1, TOO_LATE, APPLIED, TOO_SMALL, HOLDS_IT };
constexpr int MIN_GUILD_LEVEL_TO_APPLY = 3;
constexpr size_t MAX_BOT_GUILDS = 3, MAX_GUILDS_IN_FINAL = 4;
constexpr int FREE_CITY = 1; // the city that nobody holds at first

double wallClock()
{
	return the<WallClock>().now();
}

int scheduledWarPhase()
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

std::vector<Item> makeGuildItems(const std::vector<std::shared_ptr<Guild>> &guilds)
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
	auto &war = server.rolesInAccount(Guild::ACCOUNT).front()->data<std::shared_ptr<GuildWar>>();
	if(war)
		return *war;
	war.reset(new GuildWar(server));
	for(auto &[level, row] : table<GuildBattleCfg>().all()) {
		war->history[level] = makeGuildItems({all.begin(), all.begin() + std::min(all.size(), MAX_BOT_GUILDS)});
		if(level != FREE_CITY) {
			war->owners[level] = all[level % all.size()];
			war->owners[level]->battleWelfare = rewardsForCareer(row.welfare, 0);
		}
	}
	war->startDay(cityOfTheDay());
	while(war->currentPhase < scheduledWarPhase())
		war->enterPhase(war->currentPhase + 1);
	return *war;
}

void GuildWar::update()
{
	// LEAST: the shortest length of each phase. MEANWHILE: the interval at which bots score. Both in seconds.
	constexpr double LEAST[] = {20, 100, 12, 150, 20}, MEANWHILE = 3;
	constexpr int POINTS = 10;
	if(currentPhase == FINAL && wallClock() >= botsScoredAt + MEANWHILE) {
		botsScoredAt = wallClock();
		defenderPoints += POINTS;
		attackerPoints += POINTS;
	}
	if(runningFights > 0 || wallClock() < phaseStart + LEAST[currentPhase])
		return;
	const bool newDay = day != the<Days>().dayNumber();
	if(currentCity && currentPhase < FINAL_END && (newDay || currentPhase < scheduledWarPhase()))
		enterPhase(currentPhase + 1);
	else if(newDay)
		startDay(cityOfTheDay());
}

// If there is a battle on this day, some guilds led by bots apply for the city at once.
void GuildWar::startDay(int cityId)
{
	currentCity = cityId;
	day = the<Days>().dayNumber();
	applicants.clear();
	qualifyingResults.clear();
	finalPoints.clear();
	defenderPoints = attackerPoints = 0;
	for(auto &guild : guilds(*server))
		if(currentCity && applicants.size() < MAX_BOT_GUILDS && guild->level >= MIN_GUILD_LEVEL_TO_APPLY &&
		   guild != owner() && !isHuman(*guild->chief().player))
			applicants.push_back(guild);
	enterPhase(INIT);
}

void GuildWar::enterPhase(int phase)
{
	currentPhase = phase;
	phaseStart = wallClock();
	std::erase_if(applicants, [](auto &guild) { return guild->members.empty(); });
	if(phase == FINAL_PREPARE) {
		std::ranges::stable_sort(applicants, std::greater(),
								 [this](auto &guild) { return qualifyingResults[guild->id].damage; });
		applicants.resize(std::min(applicants.size(), MAX_GUILDS_IN_FINAL - (owner() ? 1 : 0)));
	} else if(phase == FINAL_END && currentCity)
		awardCity();
	server->pushAll(makeStateMessage());
}

const GuildBattleCityRow *GuildWar::cityRow() const
{
	return table<GuildBattleCfg>().get_conf(currentCity);
}

std::shared_ptr<Guild> GuildWar::owner(int cityId) const
{
	const auto it = owners.find(cityId);
	// A guild without members was dissolved.
	return it == owners.end() || !it->second || it->second->members.empty() ? nullptr : it->second;
}

bool GuildWar::mayAttack(const std::shared_ptr<Guild> &guild) const
{
	return std::ranges::count(applicants, guild) > 0;
}

GuildBattleState GuildWar::makeStateMessage() const
{
	GuildBattleState message{.battle_state = uint8_t(currentPhase),
							 .is_open = currentCity > 0,
							 .open_remain_time = currentCity ? 0 : int(the<Days>().realSecondsUntil(0))};
	const auto &cities = table<GuildBattleCfg>().all(); // none in tests without the game's tables
	if(const auto guild = owner(cities.empty() ? 0 : cities.rbegin()->first)) {
		constexpr int CAREER = 10; // the pictures are named by career and gender
		const auto &chief = guild->chief().player->role.ga;
		message.top_city_owner_career_gender = chief.career * CAREER + chief.gender;
		message.top_city_owner_guild_name = guild->name;
	}
	return message;
}

int GuildWar::applicationPrice() const
{
	constexpr int EACH = 1000;
	return EACH * currentCity;
}

uint8_t GuildWar::applyForCity(Player &player)
{
	const auto guild = Guild::of(player);
	if(currentPhase != INIT || !currentCity || !guild)
		return TOO_LATE;
	if(guild == owner())
		return HOLDS_IT;
	if(mayAttack(guild))
		return APPLIED;
	if(guild->level < MIN_GUILD_LEVEL_TO_APPLY)
		return TOO_SMALL;
	if(guild->wealth < applicationPrice())
		return NO_WEALTH;
	guild->wealth -= applicationPrice();
	applicants.push_back(guild);
	return 0;
}

std::vector<Item> GuildWar::listGuildsForCity(int cityId) const
{
	if(cityId == currentCity && currentPhase < FINAL_END)
		return makeGuildItems(applicants);
	const auto it = history.find(cityId);
	return it == history.end() ? std::vector<Item>() : it->second;
}

// Stores a guild's result, and gives fixed results to guilds led by bots, for comparison.
void GuildWar::addQualifyingResult(const std::shared_ptr<Guild> &guild, QualifyingResult result, int64_t guardLife)
{
	constexpr struct {
		int percent, seconds;
	} BOT_RESULTS[] = {{84, 62}, {61, 75}, {43, -1}};
	auto &best = qualifyingResults[guild->id];
	if(result.damage >= best.damage)
		best = result;
	int place = 0;
	for(auto &other : applicants)
		if(!other->members.empty() && !isHuman(*other->chief().player) && other != guild &&
		   place < std::ssize(BOT_RESULTS)) {
			const auto &fixedResult = BOT_RESULTS[place++];
			qualifyingResults[other->id] = {int(guardLife * fixedResult.percent / 100), fixedResult.seconds};
		}
}

GuildQualifyingResult GuildWar::makeQualifyingRanking() const
{
	GuildQualifyingResult message;
	for(auto &guild : applicants)
		if(const auto result = qualifyingResults.find(guild->id); result != qualifyingResults.end())
			message.rank_list.push_back({.guild_id = guild->id,
										 .guild_name = guild->name,
										 .total_hurt = result->second.damage,
										 .duration = result->second.seconds});
	std::ranges::stable_sort(message.rank_list, std::greater(), &DATA_GUILD_BATTLE_QUALIFY_GUILD_RANK::total_hurt);
	for(size_t i = 0; i < message.rank_list.size(); i++)
		message.rank_list[i].rank = i + 1;
	return message;
}

void GuildWar::addFinalPoints(const std::shared_ptr<Guild> &guild, int gained)
{
	(guild == owner() ? defenderPoints : attackerPoints) += gained;
	finalPoints[guild->id] += gained;
}

// If the attackers have more points, or nobody holds the city, the best attacking guild gets it. Otherwise it stays
// with its owner.
void GuildWar::awardCity()
{
	const auto oldOwner = owner();
	const bool isConquered = (attackerPoints > defenderPoints || !oldOwner) && !applicants.empty();
	history[currentCity] = makeGuildItems(applicants);
	const auto best = std::ranges::max_element(applicants, {}, [this](auto &guild) { return finalPoints[guild->id]; });
	const auto newOwner = isConquered ? *best : oldOwner;
	if(oldOwner)
		oldOwner->battleWelfare.clear();
	owners[currentCity] = newOwner;
	if(newOwner)
		newOwner->battleWelfare = rewardsForCareer(cityRow()->welfare, 0);
	for(auto &player : server->onlinePlayers()) {
		const auto guild = Guild::of(*player);
		if(!guild || (guild != oldOwner && !mayAttack(guild)))
			continue;
		const bool won = (guild == oldOwner) != isConquered;
		const int career = player->role.ga.career;
		giveRewards(*player,
					rewardsForCareer(won ? cityRow()->final_winner_rewards : cityRow()->final_loser_rewards, career));
		if(won && guildPost(*player) == GUILD_POSITION::CHIEF)
			giveRewards(*player, rewardsForCareer(cityRow()->chief_extra_welfare, career));
		player->push(GuildBattleResult{int16_t(defenderPoints), attackerPoints});
	}
}

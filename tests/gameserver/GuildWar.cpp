#include "gameserver/GuildWar.h"
#include "config/Registry.h"
#include "config/tables/GuildBattleCfg.h"
#include "core/Enums.h"
#include "gameserver/Kept.h"
#include "gameserver/Progress.h"

namespace {
using namespace GUILD_BATTLE_STATE;
using Item = DATA_GUILD_BATTLE_GUILD_ITEM;

constexpr int MIN_GUILD_LEVEL_TO_APPLY = 3;
constexpr size_t MAX_BOT_GUILDS = 3, MAX_GUILDS_IN_FINAL = 4;
constexpr int FREE_CITY = 1; // the city that nobody holds at first

// The names of the guilds that held the cities when the server was closed, and of those that had applied for the battle
// of that day. Every player has a copy.
struct SavedWar {
	std::map<int, std::string> ownerByCity;
	std::vector<std::string> applicants;
	int day = 0;
};

// The battle's state is stored with the first guild member. Null if there isn't any yet.
std::shared_ptr<GuildWar> findWar(GameServer &server)
{
	const auto &members = server.rolesInAccount(Guild::ACCOUNT);
	return members.empty() ? nullptr : members.front()->data<std::shared_ptr<GuildWar>>();
}

const Kept keptWar("cityOwners", [](Player &player, Archive &archive) {
	auto &saved = player.data<SavedWar>();
	if(const auto war = findWar(player.server))
		saved = {war->ownerNames(), war->applicantNames(), war->battleDay()};
	archive(saved.ownerByCity, saved.applicants, saved.day);
});

SavedWar findSavedWar(GameServer &server)
{
	for(auto &[account, roles] : server.rolesByAccount())
		for(auto &player : roles)
			if(const auto &saved = player->data<SavedWar>(); !saved.ownerByCity.empty())
				return saved;
	return {};
}

int scheduledWarPhase()
{
	constexpr int FINAL_PREPARE_MINUTE = 25, FINAL_MINUTE = 30;
	const std::tm date = the<Days>().date();
	const int beginHour = table<Registry>().get("guildbattle.begin_hour", 0);
	const int endHour = table<Registry>().get("guildbattle.end_hour", 0);
	if(date.tm_hour >= endHour)
		return FINAL_END;
	if(date.tm_hour < beginHour)
		return INIT;
	if(date.tm_min >= FINAL_MINUTE)
		return FINAL;
	if(date.tm_min >= FINAL_PREPARE_MINUTE)
		return FINAL_PREPARE;
	return QUALIFY;
}

int cityOfTheDay() // 0 if there is no battle today
{
	for(auto &[cityId, row] : table<GuildBattleCfg>().all())
		if(row.open_day == the<Days>().date().tm_wday)
			return cityId;
	return 0;
}

std::vector<Item> makeGuildItems(const std::vector<std::shared_ptr<Guild>> &guilds) // the most powerful first
{
	std::vector<Item> items;
	for(auto &guild : guilds)
		items.push_back({0, guild->id, guild->name, guild->power()});
	std::ranges::stable_sort(items, std::greater(), &Item::guild_power);
	for(size_t i = 0; i < items.size(); i++)
		items[i].rank = i + 1;
	return items;
}

bool isLedByBot(Guild &guild)
{
	return !guild.members.empty() && !isHuman(*guild.chief().player);
}
}

GuildWar &GuildWar::of(GameServer &server)
{
	if(const auto war = findWar(server))
		return *war;

	auto &allGuilds = guilds(server);
	auto &war = server.rolesInAccount(Guild::ACCOUNT).front()->data<std::shared_ptr<GuildWar>>();
	war.reset(new GuildWar(server));
	const size_t pastFighterCount = std::min(allGuilds.size(), MAX_BOT_GUILDS);
	for(auto &[cityId, row] : table<GuildBattleCfg>().all())
		war->history[cityId] = makeGuildItems({allGuilds.begin(), allGuilds.begin() + pastFighterCount});
	war->assignCities();

	war->startDay(cityOfTheDay());
	war->restoreApplicants();
	const int phase = scheduledWarPhase();
	if(phase == FINAL_END)
		war->currentPhase = FINAL_END; // today's battle took place before the server started, so nobody wins anything
	while(war->currentPhase < phase)
		war->enterPhase(war->currentPhase + 1);
	return *war;
}

// The cities belong to the guilds that held them when the server was closed.
void GuildWar::assignCities()
{
	const auto &allGuilds = guilds(*server);
	auto ownerNames = findSavedWar(*server).ownerByCity;
	if(ownerNames.empty()) // the server runs for the first time
		for(auto &[cityId, row] : table<GuildBattleCfg>().all())
			if(cityId != FREE_CITY)
				ownerNames[cityId] = allGuilds[cityId % allGuilds.size()]->name;

	for(auto &[cityId, guildName] : ownerNames) {
		const auto owner = std::ranges::find(allGuilds, guildName, &Guild::name);
		const GuildBattleCityRow *row = table<GuildBattleCfg>().get_conf(cityId);
		if(owner == allGuilds.end() || !row)
			continue;
		owners[cityId] = *owner;
		(*owner)->battleWelfare = rewardsForCareer(row->welfare, 0);
	}
}

std::map<int, std::string> GuildWar::ownerNames() const
{
	std::map<int, std::string> names;
	for(auto &[cityId, guild] : owners)
		if(owner(cityId))
			names[cityId] = guild->name;
	return names;
}

// The guilds have paid for their applications, so these stay valid if the server restarts on the same day.
void GuildWar::restoreApplicants()
{
	const SavedWar saved = findSavedWar(*server);
	if(!currentCity || saved.day != day)
		return;

	applicants.clear(); // the saved names include the guilds of bots
	const auto &allGuilds = guilds(*server);
	for(auto &name : saved.applicants) {
		const auto guild = std::ranges::find(allGuilds, name, &Guild::name);
		if(guild != allGuilds.end())
			applicants.push_back(*guild);
	}
}

std::vector<std::string> GuildWar::applicantNames() const
{
	std::vector<std::string> names;
	for(auto &guild : rankApplicants())
		names.push_back(guild->name);
	return names;
}

// ---------------------------------------------------------------- the phases of a day

void GuildWar::update()
{
	constexpr double MIN_PHASE_SECONDS[] = {20, 100, 12, 150, 20}; // by phase
	constexpr double SECONDS_BETWEEN_BOT_POINTS = 3;
	constexpr int BOT_POINTS = 10; // for each camp

	if(currentPhase == FINAL && now() >= botsScoredAt + SECONDS_BETWEEN_BOT_POINTS) {
		botsScoredAt = now();
		defenderPoints += BOT_POINTS;
		attackerPoints += BOT_POINTS;
	}

	if(runningFights > 0 || now() < phaseStart + MIN_PHASE_SECONDS[currentPhase])
		return;
	const bool isNewDay = day != the<Days>().dayNumber();
	const bool isBattleUnfinished = currentCity && currentPhase < FINAL_END;
	if(isBattleUnfinished && (isNewDay || currentPhase < scheduledWarPhase()))
		enterPhase(currentPhase + 1);
	else if(isNewDay)
		startDay(cityOfTheDay());
}

void GuildWar::startDay(int cityId)
{
	currentCity = cityId;
	day = the<Days>().dayNumber();
	applicants.clear();
	qualifyingResults.clear();
	finalPoints.clear();
	defenderPoints = attackerPoints = 0;
	if(currentCity)
		letBotsApply();
	enterPhase(INIT);
}

void GuildWar::letBotsApply()
{
	for(auto &guild : guilds(*server)) {
		if(applicants.size() == MAX_BOT_GUILDS)
			return;
		if(guild->level >= MIN_GUILD_LEVEL_TO_APPLY && guild != owner() && isLedByBot(*guild))
			applicants.push_back(guild);
	}
}

void GuildWar::enterPhase(int phase)
{
	currentPhase = phase;
	phaseStart = now();
	std::erase_if(applicants, [](auto &guild) { return guild->members.empty(); }); // these guilds were disbanded

	if(phase == FINAL_PREPARE) {
		// Only the best guilds may attack in the final.
		applicants = rankApplicants();
		const size_t maxAttackers = owner() ? MAX_GUILDS_IN_FINAL - 1 : MAX_GUILDS_IN_FINAL;
		applicants.resize(std::min(applicants.size(), maxAttackers));
	} else if(phase == FINAL_END && currentCity)
		awardCity();
	server->pushAll(makeStateMessage());
}

GuildBattleState GuildWar::makeStateMessage() const
{
	GuildBattleState message{.battle_state = uint8_t(currentPhase),
							 .is_open = currentCity > 0,
							 .open_remain_time = currentCity ? 0 : int(the<Days>().realSecondsUntil(0))};

	const auto &cities = table<GuildBattleCfg>().all(); // none in tests without the game's tables
	const int topCity = cities.empty() ? 0 : cities.rbegin()->first;
	if(const auto topOwner = owner(topCity)) {
		constexpr int CAREER_FACTOR = 10; // the pictures are named by career and gender
		const auto &chief = topOwner->chief().player->role.ga;
		message.top_city_owner_career_gender = chief.career * CAREER_FACTOR + chief.gender;
		message.top_city_owner_guild_name = topOwner->name;
	}
	return message;
}

// ---------------------------------------------------------------- owners and applicants

const GuildBattleCityRow *GuildWar::cityRow() const
{
	return table<GuildBattleCfg>().get_conf(currentCity);
}

std::shared_ptr<Guild> GuildWar::owner(int cityId) const
{
	const auto it = owners.find(cityId);
	if(it == owners.end() || !it->second)
		return nullptr;
	const bool isDisbanded = it->second->members.empty();
	return isDisbanded ? nullptr : it->second;
}

bool GuildWar::mayAttack(const std::shared_ptr<Guild> &guild) const
{
	return std::ranges::count(applicants, guild) > 0;
}

int GuildWar::applicationPrice() const
{
	constexpr int PRICE_PER_CITY_LEVEL = 1000;
	return PRICE_PER_CITY_LEVEL * currentCity;
}

uint8_t GuildWar::applyForCity(Player &player)
{
	enum Refusal : uint8_t { WEALTH_TOO_LOW = 1, NOT_OPEN, ALREADY_APPLIED, GUILD_LEVEL_TOO_LOW, IS_OWNER };
	const auto guild = Guild::of(player);
	if(currentPhase != INIT || !currentCity || !guild)
		return NOT_OPEN;
	if(guild == owner())
		return IS_OWNER;
	if(mayAttack(guild))
		return ALREADY_APPLIED;
	if(guild->level < MIN_GUILD_LEVEL_TO_APPLY)
		return GUILD_LEVEL_TOO_LOW;
	if(guild->wealth < applicationPrice())
		return WEALTH_TOO_LOW;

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

// ---------------------------------------------------------------- the qualifying fights

// Stores a guild's result, and gives fixed results to guilds led by bots, for comparison.
void GuildWar::addQualifyingResult(const std::shared_ptr<Guild> &guild, QualifyingResult result, int64_t guardLife)
{
	constexpr struct {
		int percent, seconds; // percent: damage, as a part of the guard's life
	} BOT_RESULTS[] = {{84, 62}, {61, 75}, {43, -1}};

	auto &bestResult = qualifyingResults[guild->id];
	if(result.damage >= bestResult.damage)
		bestResult = result;

	int botGuildCount = 0;
	for(auto &applicant : applicants) {
		if(botGuildCount == std::ssize(BOT_RESULTS))
			return;
		if(applicant == guild || !isLedByBot(*applicant))
			continue;
		const auto &botResult = BOT_RESULTS[botGuildCount];
		qualifyingResults[applicant->id] = {int(guardLife * botResult.percent / 100), botResult.seconds};
		botGuildCount++;
	}
}

std::vector<std::shared_ptr<Guild>> GuildWar::rankApplicants() const
{
	auto ranking = applicants;
	std::ranges::stable_sort(ranking, std::greater(), [this](auto &guild) {
		const auto result = qualifyingResults.find(guild->id);
		return result == qualifyingResults.end() ? 0 : result->second.damage;
	});
	return ranking;
}

GuildQualifyingResult GuildWar::makeQualifyingRanking() const
{
	GuildQualifyingResult message;
	auto &ranking = message.rank_list;
	for(auto &guild : applicants)
		if(const auto result = qualifyingResults.find(guild->id); result != qualifyingResults.end())
			ranking.push_back({.guild_id = guild->id,
							   .guild_name = guild->name,
							   .total_hurt = result->second.damage,
							   .duration = result->second.seconds});

	std::ranges::stable_sort(ranking, std::greater(), &DATA_GUILD_BATTLE_QUALIFY_GUILD_RANK::total_hurt);
	for(size_t i = 0; i < ranking.size(); i++)
		ranking[i].rank = i + 1;
	return message;
}

// ---------------------------------------------------------------- the final

void GuildWar::addFinalPoints(const std::shared_ptr<Guild> &guild, int points)
{
	if(guild == owner())
		defenderPoints += points;
	else
		attackerPoints += points;
	finalPoints[guild->id] += points;
}

// If the attackers have more points, or nobody holds the city, the best attacking guild gets it. Otherwise it stays
// with its owner.
void GuildWar::awardCity()
{
	const auto oldOwner = owner();
	const bool isConquered = (attackerPoints > defenderPoints || !oldOwner) && !applicants.empty();
	history[currentCity] = makeGuildItems(applicants);

	auto newOwner = oldOwner;
	if(isConquered)
		newOwner = *std::ranges::max_element(applicants, {}, [this](auto &guild) { return finalPoints[guild->id]; });
	if(oldOwner)
		oldOwner->battleWelfare.clear();
	owners[currentCity] = newOwner;
	if(newOwner)
		newOwner->battleWelfare = rewardsForCareer(cityRow()->welfare, 0);

	rewardParticipants(oldOwner, isConquered);
}

void GuildWar::rewardParticipants(const std::shared_ptr<Guild> &oldOwner, bool isConquered)
{
	for(auto &player : server->onlinePlayers()) {
		const auto guild = Guild::of(*player);
		const bool isDefender = guild == oldOwner;
		if(!guild || (!isDefender && !mayAttack(guild)))
			continue;

		const bool hasWon = isDefender != isConquered;
		const int career = player->role.ga.career;
		const auto &rewards = hasWon ? cityRow()->final_winner_rewards : cityRow()->final_loser_rewards;
		giveRewards(*player, rewardsForCareer(rewards, career));
		if(hasWon && guildPost(*player) == GUILD_POSITION::CHIEF)
			giveRewards(*player, rewardsForCareer(cityRow()->chief_extra_welfare, career));
		player->push(GuildBattleResult{int16_t(defenderPoints), attackerPoints});
	}
}

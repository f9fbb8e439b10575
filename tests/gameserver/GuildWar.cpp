#include "gameserver/GuildWar.h"
#include "config/Registry.h"
#include "config/tables/GuildBattleCfg.h"
#include "core/Enums.h"
#include "gameserver/Kept.h"
#include "gameserver/Progress.h"

namespace {
using namespace GUILD_BATTLE_STATE;

constexpr int MIN_GUILD_LEVEL_TO_APPLY = 3;
constexpr size_t MAX_BOT_GUILDS = 3, MAX_GUILDS_IN_FINAL = 4;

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

bool isLedByBot(Guild &guild)
{
	return !guild.members.empty() && !isHuman(*guild.chief().player);
}

// ---------------------------------------------------------------- data that survives a restart

// The battle is stored with the first bot in a guild. Null if there isn't any yet.
std::shared_ptr<GuildWar> findWar(GameServer &server)
{
	const auto &members = server.rolesInAccount(Guild::ACCOUNT);
	return members.empty() ? nullptr : members.front()->data<std::shared_ptr<GuildWar>>();
}

// Only roles are saved, so each role contains a copy of the state.
const Kept keptWar("cityOwners", [](Player &player, Archive &archive) {
	auto &saved = player.data<GuildWar::SavedState>();
	if(const auto war = findWar(player.server))
		saved = war->save();
	archive(saved.ownerByCity, saved.applicants, saved.day);
});

GuildWar::SavedState findSavedState(GameServer &server)
{
	for(auto &[account, roles] : server.rolesByAccount())
		for(auto &player : roles)
			if(const auto &saved = player->data<GuildWar::SavedState>(); !saved.ownerByCity.empty())
				return saved;
	return {};
}
}

GuildWar &GuildWar::of(GameServer &server)
{
	if(const auto war = findWar(server))
		return *war;
	guilds(server); // creates the guilds with their bots
	auto &war = server.rolesInAccount(Guild::ACCOUNT).front()->data<std::shared_ptr<GuildWar>>();
	war.reset(new GuildWar(server, findSavedState(server)));
	return *war;
}

// Continues where the last run of the server ended.
GuildWar::GuildWar(GameServer &server, const SavedState &saved) : server(server), cities(server, saved.ownerByCity)
{
	startDay(cityOfTheDay());
	if(currentCity && saved.day == day)
		restoreApplicants(saved.applicants);

	skipMissedPhases();
}

// Today's battle may have taken place while nobody was online. Then nobody wins anything.
void GuildWar::skipMissedPhases()
{
	const int scheduledPhase = scheduledWarPhase();
	if(scheduledPhase == FINAL_END)
		currentPhase = FINAL_END;
	while(currentPhase < scheduledPhase)
		enterPhase(currentPhase + 1);
}

void GuildWar::onPlayerEntered()
{
	constexpr double MAX_PAUSE_SECONDS = 60; // for example while the only player reconnects
	const bool wasNobodyOnline = now() > updatedAt + MAX_PAUSE_SECONDS;
	if(!wasNobodyOnline)
		return;
	updatedAt = now();
	if(day != the<Days>().dayNumber())
		startDay(cityOfTheDay());
	skipMissedPhases();
}

GuildWar::SavedState GuildWar::save() const
{
	SavedState saved{.ownerByCity = cities.ownerNames(), .day = day};
	for(auto &guild : qualifying.rankGuilds(applicants))
		saved.applicants.push_back(guild->name);
	return saved;
}

// The guilds have paid for their applications, so these stay valid if the server restarts on the same day.
void GuildWar::restoreApplicants(const std::vector<std::string> &guildNames)
{
	applicants.clear(); // the names include the guilds of bots
	const auto &allGuilds = guilds(server);
	for(auto &name : guildNames) {
		const auto guild = std::ranges::find(allGuilds, name, &Guild::name);
		if(guild != allGuilds.end())
			applicants.push_back(*guild);
	}
}

// ---------------------------------------------------------------- the phases of a day

void GuildWar::update()
{
	constexpr double MIN_PHASE_SECONDS[] = {20, 100, 12, 150, 20}; // by phase
	constexpr double SECONDS_BETWEEN_BOT_POINTS = 3;
	constexpr int BOT_POINTS = 10; // for each camp

	updatedAt = now();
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
	qualifying.clear();
	finalPoints.clear();
	defenderPoints = attackerPoints = 0;
	if(currentCity)
		letBotsApply();
	enterPhase(INIT);
}

void GuildWar::letBotsApply()
{
	for(auto &guild : guilds(server)) {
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
		applicants = qualifying.rankGuilds(applicants);
		const size_t maxAttackers = owner() ? MAX_GUILDS_IN_FINAL - 1 : MAX_GUILDS_IN_FINAL;
		applicants.resize(std::min(applicants.size(), maxAttackers));
	} else if(phase == FINAL_END && currentCity)
		awardCity();
	server.pushAll(makeStateMessage());
}

GuildBattleState GuildWar::makeStateMessage() const
{
	GuildBattleState message{.battle_state = uint8_t(currentPhase),
							 .is_open = currentCity > 0,
							 .open_remain_time = currentCity ? 0 : int(the<Days>().realSecondsUntil(0))};

	const auto &cityRows = table<GuildBattleCfg>().all(); // none in tests without the game's tables
	const int topCity = cityRows.empty() ? 0 : cityRows.rbegin()->first;
	if(const auto topOwner = owner(topCity)) {
		constexpr int CAREER_FACTOR = 10; // the pictures are named by career and gender
		const auto &chief = topOwner->chief().player->role.ga;
		message.top_city_owner_career_gender = chief.career * CAREER_FACTOR + chief.gender;
		message.top_city_owner_guild_name = topOwner->name;
	}
	return message;
}

// ---------------------------------------------------------------- the guilds

const GuildBattleCityRow &GuildWar::cityRow() const
{
	return *table<GuildBattleCfg>().get_conf(currentCity);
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

GuildCities::GuildItems GuildWar::listGuildsForCity(int cityId) const
{
	const bool isOpen = cityId == currentCity && currentPhase < FINAL_END;
	return isOpen ? makeGuildItems(applicants) : cities.lastFighters(cityId);
}

// ---------------------------------------------------------------- the fights

// Stores a guild's result, and gives fixed results to guilds led by bots, for comparison.
void GuildWar::addQualifyingResult(const std::shared_ptr<Guild> &guild, GuildQualifying::Result result)
{
	constexpr GuildQualifying::Result BOT_RESULTS[] = {{0.84, 62}, {0.61, 75}, {0.43, -1}};

	qualifying.addResult(guild->id, result);
	int botGuildCount = 0;
	for(auto &applicant : applicants) {
		if(botGuildCount == std::ssize(BOT_RESULTS))
			return;
		if(applicant == guild || !isLedByBot(*applicant))
			continue;
		qualifying.addResult(applicant->id, BOT_RESULTS[botGuildCount]);
		botGuildCount++;
	}
}

void GuildWar::addFinalPoints(const std::shared_ptr<Guild> &guild, int points)
{
	if(guild == owner())
		defenderPoints += points;
	else
		attackerPoints += points;
	finalPoints[guild->id] += points;
}

// ---------------------------------------------------------------- the end of the day

// If the attackers have more points, or nobody holds the city, the best attacking guild gets it. Otherwise it stays
// with its owner.
void GuildWar::awardCity()
{
	const auto oldOwner = owner();
	const bool isConquered = (attackerPoints > defenderPoints || !oldOwner) && !applicants.empty();
	cities.setLastFighters(currentCity, makeGuildItems(applicants));
	if(isConquered) {
		const auto getPoints = [this](auto &guild) { return finalPoints[guild->id]; };
		cities.setOwner(currentCity, *std::ranges::max_element(applicants, {}, getPoints));
	}
	rewardParticipants(oldOwner, isConquered);
}

void GuildWar::rewardParticipants(const std::shared_ptr<Guild> &oldOwner, bool isConquered)
{
	for(auto &player : server.onlinePlayers()) {
		const auto guild = Guild::of(*player);
		const bool isDefender = guild == oldOwner;
		if(!guild || (!isDefender && !mayAttack(guild)))
			continue;

		const bool hasWon = isDefender != isConquered;
		const int career = player->role.ga.career;
		const auto &rewards = hasWon ? cityRow().final_winner_rewards : cityRow().final_loser_rewards;
		giveRewards(*player, rewardsForCareer(rewards, career));
		if(hasWon && guildPost(*player) == GUILD_POSITION::CHIEF)
			giveRewards(*player, rewardsForCareer(cityRow().chief_extra_welfare, career));
		player->push(GuildBattleResult{int16_t(defenderPoints), attackerPoints});
	}
}

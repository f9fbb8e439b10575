/*
 * Answers requests about the cities and lets guild members take part in the battle for the current
 * one. GuildWar knows the phase, the owners and the applicants, and the handlers here ask it what
 * is allowed. In the qualifying phase the members of a guild share a CityGuardFight, whose result
 * goes back to GuildWar; in the final they are queued instead. No list of fights exists: the
 * players in a fight hold it through shared pointers in their data, and their ticks drive it.
 */
#include "config/tables/GuildBattleCfg.h"
#include "core/Enums.h"
#include "gameserver/GuildWar.h"
#include "gameserver/Progress.h"
#include "gameserver/Raid.h"
#include "gameserver/Skills.h"
#include "gameserver/Town.h"

// The battle for a city: a guild applies for it, and earns the right to attack it by a fight with the city's guard.
namespace {
using namespace GUILD_BATTLE_STATE;

constexpr ObjId CITY_GATE{5000006};
constexpr int CITY_GUARD = 42000101; // a monster
constexpr double PREPARE_SECONDS = 12, GUARD_FIGHT_SECONDS = 75, BOT_REVIVAL_SECONDS = 15;
constexpr double GUARD_SURVIVES_SECONDS = 50; // if all members of the team fight without a pause

// A guild's fight with the guard of the city. Members can join it until it ends.
class CityGuardFight : public std::enable_shared_from_this<CityGuardFight> {
public:
	// The guard appears 12 seconds after creation and the fight ends at 87 seconds. endTime is
	// computed from startTime, so startTime has to be declared first.
	CityGuardFight(GameServer &server, std::shared_ptr<Guild> guild)
		: war(GuildWar::of(server).shared_from_this()), guild(std::move(guild)), startTime(now() + PREPARE_SECONDS),
		  endTime(startTime + GUARD_FIGHT_SECONDS), raid(server, CITY_GATE)
	{
		// Must be lowered exactly once for this fight, by endFight or else by the destructor.
		war->runningFights++;
		raid.onBossDefeated = [this] { endFight(); };
		raid.battle->onPlayerLeft = [this](Player &player) { onPlayerLeft(player); };
		// The parameter was moved from, so the member is used.
		for(Player *bot : guildBotsForFights(*this->guild))
			raid.addBot(makeSceneUser(*bot), skillsOf(*bot));
	}
	~CityGuardFight()
	{
		// After endFight the counter has already been lowered.
		if(!raid.isOver())
			war->runningFights--;
	}

	// Players keep their pointer to a finished fight until they leave, so a matching guild isn't
	// enough.
	bool isOpenFor(const std::shared_ptr<Guild> &playersGuild) const { return guild == playersGuild && !raid.isOver(); }

	void addPlayer(Player &player)
	{
		player.push(GuildBattleEntered{.battle_state = QUALIFY,
									   .qualify_boss_instance_id = Raid::BOSS.lower32Bits(),
									   .qualify_boss_hp = raid.bossLife,
									   .qualify_remain_start_time = secondsUntil(startTime),
									   .qualify_remain_end_time = secondsUntil(endTime)});
		raid.addPlayer(player);
		// Needs a fight that is already owned by a shared pointer, so this can't be called from
		// the constructor.
		player.data<std::shared_ptr<CityGuardFight>>() = shared_from_this();
	}

	void update()
	{
		// Several members call this from their ticks, so it must be harmless to repeat it, even
		// after the end.
		if(raid.isOver())
			return;
		if(!raid.isRunning() && now() >= startTime)
			startFight();
		raid.reviveBotsAfter(BOT_REVIVAL_SECONDS);
		if(raid.isRunning())
			raid.sendDamageRanking<GuildQualifyingDamageRanking>();
		// Running out of time still yields a result, based on the damage done so far.
		if(now() >= endTime)
			endFight();
	}

private:
	void startFight()
	{
		constexpr int LOWEST_GUARD_LEVEL = 20, LEVELS_PER_CITY = 4;
		// City 3 has a guard of level 32.
		const int guardLevel = LOWEST_GUARD_LEVEL + LEVELS_PER_CITY * war->city();
		const double teamSize = guildBotsForFights(*guild).size() + 1; // with one player
		raid.startFight({CITY_GUARD, guardLevel, teamSize, GUARD_SURVIVES_SECONDS});
		// Remembered as the full life, by which endFight divides the damage.
		guardLife = raid.bossLife;
	}

	void onPlayerLeft(Player &player)
	{
		raid.defeated.erase(player.id);
		// The player may hold the last reference to this fight, so keep it until the end of this function.
		const auto keepAlive = std::exchange(player.data<std::shared_ptr<CityGuardFight>>(), nullptr);
		// Without players no tick would call update, so the fight has to be ended here for its
		// result to count.
		if(raid.battle->allPlayers().empty())
			endFight();
	}

	void endFight()
	{
		// Victory, timeout and the last player leaving all lead here, but the result may be added
		// only once.
		if(raid.isOver())
			return;
		raid.endFight();
		war->runningFights--;

		int64_t totalDamage = 0;
		for(auto &fighter : raid.damageRanking())
			totalDamage += fighter.hurt;
		const bool hasBegun = guardLife > 0; // all members may leave before the guard appears
		// A damage of 80000 to a guard with 100000 life is a share of 0.8. If the guard never
		// appeared, the share is 0, which also avoids dividing by zero.
		const double damageShare = hasBegun ? double(totalDamage) / guardLife : 0;
		// Negative if all members left during the preparation, so it is limited to 0.
		const int fightSeconds = std::max(0.0, now() - startTime);
		war->addQualifyingResult(guild, {damageShare, fightSeconds});
		raid.battle->pushAll(war->makeQualifyingRanking(guardLife));
	}

	// Held so that the counter still exists when the destructor lowers it.
	const std::shared_ptr<GuildWar> war;
	const std::shared_ptr<Guild> guild;
	const double startTime, endTime; // on the wall clock
	Raid raid;
	int64_t guardLife = 0; // full life of the guard
};

// ---------------------------------------------------------------- requests

void enterCityGuardFight(Player &player)
{
	const auto guild = Guild::of(player);
	for(auto &otherPlayer : player.server.onlinePlayers()) {
		// Empty for players outside such a fight. The copy keeps the fight alive while the player
		// is added.
		const auto fight = otherPlayer->data<std::shared_ptr<CityGuardFight>>();
		if(fight && fight->isOpenFor(guild)) {
			fight->addPlayer(player);
			return;
		}
	}
	// No open fight of this guild was found, so the player starts one. Afterwards the player's
	// data holds the only reference.
	std::make_shared<CityGuardFight>(player.server, guild)->addPlayer(player);
}

void enterCityBattle(Player &player, const EnterGuildBattle &)
{
	enum Refusal : uint8_t { NOT_OPEN = 1, GUILD_NOT_IN_BATTLE };
	auto &war = GuildWar::of(player.server);
	const auto guild = Guild::of(player);
	if(!war.city() || (war.phase() != QUALIFY && war.phase() != FINAL))
		return player.push(GuildBattleEntered{.ret = NOT_OPEN});
	// The owner takes part in the final alone, not in the fights with the guard.
	const bool mayDefend = war.phase() == FINAL && guild == war.owner();
	// The test for a guild is needed although guilds are compared above: a player without one
	// would equal the missing owner of a free city.
	if(!guild || (!war.mayAttack(guild) && !mayDefend))
		return player.push(GuildBattleEntered{.ret = GUILD_NOT_IN_BATTLE});

	if(war.phase() == QUALIFY) {
		enterCityGuardFight(player);
	} else {
		queueForFinal(player);
		player.push(GuildBattleEntered{.battle_state = FINAL});
	}
}

GuildHeroModeEntered becomeCityHero(Player &player, const EnterGuildHeroMode &)
{
	enum Refusal : uint8_t { NOT_OWNER = 2, FINAL_NOT_OPEN, ALREADY_HERO };
	auto &war = GuildWar::of(player.server);
	// Without the first test, players without a guild would pass as owners of a city that nobody
	// owns.
	if(!Guild::of(player) || Guild::of(player) != war.owner())
		return {NOT_OWNER};
	if(war.phase() != FINAL_PREPARE && war.phase() != FINAL)
		return {FINAL_NOT_OPEN};
	// Daily data, so the mode can be entered once a day.
	auto &hero = player.dailyData<CityHero>();
	if(hero.isActive)
		return {ALREADY_HERO};
	hero.isActive = true;
	return {};
}

GuildBattleCities makeCityList(Player &player, const RequestGuildBattleCities &)
{
	const auto &war = GuildWar::of(player.server);
	GuildBattleCities reply{uint8_t(war.city()), int16_t(war.applicationPrice()), {}};
	for(auto &[cityId, row] : table<GuildBattleCfg>().all()) {
		const auto owner = war.owner(cityId);
		reply.city_list.push_back({uint8_t(cityId), uint8_t(row.open_day), owner ? owner->name : ""});
	}
	return reply;
}

GuildBattleCity makeCityInfo(Player &player, const RequestGuildBattleCity &request)
{
	const auto &war = GuildWar::of(player.server);
	const int cityId = request.level;
	// Just the current city has a running phase. For the others the battle is reported as
	// finished.
	GuildBattleCity reply{.level = uint8_t(cityId),
						  .guild_position = uint8_t(guildPost(player)),
						  .battle_state = uint8_t(cityId == war.city() ? war.phase() : FINAL_END),
						  .guild_items = war.listGuildsForCity(cityId)};
	if(const auto owner = war.owner(cityId)) {
		reply.owner_guild_id = owner->id;
		reply.owner_guild_name = owner->name;
		reply.owner_guild_power = owner->power();
	}
	return reply;
}

const Feature guildBattle([](GameServer &server) {
	server.callOnPlayerEntered([](Player &player) {
		auto &war = GuildWar::of(player.server);
		war.onPlayerEntered();
		player.push(war.makeStateMessage());
	});
	server.callOnPlayerTick([](Player &player) {
		GuildWar::of(player.server).update();
		// This copy keeps the fight alive during the update, even if the player leaves it
		// meanwhile.
		if(const auto fight = player.data<std::shared_ptr<CityGuardFight>>())
			fight->update();
	});

	server.answer<RequestGuildBattleCities>(makeCityList);
	server.answer<RequestGuildBattleCity>(makeCityInfo);
	server.answer<RegisterForGuildBattle>([](Player &player, const RegisterForGuildBattle &) {
		auto &war = GuildWar::of(player.server);
		// Must run before the list is made, so that the reply shows the effect of the application.
		const uint8_t refusal = war.applyForCity(player);
		return RegisteredForGuildBattle{refusal, war.listGuildsForCity(war.city())};
	});
	server.answer<EnterGuildBattle>(enterCityBattle);
	server.answer<EnterGuildHeroMode>(becomeCityHero);
});
}

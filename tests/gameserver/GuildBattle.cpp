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

constexpr ObjId OUTSIDE{5000006};
constexpr int GUARD = 42000101;
constexpr double PREPARE_SECONDS = 12, GUARD_FIGHT_SECONDS = 75, GUARD_STRENGTH_SECONDS = 50, REVIVE_AFTER = 15;

enum NoEntry : uint8_t { NOT_NOW = 1, MAY_NOT };
enum NoHero : uint8_t { ONLY_OWNERS = 2, TOO_EARLY, IS_ONE };

class CityGuardFight : public std::enable_shared_from_this<CityGuardFight> {
public:
	CityGuardFight(GameServer &server, std::shared_ptr<Guild> guild)
		: war(GuildWar::of(server).shared_from_this()), guild(std::move(guild)), opensAt(now() + PREPARE_SECONDS),
		  closesAt(opensAt + GUARD_FIGHT_SECONDS), raid(server, OUTSIDE)
	{
		war->runningFights++;
		raid.onBossDefeated = [this] { endFight(); };
		raid.battle->onPlayerLeft = [this](Player &player) {
			raid.defeated.erase(player.id);
			const auto alive = std::exchange(player.data<std::shared_ptr<CityGuardFight>>(), nullptr);
			if(raid.battle->allPlayers().empty())
				endFight();
		};
		for(Player *member : guildBotsForFights(*this->guild))
			raid.addBot(makeSceneUser(*member), skillsOf(*member));
	}
	~CityGuardFight()
	{
		if(!raid.isOver())
			war->runningFights--;
	}

	bool isForGuild(const std::shared_ptr<Guild> &which) const { return guild == which && !raid.isOver(); }
	void addPlayer(Player &player)
	{
		player.push(GuildBattleEntered{.battle_state = QUALIFY,
									   .qualify_boss_instance_id = Raid::BOSS.lower32Bits(),
									   .qualify_boss_hp = raid.bossLife,
									   .qualify_remain_start_time = secondsUntil(opensAt),
									   .qualify_remain_end_time = secondsUntil(closesAt)});
		raid.addPlayer(player);
		player.data<std::shared_ptr<CityGuardFight>>() = shared_from_this();
	}

	void update()
	{
		// The guard is made for heroes of level HERO + STEP * the city's number.
		constexpr int HERO = 20, STEP = 4;
		if(raid.isOver())
			return;
		if(!raid.isRunning() && now() >= opensAt) {
			raid.startFight(
				{GUARD, HERO + STEP * war->city(), guildBotsForFights(*guild).size() + 1.0, GUARD_STRENGTH_SECONDS});
			guardLife = raid.bossLife;
		}
		for(auto &[who, since] : std::map(raid.defeated))
			if(!raid.playerInFight(who) && now() >= since + REVIVE_AFTER)
				raid.revive(who);
		if(raid.isRunning())
			raid.sendDamageRanking<GuildQualifyingDamageRanking>();
		if(now() >= closesAt)
			endFight();
	}

private:
	void endFight()
	{
		if(raid.isOver())
			return;
		raid.endFight();
		war->runningFights--;
		int64_t hurt = 0;
		for(auto &it : raid.damageRanking())
			hurt += it.hurt;
		war->addQualifyingResult(guild, {int(hurt), int(std::max(0.0, now() - opensAt))}, guardLife);
		raid.battle->pushAll(war->makeQualifyingRanking());
	}

	const std::shared_ptr<GuildWar> war;
	const std::shared_ptr<Guild> guild;
	const double opensAt, closesAt; // on the wall clock
	Raid raid;
	int64_t guardLife = 0; // full life of the guard
};

void enterCityGuardFight(Player &player)
{
	const auto guild = Guild::of(player);
	for(auto &other : player.server.onlinePlayers())
		if(const auto trial = other->data<std::shared_ptr<CityGuardFight>>(); trial && trial->isForGuild(guild))
			return trial->addPlayer(player);
	std::make_shared<CityGuardFight>(player.server, guild)->addPlayer(player);
}

void enterCityBattle(Player &player)
{
	auto &war = GuildWar::of(player.server);
	const auto guild = Guild::of(player);
	const bool mayFight = guild && (war.mayAttack(guild) || (war.phase() == FINAL && guild == war.owner()));
	if(!war.city() || (war.phase() != QUALIFY && war.phase() != FINAL))
		return player.push(GuildBattleEntered{.ret = NOT_NOW});
	if(!mayFight)
		return player.push(GuildBattleEntered{.ret = MAY_NOT});
	if(war.phase() == QUALIFY)
		return enterCityGuardFight(player);
	queueForFinal(player);
	player.push(GuildBattleEntered{.battle_state = FINAL});
}

uint8_t becomeCityHero(Player &player)
{
	auto &war = GuildWar::of(player.server);
	if(!Guild::of(player) || Guild::of(player) != war.owner())
		return ONLY_OWNERS;
	if(war.phase() != FINAL_PREPARE && war.phase() != FINAL)
		return TOO_EARLY;
	auto &hero = player.dailyData<CityHero>();
	return std::exchange(hero.isActive, true) ? IS_ONE : 0;
}

GuildBattleCity makeCityInfo(Player &player, int level)
{
	const auto &war = GuildWar::of(player.server);
	GuildBattleCity info{.level = uint8_t(level),
						 .guild_position = uint8_t(guildPost(player)),
						 .battle_state = uint8_t(level == war.city() ? war.phase() : FINAL_END),
						 .guild_items = war.listGuildsForCity(level)};
	if(const auto owner = war.owner(level)) {
		info.owner_guild_id = owner->id;
		info.owner_guild_name = owner->name;
		info.owner_guild_power = owner->power();
	}
	return info;
}

const Feature guildBattle([](GameServer &server) {
	server.callOnPlayerEntered([](Player &player) { player.push(GuildWar::of(player.server).makeStateMessage()); });
	server.callOnPlayerTick([](Player &player) {
		GuildWar::of(player.server).update();
		if(const auto trial = player.data<std::shared_ptr<CityGuardFight>>())
			trial->update();
	});
	server.answer<RegisterForGuildBattle>([](Player &player, const RegisterForGuildBattle &) {
		auto &war = GuildWar::of(player.server);
		const uint8_t ret = war.applyForCity(player);
		return RegisteredForGuildBattle{ret, war.listGuildsForCity(war.city())};
	});
	server.answer<EnterGuildBattle>([](Player &player, const EnterGuildBattle &) { enterCityBattle(player); });
	server.answer<EnterGuildHeroMode>(
		[](Player &player, const EnterGuildHeroMode &) { return GuildHeroModeEntered{becomeCityHero(player)}; });
	server.answer<RequestGuildBattleCities>([](Player &player, const RequestGuildBattleCities &) {
		const auto &war = GuildWar::of(player.server);
		GuildBattleCities cities{uint8_t(war.city()), int16_t(war.applicationPrice()), {}};
		for(auto &[level, row] : table<GuildBattleCfg>().all()) {
			const auto owner = war.owner(level);
			cities.city_list.push_back({uint8_t(level), uint8_t(row.open_day), owner ? owner->name : ""});
		}
		return cities;
	});
	server.answer<RequestGuildBattleCity>(
		[](Player &player, const RequestGuildBattleCity &asked) { return makeCityInfo(player, asked.level); });
});
}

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
constexpr double GETS_READY = 12, LASTS = 75, STANDS = 50, RISES_AFTER = 15; // seconds

enum NoEntry : uint8_t { NOT_NOW = 1, MAY_NOT };
enum NoHero : uint8_t { ONLY_OWNERS = 2, TOO_EARLY, IS_ONE };

class Trial : public std::enable_shared_from_this<Trial> {
public:
	Trial(GameServer &server, std::shared_ptr<Guild> guild)
		: war(GuildWar::of(server).shared_from_this()), guild(std::move(guild)), opens(now() + GETS_READY),
		  closes(opens + LASTS), raid(server, OUTSIDE)
	{
		war->fights++;
		raid.bossFell = [this] { end(); };
		raid.battle->left = [this](Player &who) {
			raid.fallen.erase(who.id);
			const auto alive = std::exchange(who.its<std::shared_ptr<Trial>>(), nullptr);
			if(raid.battle->everybody().empty())
				end();
		};
		for(Player *member : helpersOf(*this->guild))
			raid.bring(looksOf(*member), skillsOf(*member));
	}
	~Trial()
	{
		if(!raid.isOver())
			war->fights--;
	}

	bool isFor(const std::shared_ptr<Guild> &which) const { return guild == which && !raid.isOver(); }
	void enter(Player &player)
	{
		player.push(SCMD40202{.battle_state = QUALIFY,
							  .qualify_boss_instance_id = Raid::BOSS.low(),
							  .qualify_boss_hp = raid.life,
							  .qualify_remain_start_time = secondsUntil(opens),
							  .qualify_remain_end_time = secondsUntil(closes)});
		raid.enter(player);
		player.its<std::shared_ptr<Trial>>() = shared_from_this();
	}

	void goOn()
	{
		constexpr int HERO = 20, STEP = 4; // level of the guard in the first city, and how much it rises with each city
		if(raid.isOver())
			return;
		if(!raid.isOn() && now() >= opens) {
			raid.begin({GUARD, HERO + STEP * war->city(), helpersOf(*guild).size() + 1.0, STANDS});
			life = raid.life;
		}
		for(auto &[who, since] : std::map(raid.fallen))
			if(!raid.played(who) && now() >= since + RISES_AFTER)
				raid.raise(who);
		if(raid.isOn())
			raid.tellHarm<SCMD40203>();
		if(now() >= closes)
			end();
	}

private:
	void end()
	{
		if(raid.isOver())
			return;
		raid.end();
		war->fights--;
		int64_t hurt = 0;
		for(auto &it : raid.harm())
			hurt += it.hurt;
		war->noteTry(guild, {int(hurt), int(std::max(0.0, now() - opens))}, life);
		raid.battle->pushAll(war->ranking());
	}

	const std::shared_ptr<GuildWar> war;
	const std::shared_ptr<Guild> guild;
	const double opens, closes; // on the wall clock
	Raid raid;
	int64_t life = 0; // full life of the guard
};

void goToTrial(Player &player)
{
	const auto guild = Guild::of(player);
	for(auto &other : player.server.players())
		if(const auto trial = other->its<std::shared_ptr<Trial>>(); trial && trial->isFor(guild))
			return trial->enter(player);
	std::make_shared<Trial>(player.server, guild)->enter(player);
}

void enterCityBattle(Player &player)
{
	auto &war = GuildWar::of(player.server);
	const auto guild = Guild::of(player);
	const bool mayFight = guild && (war.attacks(guild) || (war.phase() == FINAL && guild == war.owner()));
	if(!war.city() || (war.phase() != QUALIFY && war.phase() != FINAL))
		return player.push(SCMD40202{.ret = NOT_NOW});
	if(!mayFight)
		return player.push(SCMD40202{.ret = MAY_NOT});
	if(war.phase() == QUALIFY)
		return goToTrial(player);
	lookForEnemies(player);
	player.push(SCMD40202{.battle_state = FINAL});
}

uint8_t becomeHero(Player &player)
{
	auto &war = GuildWar::of(player.server);
	if(!Guild::of(player) || Guild::of(player) != war.owner())
		return ONLY_OWNERS;
	if(war.phase() != FINAL_PREPARE && war.phase() != FINAL)
		return TOO_EARLY;
	auto &hero = player.today<CityHero>();
	return std::exchange(hero.is, true) ? IS_ONE : 0;
}

SCMD40222 cityFor(Player &player, int level)
{
	const auto &war = GuildWar::of(player.server);
	SCMD40222 told{.level = uint8_t(level),
				   .guild_position = uint8_t(postOf(player)),
				   .battle_state = uint8_t(level == war.city() ? war.phase() : FINAL_END),
				   .guild_items = war.listFor(level)};
	if(const auto owner = war.owner(level)) {
		told.owner_guild_id = owner->id;
		told.owner_guild_name = owner->name;
		told.owner_guild_power = owner->power();
	}
	return told;
}

const Feature guildBattle([](GameServer &server) {
	server.greet([](Player &player) { player.push(GuildWar::of(player.server).state()); });
	server.go([](Player &player) {
		GuildWar::of(player.server).goOn();
		if(const auto trial = player.its<std::shared_ptr<Trial>>())
			trial->goOn();
	});
	server.answer<CCMD40201>([](Player &player, const CCMD40201 &) {
		auto &war = GuildWar::of(player.server);
		const uint8_t ret = war.apply(player);
		return SCMD40201{ret, war.listFor(war.city())};
	});
	server.answer<CCMD40202>([](Player &player, const CCMD40202 &) { enterCityBattle(player); });
	server.answer<CCMD40205>([](Player &player, const CCMD40205 &) { return SCMD40205{becomeHero(player)}; });
	server.answer<CCMD40221>([](Player &player, const CCMD40221 &) {
		const auto &war = GuildWar::of(player.server);
		SCMD40221 cities{uint8_t(war.city()), int16_t(war.price()), {}};
		for(auto &[level, row] : table<GuildBattleCfg>().all()) {
			const auto owner = war.owner(level);
			cities.city_list.push_back({uint8_t(level), uint8_t(row.open_day), owner ? owner->name : ""});
		}
		return cities;
	});
	server.answer<CCMD40222>([](Player &player, const CCMD40222 &asked) { return cityFor(player, asked.level); });
});
}

#include "config/Registry.h"
#include "config/tables/MonsterCfg.h"
#include "core/Enums.h"
#include "gameserver/Activities.h"
#include "gameserver/Company.h"
#include "gameserver/Kept.h"
#include "gameserver/Progress.h"
#include "gameserver/Raid.h"
#include "gameserver/Skills.h"
#include "gameserver/Town.h"
#include "net/messages/pt_52.h"

// The world boss appears at certain hours. Players can enter some minutes earlier, and bots fill the other places.
namespace {
constexpr ObjId SCENE{5000002};
constexpr int64_t FIRST_STRANGER = 5210001;
constexpr size_t PLACES = 50;
// In seconds. TEST_DELAY replaces the time until the fight if all events are open for a test. BOSS_SECONDS is the time
// that a full team needs to beat the boss.
constexpr double OPENS_BEFORE = 300, TEST_DELAY = 15, FIGHT_SECONDS = 480, REVIVAL_SECONDS = 20, COOLDOWN_SECONDS = 60,
				 BOSS_SECONDS = 150, CLOSES_AFTER = 30;

struct Grade {
	int level, monster;
	uint8_t hour, minute;
};
constexpr Grade GRADES[] = {
	{15, 42000941, 12, 0}, {30, 42000942, 18, 0}, {45, 42000943, 20, 0}, {60, 42000944, 21, 30}};

enum Refusal : uint8_t { NONE, NOT_YET, BEATEN, TOO_WEAK, FULL };
enum NoRevival : uint8_t { NO_GOLD = 1, NOT_FALLEN = 3, NO_FIGHT };
enum State : uint8_t { UP = 1, OVER };

struct FightResults { // results of the latest fights, by level of the boss
	std::map<int, std::vector<DATA_WORLDBOSS_RANK_DETAIL>> rankings;
	std::map<int, DATA_WORLDBOSS_RANK_DETAIL> lastHits;
	std::map<int, int> beatenOn; // the day of the latest victory
};
struct Cooldowns {
	std::map<int, double> until; // when the player may enter again, by level of the boss
};
// The share that a player has earned so far in a running fight. It is saved in case the server is closed before the
// end.
struct UnpaidShare {
	int rank = 0;
	std::vector<DATA_REWARD_ITEM> share;
};

double secondsUntilFight(const Grade &grade)
{
	return the<ActivityCalendar>().allOpen ? TEST_DELAY : the<Days>().realSecondsUntil(grade.hour, grade.minute);
}

DATA_SCENE_USER makeStranger(int number, int level)
{
	static constexpr const char *FAMILY[] = {"陆", "沈", "顾", "秦", "柳", "白", "方"},
								*GIVEN[] = {"行舟", "晚照", "听雨", "三更", "小满", "问灯"};
	DATA_SCENE_USER who{.player_id = ObjId(FIRST_STRANGER + number),
						.name = std::string(FAMILY[number % std::size(FAMILY)]) + GIVEN[number % std::size(GIVEN)],
						.career = uint8_t(number % 3 + 1),
						.gender = uint8_t(number / 3 % 2 + 1),
						.lv = int16_t(level + number % 5)};
	return who;
}

class BossFight : public std::enable_shared_from_this<BossFight> {
public:
	BossFight(GameServer &server, const Grade &grade)
		: grade(grade), opens(now() + secondsUntilFight(grade)), closes(opens + FIGHT_SECONDS), server(server),
		  raid(server, SCENE)
	{
		raid.onBossDefeated = [this] { endFight(true); };
		raid.battle->onPlayerLeft = [this](Player &who) { onPlayerLeft(who); };
		addBots();
	}

	static bool isAnyBossFought(GameServer &server)
	{
		return std::ranges::any_of(server.onlinePlayers(), [](auto &player) {
			const auto fight = player->template data<std::shared_ptr<BossFight>>();
			return fight && fight->raid.isRunning();
		});
	}

	const Grade &grade;
	const double opens, closes; // on the wall clock

	bool isFull() const { return raid.battle->allPlayers().size() >= PLACES; }
	int64_t lifeLeft() const { return raid.bossLife; }
	void addPlayer(Player &player)
	{
		raid.addPlayer(player);
		player.data<std::shared_ptr<BossFight>>() = shared_from_this();
	}
	bool hasPlayer(Player &player) const { return Battle::of(player) == raid.battle.get(); }
	bool isOver() const { return raid.isOver(); }
	bool isClosed() const { return raid.isOver() && now() >= endedAt + CLOSES_AFTER; }
	bool isDefeated(const Player &player) const { return raid.defeated.contains(player.id); }
	int64_t revive(const Player &player) { return raid.revive(player.id); }
	UnpaidShare shareEarnedBy(const Player &player) const
	{
		if(!raid.isOver())
			for(auto &it : ranking())
				if(it.player_id == player.id)
					return {it.rank, makeRewards(it)};
		return {};
	}

	void update()
	{
		if(raid.isOver())
			return;
		if(now() >= closes)
			return endFight(false);
		if(!raid.isRunning() && now() >= opens) {
			raid.startFight({grade.monster, grade.level, PLACES, BOSS_SECONDS});
			server.pushAll(WorldBossState{UP});
		}
		for(auto &[fighterId, since] : std::map(raid.defeated)) {
			if(now() < since + REVIVAL_SECONDS)
				continue;
			const int64_t hp = raid.revive(fighterId);
			if(Player *player = raid.playerInFight(fighterId))
				player->push(WorldBossRevivalGranted{hp});
		}
		if(raid.isRunning())
			raid.sendDamageRanking<WorldBossDamageRanking>();
	}

private:
	// Adds all bots of the server, and fills the other places with invented fighters. An invented fighter has the
	// skills of a bot with the same career.
	void addBots()
	{
		std::map<int, std::vector<DATA_SKILL_INFO>> skills; // by career
		size_t count = 1; // the player has a place, too
		for(auto &it : bots(server)) {
			raid.addBot(makeSceneUser(*it), skills[it->role.ga.career] = skillsOf(*it));
			count++;
		}
		for(; count < PLACES; count++) {
			const DATA_SCENE_USER who = makeStranger(count, grade.level);
			raid.addBot(who, skills[who.career]);
		}
	}

	std::vector<DATA_WORLDBOSS_RANK_DETAIL> ranking() const
	{
		std::vector<DATA_WORLDBOSS_RANK_DETAIL> ranks;
		for(auto &it : raid.damageRanking()) {
			ranks.push_back({.player_id = it.who->player_id,
							 .player_name = it.who->name,
							 .player_lv = it.who->lv,
							 .career = it.who->career,
							 .hurt = it.hurt,
							 .hurt_rate = it.rate});
			setRankAndReward(ranks.back(), it.rank);
		}
		return ranks;
	}

	void setRankAndReward(DATA_WORLDBOSS_RANK_DETAIL &who, int rank) const
	{
		// Coins for each level of the boss: FIRST for rank 1, and STEP less for each further rank, but at least LEAST.
		constexpr int FIRST = 800, LEAST = 80, STEP = 60;
		constexpr int WASH_STONE = 91170001, LIGHT = 91270001, BEST = 3;
		who.rank = rank;
		who.coin = grade.level * std::max(LEAST, FIRST - (rank - 1) * STEP);
		who.goods_id = rank <= BEST ? LIGHT : WASH_STONE;
	}

	static std::vector<DATA_REWARD_ITEM> makeRewards(const DATA_WORLDBOSS_RANK_DETAIL &who)
	{
		return {{RewardType::eCoin, who.coin}, {RewardType::eGoods, 1, who.goods_id}};
	}

	void endFight(bool beaten)
	{
		if(raid.isOver())
			return;
		raid.endFight();
		endedAt = now();
		auto &chronicle = the<FightResults>();
		const auto &ranks = chronicle.rankings[grade.level] = ranking();
		chronicle.lastHits[grade.level] = {};
		for(auto &it : ranks)
			if(it.player_id == raid.lastAttacker && beaten)
				chronicle.lastHits[grade.level] = it;
		if(beaten)
			chronicle.beatenOn[grade.level] = the<Days>().dayNumber();
		// While another boss is still being fought, only the participants of this fight are told that it is over.
		for(auto &player : server.onlinePlayers())
			if(player->data<std::shared_ptr<BossFight>>().get() == this || !isAnyBossFought(server))
				player->push(WorldBossState{OVER});
		for(auto &it : ranks)
			raid.giveOrMailRewards(it.player_id, it.rank, makeRewards(it));
		for(Player *player : raid.battle->allPlayers()) {
			WorldBossResult result{.rank_list = ranks, .last_hit_info = chronicle.lastHits[grade.level]};
			for(auto &it : ranks)
				if(it.player_id == player->id)
					result.player_info = it;
			player->push(result);
		}
	}

	// The player keeps the shared pointer to the fight, so the fight continues and the player can come back.
	void onPlayerLeft(Player &player)
	{
		player.data<Cooldowns>().until[grade.level] = now() + COOLDOWN_SECONDS;
		raid.defeated.erase(player.id);
	}

	GameServer &server;
	Raid raid;
	double endedAt = 0;
};

std::shared_ptr<BossFight> findFight(GameServer &server, const Grade &grade)
{
	for(auto &player : server.onlinePlayers())
		if(const auto fight = player->data<std::shared_ptr<BossFight>>(); fight && &fight->grade == &grade)
			return fight;
	return nullptr;
}

bool canEnter(const Player &player, const Grade &grade) // from some minutes before the fight until its end
{
	const auto fight = findFight(player.server, grade);
	return player.role.ga.lv >= grade.level && (fight ? !fight->isOver() : secondsUntilFight(grade) <= OPENS_BEFORE);
}

uint8_t bossState(const Player &player)
{
	return std::ranges::any_of(GRADES, [&](auto &grade) { return canEnter(player, grade); }) ? UP : OVER;
}

bool isBeaten(const Grade &grade)
{
	const auto &days = the<FightResults>().beatenOn;
	const auto it = days.find(grade.level);
	return !the<ActivityCalendar>().allOpen && it != days.end() && it->second == the<Days>().dayNumber();
}

uint8_t refusalToEnter(const Player &player, const Grade &grade, const BossFight *fight)
{
	if(fight ? fight->isOver() : secondsUntilFight(grade) > OPENS_BEFORE)
		return isBeaten(grade) ? BEATEN : NOT_YET;
	if(player.role.ga.lv < grade.level)
		return TOO_WEAK;
	return fight && fight->isFull() ? FULL : NONE;
}

void enter(Player &player, int level)
{
	const auto grade = std::ranges::find(GRADES, level, &Grade::level);
	if(grade == std::end(GRADES))
		return player.push(WorldBossFightEntered{.ret = NOT_YET});
	auto fight = findFight(player.server, *grade);
	if(const uint8_t refused = refusalToEnter(player, *grade, fight.get()))
		return player.push(WorldBossFightEntered{.ret = refused});
	if(!fight)
		fight = std::make_shared<BossFight>(player.server, *grade);
	player.push(WorldBossFightEntered{.boss_instance_id = int(Raid::BOSS.lower32Bits()),
									  .boss_hp = fight->lifeLeft(),
									  .remain_start_time = int(std::ceil(fight->opens - now())),
									  .remain_end_time = int(std::ceil(fight->closes - now()))});
	fight->addPlayer(player);
}

const Kept earned("bossShare", [](Player &player, Archive &chest) {
	auto &his = player.data<UnpaidShare>();
	if(const auto fight = player.data<std::shared_ptr<BossFight>>())
		his = fight->shareEarnedBy(player);
	chest(his.rank, his.share);
});

const Feature worldBoss([](GameServer &server) {
	server.callOnPlayerTick([](Player &player) {
		auto &his = player.data<std::shared_ptr<BossFight>>();
		if(his)
			his->update();
		if(!his || !his->isClosed())
			return;
		if(his->hasPlayer(player))
			enterScene(player, TOWN);
		his = nullptr;
		player.data<UnpaidShare>() = {}; // the player has got the share, so it needn't be mailed after the next login
	});
	server.callOnPlayerTick([](Player &player) {
		struct Told {
			uint8_t state = OVER;
		};
		const uint8_t state = bossState(player);
		if(std::exchange(player.data<Told>().state, state) != state)
			player.push(WorldBossState{state});
	});
	server.callOnPlayerEntered([](Player &player) {
		if(const auto fight = player.data<std::shared_ptr<BossFight>>())
			fight->update(); // the fight may have ended while nobody was online
		else if(const UnpaidShare his = std::exchange(player.data<UnpaidShare>(), {}); his.rank)
			Raid::mailRewards(player, his.rank, his.share);
		player.push(WorldBossState{bossState(player)});
	});
	server.answer<RequestWorldBosses>([](Player &player, const RequestWorldBosses &) {
		WorldBosses all;
		for(auto &grade : GRADES) {
			const double rest = player.data<Cooldowns>().until[grade.level] - now();
			all.ui_data.push_back({.boss_lv = uint8_t(grade.level),
								   .boss_id = grade.monster,
								   .hour = grade.hour,
								   .minute = grade.minute,
								   .is_open = canEnter(player, grade),
								   .cd = int16_t(std::max(0.0, rest))});
		}
		return all;
	});
	server.answer<EnterWorldBossFight>(
		[](Player &player, const EnterWorldBossFight &asked) { enter(player, asked.boss_lv); });
	// The player leaves the fight. Nothing to do here, because the client also asks to enter the town.
	server.answer<LeaveWorldBossFight>([](Player &, const LeaveWorldBossFight &) {});
	server.answer<ReviveAtWorldBoss>([](Player &player, const ReviveAtWorldBoss &) {
		const auto fight = player.data<std::shared_ptr<BossFight>>();
		if(!fight || !fight->isDefeated(player))
			return RevivedAtWorldBoss{NOT_FALLEN};
		if(fight->isOver())
			return RevivedAtWorldBoss{NO_FIGHT};
		if(!pay(player, RewardType::eGold, table<Registry>().get("worldboss.revive_gold", 0)))
			return RevivedAtWorldBoss{NO_GOLD};
		return RevivedAtWorldBoss{NONE, fight->revive(player)};
	});
	server.answer<RequestWorldBossResult>([](Player &player, const RequestWorldBossResult &asked) {
		auto &chronicle = the<FightResults>();
		WorldBossResult told{.rank_list = chronicle.rankings[asked.boss_lv],
							 .last_hit_info = chronicle.lastHits[asked.boss_lv]};
		for(auto &it : told.rank_list)
			if(it.player_id == player.id)
				told.player_info = it;
		return told;
	});
});
}

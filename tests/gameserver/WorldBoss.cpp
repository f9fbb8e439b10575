#include "config/Registry.h"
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
constexpr ObjId BOSS_SCENE{5000002};
constexpr int64_t FIRST_INVENTED_ID = 5210001; // id of the first invented fighter
constexpr size_t MAX_FIGHTERS = 50;

constexpr double ENTRY_SECONDS = 300; // how long before the fight players can enter
constexpr double TEST_DELAY_SECONDS = 15; // the time until the fight if all events are open for a test
constexpr double FIGHT_SECONDS = 480, REVIVAL_SECONDS = 20, COOLDOWN_SECONDS = 60, SECONDS_UNTIL_SCENE_CLOSES = 30;
constexpr double BOSS_SURVIVES_SECONDS = 150; // if all places are taken and nobody stops fighting

// The bosses, with the level that players need, and the time of day at which each appears.
struct Grade {
	int level, monster;
	uint8_t hour, minute;
};
constexpr Grade GRADES[] = {
	{15, 42000941, 12, 0}, {30, 42000942, 18, 0}, {45, 42000943, 20, 0}, {60, 42000944, 21, 30}};

enum BossState : uint8_t { OPEN = 1, CLOSED };

struct FightResults { // results of the latest fights, by level of the boss
	std::map<int, std::vector<DATA_WORLDBOSS_RANK_DETAIL>> rankings;
	std::map<int, DATA_WORLDBOSS_RANK_DETAIL> lastHits;
	std::map<int, int> victoryDays; // the day of the latest victory
	std::map<int, double> endTimes; // when the latest fight ended, on the wall clock
};
struct Cooldowns {
	std::map<int, double> endTimes; // when the player may enter again, by level of the boss
};
// The share that a player has earned so far in a running fight. It is saved in case the server is closed before the
// end.
struct UnpaidShare {
	int rank = 0; // 0 if there is no share
	std::vector<DATA_REWARD_ITEM> rewards;
	int bossLevel = 0;
	double savedAt = 0; // on the wall clock
};

// When the boss appears next, on the wall clock. A boss that has appeared already waits for players until the time for
// the fight is over.
double nextFightStart(const Grade &grade)
{
	constexpr int HOURS_PER_DAY = 24;
	if(the<ActivityCalendar>().allOpen)
		return now() + TEST_DELAY_SECONDS;

	const double nextStart = now() + the<Days>().realSecondsUntil(grade.hour, grade.minute);
	const double lastStart = nextStart - HOURS_PER_DAY * the<Days>().hourInRealSeconds();
	const bool wasFought = the<FightResults>().endTimes[grade.level] > lastStart;
	return wasFought || now() >= lastStart + FIGHT_SECONDS ? nextStart : lastStart;
}

DATA_SCENE_USER inventFighter(int number, int level)
{
	static constexpr const char *FAMILY_NAMES[] = {"陆", "沈", "顾", "秦", "柳", "白", "方"},
								*GIVEN_NAMES[] = {"行舟", "晚照", "听雨", "三更", "小满", "问灯"};
	const std::string familyName = FAMILY_NAMES[number % std::size(FAMILY_NAMES)];
	return {.player_id = ObjId(FIRST_INVENTED_ID + number),
			.name = familyName + GIVEN_NAMES[number % std::size(GIVEN_NAMES)],
			.career = uint8_t(number % 3 + 1),
			.gender = uint8_t(number / 3 % 2 + 1),
			.lv = int16_t(level + number % 5)};
}

// The result of the latest fight with the boss of this level, as the player sees it.
WorldBossResult makeResult(const Player &player, int bossLevel)
{
	auto &results = the<FightResults>();
	WorldBossResult result{.rank_list = results.rankings[bossLevel], .last_hit_info = results.lastHits[bossLevel]};
	for(auto &row : result.rank_list)
		if(row.player_id == player.id)
			result.player_info = row;
	return result;
}

// ---------------------------------------------------------------- the fight

class BossFight : public std::enable_shared_from_this<BossFight> {
public:
	BossFight(GameServer &server, const Grade &grade)
		: grade(grade), startTime(nextFightStart(grade)), endTime(startTime + FIGHT_SECONDS), server(server),
		  raid(server, BOSS_SCENE)
	{
		raid.onBossDefeated = [this] { endFight(true); };
		raid.battle->onPlayerLeft = [this](Player &player) { onPlayerLeft(player); };
		addBots();
	}

	static bool isAnyBossFought(GameServer &server)
	{
		return std::ranges::any_of(humanPlayers(server), [](auto &player) {
			const auto fight = player->template data<std::shared_ptr<BossFight>>();
			return fight && fight->raid.isRunning();
		});
	}

	const Grade &grade;
	const double startTime, endTime; // on the wall clock

	bool isFull() const { return raid.battle->allPlayers().size() >= MAX_FIGHTERS; }
	int64_t bossLife() const { return raid.bossLife; }
	void addPlayer(Player &player)
	{
		raid.addPlayer(player);
		player.data<std::shared_ptr<BossFight>>() = shared_from_this();
	}
	bool hasPlayer(Player &player) const { return Battle::of(player) == raid.battle.get(); }
	bool isOver() const { return raid.isOver(); }
	bool isSceneClosed() const { return raid.isOver() && now() >= fightEndedAt + SECONDS_UNTIL_SCENE_CLOSES; }
	bool isDefeated(const Player &player) const { return raid.defeated.contains(player.id); }
	int64_t revive(const Player &player) { return raid.revive(player.id); } // returns the new life
	UnpaidShare unpaidShareOf(const Player &player) const
	{
		if(raid.isOver())
			return {};
		for(auto &row : makeRanking())
			if(row.player_id == player.id)
				return {row.rank, makeRewards(row), grade.level, now()};
		return {};
	}

	void update()
	{
		if(raid.isOver())
			return;
		if(now() >= endTime)
			return endFight(false);
		if(!raid.isRunning() && now() >= startTime) {
			raid.startFight({grade.monster, grade.level, MAX_FIGHTERS, BOSS_SURVIVES_SECONDS});
			server.pushAll(WorldBossState{OPEN});
		}
		reviveFighters();
		if(raid.isRunning())
			raid.sendDamageRanking<WorldBossDamageRanking>();
	}

private:
	// Adds all bots of the server, and fills the other places with invented fighters. An invented fighter has the
	// skills of a bot with the same career.
	void addBots()
	{
		std::map<int, std::vector<DATA_SKILL_INFO>> skillsByCareer;
		size_t fighterCount = 1; // the player has a place, too
		for(auto &bot : bots(server)) {
			const auto &skills = skillsOf(*bot);
			skillsByCareer[bot->role.ga.career] = skills;
			raid.addBot(makeSceneUser(*bot), skills);
			fighterCount++;
		}
		for(; fighterCount < MAX_FIGHTERS; fighterCount++) {
			const DATA_SCENE_USER fighter = inventFighter(fighterCount, grade.level);
			raid.addBot(fighter, skillsByCareer[fighter.career]);
		}
	}

	void reviveFighters()
	{
		for(auto &[fighterId, defeatTime] : std::map(raid.defeated)) { // a copy, since revived fighters are removed
			if(now() < defeatTime + REVIVAL_SECONDS)
				continue;
			const int64_t life = raid.revive(fighterId);
			if(Player *player = raid.playerInFight(fighterId))
				player->push(WorldBossRevivalGranted{life});
		}
	}

	// The player keeps the shared pointer to the fight, so the fight continues and the player can come back.
	void onPlayerLeft(Player &player)
	{
		player.data<Cooldowns>().endTimes[grade.level] = now() + COOLDOWN_SECONDS;
		raid.defeated.erase(player.id);
	}

	std::vector<DATA_WORLDBOSS_RANK_DETAIL> makeRanking() const
	{
		constexpr int LOWEST_RANK_WITH_GLOW_MATERIAL = 3, GLOW_MATERIAL = 91270001, WASH_STONE = 91170001;
		std::vector<DATA_WORLDBOSS_RANK_DETAIL> rows;
		for(auto &fighter : raid.damageRanking())
			rows.push_back({.rank = fighter.rank,
							.player_id = fighter.who->player_id,
							.player_name = fighter.who->name,
							.player_lv = fighter.who->lv,
							.career = fighter.who->career,
							.hurt = fighter.hurt,
							.hurt_rate = fighter.rate,
							.coin = coinsForRank(fighter.rank),
							.goods_id = fighter.rank <= LOWEST_RANK_WITH_GLOW_MATERIAL ? GLOW_MATERIAL : WASH_STONE});
		return rows;
	}

	int coinsForRank(int rank) const
	{
		constexpr int FOR_FIRST_RANK = 800, LESS_PER_RANK = 60, MINIMUM = 80; // for each level of the boss
		return grade.level * std::max(MINIMUM, FOR_FIRST_RANK - (rank - 1) * LESS_PER_RANK);
	}

	static std::vector<DATA_REWARD_ITEM> makeRewards(const DATA_WORLDBOSS_RANK_DETAIL &row)
	{
		return {{RewardType::eCoin, row.coin}, {RewardType::eGoods, 1, row.goods_id}};
	}

	void endFight(bool isBossDefeated)
	{
		if(raid.isOver())
			return;
		raid.endFight();
		fightEndedAt = now();
		storeResults(isBossDefeated);

		// While another boss is still being fought, only the participants of this fight are told that it is over.
		for(auto &player : server.onlinePlayers()) {
			const bool isParticipant = player->data<std::shared_ptr<BossFight>>().get() == this;
			if(isParticipant || !isAnyBossFought(server))
				player->push(WorldBossState{CLOSED});
		}

		const auto &ranking = the<FightResults>().rankings[grade.level];
		for(auto &row : ranking)
			raid.giveOrMailRewards(row.player_id, row.rank, makeRewards(row));
		for(Player *player : raid.battle->allPlayers())
			player->push(makeResult(*player, grade.level));
	}

	void storeResults(bool isBossDefeated)
	{
		auto &results = the<FightResults>();
		const auto &ranking = results.rankings[grade.level] = makeRanking();
		results.lastHits[grade.level] = {};
		// If nobody was online at the end, the fight is closed later, perhaps after the boss has appeared again.
		results.endTimes[grade.level] = std::min(now(), endTime);
		if(!isBossDefeated)
			return;
		results.victoryDays[grade.level] = the<Days>().dayNumber();
		for(auto &row : ranking)
			if(row.player_id == raid.lastAttacker)
				results.lastHits[grade.level] = row;
	}

	GameServer &server;
	Raid raid;
	double fightEndedAt = 0;
};

// Null if nobody has entered the fight yet. Players who lose the connection keep theirs, so others can join it.
std::shared_ptr<BossFight> findFight(GameServer &server, const Grade &grade)
{
	for(auto &player : humanPlayers(server)) {
		const auto fight = player->data<std::shared_ptr<BossFight>>();
		if(fight && &fight->grade == &grade && !fight->isSceneClosed())
			return fight;
	}
	return nullptr;
}

// Includes the fights of players who are offline, so that these fights end in time.
void updateAllFights(GameServer &server)
{
	for(auto &player : humanPlayers(server))
		if(const auto fight = player->data<std::shared_ptr<BossFight>>())
			fight->update();
}

// Players may enter from some minutes before the fight until its end. `fight` is null if nobody has entered yet.
bool isOpen(const Grade &grade, const BossFight *fight)
{
	return fight ? !fight->isOver() : now() >= nextFightStart(grade) - ENTRY_SECONDS;
}

bool canEnter(const Player &player, const Grade &grade)
{
	return player.role.ga.lv >= grade.level && isOpen(grade, findFight(player.server, grade).get());
}

BossState currentBossState(const Player &player)
{
	const bool canEnterAny = std::ranges::any_of(GRADES, [&](auto &grade) { return canEnter(player, grade); });
	return canEnterAny ? OPEN : CLOSED;
}

// ---------------------------------------------------------------- requests

bool wasDefeatedToday(const Grade &grade)
{
	const auto &victoryDays = the<FightResults>().victoryDays;
	const auto victory = victoryDays.find(grade.level);
	return !the<ActivityCalendar>().allOpen && victory != victoryDays.end() &&
		   victory->second == the<Days>().dayNumber();
}

enum EnterRefusal : uint8_t { NOT_OPEN = 1, BOSS_DEFEATED, LEVEL_TOO_LOW, NO_FREE_PLACE };

// Returns an EnterRefusal, or 0.
uint8_t refusalToEnter(const Player &player, const Grade &grade, const BossFight *fight)
{
	if(!isOpen(grade, fight))
		return wasDefeatedToday(grade) ? BOSS_DEFEATED : NOT_OPEN;
	if(player.role.ga.lv < grade.level)
		return LEVEL_TOO_LOW;
	if(fight && fight->isFull())
		return NO_FREE_PLACE;
	return 0;
}

void enterFight(Player &player, const EnterWorldBossFight &request)
{
	const auto grade = std::ranges::find(GRADES, request.boss_lv, &Grade::level);
	if(grade == std::end(GRADES))
		return player.push(WorldBossFightEntered{.ret = NOT_OPEN});
	auto fight = findFight(player.server, *grade);
	const uint8_t refusal = refusalToEnter(player, *grade, fight.get());
	if(refusal)
		return player.push(WorldBossFightEntered{.ret = refusal});

	if(!fight)
		fight = std::make_shared<BossFight>(player.server, *grade);
	player.push(WorldBossFightEntered{.boss_instance_id = int(Raid::BOSS.lower32Bits()),
									  .boss_hp = fight->bossLife(),
									  .remain_start_time = secondsUntil(fight->startTime),
									  .remain_end_time = secondsUntil(fight->endTime)});
	fight->addPlayer(player);
}

RevivedAtWorldBoss reviveForGold(Player &player, const ReviveAtWorldBoss &)
{
	enum Refusal : uint8_t { NO_GOLD = 1, IS_ALIVE = 3, FIGHT_IS_OVER };
	const auto fight = player.data<std::shared_ptr<BossFight>>();
	if(!fight || !fight->isDefeated(player))
		return {IS_ALIVE};
	if(fight->isOver())
		return {FIGHT_IS_OVER};
	if(!pay(player, RewardType::eGold, table<Registry>().get("worldboss.revive_gold", 0)))
		return {NO_GOLD};
	return {0, fight->revive(player)};
}

WorldBosses listBosses(Player &player, const RequestWorldBosses &)
{
	WorldBosses reply;
	for(auto &grade : GRADES) {
		const double cooldown = player.data<Cooldowns>().endTimes[grade.level] - now();
		reply.ui_data.push_back({.boss_lv = uint8_t(grade.level),
								 .boss_id = grade.monster,
								 .hour = grade.hour,
								 .minute = grade.minute,
								 .is_open = canEnter(player, grade),
								 .cd = int16_t(std::max(0.0, cooldown))});
	}
	return reply;
}

// ---------------------------------------------------------------- changes over time

const Kept unpaidShare("bossShare", [](Player &player, Archive &archive) {
	auto &share = player.data<UnpaidShare>();
	if(const auto fight = player.data<std::shared_ptr<BossFight>>())
		share = fight->unpaidShareOf(player);
	// Only roles are saved, so each role contains a copy of the end times.
	archive(share.rank, share.rewards, the<FightResults>().endTimes, share.bossLevel, share.savedAt);
});

void updateBossFight(Player &player)
{
	updateAllFights(player.server);
	const auto fight = player.data<std::shared_ptr<BossFight>>();
	if(!fight || !fight->isSceneClosed())
		return;

	if(fight->hasPlayer(player))
		enterScene(player, TOWN);
	player.data<std::shared_ptr<BossFight>>() = nullptr;
	player.data<UnpaidShare>() = {}; // the player has got the share, so it needn't be mailed after the next login
}

void sendChangedBossState(Player &player)
{
	struct LastSent {
		BossState state = CLOSED;
	};
	auto &lastSent = player.data<LastSent>();
	const BossState state = currentBossState(player);
	if(state != lastSent.state) {
		lastSent.state = state;
		player.push(WorldBossState{state});
	}
}

void onPlayerEntered(Player &player)
{
	updateAllFights(player.server); // some may have ended while nobody was online
	const bool hasFight = player.data<std::shared_ptr<BossFight>>() != nullptr;
	if(!hasFight) {
		const UnpaidShare share = std::exchange(player.data<UnpaidShare>(), {});
		if(share.rank > 0) {
			Raid::mailRewards(player, share.rank, share.rewards);
			double &endTime = the<FightResults>().endTimes[share.bossLevel];
			endTime = std::max(endTime, share.savedAt); // the boss was fought, though the server didn't see the end
		}
	}
	player.push(WorldBossState{currentBossState(player)});
}

const Feature worldBoss([](GameServer &server) {
	server.callOnPlayerTick(updateBossFight);
	server.callOnPlayerTick(sendChangedBossState);
	server.callOnPlayerEntered(onPlayerEntered);
	server.answer<RequestWorldBosses>(listBosses);
	server.answer<EnterWorldBossFight>(enterFight);
	// The player leaves the fight. Nothing to do here, because the client also asks to enter the town.
	server.answer<LeaveWorldBossFight>([](Player &, const LeaveWorldBossFight &) {});
	server.answer<ReviveAtWorldBoss>(reviveForGold);
	server.answer<RequestWorldBossResult>(
		[](Player &player, const RequestWorldBossResult &request) { return makeResult(player, request.boss_lv); });
});
}

#include "config/tables/PvpCfg.h"
#include "core/Enums.h"
#include "gameserver/Company.h"
#include "gameserver/Duels.h"
#include "gameserver/Guilds.h"
#include "gameserver/Kept.h"
#include "gameserver/Modes.h"
#include "gameserver/Progress.h"
#include "gameserver/Tasks.h"
#include "gameserver/Town.h"
#include "net/messages/pt_23.h"

// Duels in which players earn higher positions. A fight against a bot runs in the client, which reports each hit.
namespace {
constexpr ObjId DUEL_SCENE{5000003};
constexpr int DUEL_SECONDS = 180, LIFE_FACTOR = 3;
constexpr int FACTOR_GOLD[] = {0, 0, 20, 50}, PRICE = 20, PURCHASES = 5, REPORTS = 3;
constexpr int SPIRIT_WON = 40, SPIRIT_LOST = 15, FOR_STREAK = 3, LONGEST_STREAK = 10;
constexpr int EXTRA_HOURS[] = {12, 20};
enum Refusal : uint8_t { none, LIMIT = 1, NOT_ENOUGH = 2, NO_GOLD = 1 };

struct PvpRecord {
	int position = 1, exp = 0, fights = 0, won = 0, streak = 0;
	std::vector<DATA_PVP_REPORT> reports; // the latest first
	int factor = 1; // reward factor of the next fight
	bool reportedExtraHours = false; // whether the client was last told that fights now bring extra rewards
};

struct PvpToday {
	int streak = 0, purchases = 0;
};

struct BotFight {
	ObjId botId;
	std::map<ObjId, int64_t> lives;
	double endTime = 0; // on the wall clock; 0 before the fight begins
	bool countdownSent = false; // whether the client was told how long the fight lasts
};

bool isExtraHour()
{
	return std::ranges::find(EXTRA_HOURS, the<Days>().date().tm_hour) != std::end(EXTRA_HOURS);
}

const PvpPositionRow &pvpPositionRow(const PvpRecord &record)
{
	return *table<PvpCfg>().get_position(record.position);
}

// Adds experience and returns whether the position rises. At the last position, experience stays below the limit.
bool addPvpExperience(Player &player, PvpRecord &record, int exp)
{
	record.exp += exp;
	bool rises = false;
	while(record.exp >= pvpPositionRow(record).exp_limit) {
		const PvpPositionRow *next = table<PvpCfg>().get_position(record.position + 1);
		if(!next) {
			record.exp = pvpPositionRow(record).exp_limit - 1;
			break;
		}
		record.exp -= pvpPositionRow(record).exp_limit;
		record.position++;
		rises = true;
		giveRewards(player, rewardsForCareer(next->upgrade_rewards, player.role.ga.career));
	}
	return rises;
}

void rewardDuel(Player &player, Player &opponent, bool won)
{
	auto &record = player.data<PvpRecord>();
	auto &today = player.dailyData<PvpToday>();
	auto &remainingFights = player.dailyData<ModeTimes>().remaining[FunctionIDS::Pvp];
	const bool paid = remainingFights > 0, extra = isExtraHour();
	remainingFights -= paid;
	record.fights++;
	countDailyTaskProgress(player, FunctionIDS::Pvp);
	record.won += won;
	record.streak = won ? record.streak + 1 : 0;
	today.streak = won ? today.streak + 1 : 0;
	record.reports.insert(record.reports.begin(), {int(now()), opponent.id, opponent.role.ga.name, won});
	record.reports.resize(std::min<size_t>(record.reports.size(), REPORTS));
	MatchedDuelResult result{
		.fight_result = won, .reward_factor = uint8_t(record.factor), .daily_win_streak = int16_t(today.streak)};
	if(paid) {
		result.base_exp = pvpPositionRow(record).base_exp / (won ? 1 : 2);
		result.extra_base_exp = extra ? result.base_exp / 2 : 0;
		result.win_streak_exp = FOR_STREAK * std::min(today.streak, LONGEST_STREAK);
		result.total_exp = (result.base_exp + result.extra_base_exp + result.win_streak_exp) * record.factor;
		result.total_spirit = (won ? SPIRIT_WON : SPIRIT_LOST) * record.factor;
	}
	result.is_upgrade = addPvpExperience(player, record, result.total_exp);
	result.position_lv = record.position;
	result.pvp_exp = record.exp;
	result.is_extra_reward_timeslot = extra;
	record.factor = 1;
	giveRewards(player, {{RewardType::eFightingSpirit, result.total_spirit, 0}});
	player.push(result);
}

void sendTimeLeft(Player &player, int seconds)
{
	player.push(MatchedDuelTimeLeft{int16_t(seconds)});
}

constexpr DuelKind LADDER{.scene = DUEL_SCENE,
						  .maxSeconds = DUEL_SECONDS,
						  .introduceOpponent = nullptr,
						  .onFightStarted = sendTimeLeft,
						  .onFightEnded = rewardDuel,
						  .lifeFactor = LIFE_FACTOR};

void announceOpponent(Player &player, Player &opponent, bool facesRight)
{
	auto &record = player.data<PvpRecord>();
	if(!pay(player, RewardType::eGold, FACTOR_GOLD[record.factor]))
		record.factor = 1;
	auto defender = makeOpponentInfo<DATA_PVP_DEFENDER>(opponent, player, facesRight, LIFE_FACTOR);
	const PvpRecord &opponentRecord = opponent.data<PvpRecord>();
	defender.server_name = opponent.line ? "灯影城" : "黑风关";
	defender.total_fight_times = opponent.line ? opponentRecord.fights : 3 * opponent.role.ga.lv;
	defender.win_times = opponent.line ? opponentRecord.won : 2 * opponent.role.ga.lv;
	defender.position_lv = opponent.line ? opponentRecord.position : record.position;
	defender.is_robot = !opponent.line;
	player.push(MatchedDuelOpponentFound{defender, DUEL_SECONDS, facesRight});
}

void startPvpDuel(Player &one, Player &other)
{
	if(isHuman(other)) // includes players who have just lost the connection
		return startDuel(one, other, LADDER);
	auto &fight = one.data<BotFight>() = {other.id};
	for(Player *it : {&one, &other})
		fight.lives[it->id] = makeDuelAttributes(*it, one, LIFE_FACTOR).hp;
	one.data<ClientBattle>().onLoaded = [&one] {
		one.data<BotFight>().endTime = now() + START_SIGN_SECONDS + DUEL_SECONDS;
	};
	enterScene(one, DUEL_SCENE, DUEL_LEFT, DUEL_Y);
}

void endBotFight(Player &player, bool won)
{
	const BotFight fight = std::exchange(player.data<BotFight>(), {});
	player.data<ClientBattle>() = {};
	if(const auto robot = findPlayerById(player.server, fight.botId))
		rewardDuel(player, *robot, won);
}

void updateBotFight(Player &player)
{
	BotFight &fight = player.data<BotFight>();
	if(!fight.botId)
		return;
	if(player.scene != DUEL_SCENE)
		return endBotFight(player, false);
	if(fight.endTime && now() >= fight.endTime - DUEL_SECONDS && !std::exchange(fight.countdownSent, true))
		sendTimeLeft(player, DUEL_SECONDS);
	if(fight.endTime && now() >= fight.endTime)
		endBotFight(player, fight.lives.at(player.id) > fight.lives.at(fight.botId));
}

constexpr DuelQueue QUEUE{announceOpponent, startPvpDuel};

const Kept standing("pvp", [](Player &player, Archive &chest) {
	auto &its = player.data<PvpRecord>();
	chest(its.position, its.exp, its.fights, its.won, its.streak, its.reports);
});

const Kept today("pvpToday", serializeToday<PvpToday, &PvpToday::streak, &PvpToday::purchases>);

const Feature pvp([](GameServer &server) {
	server.callOnPlayerEntered([](Player &player) { player.data<PvpRecord>().reportedExtraHours = false; });
	server.callOnPlayerTick([](Player &player) {
		auto &told = player.data<PvpRecord>().reportedExtraHours;
		if(isExtraHour() != told)
			player.push(MatchedDuelBonusActive{told = isExtraHour()});
		updateBotFight(player);
	});
	server.answer<RequestMatchedDuelState>([](Player &player, const RequestMatchedDuelState &) {
		const PvpRecord &his = player.data<PvpRecord>();
		const PvpPositionRow *next = table<PvpCfg>().get_position(his.position + 1);
		const int purchases = player.dailyData<PvpToday>().purchases;
		return MatchedDuelState{.position_lv = uint8_t(his.position),
								.exp = his.exp,
								.exp_limit = pvpPositionRow(his).exp_limit,
								.total_fight_times = his.fights,
								.win_times = his.won,
								.win_streak = his.streak,
								.remain_fight_times = player.dailyData<ModeTimes>().remaining[FunctionIDS::Pvp],
								.remain_buy_times = int16_t(PURCHASES - purchases),
								.buy_gold = PRICE,
								.next_reward_position_lv = uint8_t(next ? next->level : 0),
								.system_time = int(now()),
								.pvp_reports = his.reports,
								.server_name = "灯影城",
								.hp_mult = LIFE_FACTOR,
								.factor_five_gold = FACTOR_GOLD[2],
								.factor_ten_gold = FACTOR_GOLD[3]};
	});
	server.answer<StartDuelMatching>([](Player &player, const StartDuelMatching &asked) {
		const int factor = std::clamp<int>(asked.reward_factor, 1, 3);
		if(*currencyAmount(player, RewardType::eGold) < FACTOR_GOLD[factor])
			return DuelMatchingStarted{NO_GOLD};
		player.data<PvpRecord>().factor = factor;
		startOpponentSearch(player, QUEUE);
		return DuelMatchingStarted{};
	});
	server.answer<StopDuelMatching>([](Player &player, const StopDuelMatching &) {
		cancelOpponentSearch(player);
		return DuelMatchingStopped{};
	});
	server.answer<BuyMatchedDuel>([](Player &player, const BuyMatchedDuel &) {
		int &purchases = player.dailyData<PvpToday>().purchases;
		if(purchases >= PURCHASES)
			return MatchedDuelBought{.ret = LIMIT};
		if(!pay(player, RewardType::eGold, PRICE))
			return MatchedDuelBought{.ret = NOT_ENOUGH};
		return MatchedDuelBought{.remain_buy_times = int16_t(PURCHASES - ++purchases),
								 .remain_fight_times = ++player.dailyData<ModeTimes>().remaining[FunctionIDS::Pvp],
								 .buy_gold = PRICE};
	});
	server.answer<ReportMatchedDuelLife>([](Player &player, const ReportMatchedDuelLife &hit) {
		auto &fight = player.data<BotFight>();
		const auto life = fight.lives.find(hit.player_id);
		if(life == fight.lives.end())
			return;
		life->second = hit.hp;
		if(hit.hp <= 0)
			endBotFight(player, hit.player_id != player.id);
	});
});
}

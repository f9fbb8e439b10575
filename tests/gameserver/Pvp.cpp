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
constexpr ObjId LAKE{5000003};
constexpr int SECONDS = 180, LIVES = 3;
constexpr int FACTOR_GOLD[] = {0, 0, 20, 50}, PRICE = 20, PURCHASES = 5, REPORTS = 3;
constexpr int SPIRIT_WON = 40, SPIRIT_LOST = 15, FOR_STREAK = 3, LONGEST_STREAK = 10;
constexpr int EXTRA_HOURS[] = {12, 20};
enum Refusal : uint8_t { none, LIMIT = 1, NOT_ENOUGH = 2, NO_GOLD = 1 };

struct Standing {
	int position = 1, exp = 0, fights = 0, won = 0, streak = 0;
	std::vector<DATA_PVP_REPORT> reports; // the latest first
	int factor = 1; // reward factor of the next fight
	bool extraHours = false; // whether extra rewards are on, as the client was last told
};

struct PvpToday {
	int streak = 0, purchases = 0;
};

struct RobotFight {
	ObjId robot;
	std::map<ObjId, int64_t> lives;
	double ends = 0; // on the wall clock; 0 before it has begun
	bool counts = false; // the client's countdown runs
};

bool isExtraHour()
{
	return std::ranges::find(EXTRA_HOURS, the<Days>().date().tm_hour) != std::end(EXTRA_HOURS);
}

const PvpPositionRow &positionOf(const Standing &his)
{
	return *table<PvpCfg>().get_position(his.position);
}

// Adds experience and returns whether the position rises. At the last position, experience stays below the limit.
bool climb(Player &player, Standing &his, int exp)
{
	his.exp += exp;
	bool rises = false;
	while(his.exp >= positionOf(his).exp_limit) {
		const PvpPositionRow *next = table<PvpCfg>().get_position(his.position + 1);
		if(!next) {
			his.exp = positionOf(his).exp_limit - 1;
			break;
		}
		his.exp -= positionOf(his).exp_limit;
		his.position++;
		rises = true;
		give(player, rewardsOf(next->upgrade_rewards, player.role.ga.career));
	}
	return rises;
}

void settle(Player &player, Player &against, bool won)
{
	auto &his = player.its<Standing>();
	auto &today = player.today<PvpToday>();
	auto &left = player.today<ModeTimes>().left[FunctionIDS::Pvp];
	const bool paid = left > 0, extra = isExtraHour();
	left -= paid;
	his.fights++;
	everydayTaskDone(player, FunctionIDS::Pvp);
	his.won += won;
	his.streak = won ? his.streak + 1 : 0;
	today.streak = won ? today.streak + 1 : 0;
	his.reports.insert(his.reports.begin(), {int(now()), against.id, against.role.ga.name, won});
	his.reports.resize(std::min<size_t>(his.reports.size(), REPORTS));
	SCMD23104 told{
		.fight_result = won, .reward_factor = uint8_t(his.factor), .daily_win_streak = int16_t(today.streak)};
	if(paid) {
		told.base_exp = positionOf(his).base_exp / (won ? 1 : 2);
		told.extra_base_exp = extra ? told.base_exp / 2 : 0;
		told.win_streak_exp = FOR_STREAK * std::min(today.streak, LONGEST_STREAK);
		told.total_exp = (told.base_exp + told.extra_base_exp + told.win_streak_exp) * his.factor;
		told.total_spirit = (won ? SPIRIT_WON : SPIRIT_LOST) * his.factor;
	}
	told.is_upgrade = climb(player, his, told.total_exp);
	told.position_lv = his.position;
	told.pvp_exp = his.exp;
	told.is_extra_reward_timeslot = extra;
	his.factor = 1;
	give(player, {{RewardType::eFightingSpirit, told.total_spirit, 0}});
	player.push(told);
}

void tellTime(Player &player, int seconds)
{
	player.push(SCMD23105{int16_t(seconds)});
}

constexpr DuelKind LADDER{
	.scene = LAKE, .seconds = SECONDS, .begins = nullptr, .counts = tellTime, .ends = settle, .life = LIVES};

void introduce(Player &player, Player &opponent, bool facesRight)
{
	auto &his = player.its<Standing>();
	if(!pay(player, RewardType::eGold, FACTOR_GOLD[his.factor]))
		his.factor = 1;
	auto told = defenderOf<DATA_PVP_DEFENDER>(opponent, player, facesRight, LIVES);
	const Standing &other = opponent.its<Standing>();
	told.server_name = opponent.line ? "灯影城" : "黑风关";
	told.total_fight_times = opponent.line ? other.fights : 3 * opponent.role.ga.lv;
	told.win_times = opponent.line ? other.won : 2 * opponent.role.ga.lv;
	told.position_lv = opponent.line ? other.position : his.position;
	told.is_robot = !opponent.line;
	player.push(SCMD23103{told, SECONDS, facesRight});
}

void start(Player &one, Player &other)
{
	if(isPlayed(other)) // a real player, even if just disconnected
		return startDuel(one, other, LADDER);
	auto &fight = one.its<RobotFight>() = {other.id};
	for(Player *it : {&one, &other})
		fight.lives[it->id] = strengthIn(*it, one, LIVES).hp;
	one.its<Alone>().ready = [&one] { one.its<RobotFight>().ends = now() + SIGN + SECONDS; };
	enterScene(one, LAKE, DUEL_LEFT, DUEL_Y);
}

void endRobotFight(Player &player, bool won)
{
	const RobotFight fight = std::exchange(player.its<RobotFight>(), {});
	player.its<Alone>() = {};
	if(const auto robot = playerOf(player.server, fight.robot))
		settle(player, *robot, won);
}

void watch(Player &player)
{
	RobotFight &fight = player.its<RobotFight>();
	if(!fight.robot)
		return;
	if(player.scene != LAKE)
		return endRobotFight(player, false);
	if(fight.ends && now() >= fight.ends - SECONDS && !std::exchange(fight.counts, true))
		tellTime(player, SECONDS);
	if(fight.ends && now() >= fight.ends)
		endRobotFight(player, fight.lives.at(player.id) > fight.lives.at(fight.robot));
}

constexpr DuelQueue QUEUE{introduce, start};

const Kept standing("pvp", [](Player &player, Chest &chest) {
	auto &its = player.its<Standing>();
	chest(its.position, its.exp, its.fights, its.won, its.streak, its.reports);
});

const Kept today("pvpToday", keepToday<PvpToday, &PvpToday::streak, &PvpToday::purchases>);

const Feature pvp([](GameServer &server) {
	server.greet([](Player &player) { player.its<Standing>().extraHours = false; });
	server.go([](Player &player) {
		auto &told = player.its<Standing>().extraHours;
		if(isExtraHour() != told)
			player.push(SCMD23108{told = isExtraHour()});
		watch(player);
	});
	server.answer<CCMD23100>([](Player &player, const CCMD23100 &) {
		const Standing &his = player.its<Standing>();
		const PvpPositionRow *next = table<PvpCfg>().get_position(his.position + 1);
		const int purchases = player.today<PvpToday>().purchases;
		return SCMD23100{.position_lv = uint8_t(his.position),
						 .exp = his.exp,
						 .exp_limit = positionOf(his).exp_limit,
						 .total_fight_times = his.fights,
						 .win_times = his.won,
						 .win_streak = his.streak,
						 .remain_fight_times = player.today<ModeTimes>().left[FunctionIDS::Pvp],
						 .remain_buy_times = int16_t(PURCHASES - purchases),
						 .buy_gold = PRICE,
						 .next_reward_position_lv = uint8_t(next ? next->level : 0),
						 .system_time = int(now()),
						 .pvp_reports = his.reports,
						 .server_name = "灯影城",
						 .hp_mult = LIVES,
						 .factor_five_gold = FACTOR_GOLD[2],
						 .factor_ten_gold = FACTOR_GOLD[3]};
	});
	server.answer<CCMD23101>([](Player &player, const CCMD23101 &asked) {
		const int factor = std::clamp<int>(asked.reward_factor, 1, 3);
		if(*purse(player, RewardType::eGold) < FACTOR_GOLD[factor])
			return SCMD23101{NO_GOLD};
		player.its<Standing>().factor = factor;
		lookForOpponent(player, QUEUE);
		return SCMD23101{};
	});
	server.answer<CCMD23102>([](Player &player, const CCMD23102 &) {
		stopLooking(player);
		return SCMD23102{};
	});
	server.answer<CCMD23106>([](Player &player, const CCMD23106 &) {
		int &purchases = player.today<PvpToday>().purchases;
		if(purchases >= PURCHASES)
			return SCMD23106{.ret = LIMIT};
		if(!pay(player, RewardType::eGold, PRICE))
			return SCMD23106{.ret = NOT_ENOUGH};
		return SCMD23106{.remain_buy_times = int16_t(PURCHASES - ++purchases),
						 .remain_fight_times = ++player.today<ModeTimes>().left[FunctionIDS::Pvp],
						 .buy_gold = PRICE};
	});
	server.answer<CCMD23107>([](Player &player, const CCMD23107 &hit) {
		auto &fight = player.its<RobotFight>();
		const auto life = fight.lives.find(hit.player_id);
		if(life == fight.lives.end())
			return;
		life->second = hit.hp;
		if(hit.hp <= 0)
			endRobotFight(player, hit.player_id != player.id);
	});
});
}

/*
 * Runs ranked duels from the search for an opponent to the rewards. startMatching stores the
 * chosen reward factor and starts the search; announceOpponent takes the gold once an opponent is
 * found, and startPvpDuel begins the fight. Duels between humans are left to startDuel, while a
 * fight against a bot is tracked here in BotFight and ended by a hit, by the clock or by leaving
 * the scene. Both kinds end in rewardDuel, which updates the PvpRecord and sends the result. The
 * lasting record, the numbers of the day and the running bot fight are separate data, since they
 * are reset at different times.
 */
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
constexpr int EXTRA_HOURS[] = {12, 20}; // in these hours, fights bring more experience

constexpr int MAX_REWARD_FACTOR = 3;
// The index is the reward factor itself. Factor 1 is free, and startMatching keeps the factor
// between 1 and MAX_REWARD_FACTOR, so raising that limit needs another price here.
constexpr int PRICE_BY_FACTOR[] = {0, 0, 20, 50}; // gold for a higher reward factor, which counts for one fight
constexpr int FIGHT_PRICE = 20, MAX_PURCHASES = 5; // additional fights: gold for each, and number per day
constexpr int MAX_REPORTS = 3;
constexpr int SPIRIT_WON = 40, SPIRIT_LOST = 15;
constexpr int EXP_PER_STREAK = 3, LONGEST_STREAK = 10; // for each victory in a row on the same day

// The streak here goes on from day to day, while the one in PvpToday counts for the bonus
// experience. A defeat ends both.
struct PvpRecord {
	int position = 1, exp = 0, fights = 0, won = 0, streak = 0;
	std::vector<DATA_PVP_REPORT> reports; // the latest first
	int chosenFactor = 1, paidFactor = 1; // reward factors: for the next search, and for the next fight
	// Whether fights bring extra rewards, as last sent to the client. Empty after each login, because a client that
	// reconnects still shows the old state.
	std::optional<bool> reportedExtraHours;
};

struct PvpToday {
	int streak = 0, purchases = 0;
};

// Goes through three states: no fight while botId is 0, waiting for the client to load while
// endTime is 0, and running after that.
struct BotFight {
	ObjId botId; // 0 without a fight
	std::map<ObjId, int64_t> lives;
	double endTime = 0; // on the wall clock; 0 before the fight begins
	bool countdownSent = false; // whether the client was told how long the fight lasts
};

bool isExtraHour()
{
	// The whole hour counts, so 12 stands for 12:00 to 12:59.
	return std::ranges::find(EXTRA_HOURS, the<Days>().date().tm_hour) != std::end(EXTRA_HOURS);
}

// Returns a reference, so callers count fights down and up through it. It is unsigned and would
// wrap around below 0, so check it before taking one away.
uint8_t &remainingPvpFights(Player &player) // fights with rewards
{
	return player.dailyData<ModeTimes>().remaining[FunctionIDS::Pvp];
}

// The position must have a row in the table, since the result isn't checked. addPvpExperience
// keeps to this by looking up the next row before it raises the position.
const PvpPositionRow &pvpPositionRow(const PvpRecord &record)
{
	return *table<PvpCfg>().get_position(record.position);
}

// ---------------------------------------------------------------- results and rewards

// Adds experience and returns whether the position rises. At the last position, experience stays below the limit.
bool addPvpExperience(Player &player, PvpRecord &record, int exp)
{
	record.exp += exp;
	bool rises = false;
	// One gain can pass several positions, and each of them gives its own rewards. With a limit of
	// 100, 90 experience and a gain of 30, the position rises and 20 remain.
	while(record.exp >= pvpPositionRow(record).exp_limit) {
		const PvpPositionRow *nextPosition = table<PvpCfg>().get_position(record.position + 1);
		if(!nextPosition) {
			record.exp = pvpPositionRow(record).exp_limit - 1;
			break;
		}
		// The old limit must be taken off before the position changes, because pvpPositionRow
		// reads the current position.
		record.exp -= pvpPositionRow(record).exp_limit;
		record.position++;
		rises = true;
		giveRewards(player, rewardsForCareer(nextPosition->upgrade_rewards, player.role.ga.career));
	}
	return rises;
}

void recordDuel(Player &player, const Player &opponent, bool won)
{
	auto &record = player.data<PvpRecord>();
	auto &today = player.dailyData<PvpToday>();
	record.fights++;
	if(won) {
		record.won++;
		record.streak++;
		today.streak++;
	} else {
		record.streak = 0;
		today.streak = 0;
	}
	record.reports.insert(record.reports.begin(), {int(now()), opponent.id, opponent.role.ga.name, won});
	// The newest report was put in front, so the cut removes the oldest. The minimum keeps a
	// shorter list from being filled up with empty reports.
	record.reports.resize(std::min<size_t>(record.reports.size(), MAX_REPORTS));
}

void rewardDuel(Player &player, Player &opponent, bool won)
{
	// Without fights left, the duel still counts for the record and the daily task, but experience
	// and spirit stay at 0.
	const bool bringsRewards = remainingPvpFights(player) > 0;
	if(bringsRewards)
		remainingPvpFights(player)--;
	countDailyTaskProgress(player, FunctionIDS::Pvp);
	// The duel is recorded before the rewards are calculated, so a victory already counts in its
	// own streak bonus and a defeat brings none.
	recordDuel(player, opponent, won);

	auto &record = player.data<PvpRecord>();
	const int dailyStreak = player.dailyData<PvpToday>().streak;
	MatchedDuelResult result{
		.fight_result = won, .reward_factor = uint8_t(record.paidFactor), .daily_win_streak = int16_t(dailyStreak)};
	result.is_extra_reward_timeslot = isExtraHour();
	if(bringsRewards) {
		// Example: base 100, a victory in an extra hour, the fourth in a row today, and factor 2
		// give (100 + 50 + 12) * 2 = 324 experience and 80 spirit. A defeat halves the base first,
		// so the extra share is halved as well.
		result.base_exp = pvpPositionRow(record).base_exp / (won ? 1 : 2);
		result.extra_base_exp = isExtraHour() ? result.base_exp / 2 : 0;
		result.win_streak_exp = EXP_PER_STREAK * std::min(dailyStreak, LONGEST_STREAK);
		result.total_exp = (result.base_exp + result.extra_base_exp + result.win_streak_exp) * record.paidFactor;
		result.total_spirit = (won ? SPIRIT_WON : SPIRIT_LOST) * record.paidFactor;
	}

	// The position and experience in the result are read after this call, so the client gets the
	// new standing. The base experience above still came from the old position.
	result.is_upgrade = addPvpExperience(player, record, result.total_exp);
	result.position_lv = record.position;
	result.pvp_exp = record.exp;
	// The paid factor is used up by this fight. The result already holds its own copy.
	record.paidFactor = 1;
	giveRewards(player, {{RewardType::eFightingSpirit, result.total_spirit, 0}});
	player.push(result);
}

// ---------------------------------------------------------------- the fight

void sendTimeLeft(Player &player, int seconds)
{
	player.push(MatchedDuelTimeLeft{int16_t(seconds)});
}

constexpr DuelKind MATCHED_DUEL{.scene = DUEL_SCENE,
								.maxSeconds = DUEL_SECONDS,
								.introduceOpponent = nullptr,
								.onFightStarted = sendTimeLeft,
								.onFightEnded = rewardDuel,
								.lifeFactor = LIFE_FACTOR};

void startBotFight(Player &player, Player &bot)
{
	BotFight &fight = player.data<BotFight>();
	fight = {.botId = bot.id};
	// Both lives are set before the scene opens, because hits and the end of the time look them up
	// by fighter.
	for(Player *fighter : {&player, &bot})
		fight.lives[fighter->id] = makeDuelAttributes(*fighter, player, LIFE_FACTOR).hp;

	// The clock starts when the client has loaded the scene, so a slow loading doesn't shorten the
	// fight. The handler must be in place before enterScene.
	player.data<ClientBattle>().onLoaded = [&player] {
		player.data<BotFight>().endTime = now() + START_SIGN_SECONDS + DUEL_SECONDS;
	};
	enterScene(player, DUEL_SCENE, DUEL_LEFT, DUEL_Y);
}

void startPvpDuel(Player &one, Player &other)
{
	if(isHuman(other)) // includes players who have just lost the connection
		startDuel(one, other, MATCHED_DUEL);
	else
		startBotFight(one, other);
}

void endBotFight(Player &player, bool won)
{
	// The fight is cleared before the rewards, so a late hit or the next tick can't end it a
	// second time. If the bot can't be found any more, the fight ends without a result.
	const BotFight fight = std::exchange(player.data<BotFight>(), {});
	player.data<ClientBattle>() = {};
	if(const auto bot = findPlayerById(player.server, fight.botId))
		rewardDuel(player, *bot, won);
}

void updateBotFight(Player &player)
{
	BotFight &fight = player.data<BotFight>();
	if(!fight.botId)
		return;
	// Leaving the scene counts as a defeat. This comes before the check of endTime, so it also
	// ends a fight that never finished loading.
	if(player.scene != DUEL_SCENE) {
		endBotFight(player, false);
		return;
	}
	if(!fight.endTime)
		return;

	// The fight proper begins START_SIGN_SECONDS after loading. The 180 seconds are announced
	// then, and just once.
	const bool hasBegun = now() >= fight.endTime - DUEL_SECONDS;
	if(hasBegun && !fight.countdownSent) {
		fight.countdownSent = true;
		sendTimeLeft(player, DUEL_SECONDS);
	}
	// When time runs out, the player needs more life left than the bot. A tie is a defeat.
	if(now() >= fight.endTime)
		endBotFight(player, fight.lives.at(player.id) > fight.lives.at(fight.botId));
}

void onHitInBotFight(Player &player, const ReportMatchedDuelLife &request)
{
	auto &fight = player.data<BotFight>();
	// Without a fight the map is empty, so late reports end here, as do reports about anyone but
	// the two fighters.
	const auto life = fight.lives.find(request.player_id);
	if(life == fight.lives.end())
		return;

	// The client reports the remaining life and not the damage. Whoever reaches 0 loses, so the
	// player wins if it's the bot.
	life->second = request.hp;
	if(request.hp <= 0)
		endBotFight(player, request.player_id != player.id);
}

// ---------------------------------------------------------------- matchmaking

void announceOpponent(Player &player, Player &opponent, bool facesRight)
{
	auto &record = player.data<PvpRecord>();
	// Gold is taken only now, so a search without an opponent costs nothing. If the gold was spent
	// while searching, the fight goes on with factor 1.
	const bool hasPaid = pay(player, RewardType::eGold, PRICE_BY_FACTOR[record.chosenFactor]);
	record.paidFactor = hasPaid ? record.chosenFactor : 1;

	auto defender = makeOpponentInfo<DATA_PVP_DEFENDER>(opponent, player, facesRight, LIFE_FACTOR);
	const bool isBot = !opponent.line;
	defender.is_robot = isBot;
	if(isBot) {
		defender.server_name = "黑风关";
		// A bot's history is made up from its level: at level 30, it shows 90 fights and 60
		// victories. Its position is that of the player.
		defender.total_fight_times = 3 * opponent.role.ga.lv;
		defender.win_times = 2 * opponent.role.ga.lv;
		defender.position_lv = record.position;
	} else {
		const PvpRecord &opponentRecord = opponent.data<PvpRecord>();
		defender.server_name = "灯影城";
		defender.total_fight_times = opponentRecord.fights;
		defender.win_times = opponentRecord.won;
		defender.position_lv = opponentRecord.position;
	}
	player.push(MatchedDuelOpponentFound{defender, DUEL_SECONDS, facesRight});
}

constexpr DuelQueue QUEUE{announceOpponent, startPvpDuel};

DuelMatchingStarted startMatching(Player &player, const StartDuelMatching &request)
{
	enum Refusal : uint8_t { NO_GOLD = 1 };
	const int factor = std::clamp<int>(request.reward_factor, 1, MAX_REWARD_FACTOR);
	// This only checks the balance, and announceOpponent takes the gold later.
	if(*currencyAmount(player, RewardType::eGold) < PRICE_BY_FACTOR[factor])
		return {NO_GOLD};

	player.data<PvpRecord>().chosenFactor = factor;
	startOpponentSearch(player, QUEUE);
	return {};
}

DuelMatchingStopped stopMatching(Player &player, const StopDuelMatching &)
{
	cancelOpponentSearch(player);
	return {};
}

// ---------------------------------------------------------------- the player's state

MatchedDuelState makePvpState(Player &player, const RequestMatchedDuelState &)
{
	const PvpRecord &record = player.data<PvpRecord>();
	const PvpPositionRow *nextPosition = table<PvpCfg>().get_position(record.position + 1);
	const int purchases = player.dailyData<PvpToday>().purchases;
	return {.position_lv = uint8_t(record.position),
			.exp = record.exp,
			.exp_limit = pvpPositionRow(record).exp_limit,
			.total_fight_times = record.fights,
			.win_times = record.won,
			.win_streak = record.streak,
			.remain_fight_times = remainingPvpFights(player),
			.remain_buy_times = int16_t(MAX_PURCHASES - purchases),
			.buy_gold = FIGHT_PRICE,
			.next_reward_position_lv = uint8_t(nextPosition ? nextPosition->level : 0),
			.system_time = int(now()),
			.pvp_reports = record.reports,
			.server_name = "灯影城",
			.hp_mult = LIFE_FACTOR,
			.factor_five_gold = PRICE_BY_FACTOR[2],
			.factor_ten_gold = PRICE_BY_FACTOR[3]};
}

MatchedDuelBought buyFight(Player &player, const BuyMatchedDuel &)
{
	enum Refusal : uint8_t { NO_PURCHASES_LEFT = 1, NO_GOLD };
	int &purchases = player.dailyData<PvpToday>().purchases;
	// Checked before paying, so that a refused purchase takes no gold. The counters change only
	// after the payment has succeeded.
	if(purchases >= MAX_PURCHASES)
		return {.ret = NO_PURCHASES_LEFT};
	if(!pay(player, RewardType::eGold, FIGHT_PRICE))
		return {.ret = NO_GOLD};

	purchases++;
	remainingPvpFights(player)++;
	return {.remain_buy_times = int16_t(MAX_PURCHASES - purchases),
			.remain_fight_times = remainingPvpFights(player),
			.buy_gold = FIGHT_PRICE};
}

void sendExtraHours(Player &player)
{
	auto &reported = player.data<PvpRecord>().reportedExtraHours;
	// An empty value equals neither true nor false, so the first tick after a login sends the
	// state. After that, a message goes out only when the state changes.
	if(reported == isExtraHour())
		return;
	reported = isExtraHour();
	player.push(MatchedDuelBonusActive{*reported});
}

void onPlayerEntered(Player &player)
{
	player.data<PvpRecord>().reportedExtraHours.reset();
}

const Kept standing("pvp", [](Player &player, Archive &archive) {
	auto &record = player.data<PvpRecord>();
	// After a restart, the next tick ends a fight against a bot with a defeat, because the player has left it.
	ObjId &opponentId = player.data<BotFight>().botId;
	archive(record.position, record.exp, record.fights, record.won, record.streak, record.reports, opponentId);
});

// The purchases are stored with the streak, since otherwise a restart would allow the full number
// again on the same day.
const Kept today("pvpToday", serializeToday<PvpToday, &PvpToday::streak, &PvpToday::purchases>);

const Feature pvp([](GameServer &server) {
	server.callOnPlayerEntered(onPlayerEntered);
	server.callOnPlayerTick(sendExtraHours);
	server.callOnPlayerTick(updateBotFight);
	server.answer<RequestMatchedDuelState>(makePvpState);
	server.answer<StartDuelMatching>(startMatching);
	server.answer<StopDuelMatching>(stopMatching);
	server.answer<BuyMatchedDuel>(buyFight);
	server.answer<ReportMatchedDuelLife>(onHitInBotFight);
});
}

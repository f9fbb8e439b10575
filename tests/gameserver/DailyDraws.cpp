/*
 * Gives a player two independent draws per day and answers the client's requests for them. Draws
 * keeps what was won over all days, while DrawnToday only holds the flags of the current day. Both
 * draws get their state from dailyDrawState, and both set their flag before they give the reward,
 * so the state in the reply already includes this draw.
 */
#include "gameserver/DailyDraws.h"
#include "config/tables/RewardCfg.h"
#include "core/Enums.h"
#include "core/Random.h"
#include "gameserver/Kept.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "gameserver/Welfare.h"
#include "net/messages/pt_13.h"

// Two draws a day for new players: one wins gold, the other a prize from the prize board.
namespace {
enum State : uint8_t { USED_TODAY, READY, READY_TOMORROW };
constexpr uint8_t ALREADY_DRAWN = 1; // the only refusal

struct Draws {
	int gold = 0; // all gold won so far
	std::vector<int16_t> prizes; // the prizes won so far
};
struct DrawnToday {
	bool gold = false, prize = false;
};

// The last day needs its own case because no draw follows it: after drawing on day 7 the state is
// READY_TOMORROW, on day 8 it is USED_TODAY. From day 9 on it is USED_TODAY even without a draw.
State dailyDrawState(Player &player, bool isDrawnToday)
{
	constexpr int DAYS = 8; // the activity centre shows the draws only during these days
	const int day = countLoginDays(player);
	if(day > DAYS || (isDrawnToday && day == DAYS))
		return USED_TODAY;
	return isDrawnToday ? READY_TOMORROW : READY;
}

// ---------------------------------------------------------------- the prize board

State prizeDrawState(Player &player)
{
	return dailyDrawState(player, player.dailyData<DrawnToday>().prize);
}

PrizeBoard makePrizeBoard(Player &player)
{
	return {int16_t(countLoginDays(player)), player.data<Draws>().prizes, prizeDrawState(player)};
}

PrizeDrawn drawPrize(Player &player, const DrawPrize &)
{
	auto &wonPrizes = player.data<Draws>().prizes;
	// Each prize can be won only once, so the board may run empty before the days are over. Then
	// the draw is refused even in state READY.
	std::vector<int> remainingPrizes;
	for(auto &[prize, row] : table<RewardCfg>().getIphoneReward())
		if(std::ranges::count(wonPrizes, prize) == 0)
			remainingPrizes.push_back(prize);

	const State state = prizeDrawState(player);
	if(remainingPrizes.empty() || state != READY)
		return {ALREADY_DRAWN, 0, wonPrizes, state};

	player.dailyData<DrawnToday>().prize = true;
	// fromOneTo starts at 1, so 1 is subtracted to get an index. The list can't be empty here.
	const int prize = remainingPrizes[the<GameRandom>().fromOneTo(remainingPrizes.size()) - 1];
	wonPrizes.push_back(prize);
	const auto &rewards = table<RewardCfg>().getIphoneRewardByIndex(prize)->rewards;
	giveRewards(player, rewardsForCareer(rewards, player.role.ga.career));
	// Comes after the flag is set, when remainingPrizeDraws already returns 0.
	sendBadgeCounts(player);
	return {0, int16_t(prize), wonPrizes, prizeDrawState(player)};
}

// ---------------------------------------------------------------- gold

State goldDrawState(Player &player)
{
	return dailyDrawState(player, player.dailyData<DrawnToday>().gold);
}

SlotLottery makeSlotLottery(Player &player)
{
	return {int16_t(countLoginDays(player)), player.data<Draws>().gold, goldDrawState(player)};
}

SlotDrawn drawSlot(Player &player, const DrawSlot &)
{
	constexpr int MAX_GOLD = 60;
	// A reference, so the addition below changes the stored total.
	int &totalGold = player.data<Draws>().gold;
	const State state = goldDrawState(player);
	if(state != READY)
		return {ALREADY_DRAWN, 0, totalGold, state};

	player.dailyData<DrawnToday>().gold = true;
	const int gold = the<GameRandom>().fromOneTo(MAX_GOLD);
	totalGold += gold;
	giveRewards(player, {{RewardType::eGold, gold}});
	return {0, gold, totalGold, goldDrawState(player)};
}

const Kept keptDraws("dailyDraws", [](Player &player, Archive &archive) {
	archive(player.data<Draws>().gold, player.data<Draws>().prizes);
});

const Kept keptDrawnToday("drawnToday", serializeToday<DrawnToday, &DrawnToday::gold, &DrawnToday::prize>);

const Feature dailyDraws([](GameServer &server) {
	answerAndUpdateDaily<RequestPrizeBoard>(server, makePrizeBoard);
	server.answer<DrawPrize>(drawPrize);
	answerAndUpdateDaily<RequestSlotLottery>(server, makeSlotLottery);
	server.answer<DrawSlot>(drawSlot);
});
}

int remainingPrizeDraws(Player &player)
{
	return prizeDrawState(player) == READY ? 1 : 0;
}

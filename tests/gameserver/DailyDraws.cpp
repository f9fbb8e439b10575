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
enum State : uint8_t { DRAWN, WAITS, TOMORROW };
constexpr uint8_t ALREADY = 1;

struct Draws {
	int gold = 0;
	std::vector<int16_t> prizes;
};
struct DrawnToday {
	bool gold = false, prize = false;
};

uint8_t dailyDrawState(Player &player, bool drawn)
{
	constexpr int DAYS = 8; // the activity centre shows the draws only during these days
	const int day = countLoginDays(player);
	return day > DAYS || (drawn && day == DAYS) ? DRAWN : drawn ? TOMORROW : WAITS;
}

const Kept drawn("dailyDraws", [](Player &player, Archive &archive) {
	archive(player.data<Draws>().gold, player.data<Draws>().prizes);
});

const Kept today("drawnToday", serializeToday<DrawnToday, &DrawnToday::gold, &DrawnToday::prize>);

const Feature dailyDraws([](GameServer &server) {
	answerAndUpdateDaily<RequestPrizeBoard>(server, [](Player &player) {
		return PrizeBoard{int16_t(countLoginDays(player)), player.data<Draws>().prizes,
						  dailyDrawState(player, player.dailyData<DrawnToday>().prize)};
	});
	server.answer<DrawPrize>([](Player &player, const DrawPrize &) {
		auto &prizes = player.data<Draws>().prizes;
		std::vector<int> left;
		for(auto &[prize, row] : table<RewardCfg>().getIphoneReward())
			if(std::ranges::find(prizes, prize) == prizes.end())
				left.push_back(prize);
		bool &done = player.dailyData<DrawnToday>().prize;
		if(const uint8_t state = dailyDrawState(player, done); left.empty() || state != WAITS)
			return PrizeDrawn{ALREADY, 0, prizes, state};
		done = true;
		const int drawn = left[the<GameRandom>().fromOneTo(left.size()) - 1];
		prizes.push_back(drawn);
		giveRewards(player,
					rewardsForCareer(table<RewardCfg>().getIphoneRewardByIndex(drawn)->rewards, player.role.ga.career));
		sendBadgeCounts(player);
		return PrizeDrawn{0, int16_t(drawn), prizes, DRAWN};
	});
	answerAndUpdateDaily<RequestSlotLottery>(server, [](Player &player) {
		return SlotLottery{int16_t(countLoginDays(player)), player.data<Draws>().gold,
						   dailyDrawState(player, player.dailyData<DrawnToday>().gold)};
	});
	server.answer<DrawSlot>([](Player &player, const DrawSlot &) {
		constexpr int MOST = 60;
		int &all = player.data<Draws>().gold;
		bool &done = player.dailyData<DrawnToday>().gold;
		if(const uint8_t state = dailyDrawState(player, done); state != WAITS)
			return SlotDrawn{ALREADY, 0, all, state};
		done = true;
		const int gold = the<GameRandom>().fromOneTo(MOST);
		all += gold;
		giveRewards(player, {{RewardType::eGold, gold}});
		return SlotDrawn{0, gold, all, DRAWN};
	});
});
}

int remainingPrizeDraws(Player &player)
{
	return dailyDrawState(player, player.dailyData<DrawnToday>().prize) == WAITS;
}

#include "gameserver/DailyDraws.h"
#include "config/tables/RewardCfg.h"
#include "core/Enums.h"
#include "core/Random.h"
#include "gameserver/Kept.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "gameserver/Welfare.h"
#include "net/messages/pt_13.h"

// Two draws a day for new players: one for gold and one on the prize board.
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

uint8_t stateOf(Player &player, bool drawn)
{
	constexpr int DAYS = 8; // the activity centre shows the draws only during these days
	const int day = visitsOf(player);
	return day > DAYS || (drawn && day == DAYS) ? DRAWN : drawn ? TOMORROW : WAITS;
}

const Kept drawn("dailyDraws",
				 [](Player &player, Chest &archive) { archive(player.its<Draws>().gold, player.its<Draws>().prizes); });

const Kept today("drawnToday", keepToday<DrawnToday, &DrawnToday::gold, &DrawnToday::prize>);

const Feature dailyDraws([](GameServer &server) {
	answerByDay<CCMD13050>(server, [](Player &player) {
		return SCMD13050{int16_t(visitsOf(player)), player.its<Draws>().prizes,
						 stateOf(player, player.today<DrawnToday>().prize)};
	});
	server.answer<CCMD13051>([](Player &player, const CCMD13051 &) {
		auto &prizes = player.its<Draws>().prizes;
		std::vector<int> left;
		for(auto &[prize, row] : table<RewardCfg>().getIphoneReward())
			if(std::ranges::find(prizes, prize) == prizes.end())
				left.push_back(prize);
		bool &done = player.today<DrawnToday>().prize;
		if(const uint8_t state = stateOf(player, done); left.empty() || state != WAITS)
			return SCMD13051{ALREADY, 0, prizes, state};
		done = true;
		const int drawn = left[the<GameRandom>().fromOneTo(left.size()) - 1];
		prizes.push_back(drawn);
		give(player, rewardsOf(table<RewardCfg>().getIphoneRewardByIndex(drawn)->rewards, player.role.ga.career));
		tellCounts(player);
		return SCMD13051{0, int16_t(drawn), prizes, DRAWN};
	});
	answerByDay<CCMD13054>(server, [](Player &player) {
		return SCMD13054{int16_t(visitsOf(player)), player.its<Draws>().gold,
						 stateOf(player, player.today<DrawnToday>().gold)};
	});
	server.answer<CCMD13055>([](Player &player, const CCMD13055 &) {
		constexpr int MOST = 60;
		int &all = player.its<Draws>().gold;
		bool &done = player.today<DrawnToday>().gold;
		if(const uint8_t state = stateOf(player, done); state != WAITS)
			return SCMD13055{ALREADY, 0, all, state};
		done = true;
		const int gold = the<GameRandom>().fromOneTo(MOST);
		all += gold;
		give(player, {{RewardType::eGold, gold}});
		return SCMD13055{0, gold, all, DRAWN};
	});
});
}

int prizesToDraw(Player &player)
{
	return stateOf(player, player.today<DrawnToday>().prize) == WAITS;
}

#include "core/Enums.h"
#include "features/camp/BankTerms.h"
#include "gameserver/Kept.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "net/messages/pt_45.h"
#include <random>

// Sells coins for gold. The first trade of a day is free; some trades bring two to five times as many coins.
namespace {
enum Refusal : uint8_t { NO_GOLD = 1, NO_TIMES };
constexpr int TRADES = 10; // per day, and as many more for each VIP level

struct Counter {
	int trades = 0;
};

struct Fortune {
	std::mt19937 chance{7}; // fixed seed: the same sequence for every player
};

int luck(Player &player)
{
	const int drawn = player.its<Fortune>().chance() % 100;
	return drawn < 2 ? 5 : drawn < 8 ? 3 : drawn < 20 ? 2 : 1;
}

const Kept trades("trades", keepToday<Counter, &Counter::trades>);

const Kept fortune("bankLuck", [](Player &player, Chest &archive) { archive(player.its<Fortune>().chance); });

const Feature bank([](GameServer &server) {
	answerByDay<CCMD45019>(server, [](Player &player) { return SCMD45019{player.today<Counter>().trades}; });
	server.answer<CCMD45020>([](Player &player, const CCMD45020 &) {
		int &trades = player.today<Counter>().trades;
		const auto &role = player.role.ga;
		if(trades >= TRADES * (1 + role.vip))
			return SCMD45020{NO_TIMES};
		if(!pay(player, RewardType::eGold, exchangePrice(trades + 1)))
			return SCMD45020{NO_GOLD};
		trades++;
		const int times = luck(player), coins = coinsPerExchange(role.lv) * times;
		give(player, {{RewardType::eCoin, coins}});
		return SCMD45020{.coin = coins, .mul = times};
	});
});
}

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
constexpr int TRADES_PER_DAY = 10; // for VIP level 0; each VIP level adds ten more

struct TradesToday {
	int trades = 0;
};

struct BankRandom {
	std::mt19937 random{7}; // fixed seed: the same sequence for every player
};

int drawMultiplier(Player &player)
{
	const int drawn = player.data<BankRandom>().random() % 100;
	return drawn < 2 ? 5 : drawn < 8 ? 3 : drawn < 20 ? 2 : 1;
}

const Kept trades("trades", serializeToday<TradesToday, &TradesToday::trades>);

const Kept fortune("bankLuck", [](Player &player, Archive &archive) { archive(player.data<BankRandom>().random); });

const Feature bank([](GameServer &server) {
	answerAndUpdateDaily<RequestBankExchangeCount>(
		server, [](Player &player) { return BankExchangeCount{player.dailyData<TradesToday>().trades}; });
	server.answer<ExchangeGoldAtBank>([](Player &player, const ExchangeGoldAtBank &) {
		int &trades = player.dailyData<TradesToday>().trades;
		const auto &role = player.role.ga;
		if(trades >= TRADES_PER_DAY * (1 + role.vip))
			return GoldExchangedAtBank{NO_TIMES};
		if(!pay(player, RewardType::eGold, exchangePrice(trades + 1)))
			return GoldExchangedAtBank{NO_GOLD};
		trades++;
		const int times = drawMultiplier(player), coins = coinsPerExchange(role.lv) * times;
		giveRewards(player, {{RewardType::eCoin, coins}});
		return GoldExchangedAtBank{.coin = coins, .mul = times};
	});
});
}

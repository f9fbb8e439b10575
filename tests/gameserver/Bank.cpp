#include "core/Enums.h"
#include "features/camp/BankTerms.h"
#include "gameserver/Kept.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "net/messages/pt_45.h"
#include <random>

// Sells coins for gold. The first trade of a day is free; some trades bring two to five times as many coins.
namespace {
struct TradesToday {
	int count = 0;
};

struct BankRandom {
	std::mt19937 random{7}; // fixed seed: the same sequence for every player
};

int drawMultiplier(Player &player)
{
	const int percent = player.data<BankRandom>().random() % 100;
	if(percent < 2)
		return 5;
	if(percent < 8)
		return 3;
	return percent < 20 ? 2 : 1;
}

BankExchangeCount countTrades(Player &player)
{
	return {player.dailyData<TradesToday>().count};
}

GoldExchangedAtBank tradeGold(Player &player, const ExchangeGoldAtBank &)
{
	enum Refusal : uint8_t { NO_GOLD = 1, NO_TRADE_LEFT };
	constexpr int TRADES_PER_DAY = 10; // for VIP level 0; each VIP level adds ten more

	int &trades = player.dailyData<TradesToday>().count;
	const auto &role = player.role.ga;
	if(trades >= TRADES_PER_DAY * (1 + role.vip))
		return {NO_TRADE_LEFT};
	if(!pay(player, RewardType::eGold, exchangePrice(trades + 1)))
		return {NO_GOLD};
	trades++;

	const int multiplier = drawMultiplier(player);
	const int coins = coinsPerExchange(role.lv) * multiplier;
	giveRewards(player, {{RewardType::eCoin, coins}});
	return {.coin = coins, .mul = multiplier};
}

const Kept keptTrades("trades", serializeToday<TradesToday, &TradesToday::count>);

const Kept keptRandom("bankLuck", [](Player &player, Archive &archive) { archive(player.data<BankRandom>().random); });

const Feature bank([](GameServer &server) {
	answerAndUpdateDaily<RequestBankExchangeCount>(server, countTrades);
	server.answer<ExchangeGoldAtBank>(tradeGold);
});
}

#include "config/tables/VipCfg.h"
#include "core/Enums.h"
#include "gameserver/Bag.h"
#include "gameserver/Company.h"
#include "gameserver/Days.h"
#include "gameserver/Kept.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "net/messages/pt_13.h"
#include "net/messages/pt_15.h"

namespace {
// A purchase of STAMINA points costs PRICE gold. One point recovers every RECOVERY_SECONDS.
constexpr int STAMINA = 60, PRICE = 50, RECOVERY_SECONDS = 360;
enum StaminaResult { BOUGHT = 0, NO_TIMES_LEFT = 1, NO_GOLD = 3 };
enum NameResult { RENAMED = 0, NAME_TAKEN = 1, NO_CARD = 4 };

struct Stamina {
	double lastRecovery = 0; // when the last point recovered, or when recovery began
};
struct StaminaToday {
	uint8_t bought = 0;
};

uint8_t remainingPurchases(Player &player)
{
	constexpr int USUAL = 3;
	const VipRow *vip = table<VipCfg>().get(player.role.ga.vip);
	return std::max(0, (vip ? vip->buy_ps_times : USUAL) - player.dailyData<StaminaToday>().bought);
}

void recoverStamina(Player &player)
{
	auto &stamina = player.data<Stamina>();
	const double now = the<WallClock>().now();
	const int missing = player.role.ga.ps_lim - player.role.ga.ps;
	if(missing <= 0 || !stamina.lastRecovery)
		stamina.lastRecovery = now;
	else if(const int points = std::min<double>(missing, (now - stamina.lastRecovery) / RECOVERY_SECONDS); points > 0) {
		stamina.lastRecovery += points * RECOVERY_SECONDS;
		giveRewards(player, {{RewardType::ePs, points}});
	}
}

StaminaTerms makeStaminaInfo(Player &player)
{
	const int missing = std::max(0, player.role.ga.ps_lim - player.role.ga.ps);
	const int next = missing ? RECOVERY_SECONDS - int(the<WallClock>().now() - player.data<Stamina>().lastRecovery) : 0;
	return {.bought_times = player.dailyData<StaminaToday>().bought,
			.remain_times = remainingPurchases(player),
			.gold = PRICE,
			.add_ps = STAMINA,
			.next_recovery_left_time = next,
			.recover_all_left_time = missing ? next + (missing - 1) * RECOVERY_SECONDS : 0,
			.recover_interval = RECOVERY_SECONDS};
}

StaminaBought buyStamina(Player &player, const BuyStamina &)
{
	if(!remainingPurchases(player))
		return {NO_TIMES_LEFT, 0};
	if(!pay(player, RewardType::eGold, PRICE))
		return {NO_GOLD, remainingPurchases(player)};
	player.dailyData<StaminaToday>().bought++;
	giveRewards(player, {{RewardType::ePs, STAMINA}});
	return {BOUGHT, remainingPurchases(player)};
}

const Kept stamina("stamina", [](Player &player, Archive &chest) { chest(player.data<Stamina>().lastRecovery); });

const Kept boughtStamina("staminaToday", serializeToday<StaminaToday, &StaminaToday::bought>);

const Feature role([](GameServer &server) {
	server.callOnPlayerTick(recoverStamina);
	answerAndUpdateDaily<RequestStaminaTerms>(server, makeStaminaInfo);
	server.answer<BuyStamina>(buyStamina);
	server.answer<ChangeOwnName>([&server](Player &player, const ChangeOwnName &asked) {
		if(server.findPlayerByName(asked.name))
			return OwnNameChanged{NAME_TAKEN, asked.name};
		if(!takeFromBag(player, CHANGE_PLAYER_NAME_BASE_GOODS_ID, 1))
			return OwnNameChanged{NO_CARD, asked.name};
		for(auto &other : humanPlayers(server))
			// Saved friend lists contain names. friendIds() replaces them by ids, which is only possible before the
			// player gets the new name.
			friendIds(*other);
		player.role.ga.name = asked.name;
		for(auto &other : server.onlinePlayers())
			if(other->scene == player.scene)
				other->push(PlayerNameChanged{player.id, asked.name});
		return OwnNameChanged{RENAMED, asked.name};
	});
});
}

/*
 * Regenerates stamina on the player tick, sells more of it for gold, and renames players in
 * exchange for a card. The Feature at the end connects these functions to the tick and to client
 * requests. The tick, the terms sent to the client and the saved data share one lastRecovery time,
 * which recoverStamina() moves forward.
 */
#include "config/tables/VipCfg.h"
#include "core/Enums.h"
#include "gameserver/Bag.h"
#include "gameserver/Days.h"
#include "gameserver/Kept.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "net/messages/pt_13.h"
#include "net/messages/pt_15.h"

// The player's stamina, which recovers over time or for gold, and the player's name.
namespace {
// ---------------------------------------------------------------- stamina

constexpr int STAMINA_PER_PURCHASE = 60, GOLD_PER_PURCHASE = 50;
constexpr int RECOVERY_SECONDS = 360; // for each point

struct Stamina {
	double lastRecovery = 0; // when the last point recovered, or when recovery began
};
struct StaminaToday {
	uint8_t purchases = 0;
};

uint8_t remainingPurchases(Player &player)
{
	constexpr int PURCHASES_WITHOUT_VIP = 3;
	const VipRow *vip = table<VipCfg>().get(player.role.ga.vip);
	const int maxPurchases = vip ? vip->buy_ps_times : PURCHASES_WITHOUT_VIP;
	// The clamp matters when the limit is below the purchases already made: 3 - 5 gives 0, where
	// -2 would wrap to 254 in the uint8_t.
	return std::max(0, maxPurchases - player.dailyData<StaminaToday>().purchases);
}

void recoverStamina(Player &player)
{
	double &lastRecovery = player.data<Stamina>().lastRecovery;
	const double currentTime = now();
	const int missingPoints = player.role.ga.ps_lim - player.role.ga.ps;
	// While stamina is full, the time follows the present, so the first interval starts when
	// points are spent. A time of 0, as saved at full stamina, starts the same way.
	if(missingPoints <= 0 || !lastRecovery) {
		lastRecovery = currentTime;
		return;
	}

	const int recoveredPoints = std::min<double>(missingPoints, (currentTime - lastRecovery) / RECOVERY_SECONDS);
	if(recoveredPoints > 0) {
		// Advances by whole intervals and not to the current time, so that the remainder counts
		// toward the next point: after 800 seconds, 2 points recover, the time moves by 720, and
		// 80 seconds carry over.
		lastRecovery += recoveredPoints * RECOVERY_SECONDS;
		giveRewards(player, {{RewardType::ePs, recoveredPoints}});
	}
}

StaminaTerms makeStaminaTerms(Player &player)
{
	StaminaTerms terms{.bought_times = player.dailyData<StaminaToday>().purchases,
					   .remain_times = remainingPurchases(player),
					   .gold = GOLD_PER_PURCHASE,
					   .add_ps = STAMINA_PER_PURCHASE,
					   .recover_interval = RECOVERY_SECONDS};
	const int missingPoints = player.role.ga.ps_lim - player.role.ga.ps;
	if(missingPoints > 0) {
		const int secondsSinceLast = now() - player.data<Stamina>().lastRecovery;
		terms.next_recovery_left_time = RECOVERY_SECONDS - secondsSinceLast;
		// With 3 points missing and 100 seconds passed, the next point is 260 seconds away and
		// full stamina 260 + 2 * 360 = 980.
		terms.recover_all_left_time = terms.next_recovery_left_time + (missingPoints - 1) * RECOVERY_SECONDS;
	}
	return terms;
}

StaminaBought buyStamina(Player &player, const BuyStamina &)
{
	enum Refusal : uint8_t { NO_PURCHASES_LEFT = 1, NO_GOLD = 3 };

	if(!remainingPurchases(player))
		return {NO_PURCHASES_LEFT, 0};
	if(!pay(player, RewardType::eGold, GOLD_PER_PURCHASE))
		return {NO_GOLD, remainingPurchases(player)};

	player.dailyData<StaminaToday>().purchases++;
	giveRewards(player, {{RewardType::ePs, STAMINA_PER_PURCHASE}});
	return {0, remainingPurchases(player)};
}

const Kept keptStamina("stamina", [](Player &player, Archive &archive) {
	double lastRecovery = player.data<Stamina>().lastRecovery;
	const bool isFull = player.role.ga.ps >= player.role.ga.ps_lim;
	if(isFull)
		lastRecovery = 0; // With the time, the file of the roles would change, and be written, every second.
	archive(lastRecovery);
	// Saving runs through here too, and must not overwrite the player's running time with the 0
	// written for full stamina.
	if(archive.isRestoring())
		player.data<Stamina>().lastRecovery = lastRecovery;
});
const Kept keptPurchases("staminaToday", serializeToday<StaminaToday, &StaminaToday::purchases>);

// ---------------------------------------------------------------- the name

OwnNameChanged changeName(Player &player, const ChangeOwnName &request)
{
	enum Refusal : uint8_t { NAME_TAKEN = 1, NO_CARD = 4 };

	GameServer &server = player.server;
	if(server.findPlayerByName(request.name))
		return {NAME_TAKEN, request.name};
	// Comes after the name check, so that a taken name costs no card.
	if(!takeFromBag(player, CHANGE_PLAYER_NAME_BASE_GOODS_ID, 1))
		return {NO_CARD, request.name};

	player.role.ga.name = request.name;
	for(auto &other : server.onlinePlayers())
		if(other->scene == player.scene)
			other->push(PlayerNameChanged{player.id, request.name});
	return {0, request.name};
}

const Feature role([](GameServer &server) {
	server.callOnPlayerTick(recoverStamina);
	answerAndUpdateDaily<RequestStaminaTerms>(server, makeStaminaTerms);
	server.answer<BuyStamina>(buyStamina);
	server.answer<ChangeOwnName>(changeName);
});
}

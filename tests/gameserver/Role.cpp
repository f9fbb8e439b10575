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
// Stamina points per purchase; price of a purchase in gold; seconds until another point recovers.
constexpr int STAMINA = 60, PRICE = 50, PACE = 360;
enum StaminaResult { BOUGHT = 0, NO_TIMES_LEFT = 1, NO_GOLD = 3 };
enum NameResult { RENAMED = 0, NAME_TAKEN = 1, NO_CARD = 4 };

struct Stamina {
	double grown = 0; // when the last point recovered, or when recovery began
};
struct StaminaToday {
	uint8_t bought = 0;
};

uint8_t buysLeft(Player &player)
{
	constexpr int USUAL = 3;
	const VipRow *vip = table<VipCfg>().get(player.role.ga.vip);
	return std::max(0, (vip ? vip->buy_ps_times : USUAL) - player.today<StaminaToday>().bought);
}

void recover(Player &player)
{
	auto &stamina = player.its<Stamina>();
	const double now = the<WallClock>().now();
	const int lacks = player.role.ga.ps_lim - player.role.ga.ps;
	if(lacks <= 0 || !stamina.grown)
		stamina.grown = now;
	else if(const int points = std::min<double>(lacks, (now - stamina.grown) / PACE); points > 0) {
		stamina.grown += points * PACE;
		give(player, {{RewardType::ePs, points}});
	}
}

SCMD13041 tellStamina(Player &player)
{
	const int lacks = std::max(0, player.role.ga.ps_lim - player.role.ga.ps);
	const int next = lacks ? PACE - int(the<WallClock>().now() - player.its<Stamina>().grown) : 0;
	return {.bought_times = player.today<StaminaToday>().bought,
			.remain_times = buysLeft(player),
			.gold = PRICE,
			.add_ps = STAMINA,
			.next_recovery_left_time = next,
			.recover_all_left_time = lacks ? next + (lacks - 1) * PACE : 0,
			.recover_interval = PACE};
}

SCMD13042 buyStamina(Player &player, const CCMD13042 &)
{
	if(!buysLeft(player))
		return {NO_TIMES_LEFT, 0};
	if(!pay(player, RewardType::eGold, PRICE))
		return {NO_GOLD, buysLeft(player)};
	player.today<StaminaToday>().bought++;
	give(player, {{RewardType::ePs, STAMINA}});
	return {BOUGHT, buysLeft(player)};
}

const Kept stamina("stamina", [](Player &player, Chest &chest) { chest(player.its<Stamina>().grown); });

const Kept boughtStamina("staminaToday", keepToday<StaminaToday, &StaminaToday::bought>);

const Feature role([](GameServer &server) {
	server.go(recover);
	answerByDay<CCMD13041>(server, tellStamina);
	server.answer<CCMD13042>(buyStamina);
	server.answer<CCMD15037>([&server](Player &player, const CCMD15037 &asked) {
		if(server.player(asked.name))
			return SCMD15037{NAME_TAKEN, asked.name};
		if(!takeFromBag(player, CHANGE_PLAYER_NAME_BASE_GOODS_ID, 1))
			return SCMD15037{NO_CARD, asked.name};
		for(auto &other : whoPlay(server))
			// Saved friend lists contain names. friendsOf() replaces them by ids, while the old name still exists.
			friendsOf(*other);
		player.role.ga.name = asked.name;
		for(auto &other : server.players())
			if(other->scene == player.scene)
				other->push(SCMD15038{player.id, asked.name});
		return SCMD15037{RENAMED, asked.name};
	});
});
}

#include "core/Enums.h"
#include "gameserver/GameServer.h"
#include "net/messages/pt_15.h"

namespace {
constexpr int STAMINA = 60, PRICE = 50, TIMES_A_DAY = 3;
enum StaminaResult { BOUGHT = 0, NO_TIMES_LEFT = 1, NO_GOLD = 3 };
enum NameResult { RENAMED = 0, NAME_TAKEN = 1 };

struct Stamina {
	uint8_t bought = 0;
	uint8_t left() const { return TIMES_A_DAY - bought; }
};

SCMD13042 buyStamina(Player &player)
{
	auto &stamina = player.its<Stamina>();
	auto &role = player.role.ga;
	if(!stamina.left())
		return {NO_TIMES_LEFT, 0};
	if(role.gold < PRICE)
		return {NO_GOLD, stamina.left()};
	stamina.bought++;
	role.gold -= PRICE;
	role.ps += STAMINA;
	return {BOUGHT, stamina.left()};
}

const Feature role([](GameServer &server) {
	server.answer<CCMD13041>([](Player &player, const CCMD13041 &) {
		const auto &stamina = player.its<Stamina>();
		return SCMD13041{
			.bought_times = stamina.bought, .remain_times = stamina.left(), .gold = PRICE, .add_ps = STAMINA};
	});
	server.answer<CCMD13042>([](Player &player, const CCMD13042 &) { return buyStamina(player); });
	server.answer<CCMD15037>([&server](Player &player, const CCMD15037 &asked) {
		if(server.player(asked.name))
			return SCMD15037{NAME_TAKEN, asked.name};
		player.role.ga.name = asked.name;
		return SCMD15037{RENAMED, asked.name};
	});
});
}

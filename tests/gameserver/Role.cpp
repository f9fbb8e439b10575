#include "core/Enums.h"
#include "gameserver/Days.h"
#include "gameserver/GameServer.h"
#include "gameserver/Progress.h"
#include "net/messages/pt_15.h"

namespace {
constexpr int STAMINA = 60, PRICE = 50, TIMES_A_DAY = 3;
constexpr int FULL = 120, PACE = 360; // stamina comes back up to here, a point in so many seconds
enum StaminaResult { BOUGHT = 0, NO_TIMES_LEFT = 1, NO_GOLD = 3 };
enum NameResult { RENAMED = 0, NAME_TAKEN = 1 };

struct Stamina {
	int day = 0; // on which he bought
	uint8_t bought = 0;
	double grown = 0; // when the last point came back, or began to

	uint8_t left()
	{
		if(const int today = the<Days>().today(); std::exchange(day, today) != today)
			bought = 0;
		return TIMES_A_DAY - bought;
	}
};

void recover(Player &player)
{
	auto &stamina = player.its<Stamina>();
	const double now = the<WallClock>().now();
	const int lacks = FULL - player.role.ga.ps;
	if(lacks <= 0 || !stamina.grown)
		stamina.grown = now;
	else if(const int points = std::min<double>(lacks, (now - stamina.grown) / PACE); points > 0) {
		stamina.grown += points * PACE;
		give(player, {{RewardType::ePs, points}});
	}
}

SCMD13041 tellStamina(Player &player, const CCMD13041 &)
{
	auto &stamina = player.its<Stamina>();
	const int lacks = std::max(0, FULL - player.role.ga.ps);
	const int next = lacks ? PACE - int(the<WallClock>().now() - stamina.grown) : 0;
	return {.bought_times = uint8_t(TIMES_A_DAY - stamina.left()),
			.remain_times = stamina.left(),
			.gold = PRICE,
			.add_ps = STAMINA,
			.next_recovery_left_time = next,
			.recover_all_left_time = lacks ? next + (lacks - 1) * PACE : 0,
			.recover_interval = PACE};
}

SCMD13042 buyStamina(Player &player, const CCMD13042 &)
{
	auto &stamina = player.its<Stamina>();
	if(!stamina.left())
		return {NO_TIMES_LEFT, 0};
	if(!pay(player, RewardType::eGold, PRICE))
		return {NO_GOLD, stamina.left()};
	stamina.bought++;
	give(player, {{RewardType::ePs, STAMINA}});
	return {BOUGHT, stamina.left()};
}

const Feature role([](GameServer &server) {
	server.go(recover);
	server.answer<CCMD13041>(tellStamina);
	server.answer<CCMD13042>(buyStamina);
	server.answer<CCMD15037>([&server](Player &player, const CCMD15037 &asked) {
		if(server.player(asked.name))
			return SCMD15037{NAME_TAKEN, asked.name};
		player.role.ga.name = asked.name;
		return SCMD15037{RENAMED, asked.name};
	});
});
}

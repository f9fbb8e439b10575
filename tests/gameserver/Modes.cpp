#include "gameserver/Modes.h"
#include "core/Enums.h"
#include "gameserver/BoardGame.h"
#include "gameserver/GameServer.h"
#include "gameserver/Kept.h"
#include "gameserver/NewDay.h"
#include "gameserver/Trials.h"
#include "net/messages/pt_13.h"

namespace {
const Kept times("modeTimes", keepToday<ModeTimes, &ModeTimes::left>);

SCMD13300 timesOf(Player &player)
{
	SCMD13300 told;
	for(auto &[function, times] : player.today<ModeTimes>().left)
		told.fun_remain_times.push_back({function, times});
	for(auto [function, times] : {std::pair(FunctionIDS::TrialBarrier, trialsLeft(player)),
								  {FunctionIDS::EliteDungeon, elitesLeft(player)},
								  {FunctionIDS::DailyTask, player.today<BoardDay>().dice}})
		told.fun_remain_times.push_back({function, uint8_t(std::min(times, UINT8_MAX))});
	return told;
}

const Feature modes([](GameServer &server) {
	answerByDay<CCMD13300>(server, timesOf); // after midnight, players who are online get new entries
});
}

ModeTimes::ModeTimes()
{
	using namespace FunctionIDS;
	left = {{Tower, 1}, {TeamDungeon, 2}, {GuardBarrier, 1}, {Arena, 5}, {Ring, 5},
			{Pvp, 8},	{ExpDungeon, 2},  {Hunt, 2},		 {Union, 0}, {Team3v3, 5}};
}

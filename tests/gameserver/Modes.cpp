#include "gameserver/Modes.h"
#include "core/Enums.h"
#include "gameserver/GameServer.h"
#include "gameserver/Kept.h"
#include "gameserver/Trials.h"
#include "net/messages/pt_13.h"

namespace {
const Kept times("modeTimes", keepToday<ModeTimes, &ModeTimes::left>);

const Feature modes([](GameServer &server) {
	server.answer<CCMD13300>([](Player &player, const CCMD13300 &) {
		SCMD13300 told;
		for(auto &[function, times] : player.today<ModeTimes>().left)
			told.fun_remain_times.push_back({function, times});
		told.fun_remain_times.push_back({FunctionIDS::TrialBarrier, uint8_t(trialsLeft(player))});
		return told;
	});
});
}

ModeTimes::ModeTimes()
{
	using namespace FunctionIDS;
	left = {{EliteDungeon, 3}, {Tower, 1},		{TeamDungeon, 2}, {GuardBarrier, 1}, {Arena, 5}, {Ring, 5},
			{Pvp, 8},		   {ExpDungeon, 2}, {DailyTask, 1},	  {Hunt, 2},		 {Union, 0}, {Team3v3, 5}};
}

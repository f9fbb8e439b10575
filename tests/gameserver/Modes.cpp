#include "gameserver/Modes.h"
#include "core/Enums.h"
#include "gameserver/BoardGame.h"
#include "gameserver/GameServer.h"
#include "gameserver/Kept.h"
#include "gameserver/NewDay.h"
#include "gameserver/Trials.h"
#include "net/messages/pt_13.h"

namespace {
const Kept times("modeTimes", serializeToday<ModeTimes, &ModeTimes::remaining>);

RemainingModeEntries makeModeEntries(Player &player)
{
	RemainingModeEntries reply;
	for(auto &[function, times] : player.dailyData<ModeTimes>().remaining)
		reply.fun_remain_times.push_back({function, times});
	for(auto [function, times] : {std::pair(FunctionIDS::TrialBarrier, remainingTrialEntries(player)),
								  {FunctionIDS::EliteDungeon, remainingEliteEntries(player)},
								  {FunctionIDS::DailyTask, player.dailyData<BoardDay>().dice}})
		reply.fun_remain_times.push_back({function, uint8_t(std::min(times, UINT8_MAX))});
	return reply;
}

const Feature modes([](GameServer &server) {
	// After midnight, players who are online get new entries.
	answerAndUpdateDaily<RequestRemainingModeEntries>(server, makeModeEntries);
});
}

ModeTimes::ModeTimes()
{
	using namespace FunctionIDS;
	remaining = {{Tower, 1}, {TeamDungeon, 2}, {GuardBarrier, 1}, {Arena, 5}, {Ring, 5},
				 {Pvp, 8},	 {ExpDungeon, 2},  {Hunt, 2},		  {Union, 0}, {Team3v3, 5}};
}

/*
 * Tells players how many entries they have left today in each mode. The reply joins the counters
 * of ModeTimes with three values from elsewhere: trial entries, elite entries and the dice of the
 * board game.
 */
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
	const auto add = [&](int function, int entries) {
		// The message has one byte per mode. Without the limit, 300 entries would wrap around to
		// 44.
		reply.fun_remain_times.push_back({function, uint8_t(std::min(entries, UINT8_MAX))});
	};
	for(auto &[function, entries] : player.dailyData<ModeTimes>().remaining)
		add(function, entries);
	add(FunctionIDS::TrialBarrier, remainingTrialEntries(player));
	add(FunctionIDS::EliteDungeon, remainingEliteEntries(player));
	add(FunctionIDS::DailyTask, player.dailyData<BoardDay>().dice);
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
	// Union starts with 0 entries, but being in the map it is still listed in the reply.
	remaining = {{Tower, 1}, {TeamDungeon, 2}, {GuardBarrier, 1}, {Arena, 5}, {Ring, 5},
				 {Pvp, 8},	 {ExpDungeon, 2},  {Hunt, 2},		  {Union, 0}, {Team3v3, 5}};
}

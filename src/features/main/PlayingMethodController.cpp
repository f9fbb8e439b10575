/*
 * Registers three screens and copies the server's numbers of remaining entries into a map, from
 * which getTimesLeft answers without a new request.
 */
#include "features/main/PlayingMethodController.h"
#include "features/main/CombatEntry.h"
#include "features/main/MainUIEntry.h"
#include "features/main/PlayingMethod.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "net/messages/pt_13.h"
#include "ui/Screens.h"

void PlayingMethodController::start()
{
	the<Screens>().registerScreen<MainUIEntry>();
	the<Screens>().registerScreen<CombatEntry>();
	the<Screens>().registerScreen<PlayingMethod>();
	the<GameSocket>().on<RemainingModeEntries>([this](const RemainingModeEntries &reply) {
		// The map isn't cleared first, so a mode that the reply leaves out keeps its earlier
		// number.
		for(auto &mode : reply.fun_remain_times)
			times[mode.function_id] = mode.remain_times;
		// Triggered after the loop, so that listeners find the new numbers.
		the<Event>().Trigger(ON_CHECK_FUNCTION_NOTICE_UPDATE);
	});
}

void PlayingMethodController::requestTimes()
{
	the<GameSocket>().send(RequestRemainingModeEntries{});
}

int PlayingMethodController::getTimesLeft(int functionId) const
{
	const auto it = times.find(functionId);
	return it == times.end() ? 0 : it->second;
}

/*
 * Holds one slot for each timer type; creating a timer empties the slot first, and clearing it
 * also takes the node out of the scene. A new timer waits until it is started, and updateView()
 * passes the time on to the timers. Timeout callbacks may call back into this class, which decides
 * the order of steps in several methods.
 */
#include "hud/HudTimers.h"
#include "app/GameMgr.h"
#include "engine/Theatre.h"
#include <utility>

namespace {
Vec2 getTimerPosition(TimerType::Value type)
{
	constexpr Vec2 ASSIST_POSITION{200, 40};
	if(type == TimerType::eAssistDuration)
		return ASSIST_POSITION;
	const Size screen = the<Theatre>().visibleSize();
	return {screen.width / 2, screen.height * 3 / 4};
}
}

TimerUI *HudTimers::getTimerUIByType(TimerType::Value type) const
{
	return timers.at(type).get();
}

TimerUI &HudTimers::createTimer(TimerType::Value type, double seconds, Call onTimeout)
{
	clearTimer(type);
	auto &timer = timers.at(type) = std::make_shared<TimerUI>(seconds, type);
	timer->timeoutCB = std::move(onTimeout);
	timer->setPosition(getTimerPosition(type));
	timer->setScale(the<GameMgr>().getScaleFactor());
	// Without a scene, the timer still occupies its slot but isn't displayed.
	if(const auto scene = the<GameMgr>().getGameScene())
		scene->add(timer, LayerOrder::eULTimer);
	return *timer;
}

TimerUI &HudTimers::createSelfRemovingTimer(TimerType::Value type, double seconds, Call onTimeout)
{
	// The slot is emptied before the callback runs, so a timer of the same type created by
	// `onTimeout` isn't cleared afterwards.
	return createTimer(type, seconds, [this, type, onTimeout = std::move(onTimeout)] {
		clearTimer(type);
		if(onTimeout)
			onTimeout();
	});
}

void HudTimers::startTimer(TimerType::Value type)
{
	if(auto &timer = timers.at(type))
		timer->start();
}

void HudTimers::clearTimer(TimerType::Value type)
{
	if(const auto timer = std::move(timers.at(type)))
		timer->remove();
}

void HudTimers::pauseAllTimers()
{
	for(auto &timer : timers)
		if(timer)
			timer->pause();
}

void HudTimers::startAllTimers()
{
	for(auto &timer : timers)
		if(timer)
			timer->start();
}

void HudTimers::startAreaPassTimer(double seconds, Call onTimeout)
{
	if(seconds > 0)
		createTimer(TimerType::eAreaPassTime, seconds, std::move(onTimeout)).start();
}

void HudTimers::startMonWaveTimer(double seconds, Call onTimeout)
{
	if(seconds > 0)
		createTimer(TimerType::eMonWave, seconds, std::move(onTimeout)).start();
}

void HudTimers::updateAssistDurationTimer(double seconds, Call onTimeout)
{
	constexpr auto type = TimerType::eAssistDuration;
	TimerUI *oldTimer = getTimerUIByType(type);
	Call removeOldAssistant;
	// Takes the callback out before the timer is cleared, since clearing drops it uncalled. With 0
	// seconds it stays in the timer and is dropped.
	if(oldTimer && seconds > 0)
		removeOldAssistant = std::exchange(oldTimer->timeoutCB, nullptr);
	clearTimer(type);
	if(removeOldAssistant)
		removeOldAssistant();
	if(seconds <= 0)
		return;

	createSelfRemovingTimer(type, seconds, std::move(onTimeout)).start();
}

void HudTimers::updateView(double dt)
{
	const auto oldTimers = timers; // a copy, since timeout callbacks may remove and create timers
	for(size_t type = 0; type < oldTimers.size(); type++) {
		// An earlier callback in this loop may have cleared or replaced this timer. The old one
		// must not count down any more, and its replacement gets its first update in the next
		// call.
		const bool isReplaced = oldTimers[type] != timers[type];
		if(oldTimers[type] && !isReplaced)
			oldTimers[type]->updateView(dt);
	}
}

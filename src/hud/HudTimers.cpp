#include "hud/HudTimers.h"
#include "app/GameMgr.h"
#include "engine/Theatre.h"
#include <utility>

namespace {
constexpr Vec2 ASSIST_PLACE{200, 40};

Vec2 placeOf(TimerType::Value type)
{
	const Size screen = the<Theatre>().visibleSize();
	return type == TimerType::eAssistDuration ? ASSIST_PLACE : Vec2{screen.width / 2, screen.height * 3 / 4};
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
	timer->setPosition(placeOf(type));
	if(const auto scene = the<GameMgr>().getGameScene())
		scene->add(timer, LayerOrder::eULTimer);
	return *timer;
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
	TimerUI *before = getTimerUIByType(type);
	const Call leave = before && seconds > 0 ? std::exchange(before->timeoutCB, nullptr) : nullptr;
	clearTimer(type);
	if(leave)
		leave();
	if(seconds <= 0)
		return;
	createTimer(type, seconds, [this, onTimeout = std::move(onTimeout)] {
		clearTimer(type);
		if(onTimeout)
			onTimeout();
	}).start();
}

void HudTimers::updateView(double dt)
{
	const auto now = timers; // a copy, since timeout callbacks may remove and create timers
	for(size_t type = 0; type < now.size(); type++)
		if(now[type] && now[type] == timers[type])
			now[type]->updateView(dt);
}

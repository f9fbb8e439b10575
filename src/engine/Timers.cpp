/*
 * Runs callbacks after set intervals, driven by one tick call per frame of engine time. The list
 * owns the entries, while handles refer to them weakly. Stopping just marks an entry, and the tick
 * removes it after its loop, so callbacks may stop timers while the list is being walked.
 */
#include "engine/Timers.h"
#include "engine/Errors.h"
#include "engine/Theatre.h"

struct Timer::Entry {
	double interval;
	std::function<void(double)> callback;
	uint64_t creationTick; // the timer starts in the next one
	double passedSeconds = 0;
	bool stopped = false;
};

Timer &Timer::operator=(Timer &&other)
{
	if(this != &other) {
		stop();
		entry = std::move(other.entry);
	}
	return *this;
}

void Timer::stop()
{
	if(const auto timer = entry.lock())
		timer->stopped = true;
	entry.reset();
}

bool Timer::isRunning() const
{
	const auto timer = entry.lock();
	return timer && !timer->stopped;
}

Timers::~Timers() = default;

Timer Timers::every(double interval, std::function<void(double)> callback)
{
	entries.push_back(std::make_shared<Timer::Entry>(interval, std::move(callback), the<Theatre>().tickCount()));
	Timer handle;
	handle.entry = entries.back();
	return handle;
}

void Timers::after(double delay, std::function<void()> callback)
{
	auto entry = std::make_shared<Timer::Entry>(delay, nullptr, the<Theatre>().tickCount());
	// Holds a plain pointer, since a shared one would make the entry own itself and never be
	// freed.
	entry->callback = [callback = std::move(callback), self = entry.get()](double) {
		self->stopped = true;
		callback();
	};
	entries.push_back(std::move(entry));
}

void Timers::tick(double dt)
{
	constexpr double ROUNDING_ERROR = 1e-6; // seconds
	const uint64_t currentTick = the<Theatre>().tickCount();
	for(size_t i = 0; i < entries.size(); i++) { // the list may grow, since a callback may add timers
		// A copy of the pointer, since a growing list may move its elements during the callback.
		const auto entry = entries[i];
		if(entry->stopped || entry->creationTick == currentTick)
			continue;
		entry->passedSeconds += dt;
		if(entry->passedSeconds < entry->interval - ROUNDING_ERROR)
			continue;

		const double secondsSinceLastCall = entry->passedSeconds;
		// The excess is dropped: with interval 1 and ticks of 0.4, the callback gets 1.2 and
		// counting restarts at 0.
		entry->passedSeconds = 0;
		callSafely([&] { entry->callback(secondsSinceLastCall); });
	}
	std::erase_if(entries, [](auto &entry) { return entry->stopped; });
}

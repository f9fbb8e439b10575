#include "engine/Timers.h"
#include "engine/Errors.h"
#include "engine/Theatre.h"

struct Timer::Entry {
	double interval;
	std::function<void(double)> call;
	uint64_t born; // the tick in which the timer was created; it starts in the next one
	double passed = 0;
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
	if(const auto it = entry.lock())
		it->stopped = true;
	entry.reset();
}

bool Timer::isRunning() const
{
	const auto it = entry.lock();
	return it && !it->stopped;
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
	entry->call = [callback = std::move(callback), self = entry.get()](double) {
		self->stopped = true;
		callback();
	};
	entries.push_back(std::move(entry));
}

void Timers::tick(double dt)
{
	constexpr double CLOSE = 1e-6;
	const uint64_t now = the<Theatre>().tickCount();
	for(size_t i = 0; i < entries.size(); i++) { // the list may grow, since a callback may add timers
		const auto entry = entries[i];
		if(entry->stopped || entry->born == now)
			continue;
		entry->passed += dt;
		if(entry->passed < entry->interval - CLOSE)
			continue;
		const double since = entry->passed;
		entry->passed = 0;
		callSafely([&] { entry->call(since); });
	}
	std::erase_if(entries, [](auto &entry) { return entry->stopped; });
}

#pragma once
#include <functional>
#include <memory>
#include <vector>

// An interval timer's handle; the timer ends with it.
class Timer {
public:
	Timer() = default;
	Timer(Timer &&) = default;
	Timer &operator=(Timer &&other);
	~Timer() { stop(); }

	void stop();
	bool running() const;

private:
	friend class Timers;
	struct Entry;
	std::weak_ptr<Entry> entry;
};

// Interval timers and delayed calls in engine time: slow motion slows them, a pause of the game does not hold them, and
// they outlive every screen. A timer fires at most once a tick and does not catch up.
class Timers {
public:
	~Timers();

	// Calls with the seconds since its last call; an interval of 0 means each tick, from the next one on.
	[[nodiscard]] Timer every(double interval, std::function<void(double dt)> call);
	void after(double delay, std::function<void()> call);

	void tick(double dt);

private:
	std::vector<std::shared_ptr<Timer::Entry>> entries; // in order of creation
};

#pragma once
#include <functional>
#include <memory>
#include <vector>

// The handle of an interval timer. Destroying it stops the timer.
class Timer {
public:
	Timer() = default;
	Timer(Timer &&) = default;
	Timer &operator=(Timer &&other);
	~Timer() { stop(); }

	void stop();
	bool isRunning() const;

private:
	friend class Timers;
	struct Entry;
	std::weak_ptr<Entry> entry;
};

// Interval timers and delayed calls in engine time. Slow motion slows them down, but neither a pause of the game nor
// the end of a screen stops them. A timer fires at most once a tick and doesn't catch up on missed intervals.
class Timers {
public:
	~Timers();

	// The callback gets the seconds since its last call. With an interval of 0 it runs in every tick, starting with the
	// next one.
	[[nodiscard]] Timer every(double interval, std::function<void(double dt)> callback);
	void after(double delay, std::function<void()> callback);

	void tick(double dt);

private:
	std::vector<std::shared_ptr<Timer::Entry>> entries; // in the order in which the timers were created
};

#pragma once
#include <atomic>
#include <condition_variable>
#include <deque>
#include <exception>
#include <functional>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

// Work that is done beside the game: reading and unpacking files. It asks for no services.
class Errand {
public:
	explicit Errand(std::function<void()> work) : work(std::move(work)) {}
	bool done() const { return ended; }
	void finish(); // by whoever calls, unless it is under way or done; throws what the work threw

private:
	friend class Errands;
	void run();

	std::function<void()> work;
	std::once_flag begun;
	std::atomic<bool> ended = false;
	std::exception_ptr error;
};
using ErrandPtr = std::shared_ptr<Errand>;

// The threads that do errands, so that no frame waits for them. Without any, as in tests and where nobody looks, each
// is done when its result is wanted, and every run is the same.
class Errands {
public:
	~Errands();
	void employ(int threads);

	ErrandPtr send(std::function<void()> work);
	void hurry(const ErrandPtr &errand); // before all others
	bool helped() const { return !threads.empty(); }

private:
	void serve();

	std::mutex door; // to what follows
	std::condition_variable bell;
	std::deque<ErrandPtr> waiting;
	bool closing = false;

	std::vector<std::thread> threads;
};

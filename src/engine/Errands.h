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

// A task for a background thread, such as reading and decoding a file. It must not use services, as these belong to the
// main thread.
class Errand {
public:
	explicit Errand(std::function<void()> work) : work(std::move(work)) {}
	bool done() const { return ended; }
	// Does the work on the calling thread, or waits for it if another thread has begun it. Throws if the work has
	// thrown an exception.
	void finish();

private:
	friend class Errands;
	void run();

	std::function<void()> work;
	std::once_flag begun;
	std::atomic<bool> ended = false;
	std::exception_ptr error;
};
using ErrandPtr = std::shared_ptr<Errand>;

// The background threads, which keep slow tasks from delaying a frame. Most tests have none, nor does a game without a
// window. Then each task runs when its result is needed, which makes every run the same.
class Errands {
public:
	~Errands();
	void employ(int threads);

	ErrandPtr send(std::function<void()> work);
	void hurry(const ErrandPtr &errand); // moves a task to the front of the queue
	bool helped() const { return !threads.empty(); }

private:
	void serve();

	std::mutex door; // guards the queue and `closing`
	std::condition_variable bell;
	std::deque<ErrandPtr> waiting;
	bool closing = false;

	std::vector<std::thread> threads;
};

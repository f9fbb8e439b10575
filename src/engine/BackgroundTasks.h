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

// A task for a background thread, such as reading and decoding a file. The task must not use the services of the
// Runtime, as these belong to the main thread.
class BackgroundTask {
public:
	explicit BackgroundTask(std::function<void()> work) : work(std::move(work)) {}
	bool isDone() const { return ended; }
	// Runs the task on the calling thread. If a background thread is already running the task, waits for its end
	// instead. Throws the exception that ended the task, if any.
	void runOrWait();

private:
	friend class BackgroundTasks;
	void run();

	std::function<void()> work;
	std::once_flag begun;
	std::atomic<bool> ended = false;
	std::exception_ptr error;
};
using BackgroundTaskPtr = std::shared_ptr<BackgroundTask>;

// The background threads, which keep slow tasks from delaying a frame. Most tests, and games without a window, have no
// background threads. Each task then runs when its result is needed, so that every run takes the same course.
class BackgroundTasks {
public:
	~BackgroundTasks();
	void startThreads(int count);

	BackgroundTaskPtr enqueue(std::function<void()> work);
	void moveToFront(const BackgroundTaskPtr &task);
	bool hasThreads() const { return !threads.empty(); }

private:
	void runTasks();

	std::mutex queueMutex; // guards the queue and `closing`
	std::condition_variable queueChanged;
	std::deque<BackgroundTaskPtr> queue;
	bool closing = false;

	std::vector<std::thread> threads;
};

/*
 * Runs queued work on a set of threads, or on the thread that needs the result first. A task that
 * was run early stays in the queue, and its `once_flag` turns the later run by a background thread
 * into a no-op. One mutex guards the queue and `closing`, and it is released before the work
 * starts.
 */
#include "engine/BackgroundTasks.h"

void BackgroundTask::run()
{
	std::call_once(begun, [this] {
		try {
			work();
		} catch(...) {
			error = std::current_exception();
		}
		work = nullptr;
		// Set last, so that a thread that sees isDone() return true also sees the final `error`.
		ended = true;
	});
}

void BackgroundTask::runOrWait()
{
	run(); // call_once waits if another thread is already running the task
	if(error)
		std::rethrow_exception(error);
}

BackgroundTasks::~BackgroundTasks()
{
	{
		const std::lock_guard lock(queueMutex);
		closing = true;
	}
	queueChanged.notify_all();
	for(auto &thread : threads)
		thread.join();
}

void BackgroundTasks::startThreads(int count)
{
	for(int i = 0; i < count; i++)
		threads.emplace_back([this] { runTasks(); });
}

BackgroundTaskPtr BackgroundTasks::enqueue(std::function<void()> work)
{
	auto task = std::make_shared<BackgroundTask>(std::move(work));
	if(threads.empty())
		return task;
	{
		const std::lock_guard lock(queueMutex);
		queue.push_back(task);
	}
	queueChanged.notify_one();
	return task;
}

void BackgroundTasks::moveToFront(const BackgroundTaskPtr &task)
{
	const std::lock_guard lock(queueMutex);
	const auto found = std::find(queue.begin(), queue.end(), task);
	if(found == queue.end())
		return;
	queue.erase(found);
	queue.push_front(task);
}

void BackgroundTasks::runTasks()
{
	while(true) {
		std::unique_lock lock(queueMutex);
		queueChanged.wait(lock, [&] { return closing || !queue.empty(); });
		if(closing)
			return;
		const BackgroundTaskPtr task = std::move(queue.front());
		queue.pop_front();
		lock.unlock();
		task->run();
	}
}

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
		ended = true;
	});
}

void BackgroundTask::runOrWait()
{
	run();
	if(error)
		std::rethrow_exception(error);
}

BackgroundTasks::~BackgroundTasks()
{
	{
		const std::lock_guard held(queueMutex);
		closing = true;
	}
	queueChanged.notify_all();
	for(auto &thread : threads)
		thread.join();
}

void BackgroundTasks::startThreads(int count)
{
	while(count-- > 0)
		threads.emplace_back([this] { runTasks(); });
}

BackgroundTaskPtr BackgroundTasks::enqueue(std::function<void()> work)
{
	auto errand = std::make_shared<BackgroundTask>(std::move(work));
	if(threads.empty())
		return errand;
	{
		const std::lock_guard held(queueMutex);
		queue.push_back(errand);
	}
	queueChanged.notify_one();
	return errand;
}

void BackgroundTasks::moveToFront(const BackgroundTaskPtr &task)
{
	const std::lock_guard held(queueMutex);
	const auto its = std::find(queue.begin(), queue.end(), task);
	if(its == queue.end())
		return;
	queue.erase(its);
	queue.push_front(task);
}

void BackgroundTasks::runTasks()
{
	while(true) {
		std::unique_lock held(queueMutex);
		queueChanged.wait(held, [&] { return closing || !queue.empty(); });
		if(closing)
			return;
		const BackgroundTaskPtr next = std::move(queue.front());
		queue.pop_front();
		held.unlock();
		next->run();
	}
}

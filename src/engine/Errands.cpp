/*
 * Passes work to background threads through a queue, while finish() lets the caller do it at once.
 * An errand finished that way stays in the queue, and the `once_flag` keeps a thread from doing it
 * again. If nobody is employed, send() queues nothing and the work waits for finish().
 */
#include "engine/Errands.h"

void Errand::run()
{
	std::call_once(begun, [this] {
		try {
			work();
		} catch(...) {
			error = std::current_exception();
		}
		// Frees whatever the function has captured, even if someone holds the errand for longer.
		work = nullptr;
		ended = true;
	});
}

void Errand::finish()
{
	run();
	if(error)
		std::rethrow_exception(error);
}

Errands::~Errands()
{
	{
		const std::lock_guard held(door);
		closing = true;
	}
	bell.notify_all();
	for(auto &thread : threads)
		thread.join();
}

void Errands::employ(int count)
{
	while(count-- > 0)
		threads.emplace_back([this] { serve(); });
}

ErrandPtr Errands::send(std::function<void()> work)
{
	auto errand = std::make_shared<Errand>(std::move(work));
	if(threads.empty())
		return errand;
	{
		const std::lock_guard held(door);
		waiting.push_back(errand);
	}
	bell.notify_one();
	return errand;
}

void Errands::hurry(const ErrandPtr &errand)
{
	const std::lock_guard held(door);
	const auto its = std::find(waiting.begin(), waiting.end(), errand);
	if(its == waiting.end())
		return;
	waiting.erase(its);
	waiting.push_front(errand);
}

void Errands::serve()
{
	while(true) {
		std::unique_lock held(door);
		bell.wait(held, [&] { return closing || !waiting.empty(); });
		if(closing)
			return;
		const ErrandPtr next = std::move(waiting.front());
		waiting.pop_front();
		held.unlock();
		next->run();
	}
}

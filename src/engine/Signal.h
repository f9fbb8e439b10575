#pragma once
#include <algorithm>
#include <functional>
#include <iterator>
#include <memory>
#include <vector>

// A receiver's hold on what it listens to: it is forgotten when this dies. Either side may go first.
class Subscription {
public:
	struct Receiver {
		virtual ~Receiver() = default;
		virtual void end() = 0;
	};

	Subscription() = default;
	explicit Subscription(std::weak_ptr<Receiver> receiver) : receiver(std::move(receiver)) {}
	Subscription(Subscription &&) = default;
	Subscription &operator=(Subscription &&other)
	{
		if(this != &other) {
			end();
			receiver = std::move(other.receiver);
		}
		return *this;
	}
	~Subscription() { end(); }

	void end()
	{
		if(const auto it = receiver.lock())
			it->end();
		receiver.reset();
	}
	bool active() const { return !receiver.expired(); }

private:
	std::weak_ptr<Receiver> receiver;
};

// Calls a handler, if it is set. It may replace itself.
template <class Handler, class... Args> void fire(const Handler &handler, Args &&...args)
{
	if(const auto call = handler)
		call(std::forward<Args>(args)...);
}

// Calls its receivers in the order in which they came. They may come and go meanwhile: who goes is not called any more,
// who comes is called from the next time on. An error of a receiver goes on to the caller.
template <class... Args> class Signal {
public:
	using Call = std::function<void(Args...)>;

	[[nodiscard]] Subscription connect(Call call)
	{
		auto next = std::make_shared<Entries>(); // a call that runs just now goes on with the old ones
		if(entries)
			std::copy_if(entries->begin(), entries->end(), std::back_inserter(*next),
						 [](auto &it) { return it->live; });
		next->push_back(std::make_shared<Entry>(std::move(call)));
		entries = std::move(next);
		return Subscription(entries->back());
	}

	void operator()(Args... args)
	{
		const auto now = entries;
		for(size_t i = 0; now && i < now->size(); i++) {
			Entry &entry = *(*now)[i];
			if(!entry.live)
				continue;
			const Run run(entry);
			entry.call(args...);
		}
	}

	void clear()
	{
		for(size_t i = 0; entries && i < entries->size(); i++)
			(*entries)[i]->end();
	}

private:
	struct Entry : Subscription::Receiver {
		explicit Entry(Call call) : call(std::move(call)) {}
		void end() override
		{
			live = false;
			if(!running)
				call = nullptr; // frees what it captured
		}
		Call call;
		bool live = true;
		int running = 0;
	};
	struct Run {
		explicit Run(Entry &entry) : entry(entry) { entry.running++; }
		~Run()
		{
			if(--entry.running == 0 && !entry.live)
				entry.call = nullptr;
		}
		Entry &entry;
	};
	using Entries = std::vector<std::shared_ptr<Entry>>;
	std::shared_ptr<const Entries> entries;
};

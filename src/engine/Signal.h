#pragma once
#include <functional>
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

// Calls its receivers in the order in which they came. They may come and go meanwhile: who goes is not called any more,
// who comes is called from the next time on. An error of a receiver goes on to the caller.
template <class... Args> class Signal {
public:
	using Call = std::function<void(Args...)>;

	[[nodiscard]] Subscription connect(Call call)
	{
		receivers.push_back(std::make_shared<Entry>(std::move(call)));
		return Subscription(receivers.back());
	}

	void operator()(Args... args)
	{
		std::erase_if(receivers, [](auto &entry) { return !entry->live && !entry->running; });
		const size_t now = receivers.size();
		for(size_t i = 0; i < now && i < receivers.size(); i++) {
			const auto entry = receivers[i];
			if(!entry->live)
				continue;
			const Run run(*entry);
			entry->call(args...);
		}
	}

	void clear()
	{
		for(auto &entry : receivers)
			entry->end();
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
	std::vector<std::shared_ptr<Entry>> receivers;
};

#pragma once
#include <functional>
#include <memory>
#include <vector>

// The handle of a callback that is connected to a signal. Destroying it disconnects the callback. It doesn't matter
// whether the signal or the handle is destroyed first.
class Subscription {
public:
	struct Receiver {
		virtual ~Receiver() = default;
		virtual void disconnect() = 0;
	};

	Subscription() = default;
	explicit Subscription(std::weak_ptr<Receiver> receiver) : receiver(std::move(receiver)) {}
	Subscription(Subscription &&) = default;
	Subscription &operator=(Subscription &&other);
	~Subscription();

	void cancel();
	bool isActive() const { return !receiver.expired(); }

private:
	std::weak_ptr<Receiver> receiver;
};

// Calls a handler, if it is set. The handler may replace itself during the call.
template <class Handler, class... Args> void callIfSet(const Handler &handler, Args &&...args)
{
	if(const auto call = handler)
		call(std::forward<Args>(args)...);
}

// The part of a signal that doesn't depend on its argument types.
class SignalBase {
protected:
	struct Entry : Subscription::Receiver {
		void disconnect() override;
		virtual void releaseCallback() = 0; // releases everything that the callback captured
		bool live = true;
		int running = 0;
	};
	struct RunningCall {
		explicit RunningCall(Entry &entry) : entry(entry) { entry.running++; }
		~RunningCall();
		Entry &entry;
	};
	using Entries = std::vector<std::shared_ptr<Entry>>;

	Subscription addEntry(std::shared_ptr<Entry> entry);

	// Each new connection replaces the list, since a running call still uses the old one.
	std::shared_ptr<const Entries> entries;
};

// Calls all connected callbacks, in the order in which they were connected. A callback may connect and disconnect other
// callbacks during a call: a disconnected callback isn't called any more, a new one is first called the next time. If a
// callback throws, the caller gets the exception.
template <class... Args> class Signal : public SignalBase {
public:
	using Call = std::function<void(Args...)>;

	[[nodiscard]] Subscription connect(Call callback)
	{
		return addEntry(std::make_shared<Listener>(std::move(callback)));
	}

	void operator()(Args... args)
	{
		const auto currentEntries = entries; // a callback may replace the list
		if(!currentEntries)
			return;
		for(auto &entry : *currentEntries) {
			if(!entry->live)
				continue;
			const RunningCall run(*entry);
			static_cast<Listener &>(*entry).call(args...);
		}
	}

private:
	struct Listener : Entry {
		explicit Listener(Call call) : call(std::move(call)) {}
		void releaseCallback() override { call = nullptr; }
		Call call;
	};
};

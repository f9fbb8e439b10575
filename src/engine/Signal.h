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
	Subscription &operator=(Subscription &&other);
	~Subscription();

	void end();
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

// What all signals do, whatever they tell.
class SignalBase {
protected:
	struct Entry : Subscription::Receiver {
		void end() override;
		virtual void forget() = 0; // frees what its call captured
		bool live = true;
		int running = 0;
	};
	struct Run {
		explicit Run(Entry &entry) : entry(entry) { entry.running++; }
		~Run();
		Entry &entry;
	};
	using Entries = std::vector<std::shared_ptr<Entry>>;

	Subscription add(std::shared_ptr<Entry> entry);

	std::shared_ptr<const Entries> entries; // another list with each who comes
};

// Calls its receivers in the order in which they came. They may come and go meanwhile: who goes is not called any more,
// who comes is called from the next time on. An error of a receiver goes on to the caller.
template <class... Args> class Signal : public SignalBase {
public:
	using Call = std::function<void(Args...)>;

	[[nodiscard]] Subscription connect(Call call) { return add(std::make_shared<Listener>(std::move(call))); }

	void operator()(Args... args)
	{
		const auto now = entries;
		for(size_t i = 0; now && i < now->size(); i++) {
			Entry &entry = *(*now)[i];
			if(!entry.live)
				continue;
			const Run run(entry);
			static_cast<Listener &>(entry).call(args...);
		}
	}

private:
	struct Listener : Entry {
		explicit Listener(Call call) : call(std::move(call)) {}
		void forget() override { call = nullptr; }
		Call call;
	};
};

#include "engine/Signal.h"
#include <algorithm>
#include <iterator>

Subscription &Subscription::operator=(Subscription &&other)
{
	if(this != &other) {
		cancel();
		receiver = std::move(other.receiver);
	}
	return *this;
}

Subscription::~Subscription()
{
	cancel();
}

void Subscription::cancel()
{
	if(const auto it = receiver.lock())
		it->disconnect();
	receiver.reset();
}

void SignalBase::Entry::disconnect()
{
	live = false;
	if(!running)
		releaseCallback();
}

SignalBase::RunningCall::~RunningCall()
{
	if(--entry.running == 0 && !entry.live)
		entry.releaseCallback();
}

Subscription SignalBase::addEntry(std::shared_ptr<Entry> entry)
{
	auto next = std::make_shared<Entries>(); // a running call still uses the old list
	if(entries)
		std::copy_if(entries->begin(), entries->end(), std::back_inserter(*next), [](auto &it) { return it->live; });
	next->push_back(std::move(entry));
	entries = std::move(next);
	return Subscription(entries->back());
}

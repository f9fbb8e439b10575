/*
 * Lets callbacks be disconnected at any moment, even during their own call, by marking an entry as
 * dead first and releasing its captures once no call runs.
 */
#include "engine/Signal.h"

Subscription &Subscription::operator=(Subscription &&other)
{
	if(this != &other) {
		cancel();
		// Without the cancel before it, the old callback would stay connected with no handle left.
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
	if(const auto connected = receiver.lock())
		connected->disconnect();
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
	entry.running--;
	if(entry.running == 0 && !entry.live)
		entry.releaseCallback();
}

Subscription SignalBase::addEntry(std::shared_ptr<Entry> newEntry)
{
	auto newEntries = std::make_shared<Entries>(); // a running call still uses the old list
	// Disconnecting leaves dead entries in the list, so they are dropped here.
	if(entries)
		for(auto &entry : *entries)
			if(entry->live)
				newEntries->push_back(entry);
	newEntries->push_back(std::move(newEntry));
	entries = std::move(newEntries);
	return Subscription(entries->back());
}

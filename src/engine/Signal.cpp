#include "engine/Signal.h"
#include <algorithm>
#include <iterator>

Subscription &Subscription::operator=(Subscription &&other)
{
	if(this != &other) {
		end();
		receiver = std::move(other.receiver);
	}
	return *this;
}

Subscription::~Subscription()
{
	end();
}

void Subscription::end()
{
	if(const auto it = receiver.lock())
		it->end();
	receiver.reset();
}

void SignalBase::Entry::end()
{
	live = false;
	if(!running)
		forget();
}

SignalBase::Run::~Run()
{
	if(--entry.running == 0 && !entry.live)
		entry.forget();
}

Subscription SignalBase::add(std::shared_ptr<Entry> entry)
{
	auto next = std::make_shared<Entries>(); // a running call still uses the old list
	if(entries)
		std::copy_if(entries->begin(), entries->end(), std::back_inserter(*next), [](auto &it) { return it->live; });
	next->push_back(std::move(entry));
	entries = std::move(next);
	return Subscription(entries->back());
}

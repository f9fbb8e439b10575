/*
 * Stores services by number, remembers the order in which they were stored and tracks the current
 * Runtime. Destruction goes through that order backwards.
 */
#include "engine/Runtime.h"

namespace {
Runtime *currentRuntime = nullptr; // the program's one mutable global
}

Runtime::Runtime() : previousRuntime(currentRuntime)
{
	makeCurrent();
}

Runtime::~Runtime()
{
	// Destructors that call `the` need this Runtime to be current.
	makeCurrent();
	while(!madeInOrder.empty()) {
		const size_t id = madeInOrder.back();
		madeInOrder.pop_back();
		slots[id].reset();
	}
	currentRuntime = previousRuntime;
}

Runtime *Runtime::current()
{
	return currentRuntime;
}

void Runtime::makeCurrent()
{
	currentRuntime = this;
}

size_t Runtime::nextServiceId()
{
	static size_t next = 0; // number of the next service type; all types get theirs before main
	return next++;
}

void *Runtime::findService(size_t id) const
{
	return id < slots.size() ? slots[id].get() : nullptr;
}

void *Runtime::createService(size_t id, void *(*create)(), void (*destroy)(void *))
{
	// `create` runs before the service is stored, so services requested in its constructor come
	// earlier in the order and outlive it.
	storeService(id, std::shared_ptr<void>(create(), destroy));
	return findService(id);
}

void Runtime::storeService(size_t id, std::shared_ptr<void> service)
{
	if(id >= slots.size())
		slots.resize(id + 1);
	if(!slots[id])
		madeInOrder.push_back(id);
	slots[id] = std::move(service);
}

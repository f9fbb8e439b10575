#include "engine/Runtime.h"

namespace {
Runtime *currentRuntime = nullptr; // the program's one mutable global
}

Runtime::Runtime() : before(currentRuntime)
{
	makeCurrent();
}

Runtime::~Runtime()
{
	makeCurrent();
	while(!madeInOrder.empty()) {
		const size_t id = madeInOrder.back();
		madeInOrder.pop_back();
		slots[id].reset();
	}
	currentRuntime = before;
}

Runtime *Runtime::current()
{
	return currentRuntime;
}

void Runtime::makeCurrent()
{
	currentRuntime = this;
}

size_t Runtime::nextId()
{
	static size_t next = 0; // number of the next service type; all types get theirs before main
	return next++;
}

void *Runtime::made(size_t id) const
{
	return id < slots.size() ? slots[id].get() : nullptr;
}

void *Runtime::make(size_t id, void *(*create)(), void (*destroy)(void *))
{
	store(id, std::shared_ptr<void>(create(), destroy));
	return made(id);
}

void Runtime::store(size_t id, std::shared_ptr<void> service)
{
	if(id >= slots.size())
		slots.resize(id + 1);
	if(!slots[id])
		madeInOrder.push_back(id);
	slots[id] = std::move(service);
}

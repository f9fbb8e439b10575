#pragma once
#include "engine/Runtime.h"
#include "engine/Signal.h"
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

// The name of an event and the types of its arguments. Each event is declared in the folder that triggers it.
template <class... Args> struct EventName {
	std::string_view name;
};

// The event bus, by which any part of the game can notify any other. `Trigger` calls all receivers before it returns.
// If a receiver throws, the caller of `Trigger` gets the exception.
class Event {
public:
	Event();
	~Event();

	template <class... Args, class Call> [[nodiscard]] Subscription Register(EventName<Args...> event, Call call)
	{
		return signalFor(event).connect(std::move(call));
	}

	template <class... Args> void Trigger(EventName<Args...> event, std::type_identity_t<Args>... args)
	{
		if(hasReceivers(event.name))
			signalFor(event)(args...);
	}

private:
	struct Entry {
		std::shared_ptr<void> signal;
		const std::type_info *argumentTypes = nullptr;
	};

	template <class... Args> Signal<Args...> &signalFor(EventName<Args...> event)
	{
		auto &signal = findOrCreateEntry(event.name, typeid(Signal<Args...>)).signal;
		if(!signal)
			signal = std::make_shared<Signal<Args...>>();
		return *static_cast<Signal<Args...> *>(signal.get());
	}
	bool hasReceivers(std::string_view name) const;
	// Throws if the event was used with other argument types before.
	Entry &findOrCreateEntry(std::string_view name, const std::type_info &argumentTypes);

	std::map<std::string_view, Entry> signals;
};

// Callbacks that stay registered for the whole run. The only event is "ON_ROLE_INFO". It is triggered when the server
// has sent the player's hero and the scene has been created.
class EventDispatcher {
public:
	// Returns the number of the entry, or 0 if the name is empty.
	int addListener(const std::string &name, std::function<void()> callback)
	{
		if(name.empty())
			return 0;
		listeners[name].push_back(std::move(callback));
		entryCount++;
		return entryCount;
	}

	void dispatchEvent(const std::string &name)
	{
		const auto found = listeners.find(name);
		if(found == listeners.end())
			return;
		auto &callbacks = found->second;
		for(size_t i = 0; i < callbacks.size(); i++) {
			const auto callback = callbacks[i]; // a copy, since the callback may add listeners
			callback();
		}
	}

private:
	std::map<std::string, std::vector<std::function<void()>>> listeners;
	int entryCount = 0;
};

// A set of listeners that belongs to one object, such as the joystick.
template <class... Args> using Poster = Signal<Args...>;

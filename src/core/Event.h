#pragma once
#include "engine/Runtime.h"
#include "engine/Signal.h"
#include <string_view>
#include <typeinfo>

// A named event and what its receivers are given. It is declared in the folder that triggers it.
template <class... Args> struct EventName {
	std::string_view name;
};

// The bus that any part of the game may use to tell any other. Receivers are called at once, before `Trigger` returns;
// an error of one of them goes on to the caller.
class Event {
public:
	Event();
	~Event();

	template <class... Args, class Call> [[nodiscard]] Subscription Register(EventName<Args...> event, Call call)
	{
		return signal(event).connect(std::move(call));
	}

	template <class... Args> void Trigger(EventName<Args...> event, std::type_identity_t<Args>... args)
	{
		if(isHeard(event.name))
			signal(event)(args...);
	}

private:
	struct Entry {
		std::shared_ptr<void> signal;
		const std::type_info *payload = nullptr;
	};

	template <class... Args> Signal<Args...> &signal(EventName<Args...> event)
	{
		auto &held = entry(event.name, typeid(Signal<Args...>)).signal;
		if(!held)
			held = std::make_shared<Signal<Args...>>();
		return *static_cast<Signal<Args...> *>(held.get());
	}
	bool isHeard(std::string_view name) const;
	Entry &entry(std::string_view name, const std::type_info &payload); // throws when the name has another payload

	std::map<std::string_view, Entry> signals;
};

// Calls those who joined for the whole run. Only "ON_ROLE_INFO" goes this way: the role has arrived and its scene is
// made.
class EventDispatcher {
public:
	// The entry's number; 0: without a name there is none.
	int addListener(const std::string &name, std::function<void()> call)
	{
		if(name.empty())
			return 0;
		listeners[name].push_back(std::move(call));
		return ++entries;
	}
	void dispatchEvent(const std::string &name)
	{
		const auto calls = listeners.find(name);
		for(size_t i = 0; calls != listeners.end() && i < calls->second.size(); i++) {
			const auto call = calls->second[i]; // it may add others
			call();
		}
	}

private:
	std::map<std::string, std::vector<std::function<void()>>> listeners;
	int entries = 0;
};

// A listener set that belongs to one object, such as a fighter or the joystick.
template <class... Args> using Poster = Signal<Args...>;

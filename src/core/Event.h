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
class Event
{
public:
	template <class... Args, class Call> [[nodiscard]] Subscription Register(EventName<Args...> event, Call call)
	{
		return signal(event).connect(std::move(call));
	}

	template <class... Args> void Trigger(EventName<Args...> event, std::type_identity_t<Args>... args)
	{
		const auto held = signals.find(event.name);
		if(held != signals.end())
			signal(event)(args...);
	}

private:
	struct Entry {
		std::shared_ptr<void> signal;
		const std::type_info *payload;
	};

	template <class... Args> Signal<Args...> &signal(EventName<Args...> event)
	{
		auto &entry = signals[event.name];
		if(!entry.signal)
			entry = {std::make_shared<Signal<Args...>>(), &typeid(Signal<Args...>)};
		if(*entry.payload != typeid(Signal<Args...>))
			throw std::logic_error("two events with the name " + std::string(event.name));
		return *static_cast<Signal<Args...> *>(entry.signal.get());
	}

	std::map<std::string_view, Entry> signals;
};

// A listener set that belongs to one object, such as a fighter or the joystick.
template <class... Args> using Poster = Signal<Args...>;

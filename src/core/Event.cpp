#include "core/Event.h"

Event::Event() = default;
Event::~Event() = default;

bool Event::isHeard(std::string_view name) const
{
	return signals.contains(name);
}

Event::Entry &Event::entry(std::string_view name, const std::type_info &payload)
{
	Entry &found = signals[name];
	if(!found.payload)
		found.payload = &payload;
	if(*found.payload != payload)
		throw std::logic_error("two events with different arguments have the name " + std::string(name));
	return found;
}

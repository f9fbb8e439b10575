/*
 * Ties each event name to the argument types of its first use, so that the cast in `signalFor` is
 * valid.
 */
#include "core/Event.h"

Event::Event() = default;
Event::~Event() = default;

bool Event::hasReceivers(std::string_view name) const
{
	return signals.contains(name);
}

Event::Entry &Event::findOrCreateEntry(std::string_view name, const std::type_info &argumentTypes)
{
	// The map stores only the view, so the characters of the name must outlive the bus.
	Entry &entry = signals[name];
	if(!entry.argumentTypes)
		entry.argumentTypes = &argumentTypes;
	if(*entry.argumentTypes != argumentTypes)
		throw std::logic_error("two events with different arguments have the name " + std::string(name));
	return entry;
}

/*
 * Gives update events a readable name and formats the progress of a download for the player.
 */
#include "app/update/UpdateEvent.h"
#include "core/Format.h"

const char *updateEventName(UpdateEvent event)
{
	using enum UpdateEvent;
	switch(event) {
	case EVENT_ALREADY_NEW: return "EVENT_ALREADY_NEW";
	case EVENT_NEW_RUNTIME: return "EVENT_NEW_RUNTIME";
	case EVENT_NEW_VERSION: return "EVENT_NEW_VERSION";
	case EVENT_STARTDOWN: return "EVENT_STARTDOWN";
	case EVENT_PROGRESS_OVERALL: return "EVENT_PROGRESS_OVERALL";
	case EVENT_COMPLETE: return "EVENT_COMPLETE";
	case EVENT_VERSION_ERR: return "EVENT_VERSION_ERR";
	case EVENT_NETWORK_ERR: return "EVENT_NETWORK_ERR";
	case EVENT_USER_CANCEL: return "EVENT_USER_CANCEL";
	}
	// Reached only by a value that is none of the enumerators.
	return "";
}

std::string UpdateNews::progressText() const
{
	// The divisions round down: 2047 of 10240 bytes give "1KB/10KB".
	return fillPlaceholders("%dKB/%dKB", {done / 1024, total / 1024});
}

#include "app/update/UpdateEvent.h"
#include "core/Format.h"

const char *updateEventName(UpdateEvent event)
{
	constexpr const char *NAMES[] = {"EVENT_ALREADY_NEW", "EVENT_NEW_RUNTIME",		"EVENT_NEW_VERSION",
									 "EVENT_STARTDOWN",	  "EVENT_PROGRESS_OVERALL", "EVENT_COMPLETE",
									 "EVENT_VERSION_ERR", "EVENT_NETWORK_ERR",		"EVENT_USER_CANCEL"};
	return NAMES[static_cast<int>(event)];
}

std::string UpdateNews::progressText() const
{
	return fillPlaceholders("%dKB/%dKB", {done / 1024, total / 1024});
}

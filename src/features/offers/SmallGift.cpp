/*
 * Finds the event that a small gift's screen works with, and formats a gift's period.
 */
#include "features/offers/SmallGift.h"
#include "core/MultiLang.h"
#include "features/offers/OffersController.h"
#include "ui/Screens.h"

Activity getPassedOrOfferedEvent(const ScreenArg &screenArg, int activityKind)
{
	if(const auto *passedEvent = screenArg.recordAs<Activity>())
		return *passedEvent;

	// Only the three ids are taken over from the offered event; the other fields keep their
	// defaults. If nothing is offered, the ids keep theirs too.
	Activity event;
	if(const auto *offeredEvent = the<OffersController>().findSmallGiftEvent(activityKind)) {
		event.act_suite_id = offeredEvent->act_suite_id;
		event.act_ins_id = offeredEvent->act_ins_id;
		event.act_temp_id = offeredEvent->act_temp_id;
	}
	return event;
}

std::string formatPeriod(const DATA_TIME_ITEM &from, const DATA_TIME_ITEM &to)
{
	return text("show_activity.wishing_poor_open_time", from.year, from.month, from.day, from.hour, from.minute,
				from.sec, to.year, to.month, to.day, to.hour, to.minute, to.sec);
}

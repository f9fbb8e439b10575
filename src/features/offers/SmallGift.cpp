#include "features/offers/SmallGift.h"
#include "core/MultiLang.h"
#include "features/activity/ActivityController.h"
#include "ui/Screens.h"

Activity getPassedOrOfferedEvent(const ScreenArg &screenArg, int activityKind)
{
	if(const auto *told = screenArg.recordAs<Activity>())
		return *told;
	Activity gift;
	if(const auto *offered = the<ActivityController>().findSmallGiftEvent(activityKind)) {
		gift.act_suite_id = offered->act_suite_id;
		gift.act_ins_id = offered->act_ins_id;
		gift.act_temp_id = offered->act_temp_id;
	}
	return gift;
}

std::string formatPeriod(const DATA_TIME_ITEM &from, const DATA_TIME_ITEM &to)
{
	return text("show_activity.wishing_poor_open_time", from.year, from.month, from.day, from.hour, from.minute,
				from.sec, to.year, to.month, to.day, to.hour, to.minute, to.sec);
}

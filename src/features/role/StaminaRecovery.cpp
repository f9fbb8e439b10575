/*
 * Shows how stamina recovers and counts down by itself between the server's messages.
 * updateNodeCheck takes over the times and starts a clock, which calls updateTime every second,
 * and showTimes writes the labels.
 */
#include "features/role/StaminaRecovery.h"
#include "core/MultiLang.h"
#include "core/WallClock.h"
#include "engine/Label.h"
#include "features/role/RoleController.h"
#include "net/messages/pt_13.h"
#include "ui/Formats.h"
#include "ui/Screen.h"

namespace {
bool isStaminaFull()
{
	// Stamina above the limit counts as full, too.
	const auto &role = the<RoleController>();
	return role.get_ps() >= role.get_ps_lim();
}
}

void StaminaRecovery::updateNodeCheck(const StaminaTerms &terms)
{
	secondsPerPoint = terms.recover_interval;
	secondsToNextPoint = terms.next_recovery_left_time;
	secondsToLastPoint = terms.recover_all_left_time;
	// If either condition fails, the countdown stands still and showTimes displays 0 for both
	// times.
	isRecovering = secondsToLastPoint > 0 && !isStaminaFull();

	const int purchasesPerDay = terms.bought_times + terms.remain_times;
	screen.node<Label>("labelPurchasedTime").setText(fillPlaceholders("%d/%d", {terms.bought_times, purchasesPerDay}));
	screen.node<Label>("labelRecoverTimeInterval")
		.setText(numberToText(secondsPerPoint / 60.0) + text("common.minute"));
	showTimes();

	clock = the<Timers>().every(1, [this](double) { updateTime(); });
}

void StaminaRecovery::updateTime()
{
	if(isRecovering) {
		secondsToNextPoint--;
		// The 0 is displayed for a second, and the next tick already belongs to the new interval:
		// with 360 seconds per point, 1 and 0 are followed by 359.
		if(secondsToNextPoint < 0) // the recovery of the next point begins
			secondsToNextPoint = isStaminaFull() ? 0 : secondsPerPoint - 1;
		secondsToLastPoint = std::max(0, secondsToLastPoint - 1);
	}
	showTimes();
}

void StaminaRecovery::showTimes()
{
	char currentTime[32];
	const std::tm time = the<WallClock>().localTime();
	std::strftime(currentTime, sizeof currentTime, "%X", &time);
	screen.node<Label>("labelCurTime").setText(currentTime);
	screen.node<Label>("labelNextRecoverTime").setText(format_time1(isRecovering ? secondsToNextPoint : 0));
	screen.node<Label>("labelAllRecoverTime").setText(format_time(isRecovering ? secondsToLastPoint : 0));
}

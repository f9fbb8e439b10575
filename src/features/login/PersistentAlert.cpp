/*
 * Keeps an alert open until it is answered, by checking twice a second whether any alert is
 * showing.
 */
#include "features/login/PersistentAlert.h"
#include "engine/Runtime.h"
#include "ui/ScreenLock.h"

void PersistentAlert::show(const std::string &title, const std::string &content, std::function<void()> onAnswered,
						   std::function<void()> onClosed)
{
	const auto stopAndCall = [this](std::function<void()> callback) {
		return [this, callback = std::move(callback)] {
			// Stopped before the callback, which may show a new persistent alert; stopping
			// afterwards would end the new alert's timer.
			reopenTimer.stop();
			callback();
		};
	};
	options = {.title = title,
			   .content = content,
			   .inFights = true,
			   .okCallback = stopAndCall(onAnswered),
			   .closeCallback = stopAndCall(onClosed ? onClosed : onAnswered)};
	open();

	constexpr double CHECK_INTERVAL = 0.5; // seconds
	reopenTimer = the<Timers>().every(CHECK_INTERVAL, [this](double) {
		if(!isAlertActive())
			open();
	});
}

void PersistentAlert::open()
{
	the<ScreenLock>().unlockScreen(); // a locked screen would block the alert
	showAlert(options);
}

void PersistentAlert::close()
{
	// A stopped timer means the alert was answered, so an alert open now belongs to other code and
	// must stay.
	if(!reopenTimer.isRunning())
		return;
	reopenTimer.stop();
	hideAlert();
}

#include "app/update/UpdateController.h"
#include "core/Log.h"

void UpdateController::triggerEvent(const UpdateNews &news)
{
	if(const auto call = listener) // may be replaced by what it does
		call(news);
}

void UpdateController::checkVersion()
{
	cclog("UpdateController.checkVersion");
	triggerEvent({UpdateEvent::EVENT_ALREADY_NEW});
}

void UpdateController::check_version_before_connect(std::function<void()> connect)
{
	connect();
}

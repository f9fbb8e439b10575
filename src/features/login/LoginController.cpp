#include "features/login/LoginController.h"
#include "app/Operations.h"
#include "app/PlatformSdk.h"
#include "core/Log.h"
#include "engine/Http.h"
#include "engine/Runtime.h"

void LoginController::notifyDeviceActivation()
{
	if(notifying)
		return;
	const std::string device = the<PlatformSdk>().device_id();
	if(device.empty())
		return cclog("device id is empty");
	const std::string url = deviceActivationUrl(device, the<PlatformSdk>().push_registration_id());
	if(url.empty())
		return;
	cclog("notifyDeviceActivation=>%s", url);
	notifying = true;
	the<Http>().perform({.url = url, .complete = [this](const HttpAnswer &answer) {
							 cclog("notifyDeviceActivation code=%d", answer.status);
							 notifying = false;
						 }});
}

#include "app/update/ConnectCheck.h"
#include "app/Boot.h"
#include "app/GameMgr.h"
#include "app/update/VersionServer.h"
#include "config/GameCfg.h"
#include "core/MultiLang.h"
#include "ui/AlertManager.h"
#include "ui/ScreenLock.h"

namespace {
void askForRestart()
{
	the<ScreenLock>().unlockScreen();
	showAlert(AlertOK{.content = text("login.found_new_resource"), .okCallback = [] { the<GameMgr>().reset(); }});
}

void offerRetry(const std::function<void()> &connect)
{
	the<ScreenLock>().unlockScreen(); // it would hold back the player's answer
	showAlert(AlertOK{.content = text("login.check_resource_fail"), .okCallback = [connect] {
						  the<ScreenLock>().showLoadingEffect();
						  checkBeforeConnect(connect);
					  }});
}

void judge(const AssetsCheck &check, const std::function<void()> &connect)
{
	if(check.result == CHECK_ASSETS_RET_ERROR)
		offerRetry(connect);
	else if(check.result == CHECK_ASSETS_RET_UPGRADE_NOT_REQUIRED)
		connect();
	else
		askForRestart();
}
}

void checkBeforeConnect(std::function<void()> connect)
{
	if(the<GameCfg>().versionServer.empty())
		return connect();
	the<VersionServer>().check_update_config([connect](const UpdateDescription *config) {
		if(!config)
			return offerRetry(connect);
		if(config->revision == readVersion(the<BootRecord>().filesinfo.revision))
			return connect();
		the<VersionServer>().check_assets([connect](const AssetsCheck &check) { judge(check, connect); });
	});
}

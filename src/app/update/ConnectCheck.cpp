/*
 * Makes sure that the resources are current before the game connects. It fetches the update
 * description and compares revisions, and only if they differ does it check the assets. The
 * outcome is one of three: connect, offer a retry, or ask for a restart. Both steps are
 * asynchronous, so each callback first tests whether its check still matters.
 */
#include "app/update/ConnectCheck.h"
#include "app/Boot.h"
#include "app/GameMgr.h"
#include "app/update/VersionServer.h"
#include "config/GameCfg.h"
#include "core/MultiLang.h"
#include "features/login/PersistentAlert.h"
#include "features/login/Session.h"
#include "net/GameSocket.h"
#include "ui/ScreenLock.h"

namespace {
void askForRestart()
{
	the<PersistentAlert>().show("", text("login.found_new_resource"), [] { the<GameMgr>().reset(); });
}

void offerRetry(const std::function<void()> &connect)
{
	the<PersistentAlert>().show("", text("login.check_resource_fail"), [connect] {
		// The retry runs the whole check again with the same `connect`, so a new description is
		// downloaded, too.
		the<ScreenLock>().showLoadingEffect();
		checkResourcesBeforeConnect(connect);
	});
}

void handleCheckResult(const AssetsCheck &check, const std::function<void()> &connect)
{
	if(check.result == CHECK_ASSETS_RET_ERROR)
		offerRetry(connect);
	else if(check.result == CHECK_ASSETS_RET_UPGRADE_NOT_REQUIRED)
		connect();
	else
		askForRestart();
}
}

void checkResourcesBeforeConnect(std::function<void()> connect)
{
	if(the<GameCfg>().versionServer.empty())
		return connect();

	// The check is obsolete if the connection was lost meanwhile, since reconnecting starts a new check, or if the
	// player has started another login.
	const auto isObsolete = [phase = the<Session>().phase, connection = the<GameSocket>().connectionNumber()] {
		// The captured values date from the start of the check. A change in either one makes the
		// late answer count for nothing.
		return the<Session>().phase != phase || the<GameSocket>().connectionNumber() != connection;
	};

	the<VersionServer>().downloadUpdateConfig([connect, isObsolete](const UpdateDescription *config) {
		if(isObsolete())
			return;
		if(!config)
			return offerRetry(connect);
		// Equal revisions make the check of the assets unnecessary.
		if(config->revision == readVersion(the<BootRecord>().filesinfo.revision))
			return connect();

		the<VersionServer>().check_assets([connect, isObsolete](const AssetsCheck &check) {
			if(!isObsolete())
				handleCheckResult(check, connect);
		});
	});
}

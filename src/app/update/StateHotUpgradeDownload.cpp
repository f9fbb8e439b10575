/*
 * Announces the new version, runs the shared download and installs the result together with the
 * saved file list; a player who refuses mobile data leaves the game.
 */
#include "app/update/StateHotUpgradeDownload.h"
#include "app/GameMgr.h"
#include "app/update/VersionServer.h"
#include "core/Log.h"
#include "engine/FileSystem.h"

void StateHotUpgradeDownload::run()
{
	ccinfo("StateHotUpgradeDownload.run. number of update=%d", files.size());
	triggerEvent({UpdateEvent::EVENT_NEW_VERSION});
	download();
}

void StateHotUpgradeDownload::installDownloadedFiles()
{
	const auto manifest = readFile(VersionServer::savedFileListPath());
	if(!manifest || !scratch.installUpdate(*manifest))
		return changeTo<StateGeneralErr>(UpdateEvent::EVENT_NETWORK_ERR);
	// Removed only after a successful installation, which needs its text.
	removeFile(VersionServer::savedFileListPath());
	changeTo<StateHotUpgradeComplete>();
}

void StateHotUpgradeDownload::cancel()
{
	the<GameMgr>().quit();
}

/*
 * Fetches files for the running game and moves them to the downloaded tree without touching the
 * manifest. If nothing is left to download, the base class goes straight to the installation, so
 * the screen isn't locked and the silent download isn't paused.
 */
#include "app/update/StateIncrementalUpgradeDownload.h"
#include "app/Boot.h"
#include "app/update/UpdateController.h"
#include "app/update/VersionServer.h"
#include "core/Log.h"
#include "features/guide/GuideManager.h"
#include "ui/ScreenLock.h"

StateIncrementalUpgradeDownload::StateIncrementalUpgradeDownload(std::vector<UpdateEntry> files)
	: StateDownload(SCRATCH_ON_DEMAND, the<BootRecord>().filesinfo, std::move(files))
{
}

void StateIncrementalUpgradeDownload::run()
{
	ccinfo("StateIncrementalDownload.run. number of update=%d", files.size());
	if(files.empty())
		return changeTo<StateIncrementalUpgradeComplete>();
	if(!the<VersionServer>().update_config) // the URL of the files is unknown
		return changeTo<StateGeneralErr>(UpdateEvent::EVENT_NETWORK_ERR);
	download();
}

void StateIncrementalUpgradeDownload::prepare()
{
	// This runs before the question about mobile data, which the player must be able to answer.
	// start() locks the screen again.
	the<ScreenLock>().unlockScreen();
	the<GuideManager>().close_cur_guide();
}

void StateIncrementalUpgradeDownload::start()
{
	the<ScreenLock>().lockScreen();
	the<UpdateController>().pause_silent_update();
	StateDownload::start();
}

void StateIncrementalUpgradeDownload::installDownloadedFiles()
{
	// After a failure the scratch folder is kept, since it still holds the files that weren't
	// moved.
	if(!scratch.moveFilesToDownloadedTree())
		return changeTo<StateGeneralErr>(UpdateEvent::EVENT_NETWORK_ERR);
	scratch.removeFolder();
	changeTo<StateIncrementalUpgradeComplete>();
}

void StateIncrementalUpgradeDownload::cancel()
{
	changeTo<StateGeneralErr>(UpdateEvent::EVENT_USER_CANCEL);
}

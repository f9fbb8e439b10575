/*
 * Leads a version check from the first request to its result. StateCheckVersion fetches the update
 * description, then the file list if needed, and changes to the state that fits the answer. The
 * final states here report one event through the UpdateController; only a completed hot upgrade
 * also resets the game. Answers from the server pass through whileCurrent, because they may arrive
 * after the state is gone.
 */
#include "app/update/UpdateState.h"
#include "app/Boot.h"
#include "app/GameMgr.h"
#include "app/update/StateHotUpgradeDownload.h"
#include "app/update/UpdateController.h"
#include "app/update/VersionServer.h"
#include "config/GameCfg.h"
#include "core/Log.h"
#include "core/Scheduler.h"

void UpdateState::changeState(std::shared_ptr<UpdateState> next)
{
	the<UpdateController>().changeState(std::move(next));
}

void UpdateState::triggerEvent(const UpdateNews &news)
{
	the<UpdateController>().triggerEvent(news);
}

void StateCheckVersion::run()
{
	cclog("StateCheckVersion.run");
	// Without a version server there is nothing to compare with, so the resources count as new.
	if(the<GameCfg>().versionServer.empty())
		return changeTo<StateUpgradeNotRequired>();
	the<VersionServer>().downloadUpdateConfig(
		whileCurrent([this](const UpdateDescription *config) { chooseNextState(config); }));
}

void StateCheckVersion::chooseNextState(const UpdateDescription *config)
{
	if(!config)
		return changeTo<StateGeneralErr>(UpdateEvent::EVENT_VERSION_ERR);

	const auto &cfg = the<GameCfg>();
	// Program and store library are checked before the revision, so a client that is too old is
	// sent to the new package even if its resources match.
	const bool isProgramTooOld = readVersion(cfg.runtime_ver) < config->minor_compatible_version;
	const bool isStoreLibraryTooOld = cfg.pf_sdk_ver < config->least_pf_sdk_ver;
	if(isProgramTooOld || isStoreLibraryTooOld)
		return changeTo<StateStartRuntimeUpgrade>(config->latest_pkg_url);
	// An equal revision saves the download of the file list. A description without a revision
	// never matches and goes on to check_assets.
	if(config->revision == readVersion(the<BootRecord>().filesinfo.revision))
		return changeTo<StateUpgradeNotRequired>();
	the<VersionServer>().check_assets(whileCurrent([this](const AssetsCheck &check) { chooseNextState(check); }));
}

void StateCheckVersion::chooseNextState(const AssetsCheck &check)
{
	switch(check.result) {
	case CHECK_ASSETS_RET_UPGRADE_NOT_REQUIRED: return changeTo<StateUpgradeNotRequired>();
	case CHECK_ASSETS_RET_UPGRADE_RUNTIME:
		// `update_config` is set here, since check_assets is only called after the description has
		// arrived.
		return changeTo<StateStartRuntimeUpgrade>(the<VersionServer>().update_config->latest_pkg_url);
	case CHECK_ASSETS_RET_HOT_UPGRADE: return changeTo<StateHotUpgradeDownload>(check.list, check.files);
	case CHECK_ASSETS_RET_ERROR: return changeTo<StateGeneralErr>(UpdateEvent::EVENT_VERSION_ERR);
	}
}

void StateUpgradeNotRequired::run()
{
	cclog("StateUpgradeNotRequired.run ");
	triggerEvent({UpdateEvent::EVENT_ALREADY_NEW});
}

void StateStartRuntimeUpgrade::run()
{
	triggerEvent({UpdateEvent::EVENT_NEW_RUNTIME, url});
}

void StateHotUpgradeComplete::run()
{
	cclog("StateHotUpgradeComplete.run ");
	triggerEvent({UpdateEvent::EVENT_COMPLETE});
	// The reset is delayed, so the listener hears of the completion first. The lambda captures
	// nothing and therefore doesn't depend on this state, which may be gone by then.
	the<Scheduler>().delayCall([] { the<GameMgr>().reset(); }, 1);
}

void StateIncrementalUpgradeComplete::run()
{
	cclog("StateIncrementalUpgradeComplete.run");
	// Unlike after a hot upgrade, the game isn't reset: the listener goes on with the files.
	triggerEvent({UpdateEvent::EVENT_COMPLETE});
}

void StateGeneralErr::run()
{
	cclog("StateGeneralErr.run ");
	// The creator of the state chooses the event; a failed version check passes EVENT_VERSION_ERR.
	triggerEvent({event});
}

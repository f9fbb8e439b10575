/*
 * Passes requests about resources to the parts that serve them and holds the current update state.
 * A version check or a download begins with a change of state: changeState runs the new state at
 * once, and news reaches the single listener through triggerEvent. The checks on demand ask
 * NeededFiles what is missing and go on through downloadThenCall, whose layer comes back through
 * check_incremental_assets to start the download.
 */
#include "app/update/UpdateController.h"
#include "app/update/ConnectCheck.h"
#include "app/update/NeededFiles.h"
#include "app/update/SilentDownload.h"
#include "app/update/StateIncrementalUpgradeDownload.h"
#include "app/update/UpdateIncFileLayer.h"
#include "core/Log.h"
#include "engine/Signal.h"
#include "engine/Theatre.h"

namespace {
// If nothing is missing, `then` runs before this function returns. Otherwise it is handed to the
// layer that downloads the files.
void downloadThenCall(std::vector<UpdateEntry> missing, std::function<void()> then)
{
	if(missing.empty())
		then();
	else
		UpdateIncFileLayer::create(std::move(missing), std::move(then));
}
}

void UpdateController::triggerEvent(const UpdateNews &news)
{
	callIfSet(listener, news);
}

void UpdateController::changeState(std::shared_ptr<UpdateState> next)
{
	if(current)
		// The old state may be the caller of this function, so it has to exist until the tick ends.
		the<Theatre>().destroyAfterTick(std::move(current));
	current = next;
	// run may itself call changeState, as StateCheckVersion does without a version server.
	// `current` is replaced then, but the parameter `next` still owns this state until run
	// returns.
	next->run();
}

void UpdateController::checkVersion()
{
	cclog("UpdateController.checkVersion");
	changeState(std::make_shared<StateCheckVersion>());
}

void UpdateController::check_version_before_connect(std::function<void()> connect)
{
	checkResourcesBeforeConnect(std::move(connect));
}

void UpdateController::check_incremental_assets(std::vector<UpdateEntry> files)
{
	changeState(std::make_shared<StateIncrementalUpgradeDownload>(std::move(files)));
}

void UpdateController::check_res_by_scene(int scene, std::function<void()> onReady)
{
	downloadThenCall(the<NeededFiles>().findMissingForScene(scene), std::move(onReady));
}

void UpdateController::check_res_by_mon_id_list(const std::vector<int> &monsters, std::function<void()> onReady)
{
	downloadThenCall(the<NeededFiles>().findMissingForMonsters(monsters), std::move(onReady));
}

void UpdateController::check_sacred_weapon_skill_armature(std::function<void()> onReady)
{
	downloadThenCall(the<NeededFiles>().findMissingForSacredWeapons(), std::move(onReady));
}

void UpdateController::start_silent_update()
{
	the<SilentDownload>().start();
}

void UpdateController::pause_silent_update()
{
	cclog("UpdateController.pause_silent_update");
	the<SilentDownload>().pause();
}

void UpdateController::resume_silent_update()
{
	cclog("UpdateController.resume_silent_update");
	the<SilentDownload>().resume();
}

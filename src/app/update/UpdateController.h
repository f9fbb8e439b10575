#pragma once
#include "app/update/UpdateEvent.h"
#include <functional>
#include <memory>
#include <vector>

struct UpdateEntry;
class UpdateState;

// Keeps the resources up to date: asks the version server, downloads newer files and restarts the game to use them.
// Files that a small package lacks are downloaded when they are needed, or in the background.
class UpdateController {
public:
	using Listener = std::function<void(const UpdateNews &news)>;
	void setListener(Listener newListener) { listener = std::move(newListener); } // replaces the previous listener
	void removeListener() { listener = nullptr; }

	void checkVersion(); // called at the start of the game; reports all results to the listener

	// Calls `connect` if the resources are up to date. Otherwise it asks the player to restart the game, which installs
	// the update.
	void check_version_before_connect(std::function<void()> connect);

	// These call `onReady` as soon as the device has all needed files, if necessary after a download. If the player
	// declines the download, `onReady` is never called.
	void check_res_by_scene(int scene, std::function<void()> onReady);
	void check_res_by_mon_id_list(const std::vector<int> &monsters, std::function<void()> onReady);
	void check_sacred_weapon_skill_armature(std::function<void()> onReady);
	// Downloads the files; only for UpdateIncFileLayer, which shows the progress.
	void check_incremental_assets(std::vector<UpdateEntry> files);

	void start_silent_update(); // downloads everything that a small package lacks
	void pause_silent_update();
	void resume_silent_update();

	void changeState(std::shared_ptr<UpdateState> next); // also runs the new state
	void triggerEvent(const UpdateNews &news);

private:
	Listener listener;
	std::shared_ptr<UpdateState> current;
};

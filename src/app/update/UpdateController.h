#pragma once
#include "app/update/UpdateEvent.h"
#include <functional>
#include <memory>
#include <vector>

struct UpdateEntry;
class UpdateState;

// Keeps the resources up to date: asks the version server, fetches what is newer and restarts into it. A small package
// fetches what it left out, when it is needed or in the background.
class UpdateController {
public:
	using Listener = std::function<void(const UpdateNews &)>;
	void setListener(Listener to) { listener = std::move(to); } // in place of the one before
	void removeListener() { listener = nullptr; }

	void checkVersion(); // at the start; all that follows is told to the listener

	// Connects at once when the resources are still those of the server; else the player restarts into the update.
	void check_version_before_connect(std::function<void()> connect);

	// Goes on at once when the device has all that is needed, and else when it was fetched; never when the player
	// declines.
	void check_res_by_scene(int scene, std::function<void()> then);
	void check_res_by_mon_id_list(const std::vector<int> &monsters, std::function<void()> then);
	void check_sacred_weapon_skill_armature(std::function<void()> then);
	void check_incremental_assets(std::vector<UpdateEntry> files); // fetches them; for the layer that shows it

	void start_silent_update(); // of all that a small package left out
	void pause_silent_update();
	void resume_silent_update();

	void changeState(std::shared_ptr<UpdateState> next); // and runs it
	void triggerEvent(const UpdateNews &news);

private:
	Listener listener;
	std::shared_ptr<UpdateState> current;
};

#pragma once
#include "net/messages/pt_12.h"
#include <memory>

class Monster;
class Role;

// Keeps the scene in step with the server: who comes, who goes, and what the others do.
class SceneController {
public:
	void enterScene(int64_t scene); // asks the server
	void leaveDungeon();

	// Whom the server describes. They join no scene yet; null when the tables don't know them.
	std::shared_ptr<Role> createOtherRole(const DATA_SCENE_USER &player);
	std::shared_ptr<Monster> createMon(const DATA_SCENE_MON &monster, const std::optional<DATA_MAP_AREA> &area = {},
									   const std::optional<DATA_MON_INIT_CONFIG> &start = {});
	void load_mount(Role &rider, int mountId); // 0 for none

	void setOtherRoleVisible(bool on);
	const DATA_SCENE_USER *getOtherRoleInfo(ObjId /*player*/) const { return nullptr; }
	std::optional<int64_t> get_hp_info(ObjId /*id*/) const { return {}; } // as the server last said, also of the absent
};

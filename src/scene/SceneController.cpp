#include "scene/SceneController.h"
#include "net/GameSocket.h"
#include "scene/actors/Monster.h"
#include "scene/actors/Role.h"

void SceneController::enterScene(int64_t scene)
{
	the<GameSocket>().send(CCMD12002{.scene_id = ObjId(scene)});
}

void SceneController::leaveDungeon()
{
	the<GameSocket>().send(CCMD12005{});
}

void SceneController::setOtherRoleVisible(bool on)
{
	the<GameSocket>().send(CCMD12026{.hide_others = !on});
}

std::shared_ptr<Role> SceneController::createOtherRole(const DATA_SCENE_USER &)
{
	return nullptr;
}

std::shared_ptr<Monster> SceneController::createMon(const DATA_SCENE_MON &, const std::optional<DATA_MAP_AREA> &,
													const std::optional<DATA_MON_INIT_CONFIG> &)
{
	return nullptr;
}

void SceneController::load_mount(Role &, int) {}

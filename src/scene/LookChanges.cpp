#include "scene/LookChanges.h"
#include "scene/Scene.h"
#include "scene/SceneController.h"
#include "scene/SceneEvents.h"
#include "scene/actors/Role.h"
#include <utility>

void LookChanges::start(int DATA_SCENE_USER::*record, Show how)
{
	worn = record;
	show = std::move(how);
	leaves = the<Event>().Register(ON_ENTER_SCENE_PREPARE, [this](int64_t) {
		stands = false;
		awaited.clear();
	});
	arrives = the<Event>().Register(ON_ENTER_SCENE, [this](int64_t) {
		stands = true;
		for(auto &[player, what] : std::exchange(awaited, {}))
			apply(player, what);
	});
}

void LookChanges::changed(ObjId player, int what)
{
	if(stands)
		apply(player, what);
	else
		awaited[player] = what;
}

void LookChanges::changedAtOnce(ObjId player, int what)
{
	if(apply(player, what))
		awaited.erase(player); // an earlier change that still waits for the end of loading is outdated
	else
		changed(player, what);
}

bool LookChanges::apply(ObjId player, int what) const
{
	the<SceneController>().wearsNow(player, worn, what);
	auto *role = dynamic_cast<Role *>(the<Scene>().findObj(player));
	if(role)
		show(*role, what);
	return role;
}

/*
 * A change goes straight into the player's data and onto his figure, or waits in a map while a
 * scene loads. Two scene events switch between these modes, and the second one applies what waits.
 * `start` must come first, as it sets the field and the callback that the other methods use.
 */
#include "scene/LookChanges.h"
#include "scene/Scene.h"
#include "scene/SceneController.h"
#include "scene/SceneEvents.h"
#include "scene/actors/Role.h"
#include <utility>

void LookChanges::start(int DATA_SCENE_USER::*field, Show show)
{
	lookField = field;
	showLook = std::move(show);
	prepareSubscription = the<Event>().Register(ON_ENTER_SCENE_PREPARE, [this](int64_t) {
		hasLoaded = false;
		pendingLooks.clear();
	});
	enterSubscription = the<Event>().Register(ON_ENTER_SCENE, [this](int64_t) {
		hasLoaded = true;
		// The map is emptied before the loop, so nothing that `showLook` triggers can alter the
		// container that is being iterated.
		for(auto &[player, lookId] : std::exchange(pendingLooks, {}))
			storeAndShow(player, lookId);
	});
}

void LookChanges::applyWhenSceneLoaded(ObjId player, int lookId)
{
	if(hasLoaded)
		storeAndShow(player, lookId);
	else
		pendingLooks[player] = lookId;
}

void LookChanges::applyAtOnce(ObjId player, int lookId)
{
	if(storeAndShow(player, lookId))
		pendingLooks.erase(player); // an earlier change that still waits for the end of loading is outdated
	else
		applyWhenSceneLoaded(player, lookId);
}

bool LookChanges::storeAndShow(ObjId player, int lookId) const
{
	the<SceneController>().storePlayerLook(player, lookField, lookId);
	auto *role = dynamic_cast<Role *>(the<Scene>().findObj(player));
	if(role)
		showLook(*role, lookId);
	return role;
}

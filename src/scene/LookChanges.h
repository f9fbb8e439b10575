#pragma once
#include "core/Event.h"
#include "net/ObjId.h"
#include <map>

class Role;
struct DATA_SCENE_USER;

// Shows when other players change their looks, for example by new wings. Figures are created from the data that came
// with the scene, so a change that arrives while the scene loads is applied when the hero has entered.
class LookChanges {
public:
	using Show = std::function<void(Role &role, int lookId)>;

	// `field`: the changing field in a player's data; `show` displays its new value on his figure
	void start(int DATA_SCENE_USER::*field, Show show);
	void applyWhenSceneLoaded(ObjId player, int lookId);
	// Doesn't wait until the scene has loaded, if the player's figure already exists.
	void applyAtOnce(ObjId player, int lookId);

private:
	// Stores the look in the player's data, from which his figure is created, and shows it on an existing figure.
	// Returns false if there is none yet.
	bool storeAndShow(ObjId player, int lookId) const;

	int DATA_SCENE_USER::*lookField = nullptr;
	Show showLook;
	bool hasLoaded = false;
	std::map<ObjId, int> pendingLooks; // the latest change of each player
	Subscription prepareSubscription, enterSubscription;
};

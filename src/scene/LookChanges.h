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
	using Show = std::function<void(Role &who, int what)>;

	// `worn`: the changing field in a player's data; `show` displays its new value on his figure
	void start(int DATA_SCENE_USER::*worn, Show show);
	void changed(ObjId player, int what);
	// Doesn't wait until the scene has loaded, if the player's figure already exists.
	void changedAtOnce(ObjId player, int what);

private:
	bool apply(ObjId player, int what) const; // false if the player isn't in the scene

	int DATA_SCENE_USER::*worn = nullptr;
	Show show;
	bool stands = false;
	std::map<ObjId, int> awaited; // the latest change of each player
	Subscription leaves, arrives;
};

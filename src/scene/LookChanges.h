#pragma once
#include "core/Event.h"
#include "net/ObjId.h"
#include <map>

class Role;
struct DATA_SCENE_USER;

// Changes in the looks of players, such as new wings. Figures are created from the data that came with the scene, so a
// change that arrives while the scene loads is applied when the hero has entered.
class LookChanges {
public:
	using Show = std::function<void(Role &who, int what)>;

	void start(int DATA_SCENE_USER::*worn, Show show); // `worn`: the field in the server's data of a player
	void changed(ObjId player, int what);
	void changedAtOnce(ObjId player, int what); // if the player's figure exists, even while the scene loads

private:
	bool apply(ObjId player, int what) const; // false if the player isn't in the scene

	int DATA_SCENE_USER::*worn = nullptr;
	Show show;
	bool stands = false;
	std::map<ObjId, int> awaited; // the latest change of each player
	Subscription leaves, arrives;
};

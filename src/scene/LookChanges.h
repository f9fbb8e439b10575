#pragma once
#include "core/Event.h"
#include "net/ObjId.h"
#include <map>

class Role;
struct DATA_SCENE_USER;

// What players change of their looks while others watch, such as a wing. The figures of a scene are made from what the
// server said before, so a change that comes while it is made ready shows when the hero stands there.
class LookChanges {
public:
	using Show = std::function<void(Role &who, int what)>;

	void start(int DATA_SCENE_USER::*worn, Show show); // where the server's record of a player has it
	void changed(ObjId player, int what);
	void changedAtOnce(ObjId player, int what); // waits only until there is a figure

private:
	bool apply(ObjId player, int what) const; // false when nobody has that id

	int DATA_SCENE_USER::*worn = nullptr;
	Show show;
	bool stands = false;
	std::map<ObjId, int> awaited; // the last of each player
	Subscription leaves, arrives;
};

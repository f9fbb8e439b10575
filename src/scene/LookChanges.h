#pragma once
#include "core/Event.h"
#include "net/ObjId.h"
#include <map>

class Role;

// What players change of their looks while others watch, such as a wing. The figures of a scene are made from what the
// server said before, so a change that comes while it is made ready shows when the hero stands there.
class LookChanges {
public:
	using Show = std::function<void(Role &who, int what)>;

	void start(Show show);
	void changed(ObjId player, int what);
	void changedAtOnce(ObjId player, int what); // waits only until there is a figure

private:
	bool apply(ObjId player, int what) const; // false when nobody has that id

	Show show;
	bool stands = false;
	std::map<ObjId, int> awaited; // the last of each player
	Subscription leaves, arrives;
};

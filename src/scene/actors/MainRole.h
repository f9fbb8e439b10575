#pragma once
#include "scene/actors/AutoPath.h"
#include "scene/actors/Followers.h"
#include "scene/actors/Role.h"

// The player's hero. He doesn't listen to stick and buttons yet.
class MainRole : public Role {
public:
	explicit MainRole(int resId) : Role(resId, ObjType::eMainRole) {}

	AutoPath path{*this};
	std::shared_ptr<Followers> followers = std::make_shared<Followers>(); // his other bodies share it

	ObjId mPendingPickItem; // the drop within his reach; 0 for none
	bool mIgnoreJs = false; // his stick doesn't move him
	void changeBody(int /*monster*/, double /*seconds*/) {}
	bool isBodyChanged() const { return false; }
};

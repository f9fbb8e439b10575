#pragma once
#include "scene/SceneFeature.h"
#include <vector>

// Events of limited time. None runs yet. As the mode of the hunt for boxes it reports what was found when that is over.
class ActivityController : public SceneFeature {
public:
	void start();
	bool isActivityOpen(int /*activity*/) const { return false; }

	// The goods that an event adds to what barriers drop.
	void requestActDrop();
	const std::vector<int> &getActDrop() const { return drops; }

	void heroDied() override;

private:
	std::vector<int> drops;
};

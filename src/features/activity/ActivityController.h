#pragma once
#include <vector>

// Events of limited time. None runs yet.
class ActivityController {
public:
	void start();
	bool isActivityOpen(int /*activity*/) const { return false; }

	// The goods that an event adds to what barriers drop.
	void requestActDrop();
	const std::vector<int> &getActDrop() const { return drops; }

	void sendPointsAndBoxs(); // what was picked up in the hunt for boxes, when it is over

private:
	std::vector<int> drops;
};

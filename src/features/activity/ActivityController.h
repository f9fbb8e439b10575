#pragma once

// Events of limited time. None runs yet.
class ActivityController {
public:
	bool isActivityOpen(int /*activity*/) const { return false; }
};

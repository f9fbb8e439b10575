#pragma once
#include "engine/Timers.h"
#include "net/messages/pt_28.h"
#include "scene/LookChanges.h"

class Graph;

namespace WingState {
enum Value : int { lacking = 0, owned = 1, worn = 2, onTrial = 3 };
}
namespace TriedStatus {
enum Value : int { unknown = 0, offered = 1, taken = 2, ended = 3 };
}

// The player's wings, and the wings shown on all characters.
class WingController {
public:
	// The type of the special attribute with which a wing adds strengthening steps to equipment.
	static constexpr int WING_SPEC_ATTR_STREN_ADD = 1;

	void start();

	void query_wing_info();
	void changeState(int wingId); // puts the wing on, or takes it off
	void query_tried_wing();
	void add_tried_wing();
	void del_tried_wing();

	const DATA_ACQUIRED_WING_ITEM *getWingInfo(int wingId) const; // null if the server hasn't listed the wing
	int getWingRemainTime(int wingId) const;
	int getCurWing() const { return curWing; }
	int get_wing_stren_add() const; // steps that the current wing adds to strengthened equipment

	int getTriedStatus() const { return triedStatus; }
	void setTriedStatus(int newStatus) { triedStatus = newStatus; }
	// Whether the button for the wings opens TriedWingUI instead of WingUI.
	bool getOpenWingUIFlag() const { return opensTrial; }
	void setOpenWingUIFlag(bool opensTrialInstead) { opensTrial = opensTrialInstead; }

	// The remaining times of the wings only count down between these two calls.
	void start_count_down();
	void stop_count_down() { countdownTimer.stop(); }

	void load_wing(Graph &figure, int wingId) const; // replaces the previous wing; 0 removes it
	void unload_wing(Graph &figure) const { load_wing(figure, 0); }

private:
	void subscribeToWingTrial();
	void onTrialStarted();
	void onTrialEnded();

	std::map<int, DATA_ACQUIRED_WING_ITEM> wings;
	int curWing = 0, triedStatus = TriedStatus::unknown;
	bool opensTrial = false;
	Timer countdownTimer;
	LookChanges looks;
};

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

// Wings: those that the player has, and those on the backs of figures.
class WingController {
public:
	static constexpr int WING_SPEC_ATTR_STREN_ADD = 1; // steps that a wing adds to strengthened equipment

	void start();

	void query_wing_info();
	void changeState(int wing); // puts it on, or takes it off
	void query_tried_wing();
	void add_tried_wing();
	void del_tried_wing();

	const DATA_ACQUIRED_WING_ITEM *getWingInfo(int wing) const; // null until the server listed it
	int getWingRemainTime(int wing) const;
	int getCurWing() const { return curWing; }
	int get_wing_stren_add() const; // of the one that the role's record names

	int getTriedStatus() const { return triedStatus; }
	void setTriedStatus(int to) { triedStatus = to; }
	bool getOpenWingUIFlag() const { return opensTrial; } // the way to the wings leads to the trial
	void setOpenWingUIFlag(bool to) { opensTrial = to; }

	// Remaining times run only meanwhile.
	void start_count_down();
	void stop_count_down() { countDown.stop(); }

	void load_wing(Graph &figure, int wing) const; // in place of the one before; 0 for none
	void unload_wing(Graph &figure) const { load_wing(figure, 0); }

private:
	void hearOfTrial();

	std::map<int, DATA_ACQUIRED_WING_ITEM> wings;
	int curWing = 0, triedStatus = TriedStatus::unknown;
	bool opensTrial = false;
	Timer countDown;
	LookChanges looks;
};

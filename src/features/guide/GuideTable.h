#pragma once
#include "features/guide/GuideId.h"
#include <span>
#include <string>
#include <vector>

// What stands in front of the player when no dialog does.
inline constexpr const char *TOWN = "town", *BATTLE = "battle", *ALERT = "alert", *TIP = "tip";

// What is said at a step, by the key of its text.
struct GuideWords {
	enum How {
		nothing,
		keeper, // the lamp keeper comes and says it; he has a voice when there is sound/guide/KEY.mp3
		box, // it stands beside the control, which has a frame
		bubble
	} how = nothing;
	const char *key = nullptr;
};

// The player taps a control, and what the next step points at comes up. So a screen need not know that there is a
// tutorial: it gives its controls names, and that is all.
struct GuideStep {
	std::string screen; // in the table of dialogs, or one of those above; none: nothing is pointed at
	// By the name of its node, in a layout or made by code. "nodeList 2" is the second row of the list that stands
	// there, "nodeList 30901" else the node with that tag. What has to be looked for begins with an @: see
	// `DialogUI::pointAt`.
	std::string control;
	GuideWords words = {};
	int skips = 0; // so many steps, this one included, are left out when there is no such control
	bool hint = false; // he may do something else instead, and is left alone then
	// While this control stands there, too, he lacks what an earlier lesson brings: he is taught that one first.
	const char *lack = nullptr;
	int earlier = 0;
	bool onlyCloses() const { return control == "btnExit" || control == "btnClose"; }
};

struct Guide {
	enum Kind {
		free = 0,
		forced = 1, // nothing else can be touched
		urgent = 2, // takes the place of one that isn't, and waits for one that is
		recheck = 4 // afterwards the tasks' guides are looked at again
	};
	int id;
	int kind;
	std::vector<GuideStep> steps;
	int function = 0; // begins when it opens
	int then = 0; // the guide that goes on when the player is back in town
};

// The tasks that a new player is led through: those with a fight have a guide to take it and one to hand it in.
struct TaskGuides {
	int task;
	int start, finish; // both the same when it is only a talk
};

std::span<const Guide> allGuides();
const Guide *guideOf(int id); // null when there is none
std::span<const TaskGuides> allTaskGuides();
bool isTaskGuide(int id);

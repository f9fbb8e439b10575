#pragma once
#include "features/guide/GuideId.h"
#include <span>
#include <string>
#include <vector>

// Values of `GuideStep::screen` for anything that isn't a dialog.
inline constexpr const char *TOWN = "town", *BATTLE = "battle", *ALERT = "alert", *TIP = "tip";

// The text that belongs to a step.
struct GuideWords {
	enum How {
		nothing,
		keeper, // spoken by the lamp keeper, aloud if sound/guide/KEY.mp3 exists
		box, // a dark box beside the control
		bubble
	} how = nothing;
	const char *key = nullptr;
};

// A step asks the player to tap a control. It is over when the next step's control is visible. So a screen needs no
// code for the tutorial, only names for its controls.
struct GuideStep {
	// A name from the table of dialogs or a constant from above; empty when there is nothing to point at.
	std::string screen;
	// The name of the control's node, from a layout or from code. With a number it means something inside that node:
	// "nodeList 2" is the second row if the node contains a list, otherwise the node with the tag 2. Names with an @
	// are resolved by `DialogUI::findTutorialTarget`.
	std::string control;
	GuideWords words = {};
	int stepsToSkip = 0; // how many steps, including this one, to skip if the control doesn't exist
	bool isOptional = false; // the guide ends if the player does something else
	// The name of another control of the screen. If it is visible, the player lacks something that the guide
	// `earlierGuide` provides. That guide runs first.
	const char *lackControl = nullptr;
	int earlierGuide = 0;
	bool closesScreen() const { return control == "btnExit" || control == "btnClose"; }
};

struct Guide {
	enum Kind {
		free = 0,
		forced = 1, // nothing else can be touched
		urgent = 2, // replaces a guide that isn't urgent, and waits for one that is
		recheck = 4, // check afterwards whether a guide for a task is due
		keepsScreen = 8 // the next guide waits until the player has closed the screens that are open
	};
	int id;
	int kind; // any combination of Kind
	std::vector<GuideStep> steps;
	int function = 0; // the feature that starts this guide when it is unlocked; 0 for none
	int followUpGuide = 0; // the guide that follows when the player is back in town

	bool isForced() const { return kind & forced; }
	bool isUrgent() const { return kind & urgent; }
	bool beginsInTown() const { return steps[0].screen == TOWN; }
};

std::span<const Guide> allGuides();
const Guide *findGuide(int id); // null if there is no such guide

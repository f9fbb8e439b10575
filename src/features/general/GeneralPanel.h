#pragma once
#include "features/general/GeneralLook.h"

class DialogUI;

// The part of a screen that shows a general with attributes and skill. Two screens have it; `Places` contains the names
// of nodes that differ between them.
class GeneralPanel {
public:
	struct Places {
		const char *name, *level, *attributes, *spirits;
		int rows = 4; // visible rows of attributes
		float scale; // scale of the general's figure
	};
	GeneralPanel(const DialogUI &screen, const Places &places);

	// `info` is null if the player doesn't own the general. Then the panel shows the values of a new one.
	void show(const GeneralRow &general, const GeneralInfo *info);
	void clear(); // for a player without generals; the screen then hides the skill

private:
	void showAttributes(const GeneralRow &general, const GeneralInfo *info);
	void showSkill(const GeneralRow &general, int level);
	void setLabelText(const char *label, const std::string &text);

	const DialogUI &screen;
	const Places places;
	List<AttrValue> &attributes;
	GeneralStage stage;
};

// Actions of the buttons on GeneralUI and GeneralDetailUI
void askGeneralUpStar(const GeneralInfo &info); // asks the player to confirm the price
void toggleFightingGeneral(const GeneralInfo &info);
const char *getFightButtonTextKey(const GeneralInfo &info);

#pragma once
#include "features/demon/DemonController.h"
#include "ui/widgets/List.h"

class DialogUI;

// The first tab of DemonUI: a list of the demons, and what the player needs to know about the selected one. The last
// entry of the list isn't a demon; there the player can call one.
class DemonPage {
public:
	explicit DemonPage(const DialogUI &screen);

	void showDemons(); // also selects the first demon
	void showCurrentFighter();
	void updateButtons();

	ObjId getSelectedDemon() const { return selectedDemon; } // 0 if the last entry is selected

private:
	void selectDemon(const Demon &demon);
	void showFigure(const Demon &demon);
	void showFinderReward(const Demon &demon);

	const DialogUI &screen;
	List<Demon> &demons;
	ObjId selectedDemon;
};

#pragma once
#include "ui/Screen.h"

// Offers the player a wing on trial for some days, and tells when the trial is over.
class TriedWingUI : public Screen<TriedWingUI> {
public:
	static constexpr const char *NAME = "TriedWingUI";

	TriedWingUI();
	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	bool blocksInterruptions() const override { return true; } // Nothing else may open until the player has read this.

private:
	void onAddDelTriedWing();
};

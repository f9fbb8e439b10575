#pragma once
#include "ui/Screen.h"

// A wing that is lent for some days: he takes it, or hears that they are over.
class TriedWingUI : public Screen<TriedWingUI> {
public:
	static constexpr const char *NAME = "TriedWingUI";

	TriedWingUI();
	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	bool holdsPlayer() const override { return true; } // until he has read it

private:
	void onAddDelTriedWing();
};

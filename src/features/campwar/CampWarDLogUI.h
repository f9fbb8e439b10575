#pragma once
#include "ui/Screen.h"

// Who attacked the player's veins, the latest first.
class CampWarDLogUI : public Screen<CampWarDLogUI> {
public:
	static constexpr const char *NAME = "CampWarDLogUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
};

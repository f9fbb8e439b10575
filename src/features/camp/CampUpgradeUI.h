#pragma once
#include "ui/Screen.h"

// The barracks as they are and as the next level has them. They grow by themselves, so nothing opens it but its name.
class CampUpgradeUI : public Screen<CampUpgradeUI> {
public:
	static constexpr const char *NAME = "CampUpgradeUI";
	void initUI() override;
};

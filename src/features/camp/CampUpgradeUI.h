#pragma once
#include "ui/Screen.h"

struct CampLevelRow;

// Compares the current level of the barracks with the next one. The level rises automatically, so this screen can only
// be opened by name.
class CampUpgradeUI : public Screen<CampUpgradeUI> {
public:
	static constexpr const char *NAME = "CampUpgradeUI";
	void initUI() override;

private:
	void showLevel(const std::string &column, const CampLevelRow *level);
};

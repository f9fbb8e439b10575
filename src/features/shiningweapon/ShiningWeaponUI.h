#pragma once
#include "ui/Screen.h"

class RoleGraph;

// The glow of the hero's weapon: how it looks on each level, and the attempts that raise it star by star.
class ShiningWeaponUI : public Screen<ShiningWeaponUI> {
public:
	static constexpr const char *NAME = "ShiningWeaponUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void destroy(bool keepTextures) override;

private:
	void initButtons();
	void showGlowAtLevel(int level);
	void showStars();
	void showNextStarUpgrade();
	void showMaterials();
	void playNewStarFlight();
	void openMaterialSource(int sourceTag);

	int shownLevel = 0; // level of the glow on the displayed hero
	std::shared_ptr<RoleGraph> hero;
};

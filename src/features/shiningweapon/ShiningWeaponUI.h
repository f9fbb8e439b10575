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
	void initHandlers();
	void showLevel(int level);
	void showStars();
	void showAttempt();
	void showGoods();
	void flyToHero();
	void source(int tag);

	int shown = 0; // level of the glow on the displayed hero
	std::shared_ptr<RoleGraph> hero;
};

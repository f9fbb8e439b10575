#pragma once
#include "features/sacredweapon/SacredWeaponRules.h"
#include "ui/Screen.h"
#include "ui/Screens.h"

class ScrollView;

// All sacred weapons: those that the player has, those that he could wake, and what they add together.
class SacredWeaponUI : public Screen<SacredWeaponUI> {
public:
	static constexpr const char *NAME = "SacredWeaponUI";
	explicit SacredWeaponUI(ScreenArg arg = {}) : arg(std::move(arg)) {}

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	Node *pointAt(const std::string &what) override;
	void finishAnimation() override;
	void destroy(bool keepTextures) override;
	bool holdsPlayer() const override { return arg.built != nullptr; } // who is back to put something into a slot

private:
	void fillWeapons();
	float addGroup(const std::vector<const SacredWeaponRow *> &weapons, bool owned, float top);
	void fillOwned(Layout &card, const SacredWeaponRow &weapon);
	void fillMissing(Layout &card, const SacredWeaponRow &weapon);
	void fillSuits();

	const ScreenArg arg;
	ScrollView *weapons = nullptr, *suits = nullptr;
};

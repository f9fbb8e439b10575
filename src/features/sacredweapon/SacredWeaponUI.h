#pragma once
#include "features/sacredweapon/SacredWeaponRules.h"
#include "ui/Screen.h"
#include "ui/Screens.h"

class ScrollView;

// All sacred weapons: those that the player owns, those that he lacks, and what they add in total.
class SacredWeaponUI : public Screen<SacredWeaponUI> {
public:
	static constexpr const char *NAME = "SacredWeaponUI";
	explicit SacredWeaponUI(ScreenArg arg = {}) : arg(std::move(arg)) {}

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	Node *findTutorialTarget(const std::string &what) override;
	void finishAnimation() override;
	void destroy(bool keepTextures) override;
	// True if the player has come back to fill a material slot.
	bool blocksInterruptions() const override { return arg.onBuilt != nullptr; }

private:
	void showWeapons();
	float addWeaponCards(const std::vector<const SacredWeaponRow *> &group, bool areOwned, float top);
	void fillOwnedCard(Layout &card, const SacredWeaponRow &weapon);
	void showMaterials(Layout &card, const DATA_SACRED_WEAPON &own, const std::vector<int> &materials);
	void fillMissingCard(Layout &card, const SacredWeaponRow &weapon);
	void showSuits();

	const ScreenArg arg;
	ScrollView *weapons = nullptr, *suits = nullptr;
};

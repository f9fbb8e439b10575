#pragma once
#include "ui/Screen.h"

class PackUI;

// The goods for sacred weapons in the player's bag.
class SacredWeaponBagUI : public Screen<SacredWeaponBagUI> {
public:
	static constexpr const char *NAME = "SacredWeaponBagUI";

	void initUI() override;
	void destroy(bool keepTextures) override;

private:
	PackUI *pack = nullptr;
};

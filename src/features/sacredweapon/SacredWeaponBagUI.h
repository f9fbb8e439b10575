#pragma once
#include "ui/Screen.h"

class PackUI;

// What the bag has for sacred weapons.
class SacredWeaponBagUI : public Screen<SacredWeaponBagUI> {
public:
	static constexpr const char *NAME = "SacredWeaponBagUI";

	void initUI() override;
	void destroy(bool keepTextures) override;

private:
	PackUI *pack = nullptr;
};

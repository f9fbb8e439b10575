#pragma once
#include "ui/Screen.h"
#include "ui/Screens.h"

// Presents a sacred weapon that the player has just got.
class SacredWeaponShowUI : public Screen<SacredWeaponShowUI> {
public:
	static constexpr const char *NAME = "SacredWeaponShowUI";
	explicit SacredWeaponShowUI(const ScreenArg &goods) : goodsId(goods.number.value_or(0)) {}

	void initUI() override;

private:
	const int goodsId;
};

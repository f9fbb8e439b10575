#pragma once
#include "ui/Screen.h"
#include "ui/Screens.h"

class ScrollView;

// What a material is for: the weapons that take it, and the barriers where it is found.
class SacredWeaponDetail : public Screen<SacredWeaponDetail> {
public:
	static constexpr const char *NAME = "SacredWeaponDetail";
	explicit SacredWeaponDetail(const ScreenArg &material) : material(material.number.value_or(0)) {} // a goods id

	void initUI() override;

private:
	void showDetail();
	float addHeading(const char *key, float top);
	float addWeapons(float top);
	float addSourceBarriers(float top);

	const int material;
	ScrollView *view = nullptr;
};

#pragma once
#include "ui/Screen.h"

// A sacred weapon has woken: it has torn the scroll that held it.
class SacredWeaponActivateSuccessUI : public Screen<SacredWeaponActivateSuccessUI> {
public:
	static constexpr const char *NAME = "SacredWeaponActivateSuccessUI";
	explicit SacredWeaponActivateSuccessUI(int weapon) : weapon(weapon) {}

	void initUI() override;
	std::span<const GuidePoint> guidePoints() const override;
	std::span<const GuideReport> guideReports() const override;

private:
	const int weapon;
};

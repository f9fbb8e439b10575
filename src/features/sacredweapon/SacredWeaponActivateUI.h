#pragma once
#include "ui/Screen.h"

// A sacred weapon that sleeps, and what waking it takes.
class SacredWeaponActivateUI : public Screen<SacredWeaponActivateUI> {
public:
	static constexpr const char *NAME = "SacredWeaponActivateUI";
	explicit SacredWeaponActivateUI(int weapon) : weapon(weapon) {}

	void initUI() override;
	std::span<const GuidePoint> guidePoints() const override;
	std::span<const GuideReport> guideReports() const override;

private:
	void activate();

	const int weapon;
};

#pragma once
#include "net/messages/pt_15.h"
#include "ui/Screen.h"

// Shows what a new star or level has improved: the weapon before and after.
class SacredWeaponUpgradeSuccessUI : public Screen<SacredWeaponUpgradeSuccessUI> {
public:
	static constexpr const char *NAME = "SacredWeaponUpgradeSuccessUI";
	enum Growth { star, level };
	SacredWeaponUpgradeSuccessUI(Growth what, DATA_SACRED_WEAPON now, DATA_SACRED_WEAPON before)
		: growth(what), now(std::move(now)), before(std::move(before))
	{
	}

	void initUI() override;

private:
	void showWeaponRow(const std::string &row, const DATA_SACRED_WEAPON &weapon);

	const Growth growth;
	const DATA_SACRED_WEAPON now, before;
};

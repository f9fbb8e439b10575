#pragma once
#include "net/messages/pt_15.h"
#include "ui/Screen.h"

// Shows what a new star or level has improved: the weapon before and after.
class SacredWeaponUpgradeSuccessUI : public Screen<SacredWeaponUpgradeSuccessUI> {
public:
	static constexpr const char *NAME = "SacredWeaponUpgradeSuccessUI";
	enum Growth { star, level };
	SacredWeaponUpgradeSuccessUI(Growth growth, DATA_SACRED_WEAPON newState, DATA_SACRED_WEAPON oldState)
		: growth(growth), newState(std::move(newState)), oldState(std::move(oldState))
	{
	}

	void initUI() override;

private:
	void showWeaponRow(const std::string &row, const DATA_SACRED_WEAPON &weapon);

	const Growth growth;
	const DATA_SACRED_WEAPON newState, oldState;
};

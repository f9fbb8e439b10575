#pragma once
#include "ui/Screen.h"
#include "ui/widgets/Tab.h"

// Donates coins or gold to the guild.
class UnionDonateUI : public Screen<UnionDonateUI> {
public:
	static constexpr const char *NAME = "UnionDonateUI";
	void initUI() override;
	void refresh() override;

private:
	void changeAmount(int currencyIndex, int steps);
	int amounts[2] = {}; // of coins and of gold
	Tab tabs;
};

#pragma once
#include "ui/Screen.h"
#include "ui/widgets/Tab.h"

// A chest that takes coins or gold for the guild.
class UnionDonateUI : public Screen<UnionDonateUI> {
public:
	static constexpr const char *NAME = "UnionDonateUI";
	void initUI() override;
	void refresh() override;

private:
	void change(int kind, int steps);
	int amounts[2] = {}; // of coins and of gold
	Tab tabs;
};

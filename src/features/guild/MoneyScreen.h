#pragma once
#include "ui/Screen.h"

// A screen whose layout includes "ui/union/money": it shows the player's gold and coins, with buttons to get more.
class MoneyScreen : public DialogUI {
public:
	void initUI() override;
};

#pragma once
#include "ui/Screen.h"

// A screen whose layout includes "ui/union/money": it tells what the player owns, and leads to more.
class MoneyScreen : public DialogUI {
public:
	void initUI() override;
};

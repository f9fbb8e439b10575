#pragma once
#include "ui/Screen.h"

// The way to the four kinds of duels: which are open, and how often each can still be fought today.
class CombatEntry : public Screen<CombatEntry> {
public:
	static constexpr const char *NAME = "CombatEntry";

	void initUI() override;

private:
	void initSlot(int slot, int function);
	void check();
};

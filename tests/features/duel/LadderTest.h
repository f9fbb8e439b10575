#pragma once
#include "features/duel/FromTown.h"
#include "gameserver/Ladders.h"

// For tests of a ladder. `UI` is its screen, `function` its ID in FunctionIDS.
template <class UI, int function> class LadderTest : public FromTown<UI> {
protected:
	void winFight() override { this->duel()->opponent()->forceDeath(); }
	void allowNextFight() override { ladder().endCooldown(); }
	Ladder ladder() { return {this->player(), function}; }
};

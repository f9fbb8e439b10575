#pragma once
#include "features/duel/FromTown.h"
#include "gameserver/Ladders.h"

// Fights on a ladder, whose screen is `UI`. `function` is the ladder's.
template <class UI, int function> class LadderTest : public FromTown<UI> {
protected:
	void win() override { this->duel()->opponent()->forceDeath(); }
	void rest() override { ladder().calm(); }
	Ladder ladder() { return {this->player(), function}; }
};

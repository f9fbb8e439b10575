#include "features/mall/Abacus.h"
#include "engine/Action.h"

namespace {
constexpr double SLIDE = 0.12; // seconds
// Positions in the picture of the abacus's frame, measured from its centre, y upwards.
constexpr float PITCH = 35.5f, BEAM = 21, BEAD = 13, TOP = 60, FOOT = -60, HALF_BEAM = 5;
}

Abacus::Abacus()
{
	addNew<Sprite>("abacus_frame.png");
	for(int i = 0; i < RODS; i++) {
		const auto hang = [&, x = PITCH * ((RODS - 1) / 2.f - i)](Sprite *&bead) {
			bead = &addNew<Sprite>("abacus_bead.png");
			bead->setX(x);
		};
		for(auto &bead : rods[i].fives)
			hang(bead);
		for(auto &bead : rods[i].ones)
			hang(bead);
	}
	showNumber(0);
}

void Abacus::showNumber(int64_t number)
{
	for(auto &rod : rods) {
		const int digit = number % 10, five = digit / 5, one = digit % 5;
		for(int i = 0; i < FIVES; i++)
			moveBead(*rod.fives[i],
					 i < five ? BEAM + HALF_BEAM + BEAD * (i + 0.5f) : TOP - BEAD * (FIVES - 1 - i + 0.5f), i < five);
		for(int i = 0; i < ONES; i++)
			moveBead(*rod.ones[i], i < one ? BEAM - HALF_BEAM - BEAD * (i + 0.5f) : FOOT + BEAD * (ONES - 1 - i + 0.5f),
					 i < one);
		number /= 10;
	}
}

void Abacus::moveBead(Sprite &bead, float y, bool isCounted)
{
	bead.setFrame(isCounted ? "abacus_bead_on.png" : "abacus_bead.png");
	bead.stopActions();
	bead.run(moveTo(SLIDE, {bead.position().x, y}));
}

#include "features/mall/Abacus.h"
#include "engine/Action.h"

namespace {
constexpr double SLIDE_DURATION = 0.12; // seconds
// Positions in the picture of the abacus's frame, measured from its centre, y upwards.
constexpr float ROD_DISTANCE = 35.5f, TOP = 60, BOTTOM = -60;
constexpr float BEAM = 21, HALF_BEAM = 5;
constexpr float BEAD = 13; // height

// These functions return the position of a bead. The beads of a rod are numbered from the beam outwards. Those that
// count lie at the beam, the others at the end of the rod.
float getUpperBeadY(int bead, int beadsOnRod, bool isCounted)
{
	if(isCounted)
		return BEAM + HALF_BEAM + BEAD * (bead + 0.5f);
	return TOP - BEAD * (beadsOnRod - 1 - bead + 0.5f);
}

float getLowerBeadY(int bead, int beadsOnRod, bool isCounted)
{
	if(isCounted)
		return BEAM - HALF_BEAM - BEAD * (bead + 0.5f);
	return BOTTOM + BEAD * (beadsOnRod - 1 - bead + 0.5f);
}
}

Abacus::Abacus()
{
	addNew<Sprite>("abacus_frame.png");
	for(int i = 0; i < RODS; i++) {
		const float x = ROD_DISTANCE * ((RODS - 1) / 2.f - i);
		for(Sprite *&bead : rods[i].fives)
			bead = &addBead(x);
		for(Sprite *&bead : rods[i].ones)
			bead = &addBead(x);
	}
	showNumber(0);
}

Sprite &Abacus::addBead(float x)
{
	auto &bead = addNew<Sprite>("abacus_bead.png");
	bead.setX(x);
	return bead;
}

void Abacus::showNumber(int64_t number)
{
	for(auto &rod : rods) {
		const int digit = number % 10;
		const int fiveCount = digit / 5, oneCount = digit % 5;
		for(int i = 0; i < FIVES; i++) {
			const bool isCounted = i < fiveCount;
			moveBead(*rod.fives[i], getUpperBeadY(i, FIVES, isCounted), isCounted);
		}
		for(int i = 0; i < ONES; i++) {
			const bool isCounted = i < oneCount;
			moveBead(*rod.ones[i], getLowerBeadY(i, ONES, isCounted), isCounted);
		}
		number /= 10;
	}
}

void Abacus::moveBead(Sprite &bead, float y, bool isCounted)
{
	bead.setFrame(isCounted ? "abacus_bead_on.png" : "abacus_bead.png");
	bead.stopActions();
	bead.run(moveTo(SLIDE_DURATION, {bead.position().x, y}));
}

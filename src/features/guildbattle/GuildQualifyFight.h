#pragma once
#include "scene/Bout.h"

struct SCMD40204;

// The fight of a guild's members against a city's guard, for the right to attack it.
class GuildQualifyFight : public Bout {
public:
	// When it begins and ends, on the game clock: 0 for never.
	GuildQualifyFight(int boss, double opens, double closes);

	void entered() override;
	void isOver(const SCMD40204 &told);

private:
	void awaitBegin(double seconds) const;
	void countToEnd() const;

	const int boss; // his id in the scene
	const double opens, closes;
};

#pragma once
#include "scene/Bout.h"

struct SCMD40204;

// The qualifying fight: the members of a guild fight a city's guard for the right to attack the city.
class GuildQualifyFight : public Bout {
public:
	// Both times are on the game clock; 0 for never.
	GuildQualifyFight(int boss, double opens, double closes);

	void onHeroEntered() override;
	void isOver(const SCMD40204 &told);

private:
	void awaitBegin(double seconds) const;
	void countToEnd() const;

	const int boss; // id of the guard in the scene
	const double opens, closes;
};

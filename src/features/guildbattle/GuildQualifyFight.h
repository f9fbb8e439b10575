#pragma once
#include "scene/Bout.h"

using GuildQualifyingResult = struct SCMD40204;

// The qualifying fight: the members of a guild fight a city's guard for the right to attack the city.
class GuildQualifyFight : public Bout {
public:
	// Both times are on the game clock. 0 means that the server named no time, and counts as a time that has passed.
	GuildQualifyFight(int guardId, double startTime, double endTime);

	void onHeroEntered() override;
	void onFightEnded(const GuildQualifyingResult &result);

private:
	void showCountdownToStart(double seconds) const;
	void showCountdownToEnd() const;

	const int guardId;
	const double startTime, endTime;
};

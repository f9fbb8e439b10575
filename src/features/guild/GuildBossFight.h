#pragma once
#include "scene/Bout.h"

class HurtRank;
using GuildBossDamageRanking = struct SCMD40103;

// A fight of the guild's members against the guild's boss. The server ends it and sends the final ranking.
class GuildBossFight : public Bout {
public:
	void addHudPanels(Hud &hud) override;

	void showDamageRanking(const GuildBossDamageRanking &message);
	// Counts down to the start of the fight, or after that to its end.
	void showCountdown(int secondsToStart, int secondsToEnd);

private:
	std::weak_ptr<HurtRank> ranking;
};

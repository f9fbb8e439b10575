#pragma once
#include "scene/Bout.h"

class HurtRank;
struct SCMD40103;

// One hunt of the guild's beast, until the player is elsewhere.
class GuildBossFight : public Bout {
public:
	void addPanels(Hud &hud) override;

	void showHurt(const SCMD40103 &told);
	void countDown(int untilBegin, int untilEnd); // seconds

private:
	std::weak_ptr<HurtRank> ranking;
};

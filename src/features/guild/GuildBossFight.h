#pragma once
#include "scene/Bout.h"

class HurtRank;
struct SCMD40103;

// A fight of the guild's members against the guild's boss. For the player it ends when the player leaves the scene.
class GuildBossFight : public Bout {
public:
	void addPanels(Hud &hud) override;

	void showHurt(const SCMD40103 &told);
	void countDown(int untilBegin, int untilEnd); // seconds

private:
	std::weak_ptr<HurtRank> ranking;
};

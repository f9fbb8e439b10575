#pragma once
#include "ui/Screen.h"

class ListItem;
struct DATA_MIRROR_RANK;
class RoleGraph;

void applyShadowLook(RoleGraph &figure); // gives a figure the look of opponents from the mirror

// The screen before a duel against the mirror. The player chooses the opponent's strength, and sees the ranking.
class ChallengeMirrorUI : public Screen<ChallengeMirrorUI> {
public:
	static constexpr const char *NAME = "ChallengeMirrorUI";

	void initUI() override;

private:
	void showLastResult();
	void showRanking();
	void renderRank(ListItem &cell, const DATA_MIRROR_RANK &player);
	void changeOpponentStrength(int difference);
	void closeOrGiveUp();

	int strengthPercent = 100;
	bool hasFought = false; // whether the player has just returned from the duel
};

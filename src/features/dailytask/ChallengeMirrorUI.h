#pragma once
#include "ui/Screen.h"

class ListItem;
struct DATA_MIRROR_RANK;
class RoleGraph;

void turnToShadow(RoleGraph &figure); // who comes out of a mirror

// Before the mirror: he chooses how strong his opponent may be, and sees who did best.
class ChallengeMirrorUI : public Screen<ChallengeMirrorUI> {
public:
	static constexpr const char *NAME = "ChallengeMirrorUI";

	void initUI() override;

private:
	void showLastTime();
	void showRanking();
	void showRank(ListItem &cell, const DATA_MIRROR_RANK &who);
	void changePercent(int by);
	void close();

	int percent = 100;
	bool fought = false; // he has just come from it
};

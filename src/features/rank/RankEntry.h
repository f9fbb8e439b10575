#pragma once
#include "ui/Screen.h"

struct DATA_RANK_PLAYER;

// The first of three rankings, each in a box of the theatre.
class RankEntry : public Screen<RankEntry> {
public:
	static constexpr const char *NAME = "RankEntry";
	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void showChampion(const DATA_RANK_PLAYER &who, const char *name, const char *place);
};

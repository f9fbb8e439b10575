#pragma once
#include "ui/Screen.h"

struct DATA_RANK_PLAYER;

// The first player of each of three rankings, and the way to the full lists.
class RankEntry : public Screen<RankEntry> {
public:
	static constexpr const char *NAME = "RankEntry";
	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void showChampion(const DATA_RANK_PLAYER &who, const char *name, const char *place);
};

#pragma once
#include "ui/Screen.h"

struct DATA_RANK_PLAYER;

// Shows the first player of three rankings. Buttons lead to the full lists.
class RankEntry : public Screen<RankEntry> {
public:
	static constexpr const char *NAME = "RankEntry";
	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void showChampion(const DATA_RANK_PLAYER &player, const char *nameLabel, const char *figureNode);
};

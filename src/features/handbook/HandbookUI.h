#pragma once
#include "ui/Screen.h"

struct HandbookLevelRow;
struct HandbookPowerRow;
struct HandbookResRow;
class ListItem;

// Advice for the player: how to gain power, how to gain levels, and where to get resources.
class HandbookUI : public Screen<HandbookUI> {
public:
	static constexpr const char *NAME = "HandbookUI";

	std::vector<int> onPullData() override;
	void initUI() override;

private:
	void renderPowerItem(ListItem &cell, const HandbookPowerRow &row);
	void renderLevelItem(ListItem &cell, const HandbookLevelRow &row);
	void renderResItem(ListItem &cell, const HandbookResRow &row);
	void checkPowerDetail(const HandbookPowerRow &row);
};

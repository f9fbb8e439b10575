#pragma once
#include "ui/Screen.h"

struct HandbookLevelRow;
struct HandbookPowerRow;
struct HandbookResRow;
class ListItem;

// A book of advice: how to grow strong, how to rise, and where things come from.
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

#pragma once
#include "ui/Screen.h"
#include "ui/widgets/PageList.h"

struct BarrierRow;

// All elite barriers in one strip, four a page, with what the chosen one brings and costs, and the way into it.
class EliteDungeonUI : public Screen<EliteDungeonUI> {
public:
	static constexpr const char *NAME = "EliteDungeonUI";

	explicit EliteDungeonUI(const ScreenArg &arg = {}) : target(arg.number.value_or(0)) {} // a barrier

	void initUI() override;

private:
	void renderCell(ListItem &cell, const BarrierRow &row);
	void select(int barrier);
	void selectOn(int page);
	void challenge();
	void sweep();
	static void askToBuyTimes(int barrier);

	const int target;
	int selected = 0; // a barrier
	List<const BarrierRow *> *barriers = nullptr;
};

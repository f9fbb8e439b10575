#pragma once
#include "ui/Screen.h"
#include "ui/widgets/PageList.h"

struct BarrierRow;

// All elite barriers, four per page, with the cost and rewards of the selected one, and the button to enter it.
class EliteDungeonUI : public Screen<EliteDungeonUI> {
public:
	static constexpr const char *NAME = "EliteDungeonUI";

	explicit EliteDungeonUI(const ScreenArg &arg = {}) : target(arg.number.value_or(0)) {} // barrier to select

	void initUI() override;

private:
	void renderCell(ListItem &cell, const BarrierRow &row);
	void select(int barrier);
	void moveSelectionToPage(int page);
	void challenge();
	void sweep();
	static void askToBuyAttempts(int barrier);

	const int target;
	int selected = 0; // barrier id
	List<const BarrierRow *> *barriers = nullptr;
};

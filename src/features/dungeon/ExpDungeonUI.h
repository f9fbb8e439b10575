#pragma once
#include "ui/Screen.h"
#include "ui/widgets/PageList.h"

struct BarrierRow;

// The training ground: barriers that bring experience. Each barrier is shown as a wooden post.
class ExpDungeonUI : public Screen<ExpDungeonUI> {
public:
	static constexpr const char *NAME = "ExpDungeonUI";

	explicit ExpDungeonUI(const ScreenArg &arg = {}) : target(arg.number.value_or(0)) {} // barrier to select

	void initUI() override;

private:
	void renderBarrier(ListItem &cell, const BarrierRow &row);
	void select(const BarrierRow &row, bool isAutomatic);
	void showRemainingAttempts();
	void challenge();

	const int target;
	const BarrierRow *selected = nullptr;
	List<const BarrierRow *> *posts = nullptr;
};

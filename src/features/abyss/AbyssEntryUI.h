#pragma once
#include "ui/Screen.h"

struct AbyssSeriesRow;

// Gates into the abyss, carved as mouths. Who is too weak sees at least what lies behind them.
class AbyssEntryUI : public Screen<AbyssEntryUI> {
public:
	static constexpr const char *NAME = "AbyssEntryUI";
	static void showDlg(); // who stands on the raft stays there

	void initUI() override;

private:
	void choose(const AbyssSeriesRow &series);
	void open() const;

	const AbyssSeriesRow *series = nullptr; // the chosen one
};

#pragma once
#include "ui/Screen.h"

struct AbyssSeriesRow;

// The gates of the abyss, one for each series of barriers. A gate that is still locked shows its rewards, too.
class AbyssEntryUI : public Screen<AbyssEntryUI> {
public:
	static constexpr const char *NAME = "AbyssEntryUI";
	static void showDlg(); // shows the team's room instead if it is open

	void initUI() override;

private:
	void selectSeries(const AbyssSeriesRow &series);
	void openSelectedSeries() const;

	const AbyssSeriesRow *series = nullptr; // the series of the selected gate
};

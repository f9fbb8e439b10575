#pragma once
#include "ui/widgets/List.h"

class DialogUI;
struct VipRow;

// The VIP levels, for any screen whose layout has these nodes:
// - `ttfVipLevel`, `ttfNextLevel`, `ttfLeftValue`, `ttfPercent`, `sprProcess`: the player's progress
// - `nodeNextVip`: contains what is hidden at the top level
// - `nodeShowList`: a page for each level, with its benefits and its gift
// - `ttfDescPrevLevel`, `ttfDescNextLevel`: the levels beside the arrows that turn the pages
class VipPages {
public:
	explicit VipPages(const DialogUI &screen);

	void refresh(); // updates everything without turning the page
	void turnToLevel(int level) { pages.set_page(level); }
	void prevPage() { pages.prev_page(); }
	void nextPage(); // stops a few levels beyond the player's VIP level
	int getHighestVipLevel() const { return pages.get_total_cell(); }

private:
	void showVipProgress();
	void updateArrowLabels(int page);

	const DialogUI &screen;
	List<const VipRow *> &pages;
};

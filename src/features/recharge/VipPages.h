#pragma once
#include "ui/widgets/List.h"

class DialogUI;
struct VipRow;

// The VIP levels, on any screen whose layout has nodes of these names: how far the player is, `ttfVipLevel`,
// `ttfNextLevel`, `ttfLeftValue`, `ttfPercent` and `sprProcess`, with `nodeNextVip` round what the top level lacks; a
// page for each level on `nodeShowList`, with what it brings and its gift; `ttfDescPrevLevel` and `ttfDescNextLevel`
// beside the arrows that turn them.
class VipPages {
public:
	explicit VipPages(const DialogUI &screen);

	void refresh(); // shows what is known now, but leaves the page
	void turnTo(int level) { pages.set_page(level); }
	void prevPage() { pages.prev_page(); }
	void nextPage(); // not far beyond the player's own level
	int topLevel() const { return pages.get_total_cell(); }

private:
	void showProgress();
	void labelArrows(int page);

	const DialogUI &screen;
	List<const VipRow *> &pages;
};

#pragma once
#include "engine/Controls.h"

// One page at a time, chosen by a row of menu items. Tabs count from 1.
//
//	tabs = Tab({.items = nodes<MenuItem>({"btnBag", "btnStore"}),
//				.views = nodes({"nodeBag", "nodeStore"}),
//				.clickHandler = [this](int tab, int before) { ... }});
//
// It lives on in the taps of its items, so a screen that never asks for the current tab need not keep it.
class Tab {
public:
	struct Options {
		std::vector<MenuItem *> items;
		std::vector<Label *> labels = {}; // none: the titles in the items
		std::vector<Node *> views = {}; // what each tab shows; may be fewer
		// Called also for the tab chosen now, and at once for the default.
		std::function<void(int tab, int before)> clickHandler = {};
		int defaultTab = 1;
	};
	Tab();
	explicit Tab(const Options &options);

	int get_cur_tab() const;
	void set_cur_tab(int tab, bool silent = false); // silent: without the sound
	// The tabs that are left close up. When the chosen one goes, the first that is left is chosen.
	void set_tab_visible(int tab, bool visible);

private:
	struct Set;
	std::shared_ptr<Set> set;
};

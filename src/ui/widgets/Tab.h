#pragma once
#include "engine/Controls.h"

// One page at a time, chosen by a row of menu items. Tabs count from 1.
//
//	tabs = Tab({.items = nodes<MenuItem>({"btnBag", "btnStore"}),
//				.views = nodes({"nodeBag", "nodeStore"}),
//				.clickHandler = [this](int tab, int before) { ... }});
//
// The handlers of the menu items keep the tabs working. A screen only needs to store this object if it asks for the
// current tab.
class Tab {
public:
	struct Options {
		std::vector<MenuItem *> items;
		std::vector<Label *> labels = {}; // if empty, the node "title" in each item
		std::vector<Node *> views = {}; // the page of each tab; may be fewer than `items`
		// Also called when the current tab is chosen again, and by the constructor for the default tab.
		std::function<void(int tab, int before)> clickHandler = {};
		int defaultTab = 1;
	};
	Tab();
	explicit Tab(const Options &options);

	int get_cur_tab() const;
	void set_cur_tab(int tab, bool silent = false); // silent: without the sound
	// The visible tabs move together, so that a hidden one leaves no gap. If the current tab is hidden, the first
	// visible one is chosen.
	void set_tab_visible(int tab, bool visible);

private:
	struct State;
	std::shared_ptr<State> state;
};

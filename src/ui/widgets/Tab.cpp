/*
 * Keeps the buttons, labels and pages of a tab bar in step with one current tab. Taps, calls from
 * the owner and the hiding of the current tab all lead to `choose`, which updates the nodes and
 * then informs the handler. The state is shared with the tap callbacks, so they keep working even
 * if the Tab object is gone. It refers to the nodes weakly, so it doesn't keep them alive.
 */
#include "ui/widgets/Tab.h"
#include "core/SoundManager.h"
#include "engine/Runtime.h"
#include "engine/Signal.h"
#include "engine/Theatre.h"

namespace {
constexpr bool SILENT = true; // for choosing a tab
constexpr Rgb CURRENT_TAB_COLOR = INK, OTHER_TAB_COLOR{0xC9, 0x9A, 0x5C}; // of the labels

using Nodes = std::vector<std::weak_ptr<Node>>; // the screen owns them

// Calls `update` for each node and tells it whether the node belongs to the current tab.
template <class Update> void updateNodes(const Nodes &nodes, int currentTab, Update update)
{
	for(size_t i = 0; i < nodes.size(); i++) {
		const bool isCurrent = int(i) + 1 == currentTab;
		// A node that is gone is skipped but keeps its place, so the numbers of the later tabs
		// don't shift.
		if(const auto node = nodes[i].lock())
			update(*node, isCurrent);
	}
}

// Moves the visible nodes to the first positions, in their order.
void closeGaps(const Nodes &nodes, const std::vector<Vec2> &positions)
{
	// If the second of three tabs is hidden, the first stays at position 0 and the third moves to
	// position 1. When the second returns, both get their old places back, because `positions`
	// never changes.
	size_t visibleNodes = 0;
	for(auto &weakNode : nodes) {
		const auto node = weakNode.lock();
		if(node && node->visible())
			node->setPosition(positions[visibleNodes++]);
	}
}

bool isVisible(const std::weak_ptr<Node> &weakNode)
{
	const auto node = weakNode.lock();
	return node && node->visible();
}
}

struct Tab::State {
	Nodes items, labels, views;
	std::vector<Vec2> itemPositions; // while all tabs are visible
	std::vector<Vec2> labelPositions; // the same for labels outside the items; empty if the labels are in the items
	std::function<void(int, int)> clickHandler;
	int current = 1;

	void choose(int tab, bool silent)
	{
		if(tab < 1 || tab > int(items.size()))
			return;
		// Silence affects only the sound and the wait for pictures; the handler is called in both
		// cases, even if the tab was already current.
		if(!silent && tab != current) {
			the<SoundManager>().playTabClickEffect();
			the<Theatre>().waitForPicturesInNextFrame(); // otherwise the new page would appear piece by piece
		}
		const int previousTab = current;
		current = tab;

		// The cast is valid because the constructor puts only menu items into this list.
		updateNodes(items, tab,
					[](Node &item, bool isCurrent) { static_cast<MenuItem &>(item).setSelected(isCurrent); });
		updateNodes(views, tab, [](Node &view, bool isCurrent) { view.setVisible(isCurrent); });
		updateNodes(labels, tab, [](Node &label, bool isCurrent) {
			label.setColor(isCurrent ? CURRENT_TAB_COLOR : OTHER_TAB_COLOR);
		});
		// Comes last, so that the handler already finds the new page visible and the new tab
		// current.
		callIfSet(clickHandler, tab, previousTab);
	}

	void setVisible(int tab, bool visible)
	{
		for(auto *nodes : {&items, &labels}) {
			// Checked for each list, as there may be fewer labels than items.
			if(tab < 1 || tab > int(nodes->size()))
				continue;
			if(const auto node = (*nodes)[tab - 1].lock())
				node->setVisible(visible);
		}
		closeGaps(items, itemPositions);
		const bool areLabelsOutsideItems = !labelPositions.empty();
		if(areLabelsOutsideItems)
			closeGaps(labels, labelPositions);

		const auto firstVisible = std::find_if(items.begin(), items.end(), isVisible);
		// Hiding the current tab moves on to the first visible one. If none is left, the current
		// tab stays. The first condition also protects the index when there are no items.
		if(firstVisible != items.end() && !isVisible(items[current - 1]))
			choose(firstVisible - items.begin() + 1, !SILENT);
	}
};

Tab::Tab() : Tab(Options()) {}

Tab::Tab(const Options &options) : state(std::make_shared<State>())
{
	for(MenuItem *item : options.items) {
		const int tab = state->items.size() + 1;
		state->items.push_back(item->weak_from_this());
		state->itemPositions.push_back(item->position());
		item->onTap = [state = state, tab](int, MenuItem &) { state->choose(tab, !SILENT); };
		if(options.labels.empty()) {
			Node *title = item->find("title");
			// A missing title still takes an entry, to keep labels and items aligned.
			state->labels.push_back(title ? title->weak_from_this() : std::weak_ptr<Node>());
		}
	}

	for(Label *label : options.labels) {
		state->labels.push_back(label->weak_from_this());
		state->labelPositions.push_back(label->position());
	}
	for(Node *view : options.views)
		state->views.push_back(view->weak_from_this());

	state->clickHandler = options.clickHandler;
	// Calls the handler before the constructor returns, with 1 as the previous tab: a default of 3
	// reports 3 and 1. A default out of range selects nothing and calls nothing.
	state->choose(options.defaultTab, SILENT);
}

int Tab::get_cur_tab() const
{
	return state->current;
}

void Tab::set_cur_tab(int tab, bool silent)
{
	state->choose(tab, silent);
}

void Tab::set_tab_visible(int tab, bool visible)
{
	state->setVisible(tab, visible);
}

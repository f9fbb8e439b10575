#include "ui/widgets/Tab.h"
#include "core/SoundManager.h"
#include "engine/Runtime.h"
#include "engine/Signal.h"
#include <utility>

namespace {
constexpr Rgb CHOSEN = INK, OTHER{0xC9, 0x9A, 0x5C}; // text colours of the chosen tab and of the others

using Nodes = std::vector<std::weak_ptr<Node>>; // the screen owns them

// Calls `show` for each node and tells it whether the node belongs to the chosen tab.
template <class Show> void showEach(const Nodes &nodes, int chosen, Show show)
{
	for(size_t i = 0; i < nodes.size(); i++)
		if(const auto node = nodes[i].lock())
			show(*node, int(i) + 1 == chosen);
}

// Moves the visible nodes to the first places, in their order.
void closeGaps(const Nodes &nodes, const std::vector<Vec2> &places)
{
	auto place = places.begin();
	for(auto &it : nodes)
		if(const auto node = it.lock(); node && node->visible())
			node->setPosition(*place++);
}
}

struct Tab::State {
	Nodes items, labels, views;
	std::vector<Vec2> itemPlaces, labelPlaces;
	std::function<void(int, int)> clickHandler;
	int current = 1;

	void choose(int tab, bool silent)
	{
		if(tab < 1 || tab > int(items.size()))
			return;
		if(!silent && tab != current)
			the<SoundManager>().playTabClickEffect();
		const int before = std::exchange(current, tab);
		showEach(items, tab, [](Node &item, bool on) { static_cast<MenuItem &>(item).setSelected(on); });
		showEach(views, tab, [](Node &view, bool on) { view.setVisible(on); });
		showEach(labels, tab, [](Node &label, bool on) { label.setColor(on ? CHOSEN : OTHER); });
		callIfSet(clickHandler, tab, before);
	}

	void setVisible(int tab, bool visible)
	{
		for(auto *nodes : {&items, &labels})
			if(const auto node = tab >= 1 && tab <= int(nodes->size()) ? (*nodes)[tab - 1].lock() : nullptr)
				node->setVisible(visible);
		closeGaps(items, itemPlaces);
		if(!labelPlaces.empty())
			closeGaps(labels, labelPlaces);
		const auto shown = [](auto &it) { return !it.expired() && it.lock()->visible(); };
		const auto first = std::find_if(items.begin(), items.end(), shown);
		if(first != items.end() && !shown(items[current - 1]))
			choose(first - items.begin() + 1, false);
	}
};

Tab::Tab() : Tab(Options()) {}

Tab::Tab(const Options &options) : state(std::make_shared<State>())
{
	for(MenuItem *item : options.items) {
		const int tab = state->items.size() + 1;
		state->items.push_back(item->weak_from_this());
		state->itemPlaces.push_back(item->position());
		item->onTap = [set = state, tab](int, MenuItem &) { set->choose(tab, false); };
		if(options.labels.empty()) {
			Node *title = item->find("title");
			state->labels.push_back(title ? title->weak_from_this() : std::weak_ptr<Node>());
		}
	}
	for(Label *label : options.labels) {
		state->labels.push_back(label->weak_from_this());
		state->labelPlaces.push_back(label->position());
	}
	for(Node *view : options.views)
		state->views.push_back(view->weak_from_this());
	state->clickHandler = options.clickHandler;
	state->choose(options.defaultTab, true);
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

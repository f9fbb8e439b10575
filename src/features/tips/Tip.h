#pragma once
#include "core/Enums.h"
#include "engine/Controls.h"
#include "engine/Layout.h"

enum TipButtonLook { SIDE, MAIN }; // the main one is what most come for
enum TipRefusal { CLOSES, STAYS }; // what the tip does when the button's function of the game isn't open yet

// The panel of a tip: a layout whose parts stand one below the other, as many of them as have something to show. The
// panel is as high as they need.
//
// The parts are what stands in "nodeParts". One tagged HEADING shows when the next one does; "nodeBtn" takes the
// buttons.
class Tip : public Node {
public:
	static constexpr int HEADING = 100;

	explicit Tip(const char *path); // null for a panel that the caller drew, see `hold`
	void hold(std::shared_ptr<Node> drawn);

	template <class T = Node> T &node(const std::string &name) const { return form->node<T>(name); }
	void write(const std::string &label, const std::string &text) { node<Label>(label).setText(text); }
	void addButton(const char *key, TipButtonLook look, std::function<void()> does);
	float width() const; // of a part

	void arrange(float height = 0); // once it is filled; higher than it need be, its buttons stay at the bottom

	std::shared_ptr<Tip> compared; // stands at its left; both then take the middle of the screen

private:
	void arrangeButtons();

	std::shared_ptr<Layout> form;
	std::vector<MenuItem *> buttons;
};

// A button of a tip: its text, when it shows, what it does. The tip closes with it.
template <class What> struct TipAction {
	const char *text; // its key; the button's name too
	bool (*shown)(const What &);
	void (*does)(const What &);
	TipButtonLook look = SIDE;
	int function = 0; // leads there, or tells that it isn't open
	TipRefusal refusal = CLOSES;
};

void actFromTip(int function, TipRefusal refusal, const std::function<void()> &act);

template <class What, size_t N> void addActions(Tip &tip, const TipAction<What> (&actions)[N], const What &what)
{
	for(const TipAction<What> &action : actions)
		if(action.shown(what))
			tip.addButton(action.text, action.look, [action, what] {
				actFromTip(action.function, action.refusal, [action, what] { action.does(what); });
			});
}

bool isInTown(); // most can only be done there

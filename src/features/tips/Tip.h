#pragma once
#include "core/Enums.h"
#include "engine/Controls.h"
#include "engine/Layout.h"

enum TipButtonLook { SIDE, MAIN }; // MAIN is for the button that most players want.
enum TipRefusal { CLOSES, STAYS }; // what the tip does if the game function that the button needs isn't open yet

// The panel of a tip: a layout whose parts are stacked from top to bottom. Parts without content are left out, and the
// height of the panel fits the remaining ones.
//
// The parts are the children of "nodeParts". A part tagged HEADING is only visible if the part after it is visible.
// "nodeBtn" contains the buttons.
class Tip : public Node {
public:
	static constexpr int HEADING = 100;

	explicit Tip(const char *path); // path of the layout; null if the caller provides the panel with `setContent`
	void setContent(std::shared_ptr<Node> content);

	template <class T = Node> T &node(const std::string &name) const { return form->node<T>(name); }
	void setLabelText(const std::string &labelName, const std::string &text) { node<Label>(labelName).setText(text); }
	void addButton(const char *textKey, TipButtonLook look, std::function<void()> onTap);
	float getContentWidth() const;

	// Call this once the tip is filled. If `minHeight` leaves free space, it is above the buttons.
	void arrangeContent(float minHeight = 0);

	// A second tip to the left of this one, to compare two items. Both tips are then centred.
	std::shared_ptr<Tip> comparedTip;

private:
	void arrangeButtons();

	std::shared_ptr<Layout> form;
	std::vector<MenuItem *> buttons;
};

// A button of a tip: its text, when it is shown, and what it does. Pressing it closes the tip.
template <class What> struct TipAction {
	const char *text; // key of the text, and name of the button
	bool (*isShown)(const What &);
	void (*onTap)(const What &);
	TipButtonLook look = SIDE;
	int function = 0; // the game function that the button needs, 0 for none; if it isn't open, a message says so
	TipRefusal refusal = CLOSES;
};

void runTipAction(int functionId, TipRefusal refusal, const std::function<void()> &action);

template <class What, size_t N> void addActionButtons(Tip &tip, const TipAction<What> (&actions)[N], const What &data)
{
	for(const TipAction<What> &action : actions)
		if(action.isShown(data))
			tip.addButton(action.text, action.look, [action, data] {
				runTipAction(action.function, action.refusal, [action, data] { action.onTap(data); });
			});
}

bool isInTown(); // Most buttons of tips only work in town.

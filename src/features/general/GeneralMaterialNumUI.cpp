/*
 * Lets the player pick a number from 0 to the size of the stack with a slider, a text box or two
 * step buttons. The slider holds the number; the box mirrors it, and typed text counts only once
 * the entry is finished. Confirming and closing both report a count through
 * ON_GENERAL_MATERIAL_NUM_CHANGE before the dialog hides.
 */
#include "features/general/GeneralMaterialNumUI.h"
#include "engine/Controls.h"
#include "engine/EditBox.h"
#include "features/general/GeneralUpgradeUI.h"
#include "ui/Icons.h"

void GeneralMaterialNumUI::initUI()
{
	node("nodeIcon").add(createGoodIcon(stack.goods_id));
	node<Label>("ttfName").setText(getGoodName(stack.goods_id));

	auto &slider = node<Slider>("nodeSlider");
	auto &box = node<EditBox>("editBox");
	slider.setRange(0, stack.num);
	slider.onChange = [&box](float value) { box.setText(std::to_string(int(value))); };
	box.onEvent = [this, &box](EditBox::Event event) {
		// atoi() gives 0 for text that isn't a number, and setNumber() limits anything else to the
		// stack.
		if(event == EditBox::Event::returned)
			setNumber(std::atoi(box.text().c_str()));
	};
	setNumber(stack.num);

	onButton("menuItemIncNum", [this] { setNumber(getNumber() + 1); });
	onButton("menuItemDecNum", [this] { setNumber(getNumber() - 1); });
	onButton("onConfirm", [this] { confirmNumber(getNumber()); });
	// Closing reports 0, which also cancels an earlier choice for this stack.
	onButton("onCloseDlg", [this] { confirmNumber(0); });
}

int GeneralMaterialNumUI::getNumber() const
{
	return static_cast<int>(node<Slider>("nodeSlider").value());
}

void GeneralMaterialNumUI::setNumber(int newNumber)
{
	node<Slider>("nodeSlider").setValue(std::clamp(newNumber, 0, int(stack.num)));
	node<EditBox>("editBox").setText(std::to_string(getNumber()));
}

void GeneralMaterialNumUI::confirmNumber(int count)
{
	the<Event>().Trigger(ON_GENERAL_MATERIAL_NUM_CHANGE, position, count);
	hideDlg();
}

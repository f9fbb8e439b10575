/*
 * Lets the player pay gold to call a demon. The request goes through DemonController, whose
 * ON_DEMON_CALL_RESULT event brings the answer back.
 */
#include "features/demon/DemonCallSelectionUI.h"
#include "config/Registry.h"
#include "engine/Controls.h"
#include "features/demon/DemonController.h"

void DemonCallSelectionUI::initUI()
{
	const auto callDemon = [this](int color) {
		// Blocks further calls until the result arrives. Result 0 closes the dialog; any other
		// enables the buttons again for another try.
		setButtonsEnabled(false);
		the<DemonController>().call_demon(color);
	};
	on("menuItemCallPurpleDemon", callDemon);
	on("menuItemCallOrangeDemon", callDemon);

	const auto showPrice = [this](const char *label, const char *key) {
		node<Label>(label).setText(std::to_string(int(the<Registry>().get(key, 0))));
	};
	showPrice("ttfPrice3", "demon.call_gold_3");
	showPrice("ttfPrice4", "demon.call_gold_4");

	keepSubscription(the<Event>().Register(ON_DEMON_CALL_RESULT, [this](int result) {
		if(result == 0)
			hideDlg();
		else
			setButtonsEnabled(true);
	}));
}

void DemonCallSelectionUI::setButtonsEnabled(bool enabled)
{
	for(Node *button : node("menuCallDemon").children())
		static_cast<MenuItem &>(*button).setEnabled(enabled);
}

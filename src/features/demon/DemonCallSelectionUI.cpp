#include "features/demon/DemonCallSelectionUI.h"
#include "config/Registry.h"
#include "engine/Controls.h"
#include "features/demon/DemonController.h"

void DemonCallSelectionUI::initUI()
{
	for(const char *censer : {"menuItemCallPurpleDemon", "menuItemCallOrangeDemon"})
		on(censer, [this](int color) {
			setButtonsEnabled(false);
			the<DemonController>().call_demon(color);
		});
	for(auto [label, price] : {std::pair("ttfPrice3", "demon.call_gold_3"), {"ttfPrice4", "demon.call_gold_4"}})
		node<Label>(label).setText(std::to_string(int(the<Registry>().get(price, 0))));
	keepSubscription(the<Event>().Register(ON_DEMON_CALL_RESULT,
										   [this](int result) { result == 0 ? hideDlg() : setButtonsEnabled(true); }));
}

void DemonCallSelectionUI::setButtonsEnabled(bool enabled)
{
	for(Node *button : node("menuCallDemon").children())
		static_cast<MenuItem &>(*button).setEnabled(enabled);
}

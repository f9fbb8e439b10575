/*
 * Shows one general and offers the actions that fit its state. The same button activates a general
 * the player lacks and adds a star to one the player has. Taps only start requests or other
 * dialogs; the screen changes when the controller's events call refresh, which looks up the record
 * again.
 */
#include "features/general/GeneralDetailUI.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "features/general/GeneralUpgradeUI.h"
#include "features/role/RoleEvents.h"
#include "hud/NoticeEvents.h"
#include "ui/Dialog.h"
#include "ui/LackOfRes.h"
#include "ui/UnwantedTaps.h"

void GeneralDetailUI::initUI()
{
	// refresh uses the panel, so it must be created here first.
	panel.emplace(*this, GeneralPanel::Places{.name = "ttfName",
											  .level = "ttfLv",
											  .attributes = "nodeAttrList",
											  .spirits = "nodeSpiritProgressBar",
											  .scale = 1.86f});

	onButton("menuItemUpStar", [this] { addStarOrActivate(); });
	onButton("menuItemGetReady", [this] {
		// The record is looked up at the time of the tap, since it may have changed or appeared
		// after the screen was built. Without a record, the tap does nothing.
		if(const GeneralInfo *ownInfo = info())
			toggleFightingGeneral(*ownInfo);
	});
	onButton("menuItemUpgrade", [this] {
		if(const GeneralInfo *ownInfo = info())
			GeneralUpgradeUI::showDlg(*ownInfo);
	});
	onButton("onAddSpirit", [this] { showLackOfResAlert(general.spirit_id); });

	// ON_CHECK_NOTICE_UPDATE also reports changes of the bag.
	for(auto *changed : {&ON_GENERAL_INFO_UPDATE, &ON_CHECK_NOTICE_UPDATE})
		keepSubscription(the<Event>().Register(*changed, [this] { refresh(); }));
	keepSubscription(the<Event>().Register(ON_GENERAL_ACTIVATE_SUCCESS, [this] {
		ignoreImpatientTap(*dialog()); // a late second tap would add a star, since the button has changed
	}));
}

void GeneralDetailUI::refresh()
{
	const GeneralInfo *ownInfo = info();
	const bool isOwned = ownInfo != nullptr;
	panel->show(general, ownInfo);
	node("btnGetReady").setVisible(isOwned);
	node("btnUpgrade").setVisible(isOwned);
	node<Label>("ttfUpStar").setText(text(isOwned ? "general.upstar" : "general.activate"));
	if(isOwned)
		node<Label>("ttfGetReady").setText(text(getFightButtonTextKey(*ownInfo)));
}

Node *GeneralDetailUI::findTutorialTarget(const std::string &)
{
	// Once the general is owned, this button would add a star instead.
	return info() ? nullptr : &node("btnUpStar");
}

// An activation needs no confirmation.
void GeneralDetailUI::addStarOrActivate()
{
	if(const GeneralInfo *ownInfo = info())
		askGeneralUpStar(*ownInfo);
	else
		the<GeneralController>().general_activate(general.id);
}

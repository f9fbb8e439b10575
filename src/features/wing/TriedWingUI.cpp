/*
 * Lets the player start a wing trial or, once it was taken or has ended, leads to the store.
 * WingController holds the status; the screen queries it on opening and shows the text and button
 * action that match it.
 */
#include "features/wing/TriedWingUI.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "features/wing/WingController.h"
#include "features/wing/WingEvents.h"

TriedWingUI::TriedWingUI()
{
	auto &wings = the<WingController>();
	if(wings.getTriedStatus() == TriedStatus::ended)
		the<Event>().Trigger(ON_TRIED_WING_ICON);
	wings.setOpenWingUIFlag(false); // the icon leads here again after the next offer
}

std::vector<int> TriedWingUI::onPullData()
{
	the<WingController>().query_tried_wing();
	return replyCommandNumbers<WingTrialState>();
}

void TriedWingUI::initUI()
{
	onButton("menuItemOnBtnClick", [this] { onAddDelTriedWing(); });
}

void TriedWingUI::refresh()
{
	const int status = the<WingController>().getTriedStatus();
	// The status is part of the text key: an offered trial shows `wing.tried_status_1`.
	node<Label>("ttfAction").setText(text("wing.tried_status_" + std::to_string(status)));
	node("nodeEnded").setVisible(status == TriedStatus::ended);
}

void TriedWingUI::onAddDelTriedWing()
{
	// Despite its name, this never ends a trial. While the status is unknown, a tap does nothing.
	switch(the<WingController>().getTriedStatus()) {
	case TriedStatus::offered: return the<WingController>().add_tried_wing();
	case TriedStatus::taken:
	case TriedStatus::ended: the<Screens>().show("RechargeUI"); return;
	default: return;
	}
}

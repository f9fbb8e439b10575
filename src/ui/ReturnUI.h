#pragma once
#include "ui/UIMgr.h"
#include <utility>

// Shows a screen again after the player has followed a link to another screen and closed that one.
class ReturnUI {
public:
	void showAfterClosing(const char *closedScreen, std::function<void()> show)
	{
		pendingShow = std::move(show);
		const std::string left = getDialogInfo(closedScreen).layout;
		closedDialogs = the<Event>().Register(DIALOG_HIDE, [this, left](Dialog &, const std::string &layout) {
			if(layout != left)
				return;
			closedDialogs.cancel();
			callIfSet(std::exchange(pendingShow, {}));
		});
	}

private:
	std::function<void()> pendingShow;
	Subscription closedDialogs;
};

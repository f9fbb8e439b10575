#pragma once
#include "ui/UIMgr.h"
#include <utility>

// Shows a screen again after the player has followed a link to another screen and closed that one.
class ReturnUI {
public:
	void after(const char *screen, std::function<void()> show)
	{
		back = std::move(show);
		const std::string left = dialogInfo(screen).layout;
		dialogs = the<Event>().Register(DIALOG_HIDE, [this, left](Dialog &, const std::string &layout) {
			if(layout != left)
				return;
			dialogs.cancel();
			callIfSet(std::exchange(back, {}));
		});
	}

private:
	std::function<void()> back;
	Subscription dialogs;
};

/*
 * Gives TeamInviteUI a screen name of its own and inherits everything else.
 */
#pragma once
#include "features/team/TeamInviteUI.h"

class MultiCopyInviteUI : public Screen<MultiCopyInviteUI, TeamInviteUI> {
public:
	static constexpr const char *NAME = "MultiCopyInviteUI";
	using Screen::Screen;
};

/*
 * Gives the shared team invitation screen its own name for the abyss.
 */
#pragma once
#include "features/team/TeamInviteUI.h"

class AbyssInviteListUI : public Screen<AbyssInviteListUI, TeamInviteUI> {
public:
	static constexpr const char *NAME = "AbyssInviteListUI";
	using Screen::Screen;
};

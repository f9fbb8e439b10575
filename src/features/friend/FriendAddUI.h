#pragma once
#include "ui/Screen.h"

// Asks for the name of a player to invite as a friend.
class FriendAddUI : public Screen<FriendAddUI> {
public:
	static constexpr const char *NAME = "FriendAddUI";
	void initUI() override;
};

#pragma once
#include "ui/Screen.h"

// Asks for the name of somebody who is to become a friend.
class FriendAddUI : public Screen<FriendAddUI> {
public:
	static constexpr const char *NAME = "FriendAddUI";
	void initUI() override;
};

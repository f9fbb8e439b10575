#pragma once
#include "hud/Hud.h"

// Icons for invitations and offers, which are only shown while these are valid. The visible icons fill the layout's
// places from the first one on.
class SideIcons {
public:
	explicit SideIcons(Hud &town);
	void update(); // asks each feature whether to show its icon
	void checkRecommendFriends(bool available); // shows or hides the icon for recommended friends

private:
	void updateFirstRechargeIcon(bool isOffered, Vec2 iconPosition);

	Hud &town;
	std::vector<Vec2> slots;
};

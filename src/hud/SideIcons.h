#pragma once
#include "hud/Hud.h"

// Icons that come and go with the player's situation: invitations, gifts. Those that show stand side by side, in the
// places that the layout gives them all.
class SideIcons {
public:
	explicit SideIcons(Hud &town);
	void update(); // asks each feature whether its icon shows
	void checkRecommendFriends(bool); // beside the others; it isn't asked for

private:
	void updateFirstRecharge(bool offered, Vec2 at);

	Hud &town;
	std::vector<Vec2> slots;
};

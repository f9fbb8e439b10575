#pragma once
#include "engine/Node.h"
#include <map>

// The icons in the corner for gifts and mail. The values are the tags of their nodes.
enum Misc {
	Misc_reward = 1,
	Misc_Activities,
	Misc_SmallRecharge,
	Misc_LimitedTime,
	Misc_WishingPool,
	Misc_ShootHalberd,
	Misc_mail,
	Misc_RedPacket,
	Misc_DrawRoulette,
	Misc_DoubleSeven
};

class MiscArea {
public:
	explicit MiscArea(Node &place) : place(place) {}

	void updateMiscInfo(); // creates the icons again
	void check_misc_num(); // updates the numbers on the icons
	void check_misc_notice(); // updates the glow of the icon for events
	void onNumChange(int index, int count);
	Node *findIcon(int index) const;
	Vec2 iconPosition(int index) const; // where the icon is or will be

private:
	Node &place;
};

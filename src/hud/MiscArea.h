#pragma once
#include "engine/Node.h"
#include <map>

// The icons of the corner with gifts and letters: the tags of their nodes.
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

	void updateMiscInfo(); // its icons, anew
	void check_misc_num(); // their badges
	void check_misc_notice(); // whether events shine
	void onNumChange(int index, int count);
	Node *icon(int index) const;
	Vec2 placeOf(int index) const; // where its icon stands or will stand

private:
	Node &place;
};

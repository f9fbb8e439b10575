#pragma once
#include "net/ObjId.h"
#include <string>

// What is known of any player, whoever told it: the list of friends, a ranking, a line of chat, or the street where he
// was met. All screens that show or approach somebody take this; what a message lacks is 0.
struct PlayerCard {
	ObjId player_id;
	std::string name;
	int career = 0, gender = 0, lv = 0, vip = 0, power = 0;
	bool bFriend = false;
	bool isRankMode = false; // he was chosen in a ranking: one may look at him, but not challenge him

	// What he wears; 0 for none, or nobody knows.
	int wing_id = 0, jade_stone_suite_id = 0, shining_weapon = 0;

	PlayerCard() = default;
	template <class Told>
	requires requires(const Told &told) { told.player_id, told.name, told.career, told.gender; }
	PlayerCard(const Told &told) : player_id(told.player_id), name(told.name), career(told.career), gender(told.gender)
	{
		if constexpr(requires { told.level; })
			lv = told.level;
		else
			lv = told.lv;
		if constexpr(requires { told.vip; })
			vip = told.vip;
		if constexpr(requires { told.power; })
			power = told.power;
		if constexpr(requires { told.is_friend; })
			bFriend = told.is_friend == 1;
		if constexpr(requires { told.bFriend; })
			bFriend = told.bFriend;
		if constexpr(requires { told.wing_id + told.jade_stone_suite_id + told.shining_weapon; }) {
			wing_id = told.wing_id;
			jade_stone_suite_id = told.jade_stone_suite_id;
			shining_weapon = told.shining_weapon;
		}
	}
	bool operator==(const PlayerCard &) const = default;
};

PlayerCard myCard(); // the player's own

// Fills in what the message left out, from whoever knows him: himself, the list of friends, or the street.
void complete(PlayerCard &card);

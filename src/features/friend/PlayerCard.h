#pragma once
#include "net/ObjId.h"
#include <string>

// Data of any player, from any source: the list of friends, a ranking, a line of chat, or a player met in a scene. All
// screens that show or contact a player take a PlayerCard. Fields that the source doesn't contain are 0.
struct PlayerCard {
	ObjId player_id;
	std::string name;
	int career = 0, gender = 0, lv = 0, vip = 0, power = 0;
	bool bFriend = false;
	bool isRankMode = false; // chosen in a ranking: can be viewed, but not challenged

	// What the player wears; 0 for none or unknown.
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

PlayerCard getMyCard(); // data of the player who uses this client

// Fills in missing fields from the player's own data, the list of friends, or the players met in the scene.
void fillMissingFields(PlayerCard &card);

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
	template <class Source>
	requires requires(const Source &source) { source.player_id, source.name, source.career, source.gender; }
	PlayerCard(const Source &source)
		: player_id(source.player_id), name(source.name), career(source.career), gender(source.gender)
	{
		if constexpr(requires { source.level; })
			lv = source.level;
		else
			lv = source.lv;
		if constexpr(requires { source.vip; })
			vip = source.vip;
		if constexpr(requires { source.power; })
			power = source.power;
		if constexpr(requires { source.is_friend; })
			bFriend = source.is_friend == 1;
		if constexpr(requires { source.bFriend; })
			bFriend = source.bFriend;
		if constexpr(requires { source.wing_id + source.jade_stone_suite_id + source.shining_weapon; }) {
			wing_id = source.wing_id;
			jade_stone_suite_id = source.jade_stone_suite_id;
			shining_weapon = source.shining_weapon;
		}
	}
	bool operator==(const PlayerCard &) const = default;
};

PlayerCard getMyCard(); // data of the player who uses this client

// Fills in missing fields from the player's own data, the list of friends, or the players met in the scene.
void fillMissingFields(PlayerCard &card);

#pragma once
#include "net/messages/pt_12.h"
#include <memory>

class Role;

// The opponent in a fight, as described by the server.
struct Rival : DATA_SCENE_USER {
	std::vector<DATA_SKILL_INFO> skills;
};

// Creates a rival from a server message. `message` can also be the part of a message that describes the opponent.
template <class Message> Rival createRival(const Message &message)
{
	Rival rival;
	if constexpr(requires { message.defender_id; }) {
		rival.player_id = message.defender_id;
		rival.name = message.defender_name;
		rival.career = message.defender_career;
		rival.gender = message.defender_gender;
		rival.lv = message.defender_level;
		rival.wing_id = message.defender_wing_id;
		rival.battle_attr = message.defender_battle_attr;
		rival.skills = message.defender_skill_infos;
		if constexpr(requires { message.defender_shining_weapon_id; })
			rival.shining_weapon = message.defender_shining_weapon_id;
	} else {
		rival.player_id = message.id;
		rival.name = message.name;
		rival.career = message.career;
		rival.gender = message.gender;
		if constexpr(requires { message.lv; })
			rival.lv = message.lv;
		else
			rival.lv = message.level;
		rival.x = message.x;
		rival.y = message.y;
		rival.battle_attr = message.battle_attr;
		rival.skills = message.skill_infos;
	}
	return rival;
}

// Adds a copy of the rival to the scene. The copy fights by itself as soon as its AI starts.
std::shared_ptr<Role> addCopyToScene(const Rival &rival);

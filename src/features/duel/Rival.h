#pragma once
#include "net/messages/pt_12.h"
#include <memory>

class Role;

// The opponent in a fight, as described by the server.
struct Rival : DATA_SCENE_USER {
	std::vector<DATA_SKILL_INFO> skills;
};

// Converts a message that describes an opponent, or the part of a message that does.
template <class Told> Rival rivalOf(const Told &told)
{
	Rival rival;
	if constexpr(requires { told.defender_id; }) {
		rival.player_id = told.defender_id;
		rival.name = told.defender_name;
		rival.career = told.defender_career;
		rival.gender = told.defender_gender;
		rival.lv = told.defender_level;
		rival.wing_id = told.defender_wing_id;
		rival.battle_attr = told.defender_battle_attr;
		rival.skills = told.defender_skill_infos;
		if constexpr(requires { told.defender_shining_weapon_id; })
			rival.shining_weapon = told.defender_shining_weapon_id;
	} else {
		rival.player_id = told.id;
		rival.name = told.name;
		rival.career = told.career;
		rival.gender = told.gender;
		if constexpr(requires { told.lv; })
			rival.lv = told.lv;
		else
			rival.lv = told.level;
		rival.x = told.x;
		rival.y = told.y;
		rival.battle_attr = told.battle_attr;
		rival.skills = told.skill_infos;
	}
	return rival;
}

// Adds a copy of the rival to the scene. The copy fights by itself as soon as its AI starts.
std::shared_ptr<Role> joinCopy(const Rival &rival);

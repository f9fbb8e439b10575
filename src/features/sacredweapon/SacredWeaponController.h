#pragma once
#include "features/skill/SlotSkill.h"
#include <optional>
#include <vector>

// The player's sacred weapons. He has none yet.
class SacredWeaponController {
public:
	struct Info {
		int star = 0;
	};
	const Info *get_sacred_weapon_info(int /*id*/) const { return nullptr; } // null when he lacks it
	// For reaching a star; star 0 wakes the weapon. There is no need beyond the top star.
	struct StarCheck {
		bool possible = false;
		int have = 0;
		std::optional<int> need;
	};
	StarCheck check_weapon_can_upstar(int /*id*/, int /*star*/ = 0) const { return {}; }
	void erase_return_info() {} // the player found another way
	void check_return_to_ui() {} // opens its screen again, if the player left it for a battle
	// Of those that he wears, the last slot first.
	std::vector<SlotSkill> get_sacred_weapon_skills_reverse_order() const { return {}; }
};

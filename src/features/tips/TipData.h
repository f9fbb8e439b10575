#pragma once
#include "features/friend/PlayerCard.h"
#include "features/tips/TipItem.h"
#include "net/messages/pt_15.h"
#include <functional>
#include <variant>

struct SkillRow;

// What tips can describe besides items.

struct TipText {
	std::string name, desc;
	std::string quality = {}; // shown in a separate line
};

struct TipSkill {
	const SkillRow *skill;
	int level = 0; // stars of the sacred weapon that has this skill
	bool isLoaded = false;
};

struct TipMountSkill {
	std::string skill, skill_desc;
};

struct TipWeaponStone {
	DATA_WEAPON_STONE stone;
	// The tip has a button for each handler that is set.
	std::function<void()> upgradeHandler = {}, loadHandler = {}, lockUnlockHandler = {};
};

struct TipTrialBarrier {
	std::string barrier_name, reward_desc, open_days_desc;
};

using TipData = std::variant<TipItem, TipText, TipSkill, TipMountSkill, TipWeaponStone, TipTrialBarrier, PlayerCard,
							 std::shared_ptr<Node>>;

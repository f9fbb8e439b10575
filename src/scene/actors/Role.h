#pragma once
#include "battle/fighter/Obj.h"
#include <map>

// What a skill button stands for.
struct SlotSkill {
	int id = 0, level = 1;
	std::optional<int> num; // how often it can be used, when that counts
};

// A human fighter: the hero, another player, or a copy of one that fights by itself.
class Role : public Obj {
public:
	explicit Role(int resId, ObjType::Value type = ObjType::eRole) : Obj(resId, type) { mSpeed = WALK_SPEED; }

	int mCareer = 0, mGender = 0, mVip = 0;

	// By the buttons' events: EventType::eAttack, eAtkSkill1 ...
	std::optional<SlotSkill> getSkillInfoFromSlot(int slot) const;
	int getNormalAttackId() const; // 0 for none

protected:
	void did(const Act &act) override;
	void death() override {} // lies until somebody gives it life again

private:
	static constexpr double WALK_SPEED = 440, SAFE_ON_ITS_FEET = 2; // units a second; seconds
};

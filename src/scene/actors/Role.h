#pragma once
#include "battle/fighter/Obj.h"

// A human fighter: the hero, another player, or a copy of one that fights by itself.
class Role : public Obj {
public:
	explicit Role(int resId, ObjType::Value type = ObjType::eRole) : Obj(resId, type) { mSpeed = WALK_SPEED; }

	int mCareer = 0, mGender = 0, mVip = 0;

protected:
	void did(const Act &act) override;
	void death() override {} // lies until somebody gives it life again

private:
	static constexpr double WALK_SPEED = 440, SAFE_ON_ITS_FEET = 2; // units a second; seconds
};

#pragma once
#include "battle/BattleAuthority.h"

// For towns: tells the server where the hero walks, so that other players see it.
class Online : public BattleAuthority {
public:
	void walked(const Obj &obj, Vec2 velocity) override;
	void stood(const Obj &obj) override;
};

// For battles that the server decides. The client reports what the hero does, and the server's messages tell the
// result.
class Mirrored : public Online {
public:
	bool decides() const override { return false; }
	bool isShared() const override { return true; }
	void heldUp(const Obj &obj) override;
	void launched(const Obj &obj, const SkillMoveLevelRow &move) override;
	void tappedTo(const Obj &hero, int level) override;
	void pickedUp(const Obj &by, const Obj &item) override;
};

#pragma once
#include "battle/BattleAuthority.h"
#include <memory>

// For towns: tells the server where the hero walks, so that other players see it.
class OnlineAuthority : public BattleAuthority {
public:
	void onWalk(const Obj &obj, Vec2 velocity) override;
	void onStop(const Obj &obj) override;
};

// For battles that the server decides. The client reports what the hero does, and the server's messages tell the
// result.
class RemoteAuthority : public OnlineAuthority {
public:
	bool isBattleDecidedHere() const override { return false; }
	bool isBattleShared() const override { return true; }
	void onWalkInterrupted(const Obj &obj) override;
	void onSkillMoveLaunched(const Obj &obj, const SkillMoveLevelRow &move) override;
	void onItemPickedUp(const Obj &by, const Obj &item) override;
};

std::shared_ptr<BattleAuthority> createAuthority(int sceneType); // for scenes of this type

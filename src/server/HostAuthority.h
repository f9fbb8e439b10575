#pragma once
#include "battle/BattleAuthority.h"

class Role;

// Additional data that the host stores for a fighter.
struct Hosted {
	int line = 0; // line (channel) of the game server on which the player joined
	bool mSyncWalkFlag = false; // the player's client is gone, so the host controls the hero and reports his actions
};

// The battle host decides its battle. It tells the clients what they can't know: the actions of monsters, and of heroes
// without a connected player.
class HostAuthority : public BattleAuthority {
public:
	bool isBattleShared() const override { return true; }
	bool playsDeathAnimations() const override { return false; }
	bool dropsFlyToHero() const override { return false; }

	void onWalk(const Obj &obj, Vec2 velocity) override;
	void onStop(const Obj &obj) override;
	void onWalkInterrupted(const Obj &obj) override { onWalk(obj, {}); }
	void onSkillMoveLaunched(const Obj &obj, const SkillMoveLevelRow &move) override;
	void onLifeChanged(const Obj &obj) override;
	void onPushed(const Obj &obj, const Obj &by, Vec2 offset, double seconds) override;
	void onThrownUp(const Obj &obj, const Throw &how) override;
	void onSummoned(const Obj &obj, const Obj &by) override;
	void onAreaCleared() override;
	void onLeftScene(const Obj &obj) override;
	void onJumpedIn(const Obj &obj, Vec2 from, Vec2 to) override;
	void onMonsterAdded(const Obj &obj) override;
	void onRevived(const Obj &obj) override;
	void onItemDropped(const Obj &item) override;

	bool quiet = false; // suppresses reports about a walk that the game server has already announced
};

#pragma once
#include "battle/BattleAuthority.h"

class Role;

// What a host keeps of a fighter besides the fight itself.
struct Hosted {
	int line = 0; // of the game server, on which he joined
	bool mSyncWalkFlag = false; // his client is gone: the host moves him, and tells what he does
};

// A battle host decides its battle and tells the clients all that they can't know: what monsters do, and players who
// are left to themselves.
class HostAuthority : public BattleAuthority {
public:
	bool isShared() const override { return true; }
	bool deathsTakeTime() const override { return false; }
	bool dropsGoToHero() const override { return false; }

	void walked(const Obj &obj, Vec2 velocity) override;
	void stood(const Obj &obj) override;
	void heldUp(const Obj &obj) override { walked(obj, {}); }
	void launched(const Obj &obj, const SkillMoveLevelRow &move) override;
	void lifeChanged(const Obj &obj) override;
	void pushed(const Obj &obj, const Obj &by, Vec2 offset, double seconds) override;
	void thrownUp(const Obj &obj, const Throw &how) override;
	void summoned(const Obj &obj, const Obj &by) override;
	void areaCleared() override;
	void left(const Obj &obj) override;
	void jumpedIn(const Obj &obj, Vec2 from, Vec2 to) override;
	void added(const Obj &obj) override;
	void revived(const Obj &obj) override;
	void dropped(const Obj &item) override;

	bool quiet = false; // the game server has just told of the walk itself
};

#pragma once
#include "battle/BattleAuthority.h"

class Role;

// Additional data that the host stores for a fighter.
struct Hosted {
	int line = 0; // line (channel) of the game server on which the player joined
	bool mSyncWalkFlag = false; // the player's client is gone, so the host controls the hero and reports his actions
};

// The battle host decides its battle. It tells the clients what they can't know: the actions of monsters and of heroes
// whose players are gone.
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

	bool quiet = false; // suppresses reports about a walk that the game server has already announced
};

#pragma once
#include "battle/fighter/Obj.h"

struct MonsterRow;

// What the map's object, or the server, says of a monster's beginning: its properties, all as text.
using SceneConfig = std::map<std::string, std::string>;

// Where somebody jumps in from, and to.
struct JumpWay {
	Vec2 from, to;
};

class Monster : public Obj {
public:
	static std::shared_ptr<Monster> create(int id); // null for an id without a row
	explicit Monster(const MonsterRow &row, ObjType::Value type = ObjType::eMonster);

	const MonsterRow &row;
	int getMonsterType() const;
	int hurtSound() const override;

	// Called once it stands at its place, in its area, before it joins the scene: it may wait hidden, hold a captive,
	// walk in ...
	void initSceneConfig(SceneConfig config = {});
	const SceneConfig &getSceneConfig() const { return sceneConfig; }
	MonsterInitState::Value getInitState() const { return MonsterInitState::eNormal; }

	bool isFighting = true;		   // a story may have it watch; the map then leaves its brain alone
	bool isBlockingConfig = false; // the map made it a barrier
	bool getIsBlocking() const;

	void freeze() {}											 // its area is over: it does nothing any more
	bool isFrozen() const { return false; }
	void jumpIn(const JumpWay &) {}								 // as the server says
	void pendingFallIn(const std::optional<JumpWay> & = {}) {} // likewise, after a moment

	// Some come back after a while, those of a group all at once.
	bool isReviveMon() const { return false; }
	bool isPendingRevive() const { return false; } // dead, and will be back
	bool isRevivable() const { return false; }	   // it has waited long enough
	int getReviveGroupID() const { return 0; }	   // 0 for none
	void revive() {}

protected:
	void did(const Act &act) override;

private:
	SceneConfig sceneConfig;
};

#pragma once
#include "battle/fighter/Obj.h"
#include "core/Drops.h"
#include "scene/actors/Entrance.h"

class Captive;
struct MonsterRow;

// An enemy from the monster table. How it comes into the fight is its Entrance, what it then wants its Brain, and whom
// it holds its Captive.
class Monster : public Obj {
public:
	static std::shared_ptr<Monster> create(int id); // null for an id without a row
	explicit Monster(const MonsterRow &row, ObjType::Value type = ObjType::eMonster);
	~Monster() override;

	const MonsterRow &row;
	int getMonsterType() const;
	int hurtSound() const override;

	// Called once it stands at its place, in its area, before it joins the scene.
	void initSceneConfig(SceneConfig config = {});
	const SceneConfig &getSceneConfig() const { return sceneConfig; }
	bool hasSceneConfig() const { return placed; } // be it an empty one
	Entrance entrance{*this};
	bool isPending() const override { return entrance.waits; }
	void jumpIn(const JumpWay &way); // as the server says; who falls in falls

	bool isFighting = true; // a story may have it watch; the map then leaves its brain alone
	bool isBlockingConfig = false; // the map made it a barrier
	bool getIsBlocking() const override;
	bool pauseAIFlag = false; // it jumps in, or dies
	std::optional<int> team3v3AttackSeq; // when its camp may attack it

	// Whom it goes for
	virtual void checkAndFindTarget();
	Obj *getNearestObj(const std::vector<Obj *> &among) const override; // whoever is escorted comes before all others
	void setTarget(const Obj *to);
	Obj *getTarget() const; // null also when it has left
	bool fixTarget = false; // it goes for nobody else
	std::vector<ObjId> targetPriorityTbl;
	bool mAlreadyInVision = false; // it has seen its target once, and never forgets
	int dialogInVision = 0; // what it says then, in inBattleDialog

	// A move that an ally launches as soon as it may, besides those of its row
	virtual const SkillMoveLevelRow *specialMove() const { return nullptr; }
	virtual void launchedSpecialMove() {}

	void sayAsBoss(int audioType); // a BOSS_AUDIO_TYPE, with its sound; nothing from others

	// Its area is over: it does nothing any more, and nobody counts it.
	void freeze();
	bool isFrozen() const { return frozen; }

	// Some come back after a while, those of a group all at once.
	bool isReviveMon() const { return reviveDuration > 0; }
	bool isPendingRevive() const { return deadFor.has_value(); }
	bool isRevivable() const { return deadFor && *deadFor > reviveDuration; }
	int getReviveGroupID() const { return reviveGroup; } // 0 for none
	void revive();

	void death() override;
	void realDeath(); // when nothing of it shows any more

	void step(double dt) override;
	bool floatFly(const Throw &how) override;
	void rushOut() override;
	void collapse(Vec2 push, double layTime) override;

protected:
	void launched() override;
	void hitEnemy() override;
	void did(const Act &act) override;
	void takeBlow(const Blow &blow) override;
	void showHurt(const Blow &blow) override;
	void losesLife(double howMuch) override;
	std::shared_ptr<Node> makeShadow() const override;

private:
	void setExtraParam(const std::string &text);
	void wakeBy(const Blow &blow);
	void dropItems(double damage);
	void releaseTraps();

	SceneConfig sceneConfig;
	bool placed = false;
	std::unique_ptr<Captive> captive;
	ObjId target;
	DropState dropped;
	int dropGuide = 0; // over what it drops
	double reviveDuration = 0; // seconds; 0 when it stays dead
	std::optional<double> deadFor; // while it waits to come back
	int reviveGroup = 0;
	bool frozen = false;
};

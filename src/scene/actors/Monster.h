#pragma once
#include "battle/fighter/Obj.h"
#include "scene/actors/Entrance.h"
#include "scene/actors/Loot.h"
#include "scene/actors/MonsterSetup.h"

class Captive;
struct MonsterRow;

// An enemy from the monster table. Its Entrance controls how it joins the fight, its Brain what it does then, and its
// Captive the NPC that it may hold.
//
// A monster may do nothing for several reasons, which are independent of each other:
// - its entrance is waiting: it hasn't noticed an enemy yet;
// - `isFighting` is false: it only has a part in a story;
// - its brain isn't active: the fight in its area hasn't begun, or is over;
// - its AI is paused: it is jumping in or dying;
// - it is frozen: the fight is over, and the monster doesn't count any more.
class Monster : public Obj {
public:
	static std::shared_ptr<Monster> create(int id); // null if the monster table lacks this id
	explicit Monster(const MonsterRow &row, ObjType::Value type = ObjType::eMonster);
	~Monster() override;

	const MonsterRow &row;
	int getMonsterType() const; // a MonsterType::Value
	bool isBoss() const;
	bool isLifeless() const; // an object such as a barrier or a barrel, which can be destroyed
	int hurtSoundNumber() const override;

	// Call when position and area are set, before the monster joins the scene.
	void initSceneConfig(SceneConfig config = {});
	const SceneConfig &getSceneConfig() const { return sceneConfig; }
	bool hasSceneConfig() const { return sceneConfigSet; } // true after initSceneConfig, even without properties
	bool isBlockingConfig = false; // the map says that the monster is an obstacle
	bool getIsBlocking() const override;
	std::optional<int> team3v3AttackSeq; // position in the order in which the monsters of a camp can be attacked

	Entrance entrance{*this};
	bool isWaitingToFight() const override { return entrance.isWaiting(); }
	void jumpIn(const JumpWay &way) { entrance.jumpIn(way); } // call when the server orders it

	bool isFighting = true; // if false, the AI isn't started with that of the other monsters
	void pauseAI() { pausesAI = true; }
	void resumeAI() { pausesAI = false; }
	bool isAIPaused() const { return pausesAI; }

	virtual void checkAndFindTarget();
	Obj *getNearestObj(const std::vector<Obj *> &among) const override; // prefers escorted NPCs
	void setTarget(const Obj *to);
	Obj *getTarget() const; // null if there is none, or it has left
	bool fixTarget = false; // the monster keeps its target, however far away it is
	std::vector<ObjId> targetPriorityTbl; // attacked first, in this order; then the monster chooses the nearest enemy
	bool hasSeenTarget() const { return mAlreadyInVision; } // a blow from an unseen enemy counts, too
	void onTargetSeen(); // when called for the first time, the monster may say something

	// A special move that the AI prefers to all normal ones; null if there is none now. Only generals have one.
	virtual const SkillMoveLevelRow *getSpecialMove() const { return nullptr; }
	virtual void onSpecialMoveLaunched() {}

	void playBossVoice(int audioType); // `audioType` is a BOSS_AUDIO_TYPE; does nothing if the monster is no boss

	// Call when the fight in the monster's area is over. From then on, the monster does nothing, can't be hit, and
	// doesn't have to be defeated any more.
	void freeze();
	bool isFrozen() const { return frozen; }

	// Some monsters are revived after a while. The monsters of a group are revived together.
	bool isReviveMon() const { return revival.delay > 0; }
	bool isPendingRevive() const { return revival.secondsDead.has_value(); }
	bool isRevivable() const { return isPendingRevive() && *revival.secondsDead > revival.delay; }
	int getReviveGroupID() const { return revival.group; } // 0 for none
	void revive();

	void death() override;
	void realDeath(); // called after the death animation

	void step(double dt) override;
	bool floatFly(const Throw &how) override;
	void rushOut() override;
	void collapse(Vec2 push, double layTime) override;

protected:
	void onSkillMoveLaunched() override;
	void hitEnemy() override;
	void onActCompleted(const Act &act) override;
	void takeBlow(const Blow &blow) override;
	void showHurt(const Blow &blow) override;
	void onLifeLoss(double howMuch) override;
	std::shared_ptr<Node> makeShadow() const override;

private:
	void reactBeforeBlow(const Blow &blow);
	void waitForRevival();

	SceneConfig sceneConfig;
	bool sceneConfigSet = false;
	std::unique_ptr<Captive> captive;
	ObjId target;
	bool mAlreadyInVision = false;
	int dialogInVision = 0; // what the monster says when it first sees a target: a line number in inBattleDialog
	Loot loot{*this};

	bool pausesAI = false;
	bool frozen = false;
	struct {
		double delay = 0; // seconds; 0 if the monster isn't revived
		int group = 0;
		std::optional<double> secondsDead; // seconds since the death, while the monster waits for its revival
	} revival;
};

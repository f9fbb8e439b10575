#pragma once
#include "battle/fighter/Obj.h"
#include "scene/actors/Entrance.h"
#include "scene/actors/Loot.h"
#include "scene/actors/MonsterSetup.h"

class Captive;
struct MonsterRow;

// An enemy from the monster table. Its Entrance controls how it joins the fight, its Brain what it does then, and its
// Captive the NPC that it may hold.
class Monster : public Obj {
public:
	static std::shared_ptr<Monster> create(int id); // null if the monster table lacks this id
	explicit Monster(const MonsterRow &row, ObjType::Value type = ObjType::eMonster);
	~Monster() override;

	const MonsterRow &row;
	int getMonsterType() const;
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

	bool isFighting = true; // false for monsters that only watch a story; their AI isn't started
	// The AI is paused while the monster jumps in or dies.
	void pauseAI() { pausesAI = true; }
	void resumeAI() { pausesAI = false; }
	bool isAIPaused() const { return pausesAI; }

	virtual void checkAndFindTarget();
	Obj *getNearestObj(const std::vector<Obj *> &among) const override; // prefers escorted NPCs
	void setTarget(const Obj *to);
	Obj *getTarget() const; // null if there is none, or it has left
	bool fixTarget = false; // the monster never chooses another target
	std::vector<ObjId> targetPriorityTbl;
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
	bool isReviveMon() const { return reviveDuration > 0; }
	bool isPendingRevive() const { return secondsDead.has_value(); }
	bool isRevivable() const { return secondsDead && *secondsDead > reviveDuration; }
	int getReviveGroupID() const { return reviveGroup; } // 0 for none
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
	double reviveDuration = 0; // seconds; 0 if the monster isn't revived
	std::optional<double> secondsDead; // seconds since its death, while the monster waits for its revival
	int reviveGroup = 0;
};

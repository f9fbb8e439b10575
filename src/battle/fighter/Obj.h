#pragma once
#include "battle/fighter/Attack.h"
#include "battle/fighter/Buffs.h"
#include "battle/fighter/Deadline.h"
#include "battle/fighter/Refloats.h"
#include "battle/fighter/Riding.h"
#include "battle/fighter/Side.h"
#include "battle/show/Graph.h"
#include "core/BattleAttr.h"

class Act;
class Obj;
class BattleAuthority;
class BattleShow;
class Brain;
class Scene;
class SkillMove;
class Slide;
enum class Ended;
struct DATA_BATTLE_ATTR;
struct SkillMoveLevelRow;
struct Throw;
struct WalkPlan;

struct Blow {
	Obj &attacker; // the fighter or its bullet
	HitType::Value type = HitType::eNormal;
	double damage = 0;
};

// Any character or thing in a scene. It performs one act at a time, and the state table defines what may follow.
//
// The outcome of a fight depends only on `step` and `think`, which use the game clock and GameRandom. Animations,
// effects and engine actions only display it. So a fight has the same outcome without a window and at any speed.
//
// Data that only few objects need isn't a member, but a separate class that is attached on first use:
// obj.attachedData<StoryPart>().keepAfterStory = true;
class Obj : public Graph {
public:
	Obj(int resId, ObjType::Value type);
	~Obj() override;

	// Identity
	Side side;
	BattleAttr attr;
	int mTpltID = 0, mLvl = 0;
	ObjType::Value getType() const { return side.type; }
	ObjId getInstID() const { return side.id; }
	void setInstID(ObjId to);
	bool isHuman() const { return side.type == ObjType::eRole || side.type == ObjType::eMainRole; }
	bool isFightingObj() const;
	bool isDeadFightingObj() const { return isFightingObj() && (attr.hp <= 0 || isLeaving); }
	// Whether this is a dead player who goes on as a ghost. He can't die again.
	bool isGhost() const { return mTpltID == GHOST_MON_ID; }
	virtual bool isWaitingToFight() const { return false; } // true for a monster that has not joined the fight yet
	virtual bool getIsBlocking() const { return false; } // true for an obstacle, which blows can't push
	void setHp(double to); // for values from a message or a table
	// Change caused by the fight. Ignored if a server decides the battle, and limited to the full life.
	void changeHp(double amount);
	void hpRecover(double amount = 0); // 0 restores the full life
	void forceRecover(double amount = 0); // 0 restores the full force
	void updateHpDisplay(); // tells the HUDs and the referee that the life has changed
	virtual void updateForceDisplay();
	Buffs buffs{*this};
	int power = 0; // fighting power, only for display
	DATA_BATTLE_ATTR get_data_battle_attr() const;
	void apply_data_battle_attr(const DATA_BATTLE_ATTR &data);

	// Position
	Scene *scene() const { return currentScene; } // null for a figure outside a scene
	BattleAuthority &authority() const;
	BattleShow *battleShow() const; // null if the scene isn't displayed
	std::optional<Rect> actArea, subArea;
	// Keeps the object within the sub-area at its position. `subAreas` must be sorted from left to right. If there are
	// none, the object may use the whole area.
	void assignSubArea(const std::vector<Rect> &subAreas);
	void keepInArea();
	// `previousPosition`: the position before the last move. Another player's hero isn't held until he has entered the
	// current area.
	void keepInArea(Vec2 previousPosition);
	bool wasStoppedByEdge = false; // stopped by the edge of its area since the last walk began
	double getCurrentFloatingHeight() const { return height; } // height of the body above the ground
	void setCurrentFloatingHeight(double to);
	Rect beAtkRect{-30, 0, 67, 67};
	Rect calcBeAtkRect() const; // in map coordinates
	// Returns the map coordinates of a rectangle that is given relative to the object. The rectangle's x axis points in
	// the direction that the object faces.
	Rect relativeRectToMap(const Rect &relativeRect, bool facesLeft) const;
	Rect getActualAffectRect(const SkillMove &move, bool behind = false) const; // the area that the move would reach
	float getBodyWidthHalf() const;
	Vec2 getRandomDest(int rangeX = 0, int rangeY = 0) const; // near the object, but never its own position
	virtual Obj *getNearestObj(const std::vector<Obj *> &candidates) const;
	Riding riding{*this};
	bool isGraphFaceLeft() const override;
	bool isFaceLeft() const override;
	std::optional<ObjOrientation::Value> atkFacing; // direction of attacks, if it differs from that of the body

	// Acts
	virtual void step(double dt); // once a frame
	void think(double dt); // once a frame, after `step`
	std::unique_ptr<Brain> brain;
	ObjState::Value getState() const { return state; }
	bool canChangeToState(ObjState::Value next) const;
	const Act *currentAct() const { return act.get(); } // null while the object is idle
	template <class T> T *currentActAs() const { return dynamic_cast<T *>(act.get()); }
	// `next->onEnded` is called once, even if the state table refuses the act.
	bool tryAct(std::shared_ptr<Act> next);
	void forceAct(std::shared_ptr<Act> next); // begins the act even if the state table forbids it
	// The callback is skipped if the object has left the scene by then.
	void callLater(double seconds, std::function<void()> callback);
	void clearState(); // ends the current act at once
	virtual void removeSelf(); // leaves the scene as soon as it is idle or lies on the ground
	bool isPendingRemove() const;
	void resetState(); // for a revival: the object is visible again and stands
	virtual void rushOut(); // runs out of its area and leaves the scene

	bool stand(const std::string &movement = {}, bool force = false);
	void interruptAndStand() { stand({}, true); } // interrupts the current act
	std::string ownIdleMovement; // replaces the idle animation of the scene; ignored if the body lacks this animation
	void setFixOrient(std::optional<ObjOrientation::Value> facing); // keeps this direction while standing and walking
	std::optional<ObjOrientation::Value> getFixedOrient() const { return fixedFacing; }
	bool walkTo(Vec2 to, std::function<void(Ended)> onEnded = {}, bool mayLeaveArea = false, double speedFactor = 1);
	bool startWalk(const WalkPlan &plan, std::function<void(Ended)> onEnded = {});
	bool lay(double seconds);
	void setLayTime(double seconds); // only has an effect while the object falls or lies
	double mLayTime = 0; // seconds on the ground; if set, replaces the time of the attacker's skill
	bool recover();
	void finishGettingUp(); // ends getting up at once; for a fighter who already stands on the client that controls him
	bool jump(double height, std::optional<Vec2> to, std::function<void(Ended)> onEnded = {});
	double mSpeed = 0; // units a second
	double getCurSpeed() const; // the mount's speed while riding

	// Skills
	bool launchSkillMove(std::shared_ptr<SkillMove> next);
	bool launchSkillMove(const SkillMoveLevelRow &row);
	// Only displays the move: nobody is hit, and no message is sent.
	bool demoSkillMove(const SkillMoveLevelRow &row, bool atCreation = false);
	std::shared_ptr<SkillMove> skillMove; // the current move, or the last one
	HitFeel hits;
	FloatRange floatFilter;
	Dodges dodges;
	Deadline moveLock, attackLock; // while these run, neither the player nor the AI can make the fighter walk or attack
	void moveInSkillTo(Vec2 offset, double seconds);
	bool isSkillMoveBreakable() const;
	bool hasNextSkillStep() const { return nextSkillStep; } // the next step of its skill begins in the next frame
	virtual void hitEnemy() {} // called when a blow or a bullet of this fighter hits

	// Being hit
	Deadline superBody, invulnerable;
	bool superBodyOverride = false; // a permanent super body; hits don't interrupt a fighter with a super body
	bool isSuperBody() const { return superBodyOverride || superBody.isRunning(); }
	void beAtk(const Blow &blow); // ignored while the body is still loading
	// number of a file in sound/monster/; the death sound if no life is left
	virtual int hurtSoundNumber() const { return 0; }
	// If no life is left, the fighter falls instead.
	void flinch(const std::string &movementSuffix, const Slide &push, double minSeconds);
	void beatBack(const Obj &attacker, Vec2 offset, double seconds);
	virtual void collapse(Vec2 push, double layTime);
	virtual bool floatFly(const Throw &how);
	Refloats refloats;
	void collapseToDeath(); // for a fighter without life: falls, also off a mount, and then dies
	void forceDeath(); // sets the life to 0, and calls collapseToDeath
	void demoHurt(); // plays a hit reaction without a blow

	// Temporary visual effects
	void setColorPeriod(Rgb tint, double seconds);
	void setOpacityBlink();
	// Hides the object with its name and effects. Unlike after setVisible(false), its enemies keep it as their target.
	bool isVanished = false;

protected:
	bool belongsToScene() const override;
	void initAfterResLoaded() override;
	void drawWithChildren(Painter &painter, const Transform &world) override;
	virtual std::shared_ptr<Node> makeShadow() const; // null if the object has none
	// Hooks for subclasses
	virtual void onSkillMoveLaunched() {} // called when `skillMove` has begun
	virtual void onActCompleted(const Act &) {} // called when an act was completed and the next one has begun
	// Whether a skill may continue with its next step by itself.
	virtual bool mayAutoContinueSkill() const { return true; }
	virtual void takeBlow(const Blow &blow);
	virtual void showHurt(const Blow &blow); // displays the damage; only called if the scene is displayed
	// Called before a blow or a buff takes life, but not if a server decides the battle.
	virtual void onLifeLoss(double /*howMuch*/) {}
	virtual void death(); // called when no life is left and the fall is over
	virtual void onLeaveScene();
	void pendingDeath(std::function<void()> onDone); // calls `onDone` after the death animation
	void cancelNextSkillStep() { nextSkillStep = nullptr; }
	int deathEffect = 0; // resource of the death effect; 0: the body blinks

private:
	friend class Scene;
	void actionComplete();
	void startNextAct(const Act &done);
	std::string chooseIdleMovement() const;
	void steerSkillMovement(Vec2 velocity);
	void realRushOut(Vec2 to);
	void updateSuperBodyGlow();
	void onSkillMoveEnded();
	void startNextSkillStep();
	void reactToBlow(const Blow &blow);
	bool countHitAndCheckFall();
	Vec2 knockbackOffset() const;
	void deathOnMount(Vec2 push);

	Scene *currentScene = nullptr;
	ObjState::Value state = ObjState::eNone;
	std::shared_ptr<Act> act;
	std::string lastMovement; // animation of the last act, even if the body lacks it
	bool actJustBegan = false; // the current act began in this frame
	bool isLeaving = false;
	double height = 0;
	int hitsInRow = 0;
	std::optional<ObjOrientation::Value> fixedFacing;
	std::optional<Vec2> rushOutDest; // destination of a `rushOut` that waits until the state table allows a walk
	bool diesAtOnce = false; // killed by its own skill, without a death animation
	bool showsSuperBody = false;
	int tints = 0;
	// the next step of a skill that continues by itself; begins in the next frame
	const SkillMoveLevelRow *nextSkillStep = nullptr;
};

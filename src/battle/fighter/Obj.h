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
struct Way;

struct Blow {
	Obj &attacker; // the fighter or its bullet
	HitType::Value type = HitType::eNormal;
	double damage = 0;
};

// Whoever or whatever stands in a scene. It does one thing at a time, its act, and the state table says what may
// follow.
//
// A fight is decided in `step` and `think` alone, by the game clock and the game's own chance. Figures, effects and
// engine actions only show it. So it goes the same without a window, and as fast as the machine can.
//
// What few have is no member here but an extra with a header of its own: obj.extra<StoryPart>().keepAfterStory = true;
class Obj : public Graph {
public:
	Obj(int resId, ObjType::Value type);
	~Obj() override;

	// Who it is
	Side side;
	BattleAttr attr;
	int mTpltID = 0, mLvl = 0;
	ObjType::Value getType() const { return side.type; }
	ObjId getInstID() const { return side.id; }
	void setInstID(ObjId to);
	bool isHuman() const { return side.type == ObjType::eRole || side.type == ObjType::eMainRole; }
	bool isFightingObj() const;
	bool isDeadFightingObj() const { return isFightingObj() && (attr.hp <= 0 || ended); }
	virtual bool isPending() const { return false; } // a monster that has not come into the fight yet
	virtual bool getIsBlocking() const { return false; } // a barrier: no blow moves it
	void setHp(double to); // as a message or a table says
	void changeHp(double by); // the fight's own doing: nothing where another decides, and never over the full life
	void hpRecover(double amount = 0); // 0: all of it
	void forceRecover(double amount = 0);
	void updateHpDisplay();
	virtual void updateForceDisplay();
	Buffs buffs{*this};
	int power = 0; // only shown
	DATA_BATTLE_ATTR get_data_battle_attr() const;
	void apply_data_battle_attr(const DATA_BATTLE_ATTR &told);

	// Where it is
	Scene *scene() const { return inScene; } // null on a screen
	BattleAuthority &authority() const;
	BattleShow *show() const; // null where nobody looks
	std::optional<Rect> actArea, subArea;
	void assignSubArea(const std::vector<Rect> &subAreas); // from left to right; none: the whole area
	void keepInArea();
	void keepInArea(Vec2 from); // where it was before it moved
	bool heldBack = false; // by the edge of its area, since its last walk began
	double getCurrentFloatingHeight() const { return height; } // of the body over its place
	void setCurrentFloatingHeight(double to);
	Rect beAtkRect{-30, 0, 67, 67};
	Rect calcBeAtkRect() const; // on the map, like
	Rect ahead(const Rect &relative, bool left) const; // x counts forward from its feet
	Rect getActualAffectRect(const SkillMove &move, bool behind = false) const; // how far the move would reach
	float getBodyWidthHalf() const;
	Vec2 getRandomDest(int rangeX = 0, int rangeY = 0) const; // near it, but never at its feet
	virtual Obj *getNearestObj(const std::vector<Obj *> &among) const;
	Riding riding{*this};
	bool isGraphFaceLeft() const override;
	bool isFaceLeft() const override;
	std::optional<ObjOrientation::Value> atkFacing; // whichever way its body faces

	// What it does
	virtual void step(double dt); // once a frame
	void think(double dt); // after that
	std::unique_ptr<Brain> brain;
	ObjState::Value getState() const { return state; }
	bool canChangeToState(ObjState::Value next) const;
	const Act *currentAct() const { return act.get(); } // null while it rests
	template <class T> T *actsAs() const { return dynamic_cast<T *>(act.get()); }
	// Whoever waits for the act hears of its end once, also when the state table refuses it.
	bool tryTo(std::shared_ptr<Act> next);
	void begin(std::shared_ptr<Act> next); // whatever the table says
	void later(double seconds, std::function<void()> call); // unless it has left by then
	void clearState(); // breaks off what it does
	virtual void removeSelf(); // as soon as it rests
	bool isPendingRemove() const;
	void resetState(); // comes back
	virtual void rushOut(); // runs out of its area and is gone

	bool stand(const std::string &movement = {}, bool force = false);
	void standNow() { stand({}, true); } // whatever it does
	std::string standLook; // in place of the scene's, if the body has it
	void setFixOrient(std::optional<ObjOrientation::Value> facing); // whichever way it stands and walks
	std::optional<ObjOrientation::Value> getFixOrient() const { return fixedFacing; }
	bool walkTo(Vec2 to, std::function<void(Ended)> then = {}, bool anywhere = false, double factor = 1);
	bool startWalk(const Way &way, std::function<void(Ended)> then = {});
	bool lay(double seconds);
	void setLayTime(double seconds); // while it falls or lies
	double mLayTime = 0; // its own, whatever threw it down
	bool recover();
	void recoverNow(); // the rest of it is left out: where it is steered, it stands already
	bool jump(double height, std::optional<Vec2> to, std::function<void(Ended)> then = {});
	double mSpeed = 0; // units a second
	double getCurSpeed() const; // its mount's, if it rides

	// Skills
	bool launchSkillMove(std::shared_ptr<SkillMove> next);
	bool launchSkillMove(const SkillMoveLevelRow &row);
	bool demoSkillMove(const SkillMoveLevelRow &row, bool atCreation = false); // shows it; nobody is hit or told
	std::shared_ptr<SkillMove> skillMove; // the last one
	HitFeel hits;
	FloatRange floatFilter;
	Dodges dodges;
	Deadline moveLock, attackLock; // input and brains leave it alone meanwhile
	void moveInSkillTo(Vec2 offset, double seconds);
	bool isSkillMoveBreakable() const;
	bool goesOn() const { return chained; } // the next step of its skill begins in the next frame
	virtual void hitEnemy() {} // with a blow of its own or of its bullets

	// Being hit
	Deadline superBody, invulnerable;
	bool superBodyOverride = false; // for good
	bool isSuperBody() const { return superBodyOverride || superBody.running(); }
	void beAtk(const Blow &blow); // lost on a body that still loads
	virtual int hurtSound() const { return 0; } // in sound/monster/; without life, that of its death
	void flinch(const std::string &suffix, const Slide &push, double hold); // or falls, without life
	void beatBack(const Obj &attacker, Vec2 offset, double seconds);
	virtual void collapse(Vec2 push, double layTime);
	virtual bool floatFly(const Throw &how);
	Refloats refloats;
	void collapseToDeath();
	void forceDeath();
	void demoHurt(); // on a screen

	// How it looks, for a time
	void setColorPeriod(Rgb tint, double seconds);
	void setOpacityBlink();

protected:
	bool isOfScene() const override;
	void initAfterResLoaded() override;
	virtual std::shared_ptr<Node> makeShadow() const; // null for what throws none
	// What a kind adds to the common course, each called at its place in it.
	virtual void launched() {} // `skillMove` has begun
	virtual void did(const Act &) {} // an act is over, not broken off, and what follows has begun
	virtual bool mayGoOn() const { return true; } // by itself to the next step of a skill; not where the player steers
	virtual void takeBlow(const Blow &blow);
	virtual void showHurt(const Blow &blow); // what it cost, where somebody looks
	virtual void losesLife(double /*howMuch*/) {} // in a moment, by a blow or a buff, where that is decided
	virtual void death(); // it lay, and had no life left
	virtual void leave(); // the scene
	void pendingDeath(std::function<void()> then); // shows its end first
	void forgetNextMove() { chained = nullptr; }
	int deathEffect = 0; // the resource; without one it blinks

private:
	friend class Scene;
	void actionComplete();
	void whatFollows(const Act &done);
	std::string standMovement() const;
	void steer(Vec2 velocity);
	void realRushOut(Vec2 to);
	void showSuperBody();
	void skillEnded();
	void goOn();
	void react(const Blow &blow);
	bool countFlinch();
	Vec2 backwards() const;
	void deathOnMount(Vec2 push);

	Scene *inScene = nullptr;
	ObjState::Value state = ObjState::eNone;
	std::shared_ptr<Act> act;
	std::string lastMovement; // of an act, also when the body lacks it
	bool justBegan = false; // its act, in this frame
	bool ended = false;
	double height = 0;
	int flinches = 0;
	std::optional<ObjOrientation::Value> fixedFacing;
	std::optional<Vec2> rushOutDest; // as soon as it may walk
	bool diesAtOnce = false; // by its own skill: nothing is shown
	bool showsSuperBody = false;
	int tints = 0;
	const SkillMoveLevelRow *chained = nullptr; // the next move of a skill that goes on by itself
};

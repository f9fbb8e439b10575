#pragma once
#include "battle/fighter/Attack.h"
#include "config/tables/SkillCfg.h"
#include "core/Enums.h"
#include "engine/Geometry.h"

// Effects that wait for their time. Each fires at most once per step. If several repetitions are due in one long frame,
// the rest follows in the next frames.
class TimedEffects {
public:
	void add(const SkillEffectRow &effect) { waiting.push_back({&effect, effect.time, effect.repeatTimes + 1}); }
	void addOnce(const SkillEffectRow &effect, double time) { waiting.push_back({&effect, time, 1}); }
	bool allDone() const { return waiting.empty(); }

	template <class Take> void step(double dt, Take applyEffect)
	{
		passed += dt;
		for(size_t i = 0; i < waiting.size(); i++) { // by index, since an effect may add another one
			if(waiting[i].next > passed)
				continue;
			const SkillEffectRow &effect = *waiting[i].effect;
			waiting[i].next += effect.interval;
			waiting[i].left--;
			applyEffect(effect);
		}
		std::erase_if(waiting, [](auto &it) { return it.left <= 0; });
	}

private:
	struct Entry {
		const SkillEffectRow *effect;
		double next;
		int left;
	};
	std::vector<Entry> waiting;
	double passed = 0;
};

// A bullet as described by the move's effects. The move and the flying bullet share it, so cancelling works for both.
struct BulletPlan {
	BulletType::Value type = BulletType::FlyBullet;
	bool isDropped() const { return type == BulletType::DropBullet || type == BulletType::DropTargetBullet; }
	double length = 0; // length of the flight; a dropped bullet lands at a random distance up to this
	Rect box; // the hit box, relative to the bullet
	Vec2 offset, speed, accel; // x points forward, y up
	FloatRange floats;
	std::optional<double> launchTime; // empty while the tapping game holds the bullet back
	bool fliesBack = false; // opposite to the shooter's direction
	int throwAction = 0, explodeAction = 0;
	TargetFilters filters;
	std::vector<const SkillEffectRow *> effects; // effects on each target that is hit
	Rect atkRect; // area of the first attack among `effects`
	bool cancelled = false;
};

// One performance of a skill's move. Each performance has an object of its own, so nothing has to be reset, and a
// bullet in flight keeps the object it came from. The AI creates one to see how far the move would reach before
// launching it.
class SkillMove {
public:
	// Demonstrations only show the move. `onScreen` includes its bullets; `atCreation`, for the screen where players
	// create a character, doesn't.
	enum Demo { real, onScreen, atCreation };
	explicit SkillMove(const SkillMoveLevelRow &row, Demo demo = real);

	const SkillMoveLevelRow &row;
	const Demo demo;
	const std::string movement;
	TimedEffects effects;
	std::vector<std::shared_ptr<BulletPlan>> bullets; // all bullets that have a launch effect
	// bullets that are still to be launched, in the order of the table
	std::vector<std::shared_ptr<BulletPlan>> toLaunch;
	// bullets that the tapping game holds back until it reaches the level in the key
	std::map<int, std::vector<std::shared_ptr<BulletPlan>>> heldBullets;
	Rect atkRect, bulletRect; // relative to the fighter, x forward; empty if the move has none
	bool bulletsFlyBack = false; // bulletRect lies behind the fighter
	bool hitsItself = false;
	// Started by a message. The skill's next step will be started by another message, not by itself.
	bool isStartedByMessage = false;
	bool leapsToTarget = false; // the fighter leaps to `aiTarget`
	ObjId aiTarget;

	// true for heals and summons, for example
	bool needsNoTarget() const { return atkRect == Rect{} && bullets.empty(); }

	void cancelBullets();
	void changeQTESkillLevel(int level); // called when the tapping game reaches a level
	bool levelsCancelBullets = false; // each new level cancels bullets that fly or wait for their launch time

private:
	void applyLaunchEffect(const std::shared_ptr<BulletPlan> &plan, const SkillEffectRow &launchEffect);
	bool addUnlessLaunchEffect(BulletPlan &plan, const SkillEffectRow &effect);
};

Rect effectRangeToRect(const SkillEffectRow &effect);

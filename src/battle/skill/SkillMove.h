#pragma once
#include "battle/fighter/Attack.h"
#include "config/tables/SkillCfg.h"
#include "core/Enums.h"
#include "engine/Geometry.h"

// Effects that wait for their time. Each fires at most once per step, so repetitions missed in a long frame follow one
// by one.
class TimedEffects {
public:
	void add(const SkillEffectRow &effect) { waiting.push_back({&effect, effect.time, effect.repeatTimes + 1}); }
	void addOnce(const SkillEffectRow &effect, double time) { waiting.push_back({&effect, time, 1}); }
	bool done() const { return waiting.empty(); }

	template <class Take> void step(double dt, Take take)
	{
		passed += dt;
		for(size_t i = 0; i < waiting.size(); i++) { // an effect may add another one
			if(waiting[i].next > passed)
				continue;
			const SkillEffectRow &effect = *waiting[i].effect;
			waiting[i].next += effect.interval;
			waiting[i].left--;
			take(effect);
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
	double length = 0; // of the flight; a dropped bullet lands at a random distance up to this
	Rect box; // the hit box, relative to the bullet
	Vec2 offset, speed, accel; // forward and up
	FloatRange floats;
	std::optional<double> launchTime; // none while the tapping game holds the bullet back
	bool fliesBack = false; // opposite to the shooter's direction
	int throwAction = 0, explodeAction = 0;
	TargetFilters filters;
	std::vector<const SkillEffectRow *> effects; // on each target that is hit
	Rect atkRect; // of the first attack among `effects`
	bool cancelled = false;
};

// One performance of a skill's move. Each performance has an object of its own, so nothing has to be reset, and a
// bullet in flight keeps the object it came from. The AI creates one to see how far the move would reach, and launches
// it.
class SkillMove {
public:
	// Demonstrations only show the move: `onScreen` with bullets, `atCreation`, where a role is created, without.
	enum Demo { real, onScreen, atCreation };
	explicit SkillMove(const SkillMoveLevelRow &row, Demo demo = real);

	const SkillMoveLevelRow &row;
	const Demo demo;
	const std::string movement;
	TimedEffects effects;
	std::vector<std::shared_ptr<BulletPlan>> bullets; // all that have a launch effect
	std::vector<std::shared_ptr<BulletPlan>> toLaunch; // in the order of the table
	std::map<int, std::vector<std::shared_ptr<BulletPlan>>> held; // by the level of the tapping game that releases them
	Rect atkRect, bulletRect; // relative to the fighter, x forward; empty if the move has none
	bool bulletsFlyBack = false; // bulletRect lies behind the fighter
	bool hitsItself = false;
	bool ordered = false; // by a message; the skill's next step will have a message of its own
	bool leapsToTarget = false; // to `aiTarget`
	ObjId aiTarget;

	bool strikesNobody() const { return atkRect == Rect{} && bullets.empty(); } // such as heals and summons

	void cancelBullets();
	void changeQTESkillLevel(int level); // of the tapping game
	bool levelsReplace = false; // each new level cancels bullets that fly or wait for their launch time

private:
	void close(const std::shared_ptr<BulletPlan> &plan, const SkillEffectRow &effect);
	bool describe(BulletPlan &plan, const SkillEffectRow &effect);
};

Rect effectRangeToRect(const SkillEffectRow &effect);

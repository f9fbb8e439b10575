#pragma once
#include "battle/fighter/Attack.h"
#include "config/tables/SkillCfg.h"
#include "core/Enums.h"
#include "engine/Geometry.h"

// Effects that wait for their time. Each fires at most once a step, so after a long frame the rest follows one by one.
class TimedEffects {
public:
	void add(const SkillEffectRow &effect) { waiting.push_back({&effect, effect.time, effect.repeatTimes + 1}); }
	void addOnce(const SkillEffectRow &effect, double time) { waiting.push_back({&effect, time, 1}); }
	bool done() const { return waiting.empty(); }

	template <class Take> void step(double dt, Take take)
	{
		passed += dt;
		for(size_t i = 0; i < waiting.size(); i++) { // one may add another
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

// A bullet as the move's effects describe it. The move and the flying bullet share it, so cancelling reaches both.
struct BulletPlan {
	BulletType::Value type = BulletType::FlyBullet;
	double length = 0; // of its flight; a dropped one falls up to that far ahead
	Rect box; // what it touches, about its place
	Vec2 offset, speed, accel; // forward and up
	FloatRange floats;
	std::optional<double> launchTime; // none while it is held back
	bool fliesBack = false; // against the facing of its shooter
	int throwAction = 0, explodeAction = 0;
	TargetFilters filters;
	std::vector<const SkillEffectRow *> effects; // on whom it hits
	Rect atkRect; // of the first attack among them
	bool cancelled = false;
};

// All that belongs to one performance of a skill's move. The next one is a new one, so nothing is ever reset, and a
// bullet in flight keeps the one it came from. A brain makes one to see how far it would reach, and launches that.
class SkillMove {
public:
	// A demonstration only shows: what a screen has room for, or, where a role is made, not even bullets.
	enum Demo { real, onScreen, atCreation };
	explicit SkillMove(const SkillMoveLevelRow &row, Demo demo = real);

	const SkillMoveLevelRow &row;
	const Demo demo;
	const std::string movement;
	TimedEffects effects;
	std::vector<std::shared_ptr<BulletPlan>> bullets; // all that were closed
	std::vector<std::shared_ptr<BulletPlan>> toLaunch; // in the order in which they were opened
	std::map<int, std::vector<std::shared_ptr<BulletPlan>>> held; // by the level of the tapping game that frees them
	Rect atkRect, bulletRect; // relative to the fighter, x forward; of no size when it has none
	bool bulletsFlyBack = false; // bulletRect lies behind
	bool hitsItself = false;
	bool ordered = false; // by a message: that of the skill's next step comes by itself
	bool leapsToTarget = false; // to the one whom a brain chose:
	ObjId aiTarget;

	bool strikesNobody() const { return atkRect == Rect{} && bullets.empty(); } // heals, calls for help

	void cancelBullets();
	void changeQTESkillLevel(int level); // of the tapping game
	bool levelsReplace = false; // each calls off what flies or waits for its time

private:
	void close(const std::shared_ptr<BulletPlan> &plan, const SkillEffectRow &effect);
	bool describe(BulletPlan &plan, const SkillEffectRow &effect);
};

Rect effectRangeToRect(const SkillEffectRow &effect);

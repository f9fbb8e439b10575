#pragma once
#include "config/tables/SkillCfg.h"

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

#pragma once
#include "battle/show/SceneEffect.h"

struct SkillEffectOptions {
	std::optional<int> movement; // plays "effect" and this number
	bool removes = false; // when it has ended; otherwise
	bool hides = true; // until `replay`, or its last picture stays
	bool waits = false; // for `start`; not with a number
};

// An effect on a fighter: hits, glows, marks.
class SkillEffect : public SceneEffect {
public:
	static std::shared_ptr<SkillEffect> create(int resId, SkillEffectOptions options = {});
	SkillEffect(int resId, SkillEffectOptions options);

	void replay(std::optional<int> movement = {}); // nothing before it has loaded

protected:
	void animationHandler(const std::string &movement) override;

private:
	const bool hides;
};

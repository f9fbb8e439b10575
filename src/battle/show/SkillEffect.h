#pragma once
#include "battle/show/SceneEffect.h"

struct SkillEffectOptions {
	std::optional<int> movement; // number of the movement: 2 plays "effect2"
	bool removes = false; // removes itself after the movement
	// Only if `removes` is false. True: the effect hides after the movement, until `replay`. False: its last picture
	// stays.
	bool hidesAfterwards = true;
	bool startsHidden = false; // stays hidden until `start`; ignored if `movement` is set
};

// An effect on a fighter: hits, glows, marks.
class SkillEffect : public SceneEffect {
public:
	static std::shared_ptr<SkillEffect> create(int resId, SkillEffectOptions options = {});
	SkillEffect(int resId, SkillEffectOptions options);

	void replay(std::optional<int> movement = {}); // ignored before the effect has loaded

protected:
	void animationHandler(const std::string &movement) override;

private:
	const bool hidesAfterwards;
};

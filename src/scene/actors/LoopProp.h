#pragma once
#include "scene/actors/SceneObj.h"

class SkillEffect;

// An obstacle or a bonus on a loop map. It moves to the left together with the ground, and flies away when the hero
// runs into it.
class LoopProp : public SceneObj {
public:
	// What the map says about a touch.
	struct Touch {
		int effect = 0, sound = 211; // id of the effect; number of a file in sound/skill/
		double bounceDist = 0; // how far the hero is thrown back
	};

	static std::shared_ptr<LoopProp> create(int monId); // props are rows of the monster table
	using SceneObj::SceneObj;
	void initSceneConfig(double speed, const Touch &newTouch); // `speed`: speed of the ground

	void step(double dt) override;

protected:
	std::shared_ptr<Node> makeShadow() const override;

private:
	// What the monster table says about a touch.
	struct Impact {
		double damage = 0; // for the hero
		double power = 0; // a gift for the hero
		double score = 0; // nothing is reported if this is negative
		double secondsWithoutPowerLoss = 0; // hits don't cost the hero any power for this time
	};
	static Impact readImpact(const BattleAttr &attributes);

	SkillEffect &addTouchEffect(int resId);
	void moveWithGround(double dt);
	void onTouched(Obj &hero);
	void applyImpact(Obj &hero);
	void showTouch();

	double loopSpeed = 0;
	bool hasLeftScreen = false;
	Touch touch;
	Impact impact;
	std::vector<std::shared_ptr<SkillEffect>> touchEffects;
};

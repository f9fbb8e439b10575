#pragma once
#include "battle/fighter/Obj.h"
#include <array>

class SkillEffect;

// A scene object that doesn't fight: decoration, marks over characters, and things that the hero runs into on a loop
// map. The latter are rows of the monster table; their attributes say what happens when the hero touches them.
class SceneObj : public Obj {
public:
	static std::shared_ptr<SceneObj> create(int resId); // creates a decoration
	static std::shared_ptr<SceneObj> createForLoopMap(int monId);
	SceneObj(int resId, bool isOnLoopMap);

	struct Touch {
		int effect = 0, sound = 211; // id of the effect; number of a file in sound/skill/
		double bounceDist = 0; // how far the hero is thrown back
	};
	void initSceneConfig(double loopSpeed, const Touch &newTouch); // `loopSpeed`: speed of the ground

	void step(double dt) override;

protected:
	std::shared_ptr<Node> makeShadow() const override;

private:
	void moveWithLoopMap(double dt);
	void onTouched(Obj &runner);
	void sendBattleEvent(int event, double value);

	const bool isOnLoopMap;
	double mLoopSpeed = 0;
	bool hasLeftScreen = false;
	Touch touch;
	std::array<std::shared_ptr<SkillEffect>, 2> touchEffects;
};

#pragma once
#include "battle/fighter/Obj.h"
#include <array>

struct MonsterRow;
class SkillEffect;

// What stands in a scene and doesn't fight: decoration, marks over people, and what comes along an endless road. That
// is a row of the monster table, whose values say what it does to whoever runs into it.
class SceneObj : public Obj {
public:
	static std::shared_ptr<SceneObj> create(int resId); // decoration
	static std::shared_ptr<SceneObj> createByMonster(int monId); // on the road
	SceneObj(int resId, const MonsterRow *row);

	struct Touch {
		int effect = 0, sound = 211; // in sound/skill/
		double bounceDist = 0; // the runner is thrown back so far
	};
	void initSceneConfig(double loopSpeed, const Touch &touch); // moves with the ground below the runner

	void step(double dt) override;

protected:
	std::shared_ptr<Node> makeShadow() const override;

private:
	void touched(Obj &runner);
	void tell(int event, double value);

	const bool onRoad;
	double mLoopSpeed = 0;
	bool gone = false; // out of sight
	Touch touch;
	std::array<std::shared_ptr<SkillEffect>, 2> touchEffects;
};

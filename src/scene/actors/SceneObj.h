#pragma once
#include "battle/fighter/Obj.h"

// A scene object that doesn't fight, such as a decoration or a mark over a character.
class SceneObj : public Obj {
public:
	static std::shared_ptr<SceneObj> create(int resId);
	explicit SceneObj(int resId);

	void step(double dt) override; // does nothing while the object is invisible
};

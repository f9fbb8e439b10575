#pragma once
#include <map>
#include <memory>

class Obj;
class SkillEffect;

// The effects that hang on somebody, one of each resource: what hits leave, protections, buffs. An extra of its Obj:
//
//	obj.extra<Marks>().play(obj, SUPER_BODY, 1);
class Marks {
public:
	void play(Obj &on, int resId, int movement); // again from its start, if it hangs there already
	void hide(int resId);

private:
	std::map<int, std::shared_ptr<SkillEffect>> marks;
};

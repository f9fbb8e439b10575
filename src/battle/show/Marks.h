#pragma once
#include <map>
#include <memory>
#include <optional>

class Node;
class Obj;
class SkillEffect;

struct MarkLook {
	std::optional<int> movement = {}; // plays "effect" and this number
	float height = 0; // over the feet
};

// The effects that hang on somebody, one of each resource: what hits leave, protections, buffs. An extra of its Obj:
//
//	obj.extra<Marks>().play(obj, SUPER_BODY);
class Marks {
public:
	void play(Obj &on, int resId, MarkLook look = {}); // again from its start, if it hangs there already
	// One of the caller's own, in place of the last of its resource. It hangs over the body and rises with it, or lies
	// under it on the ground.
	void add(Obj &on, std::shared_ptr<SkillEffect> mark, bool low = false);
	void hide(int resId);
	void hideAll();
	void clear(); // also from memory, unless the pool has more of the kind

private:
	Node *over = nullptr, *under = nullptr; // children of the Obj
	std::map<int, std::shared_ptr<SkillEffect>> marks;
};

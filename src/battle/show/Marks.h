#pragma once
#include <map>
#include <memory>
#include <optional>

class Node;
class Obj;
class SkillEffect;

struct MarkLook {
	std::optional<int> movement = {}; // number of the movement: 2 plays "effect2"
	float height = 0; // height above the feet
};

// The effects shown on a fighter, one per resource: hits, protections and buffs. Attached to its Obj:
//
//	obj.attachedData<Marks>().playEffect(obj, SUPER_BODY);
class Marks {
public:
	void playEffect(Obj &fighter, int resId, MarkLook look = {}); // restarts the effect if it is already attached
	// Adds an effect made by the caller, in place of an earlier one with the same resource. It rises with the body, or
	// stays below it on the ground if `onGround` is set.
	void addEffect(Obj &fighter, std::shared_ptr<SkillEffect> effect, bool onGround = false);
	void hideEffect(int resId);
	void hideAllEffects();
	void removeAndUnloadEffects(); // removes all effects, and unloads their files unless the pool uses them

private:
	Node *over = nullptr, *under = nullptr; // the nodes that hold the effects, in front of the body and behind it
	std::map<int, std::shared_ptr<SkillEffect>> effects;
};

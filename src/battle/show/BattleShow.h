#pragma once
#include "core/Enums.h"
#include "engine/Node.h"

class Obj;
class Scene;
class SkillEffect;
struct Blow;
struct SkillPoint;

// Makes a fight seen and heard: words, numbers, effects, sounds, shakes. A scene without one fights the same.
class BattleShow {
public:
	BattleShow(Node &objLayer, Node &effectLayer, Node *shaken = nullptr)
		: objects(objLayer), effects(effectLayer), shaken(shaken)
	{
	}

	void joined(std::shared_ptr<Obj> obj);
	void sort(const Scene &scene, bool everywhere); // who stands lower stands in front; now and then is enough

	// For whoever has something to show
	void sound(const std::string &name); // "skill/3": sound/skill/3.wav
	void shake(double pixels);
	void pulse(); // zooms in for a moment
	void effect(int resId, int movement, const Obj &where); // once, on its place and with its facing

	void flyTo(const Obj &from, const Obj &to, std::function<void()> there); // the light of what was collected

	void launched(const Obj &obj); // a move

	// A blow, in this order
	void number(const Obj &target, const Blow &blow);
	void hurt(const Obj &target, const Blow &blow);
	void cry(const Obj &who); // struck, or dying when it has no life left
	void word(const Obj &target, HitType::Value type); // none for a common hit

	void targetEffect(const SkillPoint &at, Obj &target);
	void selfEffect(const SkillPoint &at);
	void environmentEffect(const SkillPoint &at);

private:
	std::shared_ptr<SkillEffect> picture(const SkillPoint &at) const;
	Node &layer(int depth) const;
	float shownAt() const; // how large the fight is on the screen

	Node &objects, &effects;
	Node *const shaken; // holds all layers
};

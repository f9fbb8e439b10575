#pragma once
#include "core/Enums.h"
#include "engine/Node.h"

class Obj;
class Scene;
class SkillEffect;
struct Blow;
struct SkillPoint;

// Displays a fight: words, numbers, effects, sounds and shakes. Without a BattleShow, the fight has the same outcome.
class BattleShow {
public:
	BattleShow(Node &objLayer, Node &effectLayer, Node *shaken = nullptr)
		: objects(objLayer), effects(effectLayer), shaken(shaken)
	{
	}

	void joined(std::shared_ptr<Obj> obj);
	// Draws objects that stand lower in front of the others. Needn't be called every frame.
	void sort(const Scene &scene, bool everywhere);

	// General effects
	void sound(const std::string &name); // "skill/3" plays sound/skill/3.wav
	void shake(double pixels);
	void pulse(); // zooms in for a moment
	void effect(int resId, int movement, const Obj &where); // plays once at the object's position, facing the same way

	void flyTo(const Obj &from, const Obj &to, std::function<void()> there); // the light of a collected reward

	void launched(const Obj &obj); // called when a skill's move begins

	// For each blow, called in this order
	void number(const Obj &target, const Blow &blow);
	void hurt(const Obj &target, const Blow &blow);
	void cry(const Obj &who); // the sound of being hit, or of dying if no life is left
	void word(const Obj &target, HitType::Value type); // shows nothing for a normal hit

	void targetEffect(const SkillPoint &at, Obj &target);
	void selfEffect(const SkillPoint &at);
	void environmentEffect(const SkillPoint &at);

private:
	std::shared_ptr<SkillEffect> picture(const SkillPoint &at) const;
	Node &layer(int depth) const;
	float shownAt() const; // scale of the scene on the screen

	Node &objects, &effects;
	Node *const shaken; // contains all layers of the scene; may be null
};

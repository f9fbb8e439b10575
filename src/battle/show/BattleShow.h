#pragma once
#include "core/Enums.h"
#include "engine/Node.h"

class Obj;
class Scene;
class SkillEffect;
struct Blow;
struct DueSkillEffect;

// Displays a fight: words, numbers, effects, sounds and shakes. Without a BattleShow, the fight has the same outcome.
class BattleShow {
public:
	BattleShow(Node &objLayer, Node &effectLayer, Node *shaken = nullptr)
		: objects(objLayer), effects(effectLayer), shakenNode(shaken)
	{
	}

	void onObjJoined(std::shared_ptr<Obj> obj);
	// Sorts the objects by their position, so that an object hides those that stand behind it. Unless `inAllAreas` is
	// true, this only sorts the objects in the current area.
	void sortObjectsByDepth(const Scene &scene, bool inAllAreas);

	// General effects
	void playSound(const std::string &name); // "skill/3" plays sound/skill/3.wav
	void shake(double pixels);
	void zoomBriefly();
	// Plays an effect once at the object's position, facing the same way.
	void playEffect(int resId, int movement, const Obj &owner);

	// Shows a collected reward as a light that flies to its receiver.
	void showFlyingReward(const Obj &from, const Obj &to, std::function<void()> onArrived);

	void onSkillMoveLaunched(const Obj &obj);

	// These functions are called for each blow, in this order.
	void showDamageNumber(const Obj &target, const Blow &blow);
	void playHitFeedback(const Obj &target, const Blow &blow);
	void playHurtSound(const Obj &fighter); // the sound of being hit, or of dying if no life is left
	void showHitWord(const Obj &target, HitType::Value type); // shows nothing for a normal hit

	void showTargetEffect(const DueSkillEffect &due, Obj &target);
	void showSelfEffect(const DueSkillEffect &due);
	void showEnvironmentEffect(const DueSkillEffect &due);

private:
	std::shared_ptr<SkillEffect> createEffect(const DueSkillEffect &due) const;
	void addFullScreenEffect(const DueSkillEffect &due, const std::shared_ptr<SkillEffect> &effect);
	void addEffectInScene(const DueSkillEffect &due, const std::shared_ptr<SkillEffect> &effect);
	Node &findLayer(int depth) const;
	float sceneScale() const;

	Node &objects, &effects;
	Node *const shakenNode; // contains all layers of the scene; may be null
};

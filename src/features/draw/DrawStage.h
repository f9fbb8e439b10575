#pragma once
#include "engine/Node.h"
#include "features/draw/DrawController.h"
#include <deque>

class Graph;
class PrizeLamp;
class SceneEffect;
struct SceneEffectOptions;

std::string getNewWeaponText(int sacredWeaponId);
std::string getConvertedWeaponText(const DATA_ALREADY_ACTIVE_ITEM &spirit);

// The animation of a draw: a curtain falls and rises, the chest opens, and the prizes rise from it one by one. The
// animation pauses to present a sacred weapon.
class DrawStage : public Node {
public:
	struct Callbacks {
		std::function<void()> onCovered; // called when the curtain covers everything
		std::function<void()> onEnded;
	};
	DrawStage(DrawResult result, Callbacks handlers);
	void startAnimation();
	// Speeds up the presentation of the current sacred weapon. If there is none, speeds up the rest of the animation,
	// except for sacred weapons.
	void speedUp();

private:
	void showScenery();
	void attachPrizes(Graph &graph);
	void attachQualityLight(Graph &graph) const;
	void onFrameEvent(const std::string &event);
	void onPrizeArrived(size_t prizeIndex);
	void onChestAnimationEnded();
	void raiseSinglePrize();
	void showNextWeapon();
	void showWeapon(size_t prizeIndex);
	void attachWeapon(Graph &graph, size_t prizeIndex) const;
	void onWeaponShown(size_t prizeIndex);
	void endAnimation();

	std::shared_ptr<SceneEffect> createEffect(int effectId, SceneEffectOptions options);
	bool isPresentingWeapon() const { return weapon != nullptr; }
	bool isSacredWeapon(size_t prizeIndex) const;
	std::string getWeaponText(size_t prizeIndex) const;

	const DrawResult result;
	Callbacks callbacks;
	Node *const middle;
	std::vector<std::shared_ptr<PrizeLamp>> lamps;
	std::vector<std::weak_ptr<Graph>> playingEffects;
	std::shared_ptr<SceneEffect> stage;
	std::shared_ptr<SceneEffect> weapon; // presents a sacred weapon; null at all other times
	std::deque<size_t> waitingWeapons; // sacred weapons to present after the current one
	bool isSpedUp = false, isChestAnimationOver = false;
};

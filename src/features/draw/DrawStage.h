#pragma once
#include "engine/Node.h"
#include "features/draw/DrawController.h"
#include <deque>

class Graph;
class PrizeLamp;
class SceneEffect;
struct SceneEffectOptions;

std::string wokenWords(int sacredWeapon);
std::string convertedWords(const DATA_ALREADY_ACTIVE_ITEM &spirit);

// The animation of a draw: a curtain falls and rises, the chest opens, and the prizes rise from it one by one. The
// animation pauses to present a sacred weapon.
class DrawStage : public Node {
public:
	struct Cues {
		std::function<void()> dark; // called when the curtain covers everything
		std::function<void()> ended;
	};
	DrawStage(DrawResult result, Cues cues);
	void begin();
	// Speeds up the presentation of the current sacred weapon. If there is none, speeds up the rest of the animation,
	// except for sacred weapons.
	void hurry();

private:
	void setStage();
	void prepare(Graph &loaded);
	void hear(const std::string &event);
	void arrive(size_t place);
	void played();
	void rise();
	void nextWeapon();
	void showWeapon(size_t place);
	void leaveWeapon(size_t place);
	void finish();

	std::shared_ptr<SceneEffect> play(int effect, SceneEffectOptions how);
	bool isSpecial(size_t place) const;
	std::string wordsOf(size_t place) const;

	const DrawResult result;
	Cues cues;
	Node *const middle;
	std::vector<std::shared_ptr<PrizeLamp>> lamps;
	std::vector<std::weak_ptr<Graph>> playing;
	std::shared_ptr<SceneEffect> stage, weapon;
	std::deque<size_t> waiting; // sacred weapons to present after the current one
	bool hurries = false, over = false;
};

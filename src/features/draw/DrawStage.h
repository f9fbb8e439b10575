#pragma once
#include "engine/Node.h"
#include "features/draw/DrawController.h"
#include <deque>

class Graph;
class PrizeLamp;
class SceneEffect;
struct SceneEffectOptions;

std::string wokenWords(int sacredWeapon); // it is the player's now
std::string convertedWords(const DATA_ALREADY_ACTIVE_ITEM &spirit); // he had it

// A draw as it is played: the curtain falls and rises, the chest shakes and opens, and one prize after the other goes
// up from it. For a sacred weapon everything else waits.
class DrawStage : public Node {
public:
	struct Cues {
		std::function<void()> dark; // nothing is to be seen but the curtain
		std::function<void()> ended;
	};
	DrawStage(DrawResult result, Cues cues);
	void begin();
	void hurry(); // what is shown now, or all up to the next sacred weapon

private:
	void setStage();
	void prepare(Graph &loaded);
	void hear(const std::string &event);
	void arrive(size_t place); // of the prizes, from 0
	void played();
	void rise(); // of a single prize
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
	std::deque<size_t> waiting; // sacred weapons that have come while another one is shown
	bool hurries = false, over = false;
};

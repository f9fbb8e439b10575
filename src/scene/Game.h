#pragma once
#include "core/Enums.h"
#include "engine/Signal.h"
#include "engine/Stage.h"

class BattleShow;

// The runner of the game scene. It owns the layers, and calls the parts of a battle once a frame in an order that is
// binding. It knows no mode: what differs between them is a row of SceneKind.cpp or a SceneFeature.
class Game {
public:
	Game();
	~Game();

	void start(Stage &stage); // once a run
	void update(double dt);

	// By its depth: LayerOrder::eObjLayer, eBackgroundLayer + 2. Null before the start.
	Node *layer(int depth) const { return gameLayer ? gameLayer->child(depth) : nullptr; }

	bool isBattleControlledByRemote() const;
	void pause(); // the fight, its clock and its figures; the engine's time runs on
	void resume();
	bool getPauseState() const;

	void clearVictoryCallback() {}
	bool isPendingNextDungeon() const { return false; } // on the way from one scene of a barrier to the next

private:
	Rect sight() const;

	Node *gameLayer = nullptr; // its place is the camera
	std::unique_ptr<BattleShow> show;
	Subscription hudsHear;
	double sortedAt = 0;
};

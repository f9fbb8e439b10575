#pragma once
#include "engine/Node.h"
#include "scene/map/LoopRun.h"
#include <array>

class Scenery;

// The moving ground of a loop, with its backgrounds. There are two copies of the short map and of each background. A
// copy that has left the screen jumps behind the other.
class LoopMapLayer : public Node {
public:
	// The scenery must be built already.
	LoopMapLayer(const Loop &loop, std::shared_ptr<const TileMap> lap, const TileMap &scene, const Scenery &scenery);

	void initPosition(); // places the loop behind the right end of the scene's own map
	bool updateView(double dt); // once a frame; returns true when the loop is over

	// The foregrounds aren't part of this node, since they are drawn in front of the fighters. The caller adds them to
	// the scene, and keeps them at the positions that getFgPosTbl returns.
	using TwoCopies = std::array<std::shared_ptr<Node>, 2>;
	const TwoCopies &getFgLayers() const { return foregrounds; }
	std::array<Vec2, 2> getFgPosTbl() const { return {ground[0]->position(), ground[1]->position()}; }

	void removeAllLoopMonsters() { run.removeAllLoopMonsters(); }
	double getCurrentSpeed() const { return loop.speed; }
	bool isFiniteLooMap() const { return !loop.endless; }
	int getCurrentPercent() const { return run.getCurrentPercent(); }

private:
	void addGround(const TileMap &lap);
	void addBackground(int number, const TileMap &scene, Size size);
	static void placeInARow(const TwoCopies &copies, float startX);
	void scrollBackgrounds(double dt);

	const Loop loop;
	const float sceneWidth;
	LoopRun run;
	TwoCopies ground, foregrounds;
	std::map<int, TwoCopies> backgrounds; // by number
};

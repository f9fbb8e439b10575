#pragma once
#include "scene/map/LoopCourse.h"
#include "scene/map/Loops.h"

class Monster;
class Scenery;

// The moving ground of a loop, with its backgrounds, objects and monsters. There are two copies of the short map and of
// each background. A copy that has left the screen jumps behind the other.
class LoopMapLayer : public Node {
public:
	// The scenery must be built already.
	LoopMapLayer(const Loop &loop, std::shared_ptr<const TileMap> lap, const TileMap &scene, const Scenery &scenery);

	void initPosition(); // places the loop behind the right end of the scene's own map
	bool updateView(double dt); // once a frame; returns true when the loop is over
	// Takes the foregrounds out of the ground, and returns a node for each of its copies. getFgPosTbl returns their
	// positions.
	std::vector<std::shared_ptr<Node>> getFgLayers();
	const std::vector<Vec2> &getFgPosTbl() const { return mFgPosTbl; }

	void removeAllLoopMonsters(); // the monsters run away
	double getCurrentSpeed() const { return loop.speed; }
	bool isFiniteLooMap() const { return !loop.endless; }
	int getCurrentPercent() const; // share of the loop that is over, from 0 to 100; only for loops that end

private:
	struct TwoCopies {
		std::shared_ptr<Node> first, second;
	};
	std::shared_ptr<Node> addCopy(Size size, double depth, const std::vector<std::shared_ptr<Node>> &parts);
	static std::vector<std::shared_ptr<Node>> createTileLayers(const TileMap &map);
	static void placeInARow(const TwoCopies &copies, float startX);
	double getBackgroundSpeed(float backgroundWidth) const;
	bool isLoopOver() const { return !loop.endless && mCurLoopCount > loop.laps; }
	void updateLapAndCreateObjs(float groundX);
	void startNextLap();
	void createLoopObj(const LoopCourse::Entry &entry) const;
	void createLoopMonster(const LoopCourse::Entry &entry);
	std::vector<std::shared_ptr<Monster>> activeMonsters() const;

	const Loop loop;
	const float width, sceneWidth;
	LoopCourse course;
	TwoCopies ground;
	std::map<int, TwoCopies> backgrounds; // by number
	std::vector<Vec2> mFgPosTbl;
	std::vector<std::weak_ptr<Monster>> mActiveLoopMons;
	int mCurLoopCount = 0; // the current lap, from 1
	std::optional<float> mLastGroundPos; // x of the ground copy at the right edge of the screen
	double mRealX = 0; // the distance that the hero has run in this loop
};

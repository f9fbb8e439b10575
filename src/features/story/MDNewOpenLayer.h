#pragma once
#include "engine/Node.h"
#include "engine/Timers.h"
#include <functional>

class TileMap;

// The opening scene at sea: a ship full of heroes passes by under falling fire, and the player's own hero leaps off the
// deck. Then the layer removes itself and calls `over`. So far only the test scene "opening" plays it.
class MDNewOpenLayer : public Node {
public:
	// `hero` is the resource id of a figure on deck. Without such a figure nobody leaps, but the scene still ends.
	static std::shared_ptr<MDNewOpenLayer> create(int hero, std::function<void()> over);
	MDNewOpenLayer(int hero, std::function<void()> over);

private:
	void addTMXTiledMap(const TileMap &map);
	void addRole(int hero);
	void runActions(float mapWidth);
	void addFireball();
	void leap();
	void end();

	const std::function<void()> over;
	Node &ui; // parent of the whole picture
	std::shared_ptr<Node> ship1, deck, role; // `role` is the hero who leaps
	Node *grid = nullptr; // parent of the ships, for shaking them
	Timer fire;
	std::shared_ptr<void> slowMotion;
};

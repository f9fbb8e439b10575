#pragma once
#include "engine/Node.h"
#include "engine/Timers.h"
#include <functional>

class TileMap;

// The opening at sea: a ship with all its heroes passes by, fire falls from the sky, and the player's own hero leaps
// off the deck. `over` is called then, and it is gone. Nothing in the game plays it yet; the test scene "opening" does.
class MDNewOpenLayer : public Node {
public:
	// The hero by his figure; with none of those on deck nobody leaps, and it ends all the same.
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
	Node &ui; // carries the whole picture
	std::shared_ptr<Node> ship1, deck, role; // the last one leaps
	Node *grid = nullptr; // the ships, which shake
	Timer fire;
	std::shared_ptr<void> slowMotion;
};

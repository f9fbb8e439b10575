#pragma once
#include "engine/Node.h"
#include "engine/Timers.h"
#include <functional>

class RoleGraph;
class TileMap;

// The opening scene at sea: a ship full of heroes passes by under falling fire, and the player's own hero leaps off the
// deck. Then the layer removes itself and calls `onEnded`. So far only the test scene "opening" plays it.
class MDNewOpenLayer : public Node {
public:
	// `heroResId` is the resource id of a figure on deck. Without such a figure nobody leaps, but the scene still ends.
	static std::shared_ptr<MDNewOpenLayer> create(int heroResId, std::function<void()> onEnded);
	MDNewOpenLayer(int heroResId, std::function<void()> onEnded);

private:
	void addTMXTiledMap(const TileMap &map);
	void addRole(int heroResId);
	void runActions(float mapWidth);
	void addFireball();
	void playHeroLeap();
	void endScene();

	const std::function<void()> onEnded;
	Node &ui; // parent of the whole picture
	std::shared_ptr<Node> ship1, deck;
	std::shared_ptr<RoleGraph> role; // the hero who leaps
	Node *shipsNode = nullptr; // parent of the ships, for shaking them
	Timer fireballTimer;
	std::shared_ptr<void> slowMotion;
};

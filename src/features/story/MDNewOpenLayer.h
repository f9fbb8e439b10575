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
	void addTMXTiledMap(const TileMap &map); // the sea, the sky and the two ships
	void addRole(int heroResId); // all figures on deck
	void addFireball();

	// The scene, step by step:
	void runActions(float scrolledWidth); // the ship passes by
	void playHeroLeap();
	void fadeToBlack();
	void endScene();

	const std::function<void()> onEnded;
	// The whole picture. It contains, from back to front, the background, the ships and the deck, with fireballs
	// between them. The figures are apart from their ship, because a fireball may fall behind them but in front of the
	// ship.
	Node &ui;
	std::shared_ptr<Node> ships, ship1, deck;
	std::shared_ptr<RoleGraph> role; // the hero who leaps; null if nobody does
	Timer fireballTimer;
	std::shared_ptr<void> slowMotion;
};

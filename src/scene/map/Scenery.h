#pragma once
#include "core/Enums.h"
#include "engine/TileMap.h"
#include <array>

// What a map looks like: its ground, what scrolls behind it and what hangs before the fighters. Nothing of it decides
// a fight, so a host has none.
class Scenery {
public:
	static constexpr int BACKGROUNDS = 5;

	void build(std::shared_ptr<const TileMap> of);
	void clear();
	void addProps(); // and weather
	void clearProps();
	void setQuality(SceneQuality::Value level);

	Size getBgSize(int background) const; // from 1; empty for one that the map lacks
	// The pictures of a background, which an endless stretch shows twice.
	static std::vector<std::shared_ptr<Node>> pictures(const TileMap &map, int background);

private:
	void buildBackgrounds();
	Node *placeOf(const TileMap::Object &object) const;

	std::shared_ptr<const TileMap> map;
	std::array<Size, BACKGROUNDS> sizes;
	std::vector<std::weak_ptr<Node>> ground, foregrounds, props, weather;
};

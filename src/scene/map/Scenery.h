#pragma once
#include "core/Enums.h"
#include "engine/TileMap.h"
#include <array>

// The visible parts of a map: ground, backgrounds, foreground, props and weather. They don't affect fights, so a battle
// host has none.
class Scenery {
public:
	static constexpr int BACKGROUNDS = 5;

	void build(std::shared_ptr<const TileMap> newMap);
	void clear();
	void addProps(); // also adds weather
	void clearProps();
	void setQuality(SceneQuality::Value level);

	Size getBgSize(int background) const; // `background` counts from 1; empty if the map lacks it
	// Creates the pictures of a background. A loop uses this to show them twice.
	static std::vector<std::shared_ptr<Node>> createPictures(const TileMap &map, int background);

private:
	void buildBackgrounds();
	void addProp(const TileMap::Object &object);
	void addParticles(const TileMap::Object &object);
	Node *findLayerFor(const TileMap::Object &object) const;

	std::shared_ptr<const TileMap> map;
	std::array<Size, BACKGROUNDS> sizes;
	std::vector<std::weak_ptr<Node>> ground, foregrounds, props, weather;
};

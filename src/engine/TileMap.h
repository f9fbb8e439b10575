#pragma once
#include "engine/Frames.h"
#include "engine/Node.h"
#include <map>

// The content of a tile map's file: its sizes, its groups of objects and its layers of tiles. Works without graphics.
class TileMap {
public:
	using Properties = std::map<std::string, std::string>; // by name; numbers are stored as text, too
	struct Object {
		std::string name;
		Vec2 at; // the object's lower left corner, counted from that of the map
		Size size;
		Properties properties;
		std::string property(const std::string &key) const;
		double numberProperty(const std::string &key, double otherwise = 0) const;
	};
	struct Group {
		std::string name;
		Properties properties;
		std::vector<Object> objects; // in the order of the file
	};

	Size mapSize, tileSize; // mapSize is in tiles, tileSize in design units
	Size size() const { return {mapSize.width * tileSize.width, mapSize.height * tileSize.height}; }
	Properties properties;
	std::vector<Group> groups;

	const Group *findGroup(const std::string &name) const; // null if the map has no such group, which isn't an error
	std::vector<std::string> layerNames() const; // layers of tiles, the lowest first
	std::shared_ptr<Node> createLayerNode(const std::string &name) const; // a new node with the layer's tiles, or null

private:
	friend class TileMaps;
	struct TileSet {
		int first = 1, columns = 1, count = 0;
		Size tile;
		FramePtr picture;
	};
	struct Layer {
		std::string name;
		std::vector<uint32_t> tiles; // tile numbers, row by row from the top; 0 for no tile
	};
	FramePtr tileFrame(uint32_t number) const;
	std::vector<TileSet> sets;
	std::vector<Layer> layers;
};

// The maps of this run. Each file is read only once.
class TileMaps {
public:
	std::shared_ptr<const TileMap> load(const std::string &file); // "map/40010001.tmx"; null if missing or invalid

private:
	std::map<std::string, std::shared_ptr<const TileMap>> maps;
};

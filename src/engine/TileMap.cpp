/*
 * Reads TMX tile maps into plain data and builds a node of sprites from a layer on demand. Loading
 * checks the map's size first, then reads tile sets, layers and objects, and keeps the finished
 * map for later calls with the same name. Layers store raw tile numbers: the bits below the flags
 * select a part of a tile set's picture, the flags then turn or mirror the sprite. The file counts
 * y downwards and the engine upwards, so positions are flipped.
 */
#include "engine/TileMap.h"
#include "engine/Files.h"
#include "engine/Runtime.h"
#include "engine/Sprite.h"
#include "engine/Textures.h"
#include <pugixml.hpp>

namespace {
// Flags in the highest bits of a tile's number.
constexpr uint32_t MIRRORED_X = 1u << 31, MIRRORED_Y = 1u << 30, TURNED = 1u << 29;
constexpr uint32_t ALL_FLAGS = MIRRORED_X | MIRRORED_Y | TURNED;

TileMap::Properties readProperties(pugi::xml_node node)
{
	TileMap::Properties properties;
	// Without a "properties" element this loop doesn't run, since pugixml's null nodes have no
	// children.
	for(pugi::xml_node element : node.child("properties").children("property")) {
		const pugi::xml_attribute value = element.attribute("value"); // long texts are inside the element instead
		properties[element.attribute("name").value()] = value ? value.value() : element.text().get();
	}
	return properties;
}

TileMap::Object readObject(pugi::xml_node node, float mapHeight)
{
	TileMap::Object object;
	object.name = node.attribute("name").value();
	object.size = {node.attribute("width").as_float(), node.attribute("height").as_float()};
	// The file gives the upper left corner. In a map 640 high, an object at y 100 with height 40
	// gets 640 - 100 - 40 = 500.
	object.at = {node.attribute("x").as_float(), mapHeight - node.attribute("y").as_float() - object.size.height};
	object.properties = readProperties(node);
	return object;
}

// The flag TURNED mirrors a tile at its diagonal from the upper left to the lower right. MIRRORED_X and MIRRORED_Y
// apply after that.
void applyTileFlags(Sprite &tile, uint32_t number)
{
	const bool isMirroredX = number & MIRRORED_X, isMirroredY = number & MIRRORED_Y;
	if(number & TURNED) {
		tile.setRotation(90);
		// Mirroring at the diagonal equals a quarter turn plus one mirroring, so the flags swap
		// axes and one is inverted. TURNED with MIRRORED_X is a plain quarter turn: both arguments
		// are false.
		tile.setMirrored(isMirroredY, !isMirroredX);
	} else {
		tile.setRotation(0);
		tile.setMirrored(isMirroredX, isMirroredY);
	}
}

std::vector<uint32_t> readTiles(pugi::xml_node data)
{
	std::vector<uint32_t> tiles;
	const bool isCommaSeparated = data.attribute("encoding").value() == std::string_view("csv");
	if(isCommaSeparated) {
		const std::string text = data.text().get();
		for(size_t i = 0; i < text.size(); i++) {
			const char *start = text.c_str() + i;
			char *end = nullptr;
			const unsigned long tile = std::strtoul(start, &end, 10);
			const bool isNumber = end != start;
			if(!isNumber)
				continue;
			tiles.push_back(tile);
			// In "12,0" the first number ends at index 2, and the loop's own step then moves on to
			// index 3.
			i = end - text.c_str(); // the comma
		}
	}
	for(pugi::xml_node tile : data.children("tile"))
		tiles.push_back(tile.attribute("gid").as_uint());
	return tiles;
}
}

std::string TileMap::Object::property(const std::string &key) const
{
	const auto found = properties.find(key);
	return found == properties.end() ? std::string() : found->second;
}

// Missing, empty or non-numeric text gives `otherwise`. Text after a leading number is ignored, so
// "12px" gives 12.
double TileMap::Object::numberProperty(const std::string &key, double otherwise) const
{
	const std::string value = property(key);
	char *end = nullptr;
	const double number = std::strtod(value.c_str(), &end);
	const bool isNumber = end != value.c_str();
	return isNumber ? number : otherwise;
}

const TileMap::Group *TileMap::findGroup(const std::string &name) const
{
	for(auto &group : groups)
		if(group.name == name)
			return &group;
	return nullptr;
}

// Expects a number without flags. Searching backwards needs sets with ascending first numbers: if
// they start at 1 and 101, number 50 has index -51 in the second set, then 49 in the first.
FramePtr TileMap::tileFrame(uint32_t number) const
{
	for(auto set = sets.rbegin(); set != sets.rend(); ++set) {
		const int index = static_cast<int>(number) - set->first;
		if(index < 0)
			continue;
		if(!set->picture || index >= set->count)
			return nullptr;

		// With 10 columns, index 49 is in column 9 of row 4.
		const int column = index % set->columns, row = index / set->columns;
		auto frame = std::make_shared<Frame>(*set->picture);
		frame->part = {set->tile.width * column, set->tile.height * row, set->tile.width, set->tile.height};
		frame->full = set->tile;
		return frame;
	}
	return nullptr;
}

std::vector<std::string> TileMap::layerNames() const
{
	std::vector<std::string> names;
	for(auto &layer : layers)
		names.push_back(layer.name);
	return names;
}

std::shared_ptr<Node> TileMap::createLayerNode(const std::string &name) const
{
	const auto layer = std::find_if(layers.begin(), layers.end(), [&](auto &layer) { return layer.name == name; });
	if(layer == layers.end())
		return nullptr;

	auto node = std::make_shared<Node>();
	node->setSize(size());
	const int columns = mapSize.width;
	std::map<uint32_t, FramePtr> knownFrames; // by tile number
	for(size_t i = 0; i < layer->tiles.size(); i++) {
		const uint32_t number = layer->tiles[i] & ~ALL_FLAGS;
		if(!number)
			continue;
		// Null frames are stored too, so an unknown number is looked up only once per call.
		if(!knownFrames.contains(number))
			knownFrames[number] = tileFrame(number);
		const FramePtr frame = knownFrames[number];
		if(!frame)
			continue;

		auto &sprite = node->addNew<Sprite>();
		sprite.setFrame(frame);
		// The centre of the tile's cell; i / columns must stay an integer division. With 20
		// columns, i = 45 is column 5 of row 2. Tiles of 32 units in a map 320 high then give x
		// 176 and y 240.
		sprite.setPosition((i % columns + 0.5f) * tileSize.width,
						   size().height - (i / columns + 0.5f) * tileSize.height);
		applyTileFlags(sprite, layer->tiles[i]);
	}
	return node;
}

std::shared_ptr<const TileMap> TileMaps::load(const std::string &file)
{
	const auto known = maps.find(file);
	if(known != maps.end())
		return known->second;
	const std::string path = the<Files>().findPath(file);
	pugi::xml_document document;
	if(path.empty() || !document.load_file(path.c_str()))
		return nullptr;

	constexpr int MAX_TILES = 4096; // in a row or column
	const pugi::xml_node root = document.child("map");
	const int columns = root.attribute("width").as_int(), rows = root.attribute("height").as_int();
	// Also rejects a file without a "map" element, whose sizes read as 0. createLayerNode divides
	// by the number of columns, so it must not be 0.
	if(std::min(columns, rows) < 1 || std::max(columns, rows) > MAX_TILES)
		return nullptr;

	auto map = std::make_shared<TileMap>();
	map->mapSize = {static_cast<float>(columns), static_cast<float>(rows)};
	map->tileSize = {root.attribute("tilewidth").as_float(), root.attribute("tileheight").as_float()};
	map->properties = readProperties(root);

	// "map/40010001.tmx" gives "map/". Without a slash, npos + 1 is 0 and the folder stays empty.
	const std::string folder = file.substr(0, file.rfind('/') + 1);
	for(pugi::xml_node element : root.children("tileset")) {
		auto &set = map->sets.emplace_back();
		set.first = std::max(1, element.attribute("firstgid").as_int());
		set.columns = std::max(1, element.attribute("columns").as_int(1));
		set.count = element.attribute("tilecount").as_int();
		set.tile = {element.attribute("tilewidth").as_float(), element.attribute("tileheight").as_float()};
		set.picture = the<Frames>().loadPicture(folder + element.child("image").attribute("source").value());
		if(set.picture)
			the<Textures>().preload(*set.picture);
	}
	for(pugi::xml_node element : root.children("layer"))
		map->layers.push_back({element.attribute("name").value(), readTiles(element.child("data"))});
	// Needs the sizes set above, since readObject flips y with the map's height.
	for(pugi::xml_node element : root.children("objectgroup")) {
		auto &group = map->groups.emplace_back();
		group.name = element.attribute("name").value();
		group.properties = readProperties(element);
		for(pugi::xml_node object : element.children("object"))
			group.objects.push_back(readObject(object, map->size().height));
	}

	maps[file] = map;
	return map;
}

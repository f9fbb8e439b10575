#include "engine/TileMap.h"
#include "engine/Files.h"
#include "engine/Runtime.h"
#include "engine/Sprite.h"
#include "engine/Textures.h"
#include <pugixml.hpp>

namespace {
constexpr int LARGEST = 4096; // maximum number of tiles in a row or column
// Flags in the highest bits of a tile's number.
constexpr uint32_t MIRRORED_X = 1u << 31, MIRRORED_Y = 1u << 30, TURNED = 1u << 29,
				   MARKS = MIRRORED_X | MIRRORED_Y | TURNED;

TileMap::Properties readProperties(pugi::xml_node node)
{
	TileMap::Properties all;
	for(pugi::xml_node it : node.child("properties").children("property"))
		all[it.attribute("name").value()] = it.attribute("value") ? it.attribute("value").value() : it.text().get();
	return all;
}

TileMap::Object readObject(pugi::xml_node node, float mapHeight)
{
	TileMap::Object object;
	object.name = node.attribute("name").value();
	object.size = {node.attribute("width").as_float(), node.attribute("height").as_float()};
	object.at = {node.attribute("x").as_float(), mapHeight - node.attribute("y").as_float() - object.size.height};
	object.properties = readProperties(node);
	return object;
}

// The flag TURNED mirrors a tile at its diagonal from the upper left to the lower right. MIRRORED_X and MIRRORED_Y
// apply after that.
void applyTileFlags(Sprite &tile, uint32_t number)
{
	const bool x = number & MIRRORED_X, y = number & MIRRORED_Y, turned = number & TURNED;
	tile.setRotation(turned ? 90 : 0);
	tile.setMirrored(turned ? y : x, turned ? !x : y);
}

std::vector<uint32_t> readTiles(pugi::xml_node data)
{
	std::vector<uint32_t> tiles;
	if(data.attribute("encoding").value() == std::string_view("csv")) {
		const std::string text = data.text().get();
		for(size_t i = 0; i < text.size(); i++) {
			char *end = nullptr;
			const unsigned long tile = std::strtoul(text.c_str() + i, &end, 10);
			if(end == text.c_str() + i)
				continue;
			tiles.push_back(tile);
			i = end - text.c_str();
		}
	}
	for(pugi::xml_node it : data.children("tile"))
		tiles.push_back(it.attribute("gid").as_uint());
	return tiles;
}
}

std::string TileMap::Object::property(const std::string &key) const
{
	const auto it = properties.find(key);
	return it == properties.end() ? std::string() : it->second;
}

double TileMap::Object::numberProperty(const std::string &key, double otherwise) const
{
	const std::string value = property(key);
	char *end = nullptr;
	const double number = std::strtod(value.c_str(), &end);
	return end == value.c_str() ? otherwise : number;
}

const TileMap::Group *TileMap::findGroup(const std::string &name) const
{
	const auto it = std::find_if(groups.begin(), groups.end(), [&](auto &group) { return group.name == name; });
	return it == groups.end() ? nullptr : &*it;
}

FramePtr TileMap::tileFrame(uint32_t number) const
{
	for(auto set = sets.rbegin(); set != sets.rend(); ++set) {
		const int place = static_cast<int>(number) - set->first;
		if(place < 0)
			continue;
		if(!set->picture || place >= set->count)
			return nullptr;
		auto frame = std::make_shared<Frame>(*set->picture);
		frame->part = {set->tile.width * (place % set->columns), set->tile.height * (place / set->columns),
					   set->tile.width, set->tile.height};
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
	const auto it = std::find_if(layers.begin(), layers.end(), [&](auto &layer) { return layer.name == name; });
	if(it == layers.end())
		return nullptr;
	auto node = std::make_shared<Node>();
	node->setSize(size());
	const int columns = mapSize.width;
	std::map<uint32_t, FramePtr> known;
	for(size_t i = 0; i < it->tiles.size(); i++) {
		const uint32_t number = it->tiles[i] & ~MARKS;
		if(!number)
			continue;
		if(!known.contains(number))
			known[number] = tileFrame(number);
		if(!known[number])
			continue;
		auto &sprite = node->addNew<Sprite>();
		sprite.setFrame(known[number]);
		sprite.setPosition((i % columns + 0.5f) * tileSize.width,
						   size().height - (i / columns + 0.5f) * tileSize.height);
		applyTileFlags(sprite, it->tiles[i]);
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
	const pugi::xml_node root = document.child("map");
	const int columns = root.attribute("width").as_int(), rows = root.attribute("height").as_int();
	if(std::min(columns, rows) < 1 || std::max(columns, rows) > LARGEST)
		return nullptr;
	auto map = std::make_shared<TileMap>();
	map->mapSize = {static_cast<float>(columns), static_cast<float>(rows)};
	map->tileSize = {root.attribute("tilewidth").as_float(), root.attribute("tileheight").as_float()};
	map->properties = readProperties(root);
	for(pugi::xml_node it : root.children("tileset")) {
		const std::string picture = it.child("image").attribute("source").value();
		map->sets.push_back({std::max(1, it.attribute("firstgid").as_int()),
							 std::max(1, it.attribute("columns").as_int(1)),
							 it.attribute("tilecount").as_int(),
							 {it.attribute("tilewidth").as_float(), it.attribute("tileheight").as_float()},
							 the<Frames>().loadPicture(file.substr(0, file.rfind('/') + 1) + picture)});
		if(map->sets.back().picture)
			the<Textures>().preload(*map->sets.back().picture);
	}
	for(pugi::xml_node it : root.children("layer"))
		map->layers.push_back({it.attribute("name").value(), readTiles(it.child("data"))});
	for(pugi::xml_node it : root.children("objectgroup")) {
		auto &group = map->groups.emplace_back(TileMap::Group{it.attribute("name").value(), readProperties(it), {}});
		for(pugi::xml_node object : it.children("object"))
			group.objects.push_back(readObject(object, map->size().height));
	}
	return maps[file] = map;
}

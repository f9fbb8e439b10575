/*
 * Builds the visible nodes of a tile map and hangs them into the layers of the game. `build`
 * replaces everything with the backgrounds and tile layers of a new map; `addProps` then adds
 * props and particles from the same map, and can be repeated. The layers own the nodes, while the
 * lists here hold weak pointers, so a node that has been destroyed elsewhere is simply skipped.
 * Backgrounds aren't in these lists: they are removed and hidden through their layers.
 */
#include "scene/map/Scenery.h"
#include "app/GameMgr.h"
#include "engine/Particles.h"
#include "engine/Sprite.h"
#include "engine/Theatre.h"
#include "scene/Game.h"
#include "scene/ObjMgr.h"
#include "scene/actors/SceneObj.h"
#include <utility>

namespace {
// The list is emptied before the first node is removed, so it holds no removed nodes at any time.
void removeAll(std::vector<std::weak_ptr<Node>> &nodes)
{
	for(auto &it : std::exchange(nodes, {}))
		if(const auto node = it.lock())
			node->remove();
}

void showAll(const std::vector<std::weak_ptr<Node>> &nodes, bool visible)
{
	for(auto &it : nodes)
		if(const auto node = it.lock())
			node->setVisible(visible);
}

Node *background(int number)
{
	return the<Game>().layer(LayerOrder::eBackgroundLayer + number);
}

// The factor by which a background is stretched if the window is wider than the background. Otherwise the background
// would end in the middle of the screen.
float calcStretch(const TileMap::Group &background)
{
	// The window's width in map units, to be comparable with the sizes in the map.
	const float window = the<Theatre>().visibleSize().width / the<GameMgr>().getSceneScaleFactor();
	float width = 0;
	for(auto &object : background.objects)
		width = std::max(width, object.at.x + object.size.width);
	// A window of 1200 units and a background of 1000 give 1201 / 1000 = 1.201; the extra unit
	// lets the background end just outside the window. A group without any width gives 1, which
	// avoids a division by zero.
	return width > 0 ? std::max(1.f, (window + 1) / width) : 1;
}
}

void Scenery::build(std::shared_ptr<const TileMap> newMap)
{
	// Has to come before the assignment, because `clear` also drops the map.
	clear();
	map = std::move(newMap);
	buildBackgrounds();

	Node *groundLayer = the<Game>().layer(LayerOrder::eMapLayer);
	Node *foregroundLayer = the<Game>().layer(LayerOrder::eForegroundLayer);
	if(!groundLayer || !foregroundLayer)
		return;
	for(const std::string &name : map->layerNames()) {
		const auto tiles = map->createLayerNode(name);
		if(name.starts_with("Foreground")) {
			foregroundLayer->add(tiles);
			foregrounds.push_back(tiles);
		} else {
			groundLayer->add(tiles);
			ground.push_back(tiles);
		}
	}
}

void Scenery::clear()
{
	for(int i = 1; i <= BACKGROUNDS; i++)
		if(Node *layer = background(i))
			layer->removeChildren();
	// `buildBackgrounds` takes the maximum of the old and new sizes, so sizes left from another
	// map would survive if they were larger.
	sizes = {};
	removeAll(ground);
	removeAll(foregrounds);
	removeAll(weather);
	clearProps();
	map = nullptr;
}

Size Scenery::getBgSize(int number) const
{
	return number >= 1 && number <= BACKGROUNDS ? sizes[number - 1] : Size{};
}

std::vector<std::shared_ptr<Node>> Scenery::createPictures(const TileMap &map, int number)
{
	std::vector<std::shared_ptr<Node>> pictures;
	// The map must have this group; callers check it first.
	const auto &group = *map.findGroup("bg" + std::to_string(number));
	const float stretch = calcStretch(group);
	for(auto &object : group.objects) {
		auto picture = std::make_shared<Sprite>("map/" + object.name + ".png");
		const Size pictureSize = picture->size();
		// Such a picture would cause a division by zero in the scale below.
		if(pictureSize.width <= 0 || pictureSize.height <= 0)
			continue;
		picture->setAnchor({0, 0});
		// Stretches only the width. The x below is stretched too, so that neighbours still touch:
		// with a factor of 1.2, a picture from 500 to 1000 covers 600 to 1200.
		picture->setScale(stretch * object.size.width / pictureSize.width, object.size.height / pictureSize.height);
		picture->setMirrored(object.properties.contains("flipX"), false);
		picture->setPosition(stretch * object.at.x, object.at.y);
		pictures.push_back(std::move(picture));
	}
	return pictures;
}

// Stops at the first background that the map lacks.
void Scenery::buildBackgrounds()
{
	for(int i = 1; i <= BACKGROUNDS; i++) {
		const auto *group = map->findGroup("bg" + std::to_string(i));
		if(!group)
			return;

		Size &size = sizes[i - 1];
		for(auto &object : group->objects) {
			size.width = std::max(size.width, object.at.x + object.size.width);
			size.height = std::max(size.height, object.size.height);
		}
		// Stores the width as shown, since the scrolling speed of a background is derived from it.
		size.width *= calcStretch(*group);

		if(Node *layer = background(i))
			for(auto &picture : createPictures(*map, i))
				layer->add(std::move(picture));
	}
}

// ---------------------------------------------------------------- props and weather

Node *Scenery::findLayerFor(const TileMap::Object &object) const
{
	const std::string layer = object.property("layer");
	const int id = object.numberProperty("id");
	// A `layer` of "bg" with an `id` of 2 means background 2, provided that the map has a group
	// "bg2". Otherwise the object goes to the foreground for "fg", and among the fighters for
	// anything else.
	if(id > 0 && map->findGroup(layer + object.property("id")))
		return background(id);
	return the<Game>().layer(layer == "fg" ? LayerOrder::eForegroundLayer : LayerOrder::eObjLayer);
}

void Scenery::addProps()
{
	// Old props and weather go first, so repeated calls don't pile them up. This happens even if
	// there is no map.
	clearProps();
	removeAll(weather);
	if(!map)
		return;
	if(const auto *group = map->findGroup("objs"))
		for(auto &object : group->objects)
			addProp(object);
	if(const auto *group = map->findGroup("particles"))
		for(auto &object : group->objects)
			addParticles(object);
}

void Scenery::addProp(const TileMap::Object &object)
{
	Node *layer = findLayerFor(object);
	if(!layer)
		return;
	const auto prop = the<ObjMgr>().create(ObjType::eSceneObj, std::atoi(object.name.c_str()));
	prop->setPosition(object.at);
	if(object.properties.contains("flipX"))
		prop->reverseOrient();

	// Among the fighters, objects farther down on the screen are in front.
	const bool isAmongFighters = layer == the<Game>().layer(LayerOrder::eObjLayer);
	// A prop at y 100 gets depth -100 and so covers one at y 200, whose depth is -200.
	layer->add(prop, isAmongFighters ? -prop->position().y : 0);
	props.push_back(prop);
}

void Scenery::addParticles(const TileMap::Object &object)
{
	Node *layer = findLayerFor(object);
	if(!layer)
		return;
	const auto particles = Particles::load("particles/" + object.name + ".plist");
	if(!particles)
		return;
	particles->setPosition(object.at);
	layer->add(particles);
	weather.push_back(particles);
}

void Scenery::clearProps()
{
	removeAll(props);
}

void Scenery::setQuality(SceneQuality::Value level)
{
	if(level < SceneQuality::eHigh || level > SceneQuality::eLow)
		return;
	// Foregrounds, props and weather are shown only at the highest quality. The change reaches the
	// nodes that exist now, not those added later.
	for(auto *nodes : {&foregrounds, &props, &weather})
		showAll(*nodes, level == SceneQuality::eHigh);
	// The lowest quality also hides backgrounds 2 and up. Background 1 and the ground stay, so the
	// screen is never left empty by this setting.
	for(int i = 2; i <= BACKGROUNDS; i++)
		if(Node *layer = background(i))
			layer->setVisible(level != SceneQuality::eLow);
}

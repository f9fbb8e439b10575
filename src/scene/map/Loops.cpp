/*
 * Reads the loops of a scene from the object groups of its map, and builds a layer for each one
 * whose short map can be loaded. Objects in the group "area" with a positive number as their name
 * become loops, completed from "loopArea<id>" and "loopStartPoint". The settings stay until clear,
 * while a layer leaves the table when it is handed out.
 */
#include "scene/map/Loops.h"
#include "core/Log.h"
#include "scene/map/LoopMapLayer.h"
#include <algorithm>

namespace {
constexpr int MAX_LAPS = 1000;

const TileMap::Object *findObject(const TileMap::Group &group, const std::string &name)
{
	const auto it = std::find_if(group.objects.begin(), group.objects.end(), [&](auto &it) { return it.name == name; });
	// The pointer leads into the group, so it must not outlive the map.
	return it == group.objects.end() ? nullptr : &*it;
}

std::optional<Rect> findRect(const TileMap::Group &group, const std::string &name)
{
	const TileMap::Object *object = findObject(group, name);
	if(!object)
		return {};
	return Rect{object->at.x, object->at.y, object->size.width, object->size.height};
}
}

void Loops::read(const TileMap &map, const Scenery &scenery)
{
	clear();
	const auto *areas = map.findGroup("area");
	if(!areas)
		return;
	for(auto &object : areas->objects) {
		const int id = std::atoi(object.name.c_str());
		if(id <= 0)
			continue; // an area without a loop

		Loop &loop = loops[id];
		loop.map = id;
		loop.endless = object.numberProperty("loopType") == 1;
		// At least one lap, since LoopRun divides by this number for the percentage.
		loop.laps = std::clamp(int(object.numberProperty("loopCount", 1)), 1, MAX_LAPS);
		// The fallback is the speed already in the entry: 900 for a new loop, or the earlier value
		// if two areas name the same one.
		loop.speed = object.numberProperty("loopSpeed", loop.speed);
		// Has to come before the layer is created, because the layer keeps its own copy of the
		// loop.
		readAreasAndStartPoint(map, loop);

		const auto lap = the<TileMaps>().load("map/" + object.name + ".tmx");
		// A copy of width 0 could never contain the right screen edge, so no lap would be counted.
		// Without a layer, LoopView ends the loop instead of running it.
		if(lap && lap->size().width > 0)
			layers[id] = std::make_shared<LoopMapLayer>(loop, lap, map, scenery);
	}
}

void Loops::readAreasAndStartPoint(const TileMap &map, Loop &loop)
{
	const std::string name = std::to_string(loop.map);
	if(const auto *group = map.findGroup("loopArea" + name)) {
		loop.monsterArea = findRect(*group, "mon");
		if(!loop.monsterArea)
			ccwarn("no loop mon area for %s", name);
		loop.roleArea = findRect(*group, "role");
		if(!loop.roleArea)
			ccwarn("no loop role area for %s", name);
	}
	if(const auto *group = map.findGroup("loopStartPoint")) {
		if(const auto *point = findObject(*group, name))
			loop.startPoint = point->at;
		else
			ccwarn("no loop start point for %s", name);
	}
}

void Loops::clear()
{
	loops.clear();
	layers.clear();
}

Loop Loops::get(int loopId) const
{
	const auto loop = loops.find(loopId);
	return loop == loops.end() ? Loop() : loop->second;
}

std::shared_ptr<LoopMapLayer> Loops::getLoopMapLayer(int loopId)
{
	// An unknown id and a layer already taken both give an empty handle here.
	const auto layer = layers.extract(loopId);
	return layer ? layer.mapped() : nullptr;
}

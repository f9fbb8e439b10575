#include "scene/map/Areas.h"
#include "battle/BattleAuthority.h"
#include "battle/fighter/Obj.h"
#include "engine/TileMap.h"
#include "scene/Scene.h"
#include <algorithm>
#include <cstdlib>

namespace {
Area readArea(const TileMap::Object &object)
{
	Area area{.bounds = {object.at.x, object.at.y, object.size.width, object.size.height}};
	area.loopMap = std::atoi(object.name.c_str()); // a name that is no number means an area without a loop
	area.waves = std::max(1, int(object.numberProperty("waves", 1)));
	area.oneForAll = object.numberProperty("oneForAll");
	area.bossAlert = object.property("showBossAlert");
	if(object.properties.contains("emptyArea")) // without it, the area has a fight; 0 is a valid distance
		area.emptyArea = object.numberProperty("emptyArea");
	area.monWaveTimer = object.numberProperty("monWaveTimer");
	area.passTime = object.numberProperty("passTime");
	return area;
}
}

void Areas::read(const TileMap &map)
{
	areas.clear();
	current.reset();
	hold = Hold::area;
	mapWidth = map.size().width;
	if(const auto *group = map.findGroup("area"))
		for(auto &object : group->objects)
			areas.push_back(readArea(object));
	std::stable_sort(areas.begin(), areas.end(), [](auto &a, auto &b) { return a.bounds.x < b.bounds.x; });
}

const Area *Areas::find(const std::optional<Rect> &bounds) const
{
	const auto it = std::find_if(areas.begin(), areas.end(), [&](auto &area) { return area.bounds == bounds; });
	return it == areas.end() ? nullptr : &*it;
}

const Area *Areas::findAt(Vec2 point) const
{
	const auto it = std::find_if(areas.begin(), areas.end(), [&](auto &area) {
		return area.bounds.x <= point.x && point.x <= area.bounds.right();
	});
	return it == areas.end() ? nullptr : &*it;
}

const Area *Areas::findNext() const
{
	const auto it =
		std::find_if(areas.begin(), areas.end(), [&](auto &area) { return current && area.bounds.x > current->x; });
	return it == areas.end() ? nullptr : &*it;
}

// Areas lie side by side, so the left edge is enough to find the current one.
int Areas::getCurrentNumber() const
{
	for(size_t i = 0; i < areas.size(); i++)
		if(current && areas[i].bounds.x == current->x)
			return i + 1;
	return 0;
}

Rect Areas::getAllowedBounds(const Obj &obj) const
{
	const Rect area = obj.subArea ? *obj.subArea : *current; // keepInside() has checked that one of them is set
	if(hold == Hold::area || !obj.scene())
		return area;

	// Another player's hero may be in a part of the area that this client doesn't show. That player's own client keeps
	// the hero on its screen.
	const bool isHeroOfOtherPlayer = obj.getType() == ObjType::eRole && !obj.scene()->authority->isBattleDecidedHere();
	const Rect &visibleRect = isHeroOfOtherPlayer ? area : obj.scene()->visibleRect;
	const float left = std::max(visibleRect.x, area.x);

	// On the way to the next area, the map is open to the right. This includes objects with a subArea, since the
	// obstacle at its edge may still stand when the area has been cleared.
	float right = mapWidth;
	if(hold == Hold::afterLoop)
		right = std::min(area.right(), visibleRect.right());
	return {left, area.y, std::max(0.0f, right - left), area.height};
}

bool Areas::keepInside(Obj &obj) const
{
	if(!current && !obj.subArea)
		return false;
	const Rect area = getAllowedBounds(obj);
	const Vec2 position = obj.position();
	if(area.contains(position))
		return false;

	// An object is only moved if its position is outside of the area. It is moved until its whole body is inside. If
	// the area is too narrow for that, its right edge decides.
	const float margin = obj.getBodyWidthHalf();
	const float x = std::min(std::max(area.x + margin, position.x), area.right() - margin);
	const float y = std::clamp(position.y, area.y, area.top());
	obj.setPosition(x, y);
	return true;
}

/*
 * Keeps obstacles sorted by x and cuts an area into the strips between them. splitArea() walks
 * from left to right and relies on the order that add() restores after each insertion.
 */
#include "scene/map/Blockers.h"
#include "battle/fighter/Obj.h"
#include <algorithm>

void Blockers::add(const Obj &obstacle, float x)
{
	standing.push_back({x, obstacle.beAtkRect.width / 2, obstacle.getInstID()});
	std::stable_sort(standing.begin(), standing.end(), [](auto &a, auto &b) { return a.x < b.x; });
}

bool Blockers::remove(ObjId id)
{
	return std::erase_if(standing, [&](auto &barrier) { return barrier.id == id; }) > 0;
}

std::vector<Rect> Blockers::splitArea(const std::optional<Rect> &area) const
{
	std::vector<Rect> parts;
	if(!area)
		return parts;
	float from = area->x;
	for(auto &barrier : standing) {
		if(barrier.x < area->x || barrier.x > area->right())
			continue; // this obstacle is in another area
		// In an area from 0 to 100, an obstacle at 40 with half width 5 gives the parts 0 to 35
		// and 45 to 100.
		const float gap = barrier.x - barrier.halfWidth - from;
		if(gap > 0)
			parts.push_back({from, area->y, gap, area->height});
		from = barrier.x + barrier.halfWidth;
	}
	if(!parts.empty() && from < area->right())
		parts.push_back({from, area->y, area->right() - from, area->height});
	return parts;
}

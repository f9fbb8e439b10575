#include "scene/TownNames.h"
#include "battle/show/NamePlate.h"
#include "scene/Scene.h"
#include "scene/actors/NPC.h"

namespace {
// How far a name may move up. This is enough to pass one other name with its title. If there is a sign in the way, the
// name may also pass the sign.
constexpr float MAX_NAME_OFFSET = 75;
constexpr float SIGN_HEIGHT = 70; // of the sign above an NPC with a task

// The order in which names get their places. The names of NPCs never move. Then comes the player's hero, then the other
// players.
int getNameRank(const Obj &obj)
{
	switch(obj.getType()) {
	case ObjType::eMainRole: return 1;
	case ObjType::eRole: return 2;
	default: return 0;
	}
}

bool isNamePlacedBefore(const Obj *a, const Obj *b)
{
	const int rankA = getNameRank(*a), rankB = getNameRank(*b);
	if(rankA != rankB)
		return rankA < rankB;
	return a->position().y < b->position().y; // characters in front come before those behind them
}

bool hasSign(const Obj &obj)
{
	const auto *npc = dynamic_cast<const NPC *>(&obj);
	return npc && npc->getCurTask();
}

// The usual place of the name, and of the sign above it.
Rect getNameRect(Obj &obj)
{
	const NamePlate &plate = obj.nameNode();
	Size size = plate.totalSize();
	if(hasSign(obj))
		size.height += SIGN_HEIGHT;
	return {obj.position().x - size.width / 2, obj.position().y + plate.position().y * obj.scaleY(), size.width,
			size.height};
}

struct PlacedName {
	Rect rect;
	float usualY; // where the name would be if there were no other names
	float signHeight; // of the sign above the character, 0 for none
};

// Moves a name up until it overlaps no other. Returns false if it would have to move too far.
bool moveNameToFreePlace(Rect &name, const std::vector<PlacedName> &placedNames)
{
	const auto isInTheWay = [&](const PlacedName &placed) { return placed.rect.intersects(name); };
	float maxY = name.y + MAX_NAME_OFFSET;
	while(name.y <= maxY) {
		const auto obstacle = std::find_if(placedNames.begin(), placedNames.end(), isInTheWay);
		if(obstacle == placedNames.end())
			return true;
		name.y = obstacle->rect.top() + 1;
		// If the other name starts higher, like a rider's, the limit is relative to that name.
		maxY = std::max(maxY, obstacle->usualY + MAX_NAME_OFFSET) + obstacle->signHeight;
	}
	return false;
}
}

void separateOverlappingNames(const Scene &scene)
{
	auto people = scene.getObjs();
	std::erase_if(people, [](Obj *it) { return !it->visible() || it->getName().empty(); });
	std::stable_sort(people.begin(), people.end(), isNamePlacedBefore);

	std::vector<PlacedName> placedNames;
	for(Obj *person : people) {
		Rect name = getNameRect(*person);
		const float usualY = name.y;
		const bool fits = moveNameToFreePlace(name, placedNames);
		person->nameNode().setOffsetAndVisibility(fits ? name.y - usualY : 0, fits);
		if(fits)
			placedNames.push_back({name, usualY, hasSign(*person) ? SIGN_HEIGHT : 0});
	}
}

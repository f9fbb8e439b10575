#include "scene/TownNames.h"
#include "battle/show/NamePlate.h"
#include "scene/Scene.h"
#include "scene/actors/NPC.h"

namespace {
constexpr float HIGHEST = 60; // over its own place
constexpr float SIGN = 70; // above who has a task to give

// Who lives here keeps his place, then comes the player himself, then who stands in front.
bool comesFirst(const Obj *a, const Obj *b)
{
	const auto rank = [](const Obj *it) {
		const auto type = it->getType();
		return std::make_pair(type == ObjType::eRole ? 2 : type == ObjType::eMainRole, it->position().y);
	};
	return rank(a) < rank(b);
}

Rect placeOf(Obj &obj)
{
	const NamePlate &plate = obj.nameNode();
	Size size = plate.extent();
	if(const auto *npc = dynamic_cast<const NPC *>(&obj); npc && npc->getCurTask())
		size.height += SIGN;
	return {obj.position().x - size.width / 2, obj.position().y + plate.position().y * obj.scaleY(), size.width,
			size.height};
}
}

void partNames(const Scene &scene)
{
	auto people = scene.getObjs();
	std::erase_if(people, [](Obj *it) { return !it->visible() || it->getName().empty(); });
	std::stable_sort(people.begin(), people.end(), comesFirst);
	std::vector<Rect> taken;
	for(Obj *it : people) {
		Rect place = placeOf(*it);
		const float usual = place.y;
		for(size_t i = 0; i < taken.size() && place.y - usual <= HIGHEST; i++)
			if(taken[i].intersects(place)) {
				place.y = taken[i].top() + 1;
				i = -1; // there may stand another one
			}
		const bool fits = place.y - usual <= HIGHEST;
		it->nameNode().lift(fits ? place.y - usual : 0, fits);
		if(fits)
			taken.push_back(place);
	}
}

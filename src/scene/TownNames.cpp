#include "scene/TownNames.h"
#include "battle/show/NamePlate.h"
#include "scene/Scene.h"
#include "scene/actors/NPC.h"

namespace {
// How far a name may move up. This is enough to pass one other name with its title. If there is a sign in the way, the
// name may also pass the sign.
constexpr float HIGHEST = 75;
constexpr float SIGN = 70; // height of the sign above an NPC with a task

// The order in which names get their places. The names of NPCs never move. Then comes the player's hero, then the other
// players. Characters in front come before those behind them.
bool comesFirst(const Obj *a, const Obj *b)
{
	const auto rank = [](const Obj *it) {
		const auto type = it->getType();
		return std::make_pair(type == ObjType::eRole ? 2 : type == ObjType::eMainRole, it->position().y);
	};
	return rank(a) < rank(b);
}

bool bearsSign(const Obj &obj)
{
	const auto *npc = dynamic_cast<const NPC *>(&obj);
	return npc && npc->getCurTask();
}

Rect placeOf(Obj &obj)
{
	const NamePlate &plate = obj.nameNode();
	Size size = plate.totalSize();
	if(bearsSign(obj))
		size.height += SIGN;
	return {obj.position().x - size.width / 2, obj.position().y + plate.position().y * obj.scaleY(), size.width,
			size.height};
}
}

void separateOverlappingNames(const Scene &scene)
{
	auto people = scene.getObjs();
	std::erase_if(people, [](Obj *it) { return !it->visible() || it->getName().empty(); });
	std::stable_sort(people.begin(), people.end(), comesFirst);
	struct Taken {
		Rect place;
		// usual: y of the name if there were no other names. sign: height of the sign above the character, 0 for none.
		float usual, sign;
	};
	std::vector<Taken> taken;
	for(Obj *it : people) {
		Rect place = placeOf(*it);
		const float usual = place.y;
		float highest = usual + HIGHEST;
		for(size_t i = 0; i < taken.size() && place.y <= highest; i++)
			if(auto &other = taken[i]; other.place.intersects(place)) {
				place.y = other.place.top() + 1;
				// If the other name starts higher, like a rider's, the limit is relative to that name.
				highest = std::max(highest, other.usual + HIGHEST) + other.sign;
				i = -1; // check the new place against all names again
			}
		const bool fits = place.y <= highest;
		it->nameNode().setOffsetAndVisibility(fits ? place.y - usual : 0, fits);
		if(fits)
			taken.push_back({place, usual, bearsSign(*it) ? SIGN : 0});
	}
}

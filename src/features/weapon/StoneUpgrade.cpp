/*
 * Computes what a stone becomes by swallowing others, without touching the stones in the storage.
 * The result is kept equal to the stone plus the experience of the marked stones: mark adds to it,
 * unmarkAll goes back to the plain stone, and setStone adds everything up again. mark checks
 * nothing itself, so callers ask canMark first.
 */
#include "features/weapon/StoneUpgrade.h"
#include "features/weapon/WeaponStones.h"

std::vector<ObjId> StoneUpgrade::getMarkedIds() const
{
	std::vector<ObjId> ids;
	for(auto &markedStone : markedStones)
		ids.push_back(markedStone.id);
	return ids;
}

bool StoneUpgrade::isMarked(ObjId id) const
{
	return std::ranges::find(markedStones, id, &Stone::id) != markedStones.end();
}

bool StoneUpgrade::canSwallow(const Stone &other) const
{
	return !other.is_locked && other.id != stone.id;
}

bool StoneUpgrade::canMark(const Stone &other) const
{
	// The limit is checked on the result, so the stones already marked count towards it.
	return canSwallow(other) && !isMarked(other.id) && !is_stone_reach_limit(result);
}

void StoneUpgrade::mark(const Stone &other)
{
	markedStones.push_back(other);
	result = add_stone_exp(result, get_stone_swallowed_add_exp(other));
}

void StoneUpgrade::unmarkAll()
{
	markedStones.clear();
	result = stone;
}

void StoneUpgrade::setStone(const Stone &newStone)
{
	stone = result = newStone;
	for(auto &markedStone : markedStones)
		result = add_stone_exp(result, get_stone_swallowed_add_exp(markedStone));
}

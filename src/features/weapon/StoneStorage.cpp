/*
 * Keeps two maps of stones by id and moves entries between them. A move goes through moveStone,
 * which returns a pointer to the entry at its new place, so that the caller can then set the cell
 * that counts there. An id that isn't found changes nothing.
 */
#include "features/weapon/StoneStorage.h"

namespace {
WeaponStones sortById(const std::vector<DATA_WEAPON_STONE> &stoneList)
{
	WeaponStones stones;
	// If an id occurs twice, the later stone overwrites the earlier one.
	for(auto &stone : stoneList)
		stones[stone.id] = stone;
	return stones;
}

// Returns the moved stone, or null if `from` doesn't have it.
DATA_WEAPON_STONE *moveStone(WeaponStones &from, WeaponStones &to, ObjId id)
{
	auto stone = from.extract(id);
	return stone ? &to.insert_or_assign(id, stone.mapped()).first->second : nullptr;
}
}

void StoneStorage::setBag(const std::vector<Stone> &stones)
{
	bag = sortById(stones);
}

void StoneStorage::setLoaded(const std::vector<Stone> &stones)
{
	loaded = sortById(stones);
}

const DATA_WEAPON_STONE *StoneStorage::find(ObjId id) const
{
	for(auto *stones : {&bag, &loaded})
		if(const auto it = stones->find(id); it != stones->end())
			return &it->second;
	return nullptr;
}

const DATA_WEAPON_STONE *StoneStorage::findInSlot(int slot) const
{
	// The map's key is the id, so a search by cell has to go through the stones.
	const auto it = std::ranges::find_if(loaded, [&](auto &entry) { return entry.second.cell == slot; });
	return it == loaded.end() ? nullptr : &it->second;
}

// The replaced stone moves into the cell of the bag that becomes free.
void StoneStorage::insertIntoWeapon(ObjId id, int slot, ObjId replacedId)
{
	Stone *newStone = moveStone(bag, loaded, id);
	if(!newStone)
		return;
	// Must be read before the next line overwrites it. If stone 7 goes from cell 12 of the bag
	// into slot 3 and replaces stone 9, stone 7 gets cell 3 and stone 9 gets cell 12.
	const int16_t freeCell = newStone->cell;
	newStone->cell = slot;
	if(Stone *replacedStone = moveStone(loaded, bag, replacedId))
		replacedStone->cell = freeCell;
}

void StoneStorage::moveToBag(ObjId id, int cell)
{
	if(Stone *stone = moveStone(loaded, bag, id))
		stone->cell = cell;
}

void StoneStorage::setLocked(ObjId id, bool isLocked)
{
	const auto it = bag.find(id);
	if(it != bag.end())
		it->second.is_locked = isLocked;
}

void StoneStorage::update(const Stone &stone)
{
	for(auto *stones : {&bag, &loaded})
		if(const auto it = stones->find(stone.id); it != stones->end())
			it->second = stone;
}

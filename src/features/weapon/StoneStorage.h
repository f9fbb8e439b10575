#pragma once
#include "features/weapon/WeaponStones.h"

// The player's weapon stones. Each stone is either in the bag or in the weapon. Its `cell` is its place there.
class StoneStorage {
public:
	using Stone = DATA_WEAPON_STONE;

	const WeaponStones &getBag() const { return bag; }
	const WeaponStones &getLoaded() const { return loaded; }
	const Stone *find(ObjId id) const; // null if the player has no such stone
	const Stone *findInSlot(int slot) const;

	void setBag(const std::vector<Stone> &stones);
	void setLoaded(const std::vector<Stone> &stones);
	void addToBag(const Stone &stone) { bag[stone.id] = stone; }
	void eraseFromBag(ObjId id) { bag.erase(id); }

	void insertIntoWeapon(ObjId id, int slot, ObjId replacedId); // `replacedId`: the stone that was in this slot, or 0
	void moveToBag(ObjId id, int cell);
	void setLocked(ObjId id, bool isLocked); // does nothing if the stone isn't in the bag
	void update(const Stone &stone); // does nothing if the player has no such stone

private:
	WeaponStones bag, loaded;
};

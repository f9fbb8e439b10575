#pragma once
#include "net/messages/pt_15.h"

// The upgrade of a weapon stone, before it is saved: the player marks other stones, which the stone will swallow.
class StoneUpgrade {
public:
	using Stone = DATA_WEAPON_STONE;
	explicit StoneUpgrade(const Stone &stone) : stone(stone), result(stone) {}

	const Stone &getResult() const { return result; } // the stone as it will be after swallowing all marked stones
	std::vector<ObjId> getMarkedIds() const; // in the order in which they were marked
	bool isMarked(ObjId id) const;
	bool canSwallow(const Stone &other) const; // locked stones are protected
	bool canMark(const Stone &other) const;

	void mark(const Stone &other);
	void unmarkAll();
	void setStone(const Stone &newStone); // upgrades another stone with the same marked stones

private:
	Stone stone; // as it is now
	Stone result;
	std::vector<Stone> markedStones;
};

#pragma once
#include <map>

struct SacredWeaponRow;

// Spirits that came into the bag. They wake or raise a sacred weapon or a general.
struct SpiritArrival {
	enum Type { SACRED = 1, GENERAL = 2 };
	int goods_id = 0;
	int num = 0; // so many came; less than 0 when they were spent
	Type type = SACRED;
};

bool isSpirit(int goodsId);
const SacredWeaponRow *weaponOfSpirit(int goodsId); // null for none
const SacredWeaponRow *weaponOfGoods(int goodsId); // the weapon that lies in the bag as these goods

// Remembers what came until the player can be told, and tells him when he can do something with it.
class SpiritArrivals {
public:
	void note(int goodsId, int gained);

	const std::map<int, SpiritArrival> &all() const { return arrivals; } // by goods id

private:
	void tell();

	std::map<int, SpiritArrival> arrivals;
	int first = 0; // the one that came to town while no other waited
	bool told = false; // all of them
};

#pragma once
#include <map>

struct SacredWeaponRow;

// New spirits in the bag. They activate or upgrade a sacred weapon or a general.
struct SpiritArrival {
	enum Type { SACRED = 1, GENERAL = 2 };
	int goods_id = 0;
	int num = 0; // number of new spirits; negative if they were spent
	Type type = SACRED;
};

bool isSpirit(int goodsId);
const SacredWeaponRow *findWeaponBySpirit(int spiritId); // null if there is none
const SacredWeaponRow *findWeaponByGoods(int goodsId); // the weapon that these goods contain

// Collects new spirits until the player can be told, and announces those that he can use now.
class SpiritArrivals {
public:
	void addArrival(int goodsId, int countChange);

	const std::map<int, SpiritArrival> &getArrivals() const { return arrivals; } // by goods id

private:
	void announceArrivals();

	std::map<int, SpiritArrival> arrivals;
	int firstGoodsId = 0; // goods id of the first arrival, if it could be announced in town at once; else 0
	bool isHandled = false; // all arrivals were handled; the next one starts a new list
};

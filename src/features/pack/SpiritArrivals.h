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

// Collects new spirits until the player is free in town. Then it announces one kind, if the player can use it now. If
// several kinds have arrived, this is the first, and only if it came while the player was free in town. So nothing is
// announced after a fight that has brought several kinds.
class SpiritArrivals {
public:
	void addArrival(int goodsId, int countChange);

	const std::map<int, SpiritArrival> &getArrivals() const { return arrivals; } // by goods id

private:
	void announceArrivals();
	const SpiritArrival *chooseArrival() const; // null if none is to be announced

	std::map<int, SpiritArrival> arrivals;
	int firstKindInTown = 0; // goods id of the first kind, if the player was free in town when it came; else 0
	// The next arrival starts a new list. The handled ones are kept until then, because `Turns` repeats an announcement
	// that the player hasn't seen.
	bool isHandled = false;
};

#pragma once
#include "battle/fighter/Obj.h"
#include "features/dungeon/PickUp.h"

// A reward that lies on the battlefield. It neither falls nor goes yet.
class DropItem : public Obj {
public:
	static std::shared_ptr<DropItem> create(const PickUp &reward) { return std::make_shared<DropItem>(reward); }
	explicit DropItem(const PickUp &reward) : Obj(0, ObjType::eDropItem), reward(reward) {}

	const PickUp &getRewardItem() const { return reward; }
	bool isAutoCollectable() const { return true; } // the hero need not bend down for it
	bool getCollected() const { return collected; }
	void beCollected()
	{
		collected = true;
		removeSelf();
	}

private:
	const PickUp reward;
	bool collected = false;
};

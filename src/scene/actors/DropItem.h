#pragma once
#include "battle/fighter/Obj.h"
#include "core/Event.h"
#include "features/dungeon/PickUp.h"

class DropItem;
struct DropRow;

inline constexpr EventName<DropItem &> ON_CHILDREN_DROP_ITEM{"ON_CHILDREN_DROP_ITEM"}; // the item was collected

// A reward that lies on the battlefield until the hero walks over it. After a while it flies to the hero by itself.
// Weapons and skill launchers have to be picked up with the attack button, and vanish after a while.
class DropItem : public Obj {
public:
	static std::shared_ptr<DropItem> create(const PickUp &reward); // also starts loading the item's body
	// Drops an item where its owner stands. With a `guideId`, an arrow points new players to it.
	static void dropFrom(const Obj &owner, const DropRow &drop, Vec2 offset = {}, int guideId = 0);

	struct Kind {
		int resId = 44;
		double duration = 0; // seconds on the ground; 0: no limit
		int collectResId = 0; // effect that replaces the item when it is collected; 0: the item flies to the hero
	};
	DropItem(const PickUp &reward, const Kind &kind);

	const PickUp &getRewardItem() const { return reward; }
	void setAmount(int amount) { reward.num = amount; } // the amount may depend on the hero who collects the item
	bool isAutoCollectable() const;
	bool getCollected() const { return collected; }
	void beCollected(); // call when the player's hero has collected the item; further calls are ignored
	void onTaken(); // call when the server says that somebody has taken the item
	void step(double dt) override;

protected:
	void initAfterResLoaded() override;
	std::shared_ptr<Node> makeShadow() const override;

private:
	void fall(double dt);
	void offerPickUpIfHeroNear();
	void expire();
	void showGoodsIcon();

	PickUp reward;
	Kind kind;
	double secondsOnGround = 0, speed = 0; // speed of the fall in units a second
	const float fallDirection; // 1: falls to the right; -1: to the left
	bool collected = false;
	Subscription victorySubscription;
};

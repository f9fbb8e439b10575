#pragma once
#include "battle/fighter/Obj.h"
#include "core/Event.h"
#include "features/dungeon/PickUp.h"

class DropItem;
struct DropRow;

inline constexpr EventName<DropItem &> ON_CHILDREN_DROP_ITEM{"ON_CHILDREN_DROP_ITEM"}; // it was collected

// A reward that lies on the battlefield until the hero stands on it. What he doesn't take in time comes to him by
// itself, but for weapons and launchers: for those he has to bend down, or they vanish.
class DropItem : public Obj {
public:
	static std::shared_ptr<DropItem> create(const PickUp &reward); // it loads
	// Somebody loses it where he stands. A new player is shown it by a guide, if one is given.
	static void leaveBehind(const Obj &loser, const DropRow &drop, Vec2 aside = {}, int guideId = 0);

	struct Kind {
		int resId = 44;
		double duration = 0; // seconds on the ground; 0 for ever
		int collectResId = 0; // the effect of collecting it on the spot; 0: it flies to the hero
	};
	DropItem(const PickUp &reward, const Kind &kind);

	const PickUp &getRewardItem() const { return reward; }
	void setNum(int to) { reward.num = to; } // of what fills him up, once it is known who takes it
	bool isAutoCollectable() const;
	bool getCollected() const { return collected; }
	void beCollected(); // it comes to the hero, who is told; only once
	void beTaken(); // by whomever the server names
	void step(double dt) override;

protected:
	void initAfterResLoaded() override;
	std::shared_ptr<Node> makeShadow() const override;

private:
	void fall(double dt);
	void checkReach();
	void expire();
	void dress();

	PickUp reward;
	Kind kind;
	double lies = 0, speed = 0; // seconds on the ground; units a second downwards
	const float slides; // to the right while it falls, or to the left: -1
	bool collected = false;
	Subscription passed;
};

#pragma once
#include <utility>

class Player;

// Registers what happens when the player uses certain goods from the bag. The function is called once for each item
// until it returns false; the remaining items stay in the bag.
//
//	const GoodsUse card(90450001, [](Player &player) { return ...; });
class GoodsUse {
public:
	using Action = bool (*)(Player &player);
	GoodsUse(int goodsId, Action action) : goodsId(goodsId), action(action), next(std::exchange(first, this)) {}

	static Action actionFor(int goodsId) // null if nothing is registered for these goods
	{
		for(const GoodsUse *use = first; use; use = use->next)
			if(use->goodsId == goodsId)
				return use->action;
		return nullptr;
	}

private:
	const int goodsId;
	const Action action;
	const GoodsUse *next;
	static inline const GoodsUse *first = nullptr;
};

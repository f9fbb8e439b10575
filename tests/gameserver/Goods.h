#pragma once
#include <utility>

class Player;

// Registers what happens when the player uses certain goods from the bag. The function is called once for each item
// until it returns false; the remaining items stay in the bag.
//
//	const GoodsUse card(90450001, [](Player &player) { return ...; });
class GoodsUse {
public:
	using Do = bool (*)(Player &player);
	GoodsUse(int goodsId, Do act) : goodsId(goodsId), act(act), next(std::exchange(first, this)) {}

	static Do of(int goodsId) // null if nothing is registered for these goods
	{
		const GoodsUse *it = first;
		while(it && it->goodsId != goodsId)
			it = it->next;
		return it ? it->act : nullptr;
	}

private:
	const int goodsId;
	const Do act;
	const GoodsUse *next;
	static inline const GoodsUse *first = nullptr;
};

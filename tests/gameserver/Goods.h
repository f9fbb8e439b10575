#pragma once
#include <utility>

class Player;

// Registers what happens when certain goods from the bag are used. The function is called for one item after the other
// until it returns false; the remaining items stay in the bag.
//
//	const GoodsUse card(90450001, [](Player &player) { return ...; });
class GoodsUse {
public:
	using Do = bool (*)(Player &player);
	GoodsUse(int goodsId, Do act) : goodsId(goodsId), act(act), next(std::exchange(first, this)) {}

	static Do of(int goodsId) // null for none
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

#pragma once
#include <utility>

class Player;

// What using goods of the bag does beyond spending them, for features that have such goods: one after the other, until
// it says that they bring nothing more. Those that are left stay in the bag.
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

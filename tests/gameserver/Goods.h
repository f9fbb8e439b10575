#pragma once
#include <utility>

class Player;

// What using goods of the bag does beyond spending them, for features that have such goods. They stay there when it
// says that they bring nothing more:
//
//	const GoodsUse card(90450001, [](Player &player, int num) { return ...; });
class GoodsUse {
public:
	using Do = bool (*)(Player &player, int num);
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

#pragma once
#include "engine/Layout.h"
#include <cstdint>
#include <string>

// What the final rankings of all fights against a boss tell of each fighter: his place, with a medal for the first
// three, how much harm he did, and what he gets for it.
struct HarmRow {
	int rank;
	std::string name;
	int level, career;
	int64_t hurt;
	int coin, goods;

	void show(Layout &row) const;
};

template <class Told> HarmRow harmRow(const Told &who)
{
	return {who.rank, who.player_name, who.player_lv, who.career, who.hurt, who.coin, who.goods_id};
}

#pragma once
#include "engine/Layout.h"
#include <cstdint>
#include <string>

// A row in the final ranking of a boss fight: a fighter's place (with a medal for the first three), damage and rewards.
struct HarmRow {
	int rank;
	std::string name;
	int level, career;
	int64_t hurt;
	int coin, goods;

	void show(Layout &row) const;
};

template <class Message> HarmRow createDamageRankingRow(const Message &player)
{
	return {player.rank, player.player_name, player.player_lv, player.career,
			player.hurt, player.coin,		 player.goods_id};
}

#include "core/Enums.h"
#include "gameserver/Company.h"
#include "gameserver/Demons.h"
#include "gameserver/Ladders.h"

// The rankings of all players, including the bots.
namespace {
// Ranks all players by a value, the highest first. `viewer` is the player who sees the ranking.
template <class Value> DATA_RANK_DATA makeRanking(const Player &viewer, Value value)
{
	constexpr size_t MAX_ROWS = 50; // the whole ranking wouldn't fit into a frame

	std::vector<DATA_RANK_PLAYER> rows;
	for(auto &[account, roles] : viewer.server.rolesByAccount())
		for(auto &player : roles) {
			const auto card = toPlayerCard(*player);
			rows.push_back({.player_id = card.player_id,
							.name = card.name,
							.career = card.career,
							.gender = card.gender,
							.level = card.lv,
							.power = card.power});
		}
	std::stable_sort(rows.begin(), rows.end(), [&](auto &a, auto &b) { return value(a) > value(b); });

	DATA_RANK_DATA ranking;
	for(size_t i = 0; i < rows.size(); i++) {
		rows[i].rank = i + 1;
		if(rows[i].player_id == viewer.id)
			ranking.player_rank = rows[i].rank;
	}
	rows.resize(std::min(rows.size(), MAX_ROWS));
	ranking.rank_players = std::move(rows);
	return ranking;
}

DATA_RANK_DATA rankingByPower(const Player &viewer)
{
	return makeRanking(viewer, [](const DATA_RANK_PLAYER &row) { return row.power; });
}

DATA_RANK_DATA rankingByLevel(const Player &viewer)
{
	return makeRanking(viewer, [](const DATA_RANK_PLAYER &row) { return row.level; });
}

DATA_RANK_DATA rankingByLadder(Player &viewer, int function)
{
	const Ladder ladder(viewer, function);
	// The best rank is 1, but makeRanking() puts the highest value first.
	return makeRanking(viewer, [&](const DATA_RANK_PLAYER &row) { return -ladder.rankOf(row.player_id); });
}

const Feature rankings([](GameServer &server) {
	server.answer<RequestAllRankings>([](Player &player, const RequestAllRankings &) {
		bots(player.server); // creates the bots, which are part of the rankings
		return AllRankings{{rankingByLadder(player, FunctionIDS::Arena), rankingByPower(player), rankingByLevel(player),
							rankingByLadder(player, FunctionIDS::Ring), makeDemonHunterRanking(player)}};
	});
	server.answer<RequestRankingChampions>([](Player &player, const RequestRankingChampions &) {
		bots(player.server);
		return RankingChampions{rankingByLadder(player, FunctionIDS::Arena).rank_players[0],
								rankingByPower(player).rank_players[0], rankingByLevel(player).rank_players[0]};
	});
});
}

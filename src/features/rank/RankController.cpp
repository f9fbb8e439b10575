/*
 * Requests rankings and champions, and keeps the latest reply of each kind for the ranking screens
 * to read. Each reply replaces the one before, and until the first arrives, the getters return
 * empty data.
 */
#include "features/rank/RankController.h"
#include "features/rank/RankEntry.h"
#include "features/rank/RankUI.h"
#include "net/GameSocket.h"

void RankController::start()
{
	the<Screens>().registerScreen<RankUI>();
	the<Screens>().registerScreen<RankEntry>();
	the<GameSocket>().on<AllRankings>([this](const AllRankings &reply) { ranks = reply.data_list; });
	the<GameSocket>().on<RankingChampions>([this](const RankingChampions &reply) { champions = reply; });
}

void RankController::request_rank_list()
{
	the<GameSocket>().send(RequestAllRankings{});
}

void RankController::request_champion()
{
	the<GameSocket>().send(RequestRankingChampions{});
}

#include "features/rank/RankController.h"
#include "features/rank/RankEntry.h"
#include "features/rank/RankUI.h"
#include "net/GameSocket.h"

void RankController::start()
{
	the<Screens>().registerScreen<RankUI>();
	the<Screens>().registerScreen<RankEntry>();
	the<GameSocket>().on<SCMD13999>([this](const SCMD13999 &reply) { ranks = reply.data_list; });
	the<GameSocket>().on<SCMD13998>([this](const SCMD13998 &reply) { champions = reply; });
}

void RankController::request_rank_list()
{
	the<GameSocket>().send(CCMD13999{});
}

void RankController::request_champion()
{
	the<GameSocket>().send(CCMD13998{});
}

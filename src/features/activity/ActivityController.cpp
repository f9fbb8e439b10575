#include "features/activity/ActivityController.h"
#include "features/dungeon/DungeonController.h"
#include "net/GameSocket.h"
#include "net/messages/pt_13.h"

void ActivityController::start()
{
	the<SceneFeatures>().enter({SceneType::stChild}, *this);
	the<GameSocket>().on<SCMD13438>([this](const SCMD13438 &reply) { drops = reply.goods_id; });
}

void ActivityController::requestActDrop()
{
	the<GameSocket>().send(CCMD13438{});
}

void ActivityController::heroDied()
{
	constexpr int BIG = 85201007, SMALL = 85201006, POINTS_OF_BIG = 5;
	CCMD13405 found;
	for(auto &item : the<DungeonController>().getDungeonCollections()) {
		found.box1 += item.goods_id == BIG;
		found.box2 += item.goods_id == SMALL;
	}
	found.points = POINTS_OF_BIG * found.box1 + found.box2;
	the<GameSocket>().send(found);
}

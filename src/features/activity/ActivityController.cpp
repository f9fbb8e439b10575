#include "features/activity/ActivityController.h"
#include "net/GameSocket.h"
#include "net/messages/pt_13.h"

void ActivityController::start()
{
	the<GameSocket>().on<SCMD13438>([this](const SCMD13438 &reply) { drops = reply.goods_id; });
}

void ActivityController::requestActDrop()
{
	the<GameSocket>().send(CCMD13438{});
}

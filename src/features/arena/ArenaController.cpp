#include "features/arena/ArenaController.h"
#include "core/MultiLang.h"
#include "net/GameSocket.h"
#include "ui/FloatingMsg.h"
#include "ui/Replies.h"

void ArenaController::start()
{
	auto &socket = the<GameSocket>();
	socket.on<SCMD23000>([this](const SCMD23000 &reply) { info = reply; });
	socket.on<SCMD13250>([this](const SCMD13250 &reply) {
		for(auto &item : reply.shop_goods_info)
			mall[item.id] = item;
	});
	socket.on<SCMD13251>([this](const SCMD13251 &reply) {
		if(!reportResult(reply))
			return;
		showMsg(text("mall.buy_mall_goods_suc"));
		info.arena_point = reply.arena_point;
		request_arena_shop();
	});
}

void ArenaController::query_info()
{
	the<GameSocket>().send(CCMD23000{});
}

void ArenaController::request_arena_shop()
{
	the<GameSocket>().send(CCMD13250{});
}

void ArenaController::buy_arena_mall_good(int shopId, int units)
{
	the<GameSocket>().send(CCMD13251{shopId, units});
}

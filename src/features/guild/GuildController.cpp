#include "features/guild/GuildController.h"
#include "core/MultiLang.h"
#include "net/GameSocket.h"
#include "ui/FloatingMsg.h"
#include "ui/Replies.h"

void GuildController::start()
{
	auto &socket = the<GameSocket>();
	socket.on<SCMD13247>([this](const SCMD13247 &reply) {
		for(auto &item : reply.shop_goods_info)
			union_mall[item.id] = item;
	});
	socket.on<SCMD13248>([this](const SCMD13248 &reply) {
		if(!reportResult(reply))
			return;
		guild_data.current_donate = reply.current_donate;
		showMsg(text("mall.buy_mall_goods_suc"));
	});
}

void GuildController::request_union_shop()
{
	the<GameSocket>().send(CCMD13247{});
}

void GuildController::buy_union_mall_good(int shopId, int units)
{
	the<GameSocket>().send(CCMD13248{shopId, units});
}

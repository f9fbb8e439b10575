/*
 * Sends the guild shop's requests and stores the replies in the controller, where a purchase also
 * updates the player's contribution.
 */
#include "core/MultiLang.h"
#include "features/guild/GuildController.h"
#include "net/GameSocket.h"
#include "ui/FloatingMsg.h"
#include "ui/Replies.h"

// The shop of the guild.

void GuildController::request_union_shop()
{
	the<GameSocket>().send(RequestGuildShopGoods{});
}

void GuildController::buy_union_mall_good(int shopId, int units)
{
	the<GameSocket>().sendUnlessRepeated(BuyGuildGoods{shopId, units});
}

void GuildController::subscribeToShop()
{
	auto &socket = the<GameSocket>();

	socket.on<GuildShopGoods>([this](const GuildShopGoods &reply) {
		// Merges by id: a known id is overwritten, and goods that the reply doesn't mention stay.
		for(auto &item : reply.shop_goods_info)
			union_mall[item.id] = item;
	});

	socket.on<GuildGoodsBought>([this](const GuildGoodsBought &reply) {
		if(!reportResult(reply))
			return;
		guild_data.current_donate = reply.current_donate;
		showMsg(text("mall.buy_mall_goods_suc"));
	});
}

/*
 * Sends the requests and purchases of four shops to the server and stores the lists that come
 * back. start registers the handlers, so it must run before the first reply is due. Each reply to
 * a purchase goes through reportPurchase, and only a success updates the shop's data, in a way
 * that depends on the shop.
 */
#include "features/mall/MallController.h"
#include "core/MultiLang.h"
#include "features/mall/MallUI.h"
#include "features/mall/MallUI2.h"
#include "net/GameSocket.h"
#include "ui/FloatingMsg.h"
#include "ui/Replies.h"

namespace {
// Shows the message only if reportResult accepts the reply. The return value tells the handler
// whether to update its data.
template <class Reply> bool reportPurchase(const Reply &reply)
{
	if(!reportResult(reply))
		return false;
	showMsg(text("mall.buy_mall_goods_suc"));
	return true;
}
}

void MallController::start()
{
	the<Screens>().registerScreen<MallUI>();
	the<Screens>().registerScreen<MallUI2>();

	auto &socket = the<GameSocket>();
	socket.on<MainShopGoods>([this](const MainShopGoods &reply) {
		for(auto &item : reply.shop_goods_info)
			mall[item.id] = item;
	});
	socket.on<BoardGameShopGoods>([this](const BoardGameShopGoods &reply) { rich = reply; });
	socket.on<HalberdShopGoods>([this](const HalberdShopGoods &reply) { halberd = reply; });
	socket.on<RechargeShopGoods>([this](const RechargeShopGoods &reply) { recharge = reply; });

	socket.on<MainShopGoodsBought>([this](const MainShopGoodsBought &reply) {
		if(reportPurchase(reply))
			requestMallInfo();
	});

	socket.on<BoardGameGoodsBought>([this](const BoardGameGoodsBought &reply) {
		if(reportPurchase(reply))
			requestRichMallInfo();
	});

	socket.on<HalberdGoodsBought>([this](const HalberdGoodsBought &reply) {
		// The reply contains the new number of points, so it is stored directly instead of
		// requesting the list again.
		if(reportPurchase(reply))
			halberd.act28_point = reply.act28_point;
	});

	socket.on<RechargeShopGoodsBought>([](const RechargeShopGoodsBought &reply) {
		// A request for this list needs the two ids of the event. The controller doesn't store
		// them, but the open screen does, so the screen sends the request.
		if(reportPurchase(reply))
			MallUI2::refreshInfo();
	});
}

void MallController::requestMallInfo()
{
	the<GameSocket>().send(RequestMainShopGoods{});
}
void MallController::buy(int shopId, int units)
{
	// Purchases use sendUnlessRepeated, unlike the requests for lists: a doubled request only
	// fetches a list again, but a doubled purchase would cost the player twice.
	the<GameSocket>().sendUnlessRepeated(BuyMainShopGoods{shopId, units});
}
void MallController::requestRichMallInfo()
{
	the<GameSocket>().send(RequestBoardGameShopGoods{});
}
void MallController::buyRichMallGoods(int shopId, int units)
{
	the<GameSocket>().sendUnlessRepeated(BuyBoardGameGoods{shopId, units});
}
void MallController::requestShootHalberdMallInfo(int actSuiteId, int actInsId)
{
	// The message holds the second id in 16 bits, so the id keeps its value only from -32768 to
	// 32767. The same applies to the three methods below.
	the<GameSocket>().send(RequestHalberdShopGoods{actSuiteId, int16_t(actInsId)});
}
void MallController::buyShootHalberdMallGoods(int actSuiteId, int actInsId, int shopId, int units)
{
	the<GameSocket>().sendUnlessRepeated(BuyHalberdGoods{actSuiteId, int16_t(actInsId), shopId, units});
}
void MallController::requestRechargePointMallInfo(int actSuiteId, int actInsId)
{
	the<GameSocket>().send(RequestRechargeShopGoods{actSuiteId, int16_t(actInsId)});
}
void MallController::buyRechargePointMallGoods(int actSuiteId, int actInsId, int shopId, int units)
{
	the<GameSocket>().sendUnlessRepeated(BuyRechargeShopGoods{actSuiteId, int16_t(actInsId), shopId, units});
}

#include "features/mall/MallController.h"
#include "core/MultiLang.h"
#include "features/mall/MallUI.h"
#include "features/mall/MallUI2.h"
#include "net/GameSocket.h"
#include "ui/FloatingMsg.h"
#include "ui/Replies.h"

namespace {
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
	socket.on<SCMD13241>([this](const SCMD13241 &reply) {
		for(auto &item : reply.shop_goods_info)
			mall[item.id] = item;
	});
	socket.on<SCMD13252>([this](const SCMD13252 &reply) { rich = reply; });
	socket.on<SCMD13254>([this](const SCMD13254 &reply) { halberd = reply; });
	socket.on<SCMD13256>([this](const SCMD13256 &reply) { recharge = reply; });

	socket.on<SCMD13242>([this](const SCMD13242 &reply) {
		if(reportPurchase(reply))
			requestMallInfo();
	});

	socket.on<SCMD13253>([this](const SCMD13253 &reply) {
		if(reportPurchase(reply))
			requestRichMallInfo();
	});

	socket.on<SCMD13255>([this](const SCMD13255 &reply) {
		if(reportPurchase(reply))
			halberd.act28_point = reply.act28_point;
	});

	socket.on<SCMD13257>([](const SCMD13257 &reply) {
		if(reportPurchase(reply))
			MallUI2::refreshInfo();
	});
}

void MallController::requestMallInfo()
{
	the<GameSocket>().send(CCMD13241{});
}
void MallController::buy(int shopId, int units)
{
	the<GameSocket>().sendUnlessRepeated(CCMD13242{shopId, units});
}
void MallController::requestRichMallInfo()
{
	the<GameSocket>().send(CCMD13252{});
}
void MallController::buyRichMallGoods(int shopId, int units)
{
	the<GameSocket>().sendUnlessRepeated(CCMD13253{shopId, units});
}
void MallController::requestShootHalberdMallInfo(int actSuiteId, int actInsId)
{
	the<GameSocket>().send(CCMD13254{actSuiteId, int16_t(actInsId)});
}
void MallController::buyShootHalberdMallGoods(int actSuiteId, int actInsId, int shopId, int units)
{
	the<GameSocket>().sendUnlessRepeated(CCMD13255{actSuiteId, int16_t(actInsId), shopId, units});
}
void MallController::requestRechargePointMallInfo(int actSuiteId, int actInsId)
{
	the<GameSocket>().send(CCMD13256{actSuiteId, int16_t(actInsId)});
}
void MallController::buyRechargePointMallGoods(int actSuiteId, int actInsId, int shopId, int units)
{
	the<GameSocket>().sendUnlessRepeated(CCMD13257{actSuiteId, int16_t(actInsId), shopId, units});
}

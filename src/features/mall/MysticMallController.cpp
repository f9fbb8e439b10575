#include "features/mall/MysticMallController.h"
#include "core/MultiLang.h"
#include "features/mall/MysticMallUI.h"
#include "net/GameSocket.h"
#include "ui/AlertManager.h"
#include "ui/FloatingMsg.h"
#include "ui/Formats.h"
#include "ui/Replies.h"

void MysticMallController::start()
{
	the<Screens>().registerScreen<MysticMallUI>();
	auto &socket = the<GameSocket>();
	socket.on<MysticShopGoods>([this](const MysticShopGoods &reply) {
		cells.clear();
		for(auto &item : reply.shop_goods_info)
			cells[item.cell_id] = item;
		refresh_tools_num = reply.refresh_tools_num;
		timeToRefill = TimeLeft(reply.remain_seconds);
	});

	socket.on<MysticGoodsBought>([this](const MysticGoodsBought &reply) {
		const auto cell = pendingCells.takeAnsweredRequest();
		if(!reportResult(reply))
			return;
		const auto soldCell = cell ? cells.find(*cell) : cells.end();
		if(soldCell != cells.end())
			soldCell->second.buy_state = 1;
		showMsg(text("mystic_mall.buy_goods_suc"));
		requestMysticMallInfo();
	});

	socket.on<MysticGoodsRefreshed>([this](const MysticGoodsRefreshed &reply) {
		if(!reportResult(reply))
			return;
		// Subtract the spent token now, so that a quick second tap asks before it spends gold.
		refresh_tools_num = std::max(0, refresh_tools_num - 1);
		showMsg(text("mystic_mall.refresh_goods_suc"));
		// Request the new goods; buy() refuses until they arrive.
		the<GameSocket>().sendUnlessRepeated(RequestMysticShopGoods{});
	});
}

void MysticMallController::requestMysticMallInfo()
{
	the<GameSocket>().send(RequestMysticShopGoods{});
}

// The request names only the cell. So refuse if the cell's goods have changed since the player chose them.
void MysticMallController::buy(const Offer &offer)
{
	auto &socket = the<GameSocket>();
	const auto cell = cells.find(offer.cell);
	const bool isStillOffered = cell != cells.end() && cell->second.id == offer.row->id;
	const bool isRefreshing =
		socket.isReplyPending(MysticGoodsRefreshed::command) || socket.isReplyPending(MysticShopGoods::command);
	if(!isStillOffered || isRefreshing)
		return showFailMsg(text("mystic_mall.buy_goods_fail3"));

	if(pendingCells.addUnlessRepeated(offer.cell))
		socket.send(BuyMysticGoods{offer.cell});
}

void MysticMallController::refresh()
{
	the<GameSocket>().sendUnlessRepeated(RefreshMysticGoods{});
}

void MysticMallController::askToRefresh()
{
	if(the<GameSocket>().isReplyPending(MysticGoodsRefreshed::command)) // a refresh is already under way
		return;
	if(refresh_tools_num > 0)
		return refresh();
	showAlert(AlertOKCancel{.content = text("mystic_mall.confirm_refresh"), .okCallback = [this] { refresh(); }});
}

std::string formatRefillTime(double seconds)
{
	const TimeParts time = seconds_to_HMS(seconds);
	return text("mystic_mall.time_remain", time.hours, time.minutes, int(time.seconds));
}

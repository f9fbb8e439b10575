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
	socket.on<SCMD13243>([this](const SCMD13243 &reply) { // the goods
		cells.clear();
		for(auto &item : reply.shop_goods_info)
			cells[item.cell_id] = item;
		refresh_tools_num = reply.refresh_tools_num;
		timeToRefill = TimeLeft(reply.remain_seconds);
	});

	socket.on<SCMD13244>([this](const SCMD13244 &reply) { // goods were bought
		const auto cell = pendingCells.takeAnsweredRequest();
		if(!reportResult(reply))
			return;
		const auto soldCell = cell ? cells.find(*cell) : cells.end();
		if(soldCell != cells.end())
			soldCell->second.buy_state = 1;
		showMsg(text("mystic_mall.buy_goods_suc"));
		requestMysticMallInfo();
	});

	socket.on<SCMD13245>([this](const SCMD13245 &reply) { // the goods were replaced
		if(!reportResult(reply))
			return;
		// Subtract the spent token now, so that a quick second tap asks before it spends gold.
		refresh_tools_num = std::max(0, refresh_tools_num - 1);
		showMsg(text("mystic_mall.refresh_goods_suc"));
		the<GameSocket>().sendUnlessRepeated(CCMD13243{}); // request the new goods; buy() refuses until they arrive
	});
}

void MysticMallController::requestMysticMallInfo()
{
	the<GameSocket>().send(CCMD13243{});
}

// The request names only the cell. So refuse if the cell's goods have changed since the player chose them.
void MysticMallController::buy(const Offer &offer)
{
	auto &socket = the<GameSocket>();
	const auto cell = cells.find(offer.cell);
	const bool isStillOffered = cell != cells.end() && cell->second.id == offer.row->id;
	const bool isRefreshing = socket.isReplyPending(SCMD13245::command) || socket.isReplyPending(SCMD13243::command);
	if(!isStillOffered || isRefreshing)
		return showFailMsg(text("mystic_mall.buy_goods_fail3"));

	if(pendingCells.addUnlessRepeated(offer.cell))
		socket.send(CCMD13244{offer.cell});
}

void MysticMallController::refresh()
{
	the<GameSocket>().sendUnlessRepeated(CCMD13245{});
}

void MysticMallController::askToRefresh()
{
	if(the<GameSocket>().isReplyPending(SCMD13245::command)) // a refresh is already under way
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

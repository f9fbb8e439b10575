/*
 * Runs the screen of the ten-yuan gift, where the player can buy it and leave a QQ number. The
 * event's ids go into the request for the gift and into the message with the number. refresh draws
 * the gift that OffersController keeps, while submitQQNumber asks for confirmation before it
 * sends.
 */
#include "features/offers/TenYuanActivityUI.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "engine/EditBox.h"
#include "features/activity/ActivityKind.h"
#include "features/offers/OffersController.h"
#include "features/offers/SmallGift.h"
#include "features/recharge/RechargeController.h"
#include "net/GameSocket.h"
#include "ui/AlertManager.h"
#include "ui/FloatingMsg.h"

TenYuanActivityUI::TenYuanActivityUI(const ScreenArg &arg) : event(getPassedOrOfferedEvent(arg, ActivityKind::tenYuan))
{
}

std::vector<int> TenYuanActivityUI::onPullData()
{
	the<GameSocket>().send(RequestTenYuanGift{event.act_suite_id, event.act_ins_id});
	return replyCommandNumbers<TenYuanGift>();
}

void TenYuanActivityUI::initUI()
{
	onButton("onBtnRecharge", [this] {
		const std::string &order = the<OffersController>().getTenYuanGift().order_id;
		the<RechargeController>().startPurchase({.order = order, .amount = 10}, *this);
	});
	onButton("onBtnCommitQQString", [this] { submitQQNumber(); });
	// A code other than 0 leaves the screen open, so the player can try again.
	keepSubscription(the<GameSocket>().subscribeTo<QQNumberLeft>([](const QQNumberLeft &reply) {
		if(reply.ret == 0)
			closeDlg();
	}));
}

void TenYuanActivityUI::refresh()
{
	const auto &gift = the<OffersController>().getTenYuanGift();
	node<Label>("labelActivityOpenTime").setText(formatPeriod(gift.start_time, gift.end_time));
	node<MenuItem>("btnRecharge").setEnabled(gift.charge_show != 0);
	if(!gift.charge_show)
		node<Label>("labelBtnRechargeTitle").setText(text("show_activity.ten_yuan_activity_done"));
}

void TenYuanActivityUI::submitQQNumber()
{
	const std::string number = node<EditBox>("edtNumber").text();
	if(number.empty())
		return showFailMsg(text("show_activity.commit_qq_number_empty"));

	// Built before the question and captured by copy, so the number sent is the one the player
	// confirmed, whatever happens to the input field meanwhile.
	const LeaveQQNumber request{event.act_suite_id, event.act_ins_id, number};
	showAlert(AlertOKCancel{.content = text("show_activity.commit_qq_number_confirm", number),
							.okCallback = [request] { the<GameSocket>().send(request); }});
}

/*
 * Shows how far the player's recharges have come towards opening a gift, and what the gift
 * contains. onPullData asks the server about the gift and names the reply to wait for; initUI then
 * reads the data from PackController, so it relies on that reply having arrived. One of two areas
 * is visible, with a button either to recharge or to collect the reward.
 */
#include "features/pack/PreferentialGiftBagUI.h"
#include "config/tables/GoodsCfg.h"
#include "core/Format.h"
#include "features/pack/PackController.h"
#include "ui/ArtNum.h"
#include "ui/Icons.h"
#include "ui/widgets/List.h"

namespace {
void renderRewardListItem(ListItem &cell, const RewardItem &item)
{
	showGoodTips({item}, cell);
	// A reward without a goods id is a currency, which is named by its type.
	const std::string name = item.goods_id > 0 ? getGoodName(item.goods_id) : getCurrencyName(item.type);
	auto &label = cell.addNew<Label>(name, 17);
	label.setColor(INK);
	label.setY(-56);
}
}

// If the server refused the request for the previous gift, the screen of that gift still exists, but was never built.
// It is reused for the new gift.
void PreferentialGiftBagUI::showDlg(const ScreenArg &arg)
{
	PreferentialGiftBagUI *oldScreen = getInstance();
	if(oldScreen && !oldScreen->isBuilt())
		oldScreen->m_goodsId = arg.number.value_or(0);
	Screen::showDlg(arg);
}

std::vector<int> PreferentialGiftBagUI::onPullData()
{
	the<PackController>().requestPreferentialGiftBagInfo(m_goodsId);
	return replyCommandNumbers<RechargeGiftBag>();
}

void PreferentialGiftBagUI::initUI()
{
	onButton("onRecharge", [] { the<Screens>().show("RechargeUI"); });
	onButton("onGetReward", [this] { the<PackController>().getPreferentialGiftBagReward(m_goodsId); });

	constexpr float NUMBER_SCALE = 1.6f;
	const RechargeGiftBag &gift = the<PackController>().getPreferentialGiftBagInfo();
	const auto number = getArtNum("common_zhandouli", gift.charge_need);
	number->setScale(NUMBER_SCALE);
	// The shift has to include the scale: a number 50 wide moves by -80.
	number->setX(-number->size().width * NUMBER_SCALE);
	node("nodeTitleNum").add(number);

	node<Label>("labelDescNum").setText(std::to_string(gift.charge_need));
	node<Label>("labelProgressNum").setText(fillPlaceholders("%d/%d", {gift.already_charge, gift.charge_need}));
	// Reaching the amount exactly is enough: 100/100 shows the reward button, 99/100 the recharge
	// button.
	const bool isEarned = gift.already_charge >= gift.charge_need;
	node("nodeGetReward").setVisible(isEarned);
	node("nodeRecharge").setVisible(!isEarned);

	const int count = gift.rewards.size();
	// All rewards stand in one row. A gift without rewards still gets one column, so repeat_x is
	// never 0.
	auto &rewards = List<RewardItem>::createIn(
		node("nodeRewardList"), {.repeat_x = std::max(1, count), .enable_scroll = false, .enable_click = false});
	rewards.renderItemHandler = renderRewardListItem;
	rewards.set_data(RewardItems(gift.rewards));
}

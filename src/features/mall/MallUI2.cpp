/*
 * Shows a single shop for event points, selected by the number in the argument. The ids of the
 * event go into m_param, which the requests and the list of offers share. After a purchase, the
 * halberd shop is refreshed by the reply itself, while the recharge shop needs refreshInfo to
 * request its goods again.
 */
#include "features/mall/MallUI2.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "features/activity/ActivityRecords.h"
#include "features/mall/MallController.h"
#include "features/mall/OfferCell.h"

MallUI2::MallUI2(const ScreenArg &arg) : m_curMallType(arg.number.value_or(0))
{
	if(const Activity *act = arg.recordAs<Activity>())
		m_param = {act->act_suite_id, act->act_ins_id};
}

std::vector<int> MallUI2::onPullData()
{
	auto &mall = the<MallController>();
	switch(m_curMallType) {
	case MallType::TypeShootHalberdMall:
		mall.requestShootHalberdMallInfo(m_param.act_suite_id, m_param.act_ins_id);
		return replyCommandNumbers<HalberdShopGoods>();
	case MallType::TypeRechargePointMall:
		mall.requestRechargePointMallInfo(m_param.act_suite_id, m_param.act_ins_id);
		return replyCommandNumbers<RechargeShopGoods>();
	// A shop of any other type sends no request from here.
	default: return {};
	}
}

void MallUI2::initUI()
{
	node<Label>("ttfTitle").setText(text("equip.mall_" + std::to_string(m_curMallType)));
	refreshOnReplies<HalberdGoodsBought>(); // the reply to a purchase, which contains the remaining points
	// The list gets the event too, because a purchase in these shops must name its ids.
	m_goodsList = &createOfferList(node("nodeList"), m_param);
}

void MallUI2::refresh()
{
	const Shop *shop = findShop(m_curMallType);
	if(!shop)
		return;
	const int points = shop->currencies[1]; // shops for event points accept no other currency
	node<Label>("labelPoints").setText(std::to_string(getCurrencyBalance(points)));
	m_goodsList->set_data(shop->listOffers());
}

void MallUI2::refreshInfo()
{
	if(MallUI2 *shop = getBuiltInstance())
		shop->onPullData();
}

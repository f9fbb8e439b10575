#include "features/recharge/StoreOffer.h"
#include "config/tables/RechargeCfg.h"
#include "core/MultiLang.h"
#include "net/messages/pt_13.h"

namespace {
constexpr int FOR_ONE = 10; // gold per yuan
// The state of an offer, as the server sends it. For a month card, `bought` means that it is still valid.
enum Flag : uint8_t { never, bought, again };

// If there are two entries for the same amount, the later one counts.
template <class Item> const Item *findEntry(const std::vector<Item> &items, int amount)
{
	const auto it = std::find_if(items.rbegin(), items.rend(), [&](auto &item) { return item.amount == amount; });
	return it == items.rend() ? nullptr : &*it;
}
}

bool StoreOffer::givesDoubleGold() const
{
	return row->is_double == 1 && (buy_flag == never || buy_flag == again);
}

bool StoreOffer::isRecommended() const
{
	return givesDoubleGold() || row->is_recommend == 1;
}

std::string StoreOffer::getDescription() const
{
	if(monthCard)
		return buy_flag == bought ? text("recharge.month_card_desc1", remain_day) : text("recharge.month_card_desc2");
	return givesDoubleGold() ? text("recharge.extra_gold_tip2", row->amount * FOR_ONE)
							 : text("recharge.extra_gold_tip", row->extra_gold);
}

std::vector<StoreOffer> listStoreOffers(const SCMD13015 &info)
{
	std::vector<StoreOffer> offers;
	const auto &cards = the<RechargeCfg>().getMonthCard(), &gold = the<RechargeCfg>().getRecharge();
	for(auto it = cards.rbegin(); it != cards.rend(); ++it) {
		const auto *known = findEntry(info.month_card_items, it->first);
		offers.push_back({&it->second, true, known ? known->buy_flag : uint8_t(never), known ? known->remain_day : 0});
	}
	for(auto it = gold.rbegin(); it != gold.rend(); ++it) {
		const auto *known = findEntry(info.recharge_items, it->first);
		offers.push_back({&it->second, false, known ? known->buy_flag : uint8_t(never)});
	}
	return offers;
}

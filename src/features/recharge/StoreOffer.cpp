/*
 * Combines the rows of the config tables with what the server reports about the player's
 * purchases. listStoreOffers makes one offer per row and finds the server's entry by its amount.
 * The methods of StoreOffer then derive texts and marks from the row and the flag. Offers point
 * into the config tables, which must outlive them.
 */
#include "features/recharge/StoreOffer.h"
#include "config/tables/RechargeCfg.h"
#include "core/MultiLang.h"
#include "net/messages/pt_13.h"

namespace {
constexpr int GOLD_PER_YUAN = 10;
// The state of an offer, as the server sends it. For a month card, `bought` means that it is still valid.
enum BuyFlag : uint8_t { NEVER_BOUGHT, BOUGHT, BUY_AGAIN };

// If there are two entries for the same amount, the later one counts.
template <class Item> const Item *findEntry(const std::vector<Item> &items, int amount)
{
	const auto it = std::find_if(items.rbegin(), items.rend(), [&](auto &item) { return item.amount == amount; });
	return it == items.rend() ? nullptr : &*it;
}
}

bool StoreOffer::givesDoubleGold() const
{
	// After a purchase the flag is BOUGHT and the bonus ends, until the server sends BUY_AGAIN.
	return row->is_double == 1 && (buy_flag == NEVER_BOUGHT || buy_flag == BUY_AGAIN);
}

bool StoreOffer::isRecommended() const
{
	return givesDoubleGold() || row->is_recommend == 1;
}

std::string StoreOffer::getDescription() const
{
	if(monthCard) {
		const bool isValid = buy_flag == BOUGHT;
		return isValid ? text("recharge.month_card_desc1", remain_day) : text("recharge.month_card_desc2");
	}
	if(givesDoubleGold())
		return text("recharge.extra_gold_tip2", row->amount * GOLD_PER_YUAN);
	return text("recharge.extra_gold_tip", row->extra_gold);
}

std::vector<StoreOffer> listStoreOffers(const RechargeState &info)
{
	std::vector<StoreOffer> offers;
	const auto &monthCards = the<RechargeCfg>().getMonthCard();
	for(auto it = monthCards.rbegin(); it != monthCards.rend(); ++it) {
		StoreOffer offer{.row = &it->second, .monthCard = true};
		// Without an entry the flag stays 0, which is NEVER_BOUGHT, so the card is shown as not
		// valid.
		if(const auto *entry = findEntry(info.month_card_items, it->first)) {
			offer.buy_flag = entry->buy_flag;
			offer.remain_day = entry->remain_day;
		}
		offers.push_back(offer);
	}

	const auto &goldOffers = the<RechargeCfg>().getRecharge();
	// Walks backwards to put the largest amount first, which relies on the table being sorted by
	// amount.
	for(auto it = goldOffers.rbegin(); it != goldOffers.rend(); ++it) {
		StoreOffer offer{.row = &it->second};
		if(const auto *entry = findEntry(info.recharge_items, it->first))
			offer.buy_flag = entry->buy_flag;
		offers.push_back(offer);
	}
	return offers;
}

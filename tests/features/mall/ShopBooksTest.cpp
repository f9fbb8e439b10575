/*
 * Buys the offers of the shops, the merchant and the limited sale one by one and checks the books
 * after each purchase: the change in what the player owns on the server must equal the goods and
 * the price on display. Snapshots from ownedBy are subtracted, and countRewards brings the
 * displayed figures into the same form, with the price as a negative amount. The fixture opens all
 * activities, joins a guild and fills the special purses beforehand.
 */
#include "engine/Controls.h"
#include "features/Books.h"
#include "features/GrownTest.h"
#include "features/mall/MallBuyUI.h"
#include "features/mall/MallUI.h"
#include "features/mall/MallUI2.h"
#include "features/mall/MysticMallUI.h"
#include "features/offers/LimitedTimePurchaseUI.h"
#include "features/offers/OffersController.h"
#include "gameserver/Activities.h"
#include "gameserver/Guilds.h"
#include "ui/RewardText.h"

namespace {
class ShopBooksTest : public Grown<GameTest> {
protected:
	ShopBooksTest()
	{
		the<ActivityCalendar>().allOpen = true;
		joinGuild(guilds(server())[4], player(), 0);
		for(int purse : {RewardType::eFightingSpirit, RewardType::eGuildDonate, RewardType::eArenaPoint,
						 RewardType::eRichPoint, RewardType::eShootHalberdPoint, RewardType::eRechargePoint})
			giveRewards(player(), {{uint8_t(purse), 20000}});
		tick(0.5);
	}
	template <class UI> void openShop(const ScreenArg &arg = {})
	{
		the<Screens>().show(UI::NAME, arg);
		ASSERT_TRUE(wait([] { return UI::getBuiltInstance(); }));
		tick(0.5);
	}
	List<Offer> &offerList() { return static_cast<List<Offer> &>(findList("nodeList")); }
	// Called after each purchase, because such a dialog would otherwise lie over the shop during
	// the next one. Nothing happens if neither is open.
	void closeRareGoodsDialog() // the dialog that presents rare goods
	{
		for(const char *name : {"GetSpecialShowUI", "GetMultiSpecialShowUI"})
			if(DialogUI *dialog = the<Screens>().findScreen(name)) {
				dialog->hideDlg();
				tick(0.5);
			}
	}
	// Buys two of each offer, or one if no more are left.
	void buyAllOffers()
	{
		constexpr int OFFERS_PER_PAGE = 6;
		const int count = offerList().get_total_cell();
		EXPECT_GT(count, 0);
		for(int index = 1; index <= count; index++) {
			// A copy, since the purchase can change the list while the offer is still needed for
			// the checks below.
			const Offer offer = offerList().get_data()[index - 1];
			SCOPED_TRACE(offer.row->id);
			const Owned ownedBefore = ownedBy(player());
			// Here the index already counts from 1, so 1 is subtracted first: index 6 is still on
			// page 1, and index 7 is on page 2.
			offerList().set_page((index - 1) / OFFERS_PER_PAGE + 1);
			offerList().click_item(index, false);
			tick(0.5);
			ASSERT_TRUE(MallBuyUI::getBuiltInstance());
			// An empty unitsLeft also differs from 1, so offers without a limit get the second tap
			// too.
			if(findVisibleNode("btnAdd") && offer.unitsLeft != 1)
				tap("btnAdd");
			const Owned displayed =
				countRewards(RewardItems{{RewardType::eGoods, std::stoi(readLabel("ttfNumber")), offer.row->goods_id},
										 {offer.row->currency_type, -std::stoi(readLabel("ttfPrice"))}});
			tap("btnConfirm");
			tick(0.5);
			// Whole possessions are compared, so an unexpected gain or loss of something else
			// fails as well.
			EXPECT_EQ(ownedBy(player()) - ownedBefore, displayed);
			EXPECT_EQ(getCurrencyBalance(offer.row->currency_type),
					  *currencyAmount(player(), offer.row->currency_type));
			closeRareGoodsDialog();
		}
	}
};
}

TEST_F(ShopBooksTest, PurchasesMatchDisplayedGoodsAndPrices)
{
	// Relies on the shop types from TypeMall to TypeRichMall having consecutive numbers.
	for(int shop = MallType::TypeMall; shop <= MallType::TypeRichMall; shop++) {
		SCOPED_TRACE(shop);
		openShop<MallUI>({.number = shop});
		buyAllOffers();
		MallUI::closeDlg();
		tick(0.5);
	}

	for(int shop : {MallType::TypeShootHalberdMall, MallType::TypeRechargePointMall}) {
		SCOPED_TRACE(shop);
		openShop<MallUI2>({.number = shop, .record = Activity()});
		buyAllOffers();
		MallUI2::closeDlg();
		tick(0.5);
	}
}

TEST_F(ShopBooksTest, MerchantPurchasesMatchDisplayedPrices)
{
	openShop<MysticMallUI>();
	for(int cell = 1; cell <= offerList().get_total_cell(); cell++) {
		const ShopRow &row = *offerList().get_data()[cell - 1].row;
		SCOPED_TRACE(row.id);
		const Owned ownedBefore = ownedBy(player());
		Layout &form = offerList().get_item(cell)->layout();
		// Read from the row before the purchase, so the check uses the price that the player saw.
		const int price = std::stoi(form.node<Label>("ttfPrice").text());
		tap(form.node("btnBuy"));
		tick(0.5);
		tap("btnOk");
		tick(0.5);
		EXPECT_EQ(ownedBy(player()) - ownedBefore,
				  countRewards(RewardItems{{RewardType::eGoods, row.sell_param.pack, row.goods_id},
										   {row.currency_type, -price}}));
		closeRareGoodsDialog();
	}
}

TEST_F(ShopBooksTest, LimitedSaleMatchesDisplayedGoodsAndPrices)
{
	openShop<LimitedTimePurchaseUI>();
	tap("btnNext");
	tick(0.5);
	const auto &sale = the<OffersController>().getLimitedSale();
	// The number of rounds is fixed at the start; sale is a reference whose remaining count may
	// change with each purchase.
	for(int left = sale.remain_consume; left > 0; left--) {
		const Owned ownedBefore = ownedBy(player());
		Owned displayed = countRewards(sale.cur_consume_rewards);
		// Rewards may contain gold themselves, so the price is subtracted from the same entry and
		// the net change is compared.
		displayed[{RewardType::eGold, 0}] -= sale.cur_consume_gold;
		tap("btnBuy");
		tick(0.1);
		tick(0.5); // a tap right after the reply would be ignored as a quick second tap
		EXPECT_EQ(ownedBy(player()) - ownedBefore, displayed);
		closeRareGoodsDialog();
	}
}

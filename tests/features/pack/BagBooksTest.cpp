/*
 * Checks that goods, coins and other currencies add up after selling, changing equipment and
 * composing. A test takes a snapshot with ownedBy, acts through the client's controllers, waits
 * for the server and compares the difference with the expected rewards, so an unexpected gain or
 * loss fails as well. Snapshots must follow the setup, or the added goods would count as profit.
 */
#include "AlertHand.h"
#include "TextsIn.h"
#include "config/tables/ComposeCfg.h"
#include "config/tables/GoodsCfg.h"
#include "core/MultiLang.h"
#include "features/Books.h"
#include "features/GrownTest.h"
#include "features/equip/EquipController.h"
#include "features/pack/BagGoods.h"
#include "features/pack/ComposeUI.h"
#include "features/tips/TipData.h"
#include "features/tips/TipWays.h"
#include "gameserver/Wardrobe.h"

namespace {
class BagBooksTest : public Grown<GameTest> {
protected:
	// The pause lets the client learn about the goods, since the tests look them up in its
	// PackController.
	void addToBag(int goodsId, int num)
	{
		putIntoBag(player(), goodsId, num);
		tick(0.2);
	}
};
}

TEST_F(BagBooksTest, SaleBringsTheCoinsNamedInTheAlert)
{
	constexpr int WASHING = 91170001;
	// Counts above one make sure that the alert names the price of the whole stack and not of a
	// single piece.
	for(auto [goods, count] : {std::pair(HAT, 1), {JADE, 7}, {WASHING, 30}}) {
		SCOPED_TRACE(goods);
		addToBag(goods, count);
		const Owned ownedBefore = ownedBy(player());

		askToSell(*the<PackController>().get_good_info_by_base_good_id(goods));
		const int price = count * the<GoodsCfg>().get(goods)->sell_price;
		const std::string alertText = collectTexts(*the<Theatre>().stage());
		EXPECT_NE(alertText.find(text("pack.sell_context2") + std::to_string(price)), std::string::npos);

		tapAlertButton("btnOk");
		tick(0.3);
		EXPECT_EQ(ownedBy(player()) - ownedBefore,
				  countRewards(RewardItems{{RewardType::eGoods, -count, goods}, {RewardType::eCoin, price}}));
	}
}

TEST_F(BagBooksTest, StrengtheningIsInheritedOrRefundedInCoins)
{
	constexpr int STEPS = 8;
	// The first round passes the eight steps on to the new hat, the second simply puts the new hat
	// on.
	for(const bool isInherited : {true, false}) {
		wearNewItem(player(), HAT, STEPS);
		addToBag(GOOD_HAT, 1);
		const Owned ownedBefore = ownedBy(player());

		const ObjId newHat = the<PackController>().get_good_info_by_base_good_id(GOOD_HAT)->id;
		if(isInherited)
			the<EquipController>().inhert_equip(player().data<Wardrobe>().wornItemAt(EquipSubtype::eHat)->id, newHat);
		else
			the<EquipController>().load_equip(newHat);
		tick(0.3);

		const DATA_GOODS_BRIEF &wornHat = *player().data<Wardrobe>().wornItemAt(EquipSubtype::eHat);
		EXPECT_EQ(wornHat.id, newHat);
		EXPECT_EQ(wornHat.equip_info->strengthen_step, isInherited ? STEPS : 0);

		// In both rounds the old hat returns to the bag. Coins come back only when the steps were
		// not inherited, so their value is never paid twice or lost.
		Owned expectedChange =
			countRewards(RewardItems{{RewardType::eGoods, -1, GOOD_HAT}, {RewardType::eGoods, 1, HAT}});
		if(!isInherited)
			expectedChange[{RewardType::eCoin, 0}] = strengtheningPrice(STEPS);
		EXPECT_EQ(ownedBy(player()) - ownedBefore, expectedChange);
	}
}

TEST_F(BagBooksTest, FullBagAcceptsItemsThatNeedNoNewCell)
{
	const Bag &bag = player().data<Bag>();
	addToBag(JADE, 3);
	wearNewItem(player(), HAT, 0);
	// The stone is set directly on the server. Index 0 here is hole 1 in the detach call below.
	player().data<Wardrobe>().wornItemAt(EquipSubtype::eHat)->equip_info->hole_infos[0].base_goods_id = BETTER_JADE;
	// Ends because a hat takes a cell of its own; goods that stack would not fill the bag this
	// way.
	while(std::ssize(bag.goods) < bag.cellCount)
		putIntoBag(player(), HAT, 1);

	the<PackController>().onekeyCompose(BETTER_JADE);
	tick(0.2);
	EXPECT_EQ(bag.count(BETTER_JADE), 1) << "the new stone takes the cell of the three old ones";

	the<EquipController>().detach_jade_stone(EquipSubtype::eHat, 1);
	tick(0.2);
	EXPECT_EQ(bag.count(BETTER_JADE), 2) << "the detached stone joins the first one's stack";
}

TEST_F(BagBooksTest, ComposingCostsTheDisplayedPrice)
{
	for(auto &[material, rule] : the<ComposeCfg>().all()) {
		SCOPED_TRACE(material);
		// With 3 stones required this adds 10: composing once leaves 7, and composing the rest
		// makes 2 and leaves 1, which must stay in the bag.
		addToBag(material, 3 * rule.required_num + 1);
		ComposeUI::showForMaterial(material);
		tick(0.5);
		for(const bool composesAll : {false, true}) {
			const Owned ownedBefore = ownedBy(player());
			// Price and number are read before the tap, because composing changes both labels.
			const int price = std::stoi(readLabel(composesAll ? "ttfOneKeyCost" : "ttfComposeCost"));
			const int stoneCount = composesAll ? std::stoi(readLabel("ttfTargetNum")) : 1;

			tap(composesAll ? "btnOneKeyCompose" : "btnCompose");
			tick(0.5);
			EXPECT_EQ(ownedBy(player()) - ownedBefore,
					  countRewards(RewardItems{{rule.currency_type, -price},
											   {RewardType::eGoods, stoneCount, rule.target_id},
											   {RewardType::eGoods, -stoneCount * rule.required_num, material}}));
		}
		tick(0.5);
	}
}

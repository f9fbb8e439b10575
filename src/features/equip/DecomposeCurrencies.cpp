/*
 * Fills the currency area of the decomposing tab and answers taps on its source buttons. Coins and
 * spirit come from the role, the three stones from counts in the bag. Each of the subscribed
 * events redraws all the amounts, not only the one that changed. The caller chooses with
 * showCurrenciesFor which group of currencies is visible.
 */
#include "features/equip/DecomposeCurrencies.h"
#include "core/SoundManager.h"
#include "features/equip/EquipRules.h"
#include "features/equip/EquipUI.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "hud/NoticeEvents.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/LackOfRes.h"

namespace {
constexpr int MOUNT_STONE = 91330001, BETTER_MOUNT_STONE = 91330002;

// Shows where to get more of a currency. `position` counts the buttons from 1.
void showCurrencySource(int position)
{
	// The order must match the buttons: position 1 is the coin and position 5 the better mount
	// stone.
	static constexpr int CURRENCIES[] = {LackOfResType::eCoin, LackOfResType::eFightingSpirit, WASH_STONE, MOUNT_STONE,
										 BETTER_MOUNT_STONE};
	the<SoundManager>().playButtonClickEffect();
	// A position outside the list, such as 6, opens the recharge screen instead.
	if(position >= 1 && position <= std::ssize(CURRENCIES))
		showLackOfResCfgAlert(CURRENCIES[position - 1]);
	else
		the<Screens>().show("RechargeUI");
}
}

// Sets up the pictures and subscriptions but no amounts. The labels change only when showAmounts
// is called or one of the events arrives.
DecomposeCurrencies::DecomposeCurrencies(EquipUI &workshop) : workshop(workshop)
{
	workshop.on("onBtnShowSource", [](int position) { showCurrencySource(position); });

	const std::pair<const char *, int> stones[] = {{"nodeDecomposeStone", WASH_STONE},
												   {"nodeDecomposeMount1", MOUNT_STONE},
												   {"nodeDecomposeMount2", BETTER_MOUNT_STONE}};
	for(auto &[place, stone] : stones)
		workshop.node(place).addNew<Sprite>(getCurrencySpriteFrameName(stone)).setScale(0.6f);

	// ON_CHECK_NOTICE_UPDATE also reports changes of the bag.
	for(auto *event : {&ON_COIN_NUM_CHANGE, &ON_FIGHTING_SPIRIT_NUM_CHANGE, &ON_CHECK_NOTICE_UPDATE})
		workshop.keepSubscription(the<Event>().Register(*event, [this] { showAmounts(); }));
}

void DecomposeCurrencies::showAmounts()
{
	const auto &role = the<RoleController>();
	const auto &pack = the<PackController>();
	const std::pair<const char *, int64_t> amounts[] = {
		{"ttfDecomposeCoin", role.get_coin()},
		{"ttfDecomposeSpirit", role.get_fighting_spirit()},
		{"ttfDecomposeStone", pack.get_good_num_by_base_good_id(WASH_STONE)},
		{"ttfDecomposeMount1", pack.get_good_num_by_base_good_id(MOUNT_STONE)},
		{"ttfDecomposeMount2", pack.get_good_num_by_base_good_id(BETTER_MOUNT_STONE)}};
	for(auto &[label, amount] : amounts)
		workshop.node<Label>(label).setText(format_currency_num(amount));
}

void DecomposeCurrencies::showCurrenciesFor(int kind)
{
	// Exactly one of the two groups is visible. Any kind other than mount gear gets the one for
	// equipment.
	const bool isMountEquipment = kind == GoodType::eMountEquip;
	workshop.node("nodeEquipCurrency").setVisible(!isMountEquipment);
	workshop.node("nodeMountCurrency").setVisible(isMountEquipment);
}

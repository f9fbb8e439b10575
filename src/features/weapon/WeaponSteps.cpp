/*
 * Fills the strengthening tab and the forging tab of the weapon screen from the table rows of the
 * current and the next step. The row of the current step holds the price and the material for
 * going on, while the next row tells whether there is a further step. Both functions remove the
 * old material before they add new, so they can be called again after each change.
 */
#include "features/weapon/WeaponSteps.h"
#include "config/tables/StrengthenCfg.h"
#include "config/tables/WeaponCfg.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/weapon/WeaponController.h"
#include "ui/CombatPower.h"
#include "ui/Formats.h"
#include "ui/Screen.h"
#include "ui/widgets/Growth.h"

namespace {
std::string formatCoins(int amount)
{
	return std::to_string(amount) + text("common.coin");
}

std::string formatFirstAttribute(const WeaponStrengthenRow *row)
{
	// A missing row and a row without attributes both give an empty text, which clears the label.
	if(!row || row->attr_list.empty())
		return "";
	return getBaTypeStr(row->attr_list[0].type) + ":" + std::to_string(row->attr_list[0].value);
}

// The first material has a place of its own. The others are in a row.
void showForgeMaterials(const DialogUI &weaponScreen, const std::vector<GoodsNum> &materials)
{
	constexpr float COLUMN_WIDTH = 220;
	for(size_t i = 0; i < materials.size(); i++) {
		const bool isFirst = i == 0;
		Node &place = weaponScreen.node(isFirst ? "nodeForgeGoods" : "nodeForgeMore").addNew<Node>();
		// The material at index 1 is placed at 0 and the one at index 2 at 220. For index 0 the
		// subtraction is skipped, as it would wrap around in an unsigned number.
		place.setX(isFirst ? 0 : (i - 1) * COLUMN_WIDTH);
		showMaterial(place, materials[i].goods_id, materials[i].num, {.width = 190, .icon = 70});
	}
}
}

// After the last step there is no next value and no price.
void updateStrengthenInfo(const DialogUI &weaponScreen)
{
	const WeaponStrengthenRow *currentStep = the<WeaponController>().getStrengthenRow();
	const WeaponStrengthenRow *nextStep = the<WeaponController>().getStrengthenRow(1);
	// The current value is shown after the last step, too. The next value, the next level and the
	// arrow then disappear, because nextStep is null.
	weaponScreen.node<Label>("ttfNow").setText(formatFirstAttribute(currentStep));
	weaponScreen.node<Label>("ttfNext").setText(formatFirstAttribute(nextStep));
	weaponScreen.node<Label>("ttfNextLevel").setText(nextStep ? levelText(nextStep->step) : "");
	weaponScreen.node("sprArrow").setVisible(nextStep);

	// Both rows are needed: the current one holds the price, and without a next one there is
	// nothing to pay for.
	const bool canContinue = currentStep && nextStep;
	weaponScreen.node<Label>("ttfCost").setText(canContinue ? formatCoins(currentStep->need_coin) : "");
	Node &materialPlace = weaponScreen.node("nodeGoods");
	materialPlace.removeChildren();
	if(canContinue && !currentStep->need_goods.empty()) {
		// This tab shows only the first material of the step.
		const auto &material = currentStep->need_goods[0];
		showMaterial(materialPlace, material.goods_id, material.num, {.width = 210, .icon = 70});
	}
}

// After the last step there are no materials, but the labels still describe the weapon. Its table row then has the
// level 0 and the price 0.
void updateForgeInfo(const DialogUI &weaponScreen)
{
	// This comes before the check for a missing row, so that no old material stays on the screen
	// in that case.
	for(const char *place : {"nodeForgeGoods", "nodeForgeMore"})
		weaponScreen.node(place).removeChildren();
	const WeaponRow *weapon = the<WeaponController>().getForgeRow();
	if(!weapon)
		return;

	const bool hasNextStep = the<WeaponController>().getForgeRow(1);
	if(hasNextStep)
		showForgeMaterials(weaponScreen, weapon->forge_need_goods);

	const bool hasAttribute = !weapon->attr_list.empty();
	weaponScreen.node<Label>("ttfAttr").setText(hasAttribute ? getBaTypeStr(weapon->attr_list[0].type) : "");
	weaponScreen.node<Label>("ttfAttrValue").setText(hasAttribute ? std::to_string(weapon->attr_list[0].value) : "");
	weaponScreen.node<Label>("ttfDesc").setText(weapon->desc);
	weaponScreen.node<Label>("ttfName").setText(weapon->name);
	weaponScreen.node<Label>("ttfLevel").setText(levelText(weapon->required_lv));
	weaponScreen.node<Label>("ttfForgeCost").setText(formatCoins(weapon->forge_need_coin));
}

/*
 * Lets the player spend material on stars for the weapon's glow, and shows the hero with the glow
 * of a chosen level. The upgrade and wear buttons send requests, and the dialog is redrawn when
 * the controller's events report the result, so it shows no gain in advance. The two options live
 * in the controller and are redrawn directly. `shownLevel` is the level being looked at, which may
 * differ from the one reached; refresh() sets it back.
 */
#include "features/shiningweapon/ShiningWeaponUI.h"
#include "battle/show/RoleGraph.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/RoleTpltCfg.h"
#include "config/tables/ShiningWeaponCfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "engine/Theatre.h"
#include "features/pack/PackController.h"
#include "features/pack/PackEvents.h"
#include "features/role/RoleController.h"
#include "features/shiningweapon/GlowLevelPanel.h"
#include "features/shiningweapon/ShiningWeaponController.h"
#include "features/shiningweapon/ShiningWeaponEvents.h"
#include "ui/Icons.h"
#include "ui/LackOfRes.h"
#include "ui/widgets/Growth.h"

namespace {
constexpr int PROTECTION_FAMILY = 9129; // first digits of the goods ids in PROTECTIONS

// Pictures of a lit star, by the level of the glow.
constexpr const char *LIT_STARS[] = {"common_xingxinglv.png", "common_xingxinglan.png", "common_xingxingzi.png",
									 "common_xingxingliang.png", "common_1_xingxinghong.png"};

// Items that protect the stars when an attempt fails. Each is used from its `level` of the glow on. The highest level
// comes first, because the first row that the glow has reached counts.
constexpr struct {
	int level, goods;
	const char *picture;
} PROTECTIONS[] = {{8, 91290003, "common_1_gaojibaodi.png"},
				   {5, 91290002, "common_1_zhongjibaodi.png"},
				   {0, 91290001, "common_1_dijibaodi.png"}};

ShiningWeaponController &glowController()
{
	return the<ShiningWeaponController>();
}
}

std::vector<int> ShiningWeaponUI::onPullData()
{
	glowController().query_info();
	return replyCommandNumbers<WeaponGlowState>();
}

void ShiningWeaponUI::initUI()
{
	const auto &role = the<RoleController>();
	// The figure must match the player's career, because load_weapon() derives the id of the glow
	// effect from the figure's resource id.
	hero = RoleGraph::create(the<RoleTpltCfg>().getByCareerGender(role.get_career(), role.get_gender()).res_id);
	node("nodeHero").add(hero);

	showBalance(node<Label>("ttfGold"), node("sprGold"), CurrencyType::eGold);
	showBalance(node<Label>("ttfCoin"), node("sprCoin"), CurrencyType::eCoin);

	initButtons();

	auto &event = the<Event>();
	keepSubscription(event.Register(SHINING_WEAPON_UPSTAR_SUCCESS, [this] {
		// A star that completes a level leaves star() at 0, as with 20 stars, so there is no lit
		// star for the light to start from. The panel with the new level opens instead.
		if(glowController().star())
			playNewStarFlight();
		refresh();
	}));
	keepSubscription(event.Register(SHINING_WEAPON_UPSTAR_FAIL, [this] { refresh(); }));
	// Triggered for a new level, just before the success event, and also after the player has put
	// on another glow or taken it off.
	keepSubscription(event.Register(SHINING_WEAPON_LEVEL_INFO_UPDATE, [this] {
		openGlowLevelPanel();
		showMaterials();
	}));
	keepSubscription(event.Register(ON_PACK_CELL_UPDATE, [this](auto &) { showMaterials(); }));
}

// The panel with the new level isn't part of this dialog. It would stay open if the start of a fight closes the dialog.
void ShiningWeaponUI::destroy(bool)
{
	closeGlowLevelPanel();
}

void ShiningWeaponUI::initButtons()
{
	const auto attempt = [](int times) {
		// The options are read at the moment of the tap, so a change made just before counts.
		glowController().weapon_upstar(times, glowController().is_auto_buy(), glowController().is_use_protection());
	};
	onButton("menuItemWeaponUpstar", [attempt] { attempt(1); });
	onButton("menuItemWeaponUpstarTen", [attempt] { attempt(10); });

	onButton("menuItemAutoBuy", [this] {
		glowController().change_auto_buy_state();
		showMaterials();
	});
	onButton("menuItemUseProtection", [this] {
		glowController().change_use_protection_state();
		showMaterials();
	});

	onButton("menuItemTakeOff", [] { glowController().use_weapon(0); });
	// Sends the level on display, which may not be reached yet. The worn glow changes when a
	// successful reply arrives.
	onButton("menuItemUseShiningWeapon", [this] { glowController().use_weapon(shownLevel); });
	onButton("menuItemPrevPage", [this] { showGlowAtLevel(shownLevel - 1); });
	onButton("menuItemNextPage", [this] { showGlowAtLevel(shownLevel + 1); });
	on("onBtnShowSource", [this](int tag) { openMaterialSource(tag); });
}

void ShiningWeaponUI::openMaterialSource(int sourceTag)
{
	// The values must match the tags passed to "onBtnShowSource", so the order of the names
	// matters: COIN is 2, SAND 3 and PROTECTION 4.
	enum { GOLD = 1, COIN, SAND, PROTECTION };
	the<SoundManager>().playButtonClickEffect();
	switch(sourceTag) {
	case GOLD: the<Screens>().show("RechargeUI"); return;
	case COIN: return showLackOfResCfgAlert(LackOfResType::eCoin);
	case SAND: return showLackOfResCfgAlert(ShiningWeaponController::GOODS_ID);
	case PROTECTION: return showLackOfResCfgAlert(PROTECTION_FAMILY);
	default: return;
	}
}

void ShiningWeaponUI::refresh()
{
	showGlowAtLevel(glowController().level());
	showStars();
	showNextStarUpgrade();
	showMaterials();
}

// ---------------------------------------------------------------- the hero with the glow, and its stars

// The player can also look at levels that aren't reached yet.
void ShiningWeaponUI::showGlowAtLevel(int level)
{
	const auto &looks = glowController().get_weapon_resource_list();
	// The list is sorted by level, so its last entry is the highest. It is empty until the state
	// has arrived.
	const int highestLevel = looks.empty() ? 0 : looks.back().level;
	// With looks up to level 8, a request for 9 shows 8. std::clamp needs an upper bound that
	// isn't below the lower one, hence the max().
	shownLevel = std::clamp(level, 0, std::max(0, highestLevel));
	node<Label>("ttfPage").setText(text("shining_weapon.cur_level", shownLevel));
	// A level without a look gives 0, which removes the previous effect.
	glowController().load_weapon(*hero, glowController().get_weapon_resource(shownLevel));
	node<MenuItem>("btnPrev").setEnabled(shownLevel > 0);
	node<MenuItem>("btnNext").setEnabled(shownLevel < highestLevel);
}

void ShiningWeaponUI::showStars()
{
	// Level 6 takes the fifth picture, as does every level from 4 on. The explicit int is needed
	// because std::size() is unsigned and the level isn't.
	const int colorIndex = std::clamp<int>(glowController().level(), 0, std::size(LIT_STARS) - 1);
	// The star nodes are found by the numbers 1 to 10. With 23 stars, numbers 1 to 3 are lit, in
	// the picture for level 2.
	for(int number = 1; number <= ShiningWeaponController::STARS_PER_LEVEL; number++)
		if(auto *star = dynamic_cast<Sprite *>(node("nodeStars").findChild(number))) {
			const bool isLit = number <= glowController().star();
			star->setFrame(isLit ? LIT_STARS[colorIndex] : "common_xingxingdi.png");
			star->setScale(isLit ? 1.5f : 1.25f);
		}
}

// ---------------------------------------------------------------- the next star

void ShiningWeaponUI::showNextStarUpgrade()
{
	constexpr float FULL_WIDTH = 328, WIDTH_AT_TOP = 190; // At the highest level a note fills the rest of the width.
	const auto &table = the<ShiningWeaponCfg>();
	const ShiningWeaponRow *current = table.get(glowController().get_star_lv());
	const ShiningWeaponRow *next = table.get(glowController().get_star_lv() + 1);
	node<Label>("ttfLevel").setText(std::to_string(glowController().level()) + " " + text("common.level_1"));

	// Stands in for a missing row, so the comparison also works without a current or a next star.
	const std::vector<AttrValue> none;
	const auto changes = compareAttributes(current ? current->attr_add : none, next ? next->attr_add : none);
	showAttributeChanges(node("nodeGains"), changes, {.width = next ? FULL_WIDTH : WIDTH_AT_TOP, .lineHeight = 46});
	showCombatPower(node("nodePower"), current ? count_ba_attr_list_power(current->attr_add) : 0);
	node("ttfTop").setVisible(!next);

	std::string successRate = "--", cost = "--";
	if(next) {
		// The table holds hundredths of a percent: 2550 becomes 25.5%.
		successRate = numberToText(next->success_rate / 100.0) + "%";
		cost = next->consume.empty() ? "0" : std::to_string(next->consume[0].num);
	}
	node<Label>("ttfRate").setText(successRate);
	node<Label>("ttfCost").setText(cost);
}

void ShiningWeaponUI::showMaterials()
{
	constexpr int SAND = ShiningWeaponController::GOODS_ID;
	Node &sand = node("nodeSand");
	sand.removeChildren();
	sand.add(createGoodIcon(SAND, {.size = {52, 52}}));
	node<Label>("ttfSand").setText(std::to_string(the<PackController>().get_good_num_by_base_good_id(SAND)));
	// The badge needs material for five attempts, the same threshold as for the icon in town.
	setNoticeVisible(node("btnUpstar"), glowController().can_do_upstar());

	// At level 7 the first match is the row for 5. The row for 0 matches every level from 0 up, so
	// the search finds a row and the result can be dereferenced.
	const auto protection =
		std::ranges::find_if(PROTECTIONS, [](auto &row) { return glowController().level() >= row.level; });
	node<Sprite>("sprProtection").setFrame(protection->picture);
	node<Label>("ttfProtection").setText(text("shining_weapon.use_protection", getGoodName(protection->goods)));

	node<MenuItem>("btnProtection").setSelected(glowController().is_use_protection());
	node<MenuItem>("btnAutoBuy").setSelected(glowController().is_auto_buy());
	node<Label>("ttfPrices")
		.setText(text("shining_weapon.prices", glowController().getGoodsPrice(SAND),
					  glowController().getGoodsPrice(protection->goods)));
}

// A light flies from the new star into the weapon.
void ShiningWeaponUI::playNewStarFlight()
{
	// The controller already has the new count, so star() is the number of the last star gained.
	const Node *star = node("nodeStars").findChild(glowController().star());
	if(!star)
		return;
	// The light is added to the stage and not to this dialog, so its path needs world coordinates.
	// It starts at the middle of the star.
	const Vec2 starPosition = star->localToWorld({star->size().width / 2, star->size().height / 2});
	const Vec2 weaponPosition = node("nodeHero").localToWorld({0, 100});
	const Vec2 aboveWeapon = weaponPosition + Vec2{0, 80};
	the<Theatre>().stage()->add(createFlyingLight(starPosition, aboveWeapon, weaponPosition), LayerOrder::eULTips);
}

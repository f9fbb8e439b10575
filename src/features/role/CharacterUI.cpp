/*
 * Draws the hero, his equipment slots and his attributes from the controllers, and embeds the
 * player's bag as the other page. initUI() creates the lasting parts, namely the bag, the figure,
 * the tabs and the subscriptions; refresh() then redraws the attributes and the slots. Each event
 * redraws only the part it concerns. heroFigure and pack are plain pointers to children of the
 * layout's nodes, so those children must stay in place while the screen is in use.
 */
#include "features/role/CharacterUI.h"
#include "battle/show/RoleGraph.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/EquipPartCfg.h"
#include "config/tables/ExpCfg.h"
#include "config/tables/GoodsCfg.h"
#include "core/Log.h"
#include "core/SoundManager.h"
#include "engine/Gauge.h"
#include "features/equip/EquipController.h"
#include "features/equip/EquipEvents.h"
#include "features/pack/PackUI.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "features/shiningweapon/ShiningWeaponController.h"
#include "features/wing/WingController.h"
#include "scene/Dress.h"
#include "ui/ArtNum.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/LackOfRes.h"
#include "ui/TipsManager.h"
#include "ui/widgets/Button.h"
#include "ui/widgets/Growth.h"
#include "ui/widgets/Palette.h"

namespace {
// Labels, and the functions that return their values.
constexpr std::pair<const char *, int (RoleController::*)() const> ATTRIBUTE_LABELS[] = {
	{"ttfForce", &RoleController::get_force},
	{"ttfExtAttack", &RoleController::get_attack},
	{"ttfExtDefence", &RoleController::get_total_defence},
	{"ttfAp", &RoleController::get_ap},
	{"ttfAccuracy", &RoleController::get_accuracy},
	{"ttfCrit", &RoleController::get_crit},
	{"ttfTenacity", &RoleController::get_tenacity},
	{"ttfBlock", &RoleController::get_block},
};

// An empty slot for equipment, or a locked one with the level that opens it.
std::shared_ptr<Node> createEmptySlot(int cell, int requiredLevel)
{
	// The same comparison decides in onSlotTapped() whether a tap has an effect, so the two must
	// agree about which slots are open.
	const bool isOpen = the<RoleController>().get_lv() >= requiredLevel;
	auto frame = std::make_shared<Sprite>(isOpen ? "common_tubiaokuang.png" : "common_suotodi.png");
	const Vec2 middle{frame->size().width / 2, frame->size().height / 2};
	if(isOpen) {
		frame->addNew<Sprite>(getEquipBaseFrameName(cell)).setPosition(middle);
		frame->addNew<Sprite>("common_zhandouli+.png").setPosition(middle);
	} else {
		auto &levelLabel = frame->addNew<Label>(text("pack.equip_unlockcell_lv", requiredLevel), 14);
		levelLabel.setAnchor({0.5f, 0.5f});
		levelLabel.setColor(colorOnDarkBackground(Color::GOLDEN));
		levelLabel.setPosition(middle.x, 14);
	}
	return frame;
}

// A cell without a row in the table needs level 0, so it counts as open.
int getRequiredLevel(int cell)
{
	const EquipPartRow *part = the<EquipPartCfg>().get(cell);
	return part ? part->open_lv : 0;
}

// An empty open slot leads to the alert about missing equipment, and a locked one only makes the
// sound. A worn item shows its tips if the goods table knows it; otherwise its id is logged.
void onSlotTapped(int cell, Node &slot)
{
	the<SoundManager>().playTabClickEffect();
	const DATA_GOODS_BRIEF *wornItem = the<EquipController>().get_load_equip_by_cell(cell);
	if(!wornItem) {
		const bool isOpen = the<RoleController>().get_lv() >= getRequiredLevel(cell);
		if(isOpen)
			showLackOfResCfgAlert(GoodType::eEquip);
	} else if(the<GoodsCfg>().get(wornItem->goods_id))
		the<TipsManager>().showTips(TipsType::eEquip, {*wornItem, TipItem::worn}, slot);
	else
		ccwarn("unknown equip %d", wornItem->goods_id);
}

// The attribute's number completes the key of its text: 3 gives battle_attr_desc_3.
std::shared_ptr<Node> createAttributeHint(int attribute)
{
	constexpr Size PANEL_SIZE{440, 120}, TEXT_SIZE{400, 100};
	auto hint = std::make_shared<Node>();
	hint->addNew<Panel>("common_tipskuang.png", PANEL_SIZE);
	auto &description = hint->addNew<Label>(text("battle_attr_desc_" + std::to_string(attribute)), 24);
	description.setFixedSize(TEXT_SIZE, Align::middle, Align::middle);
	description.setAnchor({0.5f, 0.5f});
	description.setColor(colorOnDarkBackground(Color::CANARY));
	return hint;
}

// Explains an attribute while the player holds a finger on it.
void explainAttributes(Node &attributeNodes)
{
	// Each child's tag in the layout is the number of the attribute it explains, so a new child
	// needs a tag that has a text.
	for(Node *attributeNode : attributeNodes.children())
		Button::registerLongPressHandler(*attributeNode, {.onHold = [attributeNode](bool begins) {
			const int attribute = attributeNode->tag;
			if(begins)
				the<TipsManager>().showTips(TipsType::eCustom, createAttributeHint(attribute), *attributeNode);
			else
				the<TipsManager>().hideTips();
		}});
}
}

// Tabs count from 1, so 0 can't be mistaken for one of them.
int CharacterUI::getCurTab()
{
	const CharacterUI *screen = getBuiltInstance();
	return screen ? screen->tabs.get_cur_tab() : 0;
}

void CharacterUI::initUI()
{
	on("onResonate", [] { the<Screens>().show("JadeStoneSuiteUI"); });
	on("onTitle", [] { the<Screens>().show("TitleUI"); });
	pack = &node("nodePack").addNew<PackUI>(PackOptions{.tapItem = showItemTips});
	// The figure must exist before the first showAttributes() or jade suite event, since both use
	// heroFigure without a check for null.
	initFigure();
	initTabs();
	explainAttributes(node("nodeAttrClick"));
	hideTownWhileOpen();

	showBalance(node<Label>("ttfGold"), node("nodeGold"), CurrencyType::eGold);
	showBalance(node<Label>("ttfCoin"), node("nodeCoin"), CurrencyType::eCoin);

	keepSubscription(the<Event>().Register(ON_ROLE_ATTR_UPDATED, [this] { showAttributes(); }));
	keepSubscription(the<Event>().Register(ON_EQUIP_INFO_UPDATE, [this] { showEquipSlots(); }));
	keepSubscription(the<Event>().Register(ON_JADE_STONE_SUITE_INFO_CHANGE, [this](const OwnJadeSuitChanged &suite) {
		showJadeStoneSuite(suite.max_suite_id);
	}));
}

void CharacterUI::initFigure()
{
	Node &place = node("roleContainer");
	place.add(SceneEffect::create(HERO_LIGHT));
	const auto figure = createHeroFigure();
	figure->setGraphScale(HERO_SCALE);
	place.add(figure);
	// The container shares ownership of the figure, so the plain pointer stays valid after the
	// local one is gone.
	heroFigure = figure.get();
	showJadeStoneSuite(the<RoleController>().get_jade_stone_suite_id());
}

// Only one button is visible: the one that leads to the other page.
void CharacterUI::initTabs()
{
	const auto buttons = nodes<MenuItem>({"btnPackTab", "btnAttributeTab"});
	const auto showOtherButton = [buttons](int selectedTab, int) {
		for(size_t i = 0; i < buttons.size(); i++) {
			// Buttons are indexed from 0 and tabs from 1: when tab 1 is selected, button 0 is
			// hidden and button 1 leads to tab 2.
			const int buttonTab = i + 1;
			buttons[i]->setSelected(false);
			buttons[i]->setVisible(buttonTab != selectedTab);
		}
	};
	tabs =
		Tab({.items = buttons, .views = {&node("nodePack"), &node("attributeView")}, .clickHandler = showOtherButton});
	// Only the attribute page needs a switch here; any other initial tab leaves the choice that
	// Tab made itself.
	if(initialTab == TabAttribute)
		tabs.set_cur_tab(TabAttribute, true);
}

void CharacterUI::refresh()
{
	showAttributes();
	showEquipSlots();
}

void CharacterUI::showAttributes()
{
	const auto &player = the<RoleController>();
	node<Label>("ttfRoleName").setText(player.get_name());
	node<Label>("ttfLv").setText(levelText(player.get_lv()));
	node<Label>("ttfCareer").setText(getCareerStr(player.get_career()));
	node<Label>("ttfHp").setText(std::to_string(player.get_hp()));
	// Each entry pairs a label with a pointer to a getter, so another plain number needs only a
	// new entry in the table.
	for(auto &[label, getValue] : ATTRIBUTE_LABELS)
		node<Label>(label).setText(std::to_string((player.*getValue)()));

	constexpr float POWER_SCALE = 1.1f;
	Node &powerNode = node("nodeRolePower");
	// The number is a new node each time, so the old one has to go first, or the two would
	// overlap.
	powerNode.removeChildren();
	const auto powerNumber = getArtNum("common_zhandouli", player.get_power());
	powerNumber->setScale(POWER_SCALE);
	powerNode.add(powerNumber);

	showExperience();
	showGuild();

	// The jade suite has a message of its own, which may arrive before the role's attributes contain the new suite.
	the<WingController>().load_wing(*heroFigure, player.get_wing_id());
	the<ShiningWeaponController>().load_weapon(*heroFigure, player.get_shining_weapon_id());
}

void CharacterUI::showExperience()
{
	const auto &player = the<RoleController>();
	const ExpRow *levelRow = the<ExpCfg>().get(player.get_lv());
	// A level without a row gives 0, which the gauge below treats as an empty bar instead of
	// dividing by it.
	const int neededExp = levelRow ? levelRow->exp : 0;
	node<Label>("ttfExp").setText(fillPlaceholders("%d/%d", {player.get_exp(), neededExp}));
	// The factor 100.f makes the division a fractional one: 150 of 400 gives 37.5, where whole
	// numbers alone would lose the half.
	node<Gauge>("processbarExp").setPercent(neededExp > 0 ? 100.f * player.get_exp() / neededExp : 0);
}

void CharacterUI::showGuild()
{
	const auto &player = the<RoleController>();
	auto &nameLabel = node<Label>("ttfGuild"), &positionLabel = node<Label>("ttfGuildPos");
	// A guild id of 0 means that the player is in no guild.
	if(player.get_guild_id()) {
		nameLabel.setText(player.get_guild_name());
		// The position's number completes the key, as in union.position1, so each position needs a
		// text of its own.
		positionLabel.setText(text("union.position" + std::to_string(player.get_guild_pos())));
	} else {
		nameLabel.setText(text("guild.notjoin"));
		positionLabel.setText(text("guild.noPos"));
	}
}

// The slots come from the layout, and the tag of each is the cell whose item it shows.
void CharacterUI::showEquipSlots()
{
	for(Node *slot : node("equipView").children()) {
		const int cell = slot->tag;
		showEquipSlot(*slot, cell);
	}
}

void CharacterUI::showEquipSlot(Node &slot, int cell)
{
	// Removes the old button together with the old picture; otherwise each refresh would leave
	// another button on the slot.
	slot.removeChildren();
	const DATA_GOODS_BRIEF *wornItem = the<EquipController>().get_load_equip_by_cell(cell);
	std::shared_ptr<Node> picture;
	if(wornItem) {
		// An item may come without equip_info, and then counts as not strengthened.
		const int strengthenStep = wornItem->equip_info ? wornItem->equip_info->strengthen_step : 0;
		picture = createEquipIcon(wornItem->goods_id, strengthenStep, true);
	} else
		picture = createEmptySlot(cell, getRequiredLevel(cell));
	slot.add(picture);

	auto &button = slot.addNew<MenuItem>();
	button.setSize(picture->size());
	// The button keeps a plain pointer to the picture, as the place for the tips. The slot holds
	// both and drops both at the next redraw, so neither should be removed alone.
	button.onTap = [cell, picture = picture.get()](int, MenuItem &) { onSlotTapped(cell, *picture); };
}

void CharacterUI::showJadeStoneSuite(int suiteId)
{
	constexpr int GLOW_EFFECT = 47; // also the tag of its node
	heroFigure->updateJadeStoneSuite(suiteId);
	Node &resonateButton = node("nodeResonate");
	// Looking for the glow by its tag makes repeated calls harmless: going from suite 0 to 2 adds
	// it, from 2 to 3 keeps the same one, and back to 0 removes it.
	Node *glow = resonateButton.findChild(GLOW_EFFECT);
	if(suiteId > 0 && !glow)
		resonateButton.add(SceneEffect::create(GLOW_EFFECT, {.removes = false}), 0, GLOW_EFFECT);
	else if(suiteId <= 0 && glow)
		glow->remove();
}

void CharacterUI::destroy(bool)
{
	// The bag is a screen of its own inside this one, so its cleanup has to be started from here.
	pack->destroy();
}

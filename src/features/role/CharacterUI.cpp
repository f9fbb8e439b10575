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
constexpr int RESONANCE = 47; // id of the glow on the button for resonating jade stones
constexpr float POWER_SCALE = 1.1f;

constexpr std::pair<const char *, int (RoleController::*)() const> FIGURES[] = {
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
std::shared_ptr<Node> createEmptySlot(int cell, int opensAt)
{
	const bool open = the<RoleController>().get_lv() >= opensAt;
	auto frame = std::make_shared<Sprite>(open ? "common_tubiaokuang.png" : "common_suotodi.png");
	const Vec2 middle{frame->size().width / 2, frame->size().height / 2};
	if(open)
		for(const std::string &picture : {getEquipBaseFrameName(cell), std::string("common_zhandouli+.png")})
			frame->addNew<Sprite>(picture).setPosition(middle);
	else {
		auto &level = frame->addNew<Label>(text("pack.equip_unlockcell_lv", opensAt), 14);
		level.setAnchor({0.5f, 0.5f});
		level.setColor(colorOnDarkBackground(Color::GOLDEN));
		level.setPosition(middle.x, 14);
	}
	return frame;
}

int opensAt(int cell)
{
	const EquipPartRow *part = the<EquipPartCfg>().get(cell);
	return part ? part->open_lv : 0;
}

void onSlotTapped(int cell, Node &slot)
{
	the<SoundManager>().playTabClickEffect();
	const DATA_GOODS_BRIEF *worn = the<EquipController>().get_load_equip_by_cell(cell);
	if(!worn) {
		if(the<RoleController>().get_lv() >= opensAt(cell))
			showLackOfResCfgAlert(GoodType::eEquip);
	} else if(the<GoodsCfg>().get(worn->goods_id))
		the<TipsManager>().showTips(TipsType::eEquip, {*worn, TipItem::worn}, slot);
	else
		ccwarn("unknown equip %d", worn->goods_id);
}

std::shared_ptr<Node> createAttributeHint(int attribute)
{
	constexpr Size PLATE{440, 120}, WORDS{400, 100};
	auto hint = std::make_shared<Node>();
	hint->addNew<Panel>("common_tipskuang.png", PLATE);
	auto &words = hint->addNew<Label>(text("battle_attr_desc_" + std::to_string(attribute)), 24);
	words.setFixedSize(WORDS, Align::middle, Align::middle);
	words.setAnchor({0.5f, 0.5f});
	words.setColor(colorOnDarkBackground(Color::CANARY));
	return hint;
}

// Explains an attribute while the player holds a finger on it.
void explainAttributes(Node &places)
{
	for(Node *place : places.children())
		Button::registerLongPressHandler(*place, {.onHold = [place](bool begins) {
			if(begins)
				the<TipsManager>().showTips(TipsType::eCustom, createAttributeHint(place->tag), *place);
			else
				the<TipsManager>().hideTips();
		}});
}
}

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
	initFigure();
	initTabs();
	explainAttributes(node("nodeAttrClick"));
	hideTownWhileOpen();
	showBalance(node<Label>("ttfGold"), node("nodeGold"), CurrencyType::eGold);
	showBalance(node<Label>("ttfCoin"), node("nodeCoin"), CurrencyType::eCoin);
	keepSubscription(the<Event>().Register(ON_ROLE_ATTR_UPDATED, [this] { showAttributes(); }));
	keepSubscription(the<Event>().Register(ON_EQUIP_INFO_UPDATE, [this] { showEquipSlots(); }));
	keepSubscription(the<Event>().Register(ON_JADE_STONE_SUITE_INFO_CHANGE,
										   [this](const SCMD15033 &suite) { showJadeStoneSuite(suite.max_suite_id); }));
}

void CharacterUI::initFigure()
{
	Node &place = node("roleContainer");
	place.add(SceneEffect::create(HERO_LIGHT));
	const auto figure = createHeroFigure();
	figure->setGraphScale(HERO_SCALE);
	place.add(figure);
	heroFigure = figure.get();
	showJadeStoneSuite(the<RoleController>().get_jade_stone_suite_id());
}

// Only one button is visible: the one that leads to the other page.
void CharacterUI::initTabs()
{
	const auto buttons = nodes<MenuItem>({"btnPackTab", "btnAttributeTab"});
	tabs = Tab({.items = buttons,
				.views = {&node("nodePack"), &node("attributeView")},
				.clickHandler = [buttons](int tab, int) {
					for(size_t i = 0; i < buttons.size(); i++) {
						buttons[i]->setSelected(false);
						buttons[i]->setVisible(int(i) + 1 != tab);
					}
				}});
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
	for(auto &[label, get] : FIGURES)
		node<Label>(label).setText(std::to_string((player.*get)()));
	Node &power = node("nodeRolePower");
	power.removeChildren();
	const auto number = getArtNum("common_zhandouli", player.get_power());
	number->setScale(POWER_SCALE);
	power.add(number);
	showExperience();
	showGuild();
	dress(*heroFigure, getHeroEquipment(false));
}

void CharacterUI::showExperience()
{
	const auto &player = the<RoleController>();
	const ExpRow *row = the<ExpCfg>().get(player.get_lv());
	const int whole = row ? row->exp : 0;
	node<Label>("ttfExp").setText(fillPlaceholders("%d/%d", {player.get_exp(), whole}));
	node<Gauge>("processbarExp").setPercent(whole > 0 ? 100.f * player.get_exp() / whole : 0);
}

void CharacterUI::showGuild()
{
	const auto &player = the<RoleController>();
	const bool joined = bool(player.get_guild_id());
	node<Label>("ttfGuild").setText(joined ? player.get_guild_name() : text("guild.notjoin"));
	node<Label>("ttfGuildPos")
		.setText(text(joined ? "union.position" + std::to_string(player.get_guild_pos()) : "guild.noPos"));
}

void CharacterUI::showEquipSlots()
{
	for(Node *slot : node("equipView").children())
		showEquipSlot(*slot, slot->tag);
}

void CharacterUI::showEquipSlot(Node &slot, int cell)
{
	slot.removeChildren();
	const DATA_GOODS_BRIEF *worn = the<EquipController>().get_load_equip_by_cell(cell);
	const int step = worn && worn->equip_info ? worn->equip_info->strengthen_step : 0;
	const auto picture = worn ? createEquipIcon(worn->goods_id, step, true) : createEmptySlot(cell, opensAt(cell));
	slot.add(picture);
	auto &button = slot.addNew<MenuItem>();
	button.setSize(picture->size());
	button.onTap = [cell, picture = picture.get()](int, MenuItem &) { onSlotTapped(cell, *picture); };
}

void CharacterUI::showJadeStoneSuite(int suiteId)
{
	heroFigure->updateJadeStoneSuite(suiteId);
	Node &place = node("nodeResonate");
	Node *glow = place.findChild(RESONANCE);
	if(suiteId > 0 && !glow)
		place.add(SceneEffect::create(RESONANCE, {.removes = false}), 0, RESONANCE);
	else if(suiteId <= 0 && glow)
		glow->remove();
}

void CharacterUI::destroy(bool)
{
	pack->destroy();
}

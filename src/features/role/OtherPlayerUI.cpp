/*
 * Fills the profile of another player from the server's reply, which the screen keeps as a
 * constant copy. initUI builds the header, the lists of the pages and the figure up front, so
 * turning to a page only changes which node is visible. The strip of icons reports a choice, and
 * showPage shows the page whose number equals the chosen function. The lists draw their cells
 * through the free render functions, which combine the ids and levels of the message with names
 * and pictures found by those ids.
 */
#include "features/role/OtherPlayerUI.h"
#include "battle/show/RoleGraph.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/GeneralCfg.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/MountCfg.h"
#include "config/tables/RoleTpltCfg.h"
#include "config/tables/SacredWeaponCfg.h"
#include "config/tables/SkillCfg.h"
#include "core/MultiLang.h"
#include "features/general/GeneralLook.h"
#include "features/role/CharacterUI.h"
#include "features/role/RoleController.h"
#include "features/role/StrengthCompareUI.h"
#include "scene/Dress.h"
#include "ui/ArtNum.h"
#include "ui/Icons.h"
#include "ui/Portraits.h"
#include "ui/TipsManager.h"
#include "ui/widgets/Button.h"
#include "ui/widgets/Growth.h"
#include "ui/widgets/PageList.h"
#include "ui/widgets/Palette.h"

namespace {
// The functions of the pages, in their order. 0 is the page with the player's attributes.
constexpr int PAGES[] = {0,
						 FunctionIDS::Skill,
						 FunctionIDS::Mount,
						 FunctionIDS::SacredWeapon,
						 FunctionIDS::Strengthen,
						 FunctionIDS::General};

// A label, and the attribute that it shows.
struct AttributeLabel {
	const char *label;
	// Compared with the type of the entries that parse_ba_list returns.
	int attribute;
};
using enum BattleAttribute::Value;
// The pages share one screen, so the same attribute needs a differently named label on each of
// them: hp is ttfHp here, but ttfMountHp on the mount's page.
constexpr AttributeLabel PLAYER_ATTRIBUTES[] = {
	{"ttfHp", hp},		 {"ttfAccuracy", accuracy}, {"ttfTenacity", tenacity},	   {"ttfAttack", total_attack},
	{"ttfDodge", dodge}, {"ttfBlessing", blessing}, {"ttfDefence", total_defence}, {"ttfCrit", crit},
	{"ttfAp", ap}};
constexpr AttributeLabel MOUNT_ATTRIBUTES[] = {
	{"ttfMountHp", hp}, {"ttfMountAttack", total_attack}, {"ttfMountDefence", total_defence}};
constexpr AttributeLabel SACRED_WEAPON_ATTRIBUTES[] = {
	{"ttfSacredWeaponHp", hp}, {"ttfSacredWeaponAttack", total_attack}, {"ttfSacredWeaponDefence", total_defence}};
constexpr AttributeLabel GENERAL_ATTRIBUTES[] = {{"ttfGeneralHp", hp},
												 {"ttfGeneralAp", ap},
												 {"ttfGeneralAttack", total_attack},
												 {"ttfGeneralDefence", total_defence}};

// Takes the tables above whatever their length, because Labels is deduced as the array's type.
// Each label of the table is written, even if the message lacks its attribute, so none keeps an
// old text.
template <class Labels> void showAttributes(const DialogUI &screen, const Labels &labels, const DATA_BATTLE_ATTR &ba)
{
	const auto attributes = parse_ba_list(ba);
	for(auto &[label, type] : labels) {
		const auto attribute = std::ranges::find_if(attributes, [&](auto &entry) { return entry.type == type; });
		// A missing attribute counts as 0. The iterator is end() then and must not be
		// dereferenced.
		const auto value = attribute == attributes.end() ? 0 : attribute->value;
		screen.node<Label>(label).setText(std::to_string(value));
	}
}

// Adds a portrait, whose lower edge stands on the node.
void addPortrait(Node &parent, const std::shared_ptr<Sprite> &portrait, float width)
{
	// A sprite without a frame has no usable width, and the scale below divides by the width.
	if(!portrait || !portrait->frame())
		return;
	// One factor for both directions keeps the proportions: for a target width of 76, a picture
	// 152 wide is scaled by 0.5.
	portrait->setScale(width / portrait->size().width);
	portrait->setAnchor({0.5f, 0});
	parent.add(portrait);
}

void renderSkill(ListItem &cell, const DATA_OTHER_SKILL_INFO &info)
{
	const SkillRow *skill = the<SkillCfg>().get(info.id);
	// An id without a row in the config leaves the cell empty, because the layout is loaded only
	// after this check.
	if(!skill)
		return;
	Layout &layout = cell.load("ui/other_player_info_skill_item");
	// Without an icon, the texts below are still written.
	if(const auto icon = getSkillIcon(info.id)) {
		icon->setScale(0.8f);
		layout.node("nodeIcon").add(icon);
	}
	layout.node<Label>("ttfSkillName").setText(skill->name);
	layout.node<Label>("ttfSkillLv").setText("Lv" + std::to_string(info.level));
	// The message has no separate flag for this: a seq above 0 means that the skill is equipped.
	layout.node<Label>("ttfEquipState").setText(text(info.seq > 0 ? "skill.equiped" : "skill.not_equiped"));
}

void renderSacredWeapon(ListItem &cell, const DATA_OTHER_SACREDWEAPON_INFO &info)
{
	const SacredWeaponRow *weapon = the<SacredWeaponCfg>().get(info.base_id);
	// As with the skills, an unknown id ends here, before the cell gets its layout.
	if(!weapon)
		return;
	Layout &layout = cell.load("ui/other_player_info_sacredWeapon_item");
	writeInQualityColor(layout.node<Label>("ttfSacredWeaponName"), weapon->name, weapon->color);
	layout.node<Label>("ttfSacredWeaponLv").setText("Lv" + std::to_string(info.level));
	layout.node<Label>("ttfSacredWeaponStar").setText("x" + std::to_string(info.star));
	layout.node("nodeSacredWeaponIcon").add(createGoodIcon(weapon->icon));
}

// A tap only shows the item's tip: the player can't change another player's equipment.
void renderEquipment(ListItem &cell, const DATA_GOODS_BRIEF &item)
{
	constexpr float ICON_SIZE = 86, ICON_Y = 14, NAME_Y = -42;
	// equip_info may be absent, and the item is then drawn with step 0.
	const int strengthenStep = item.equip_info ? item.equip_info->strengthen_step : 0;
	const auto icon = createEquipIcon(item.goods_id, strengthenStep, false, {.size = {ICON_SIZE, ICON_SIZE}});
	icon->setPosition(0, ICON_Y);
	cell.add(icon);

	auto &name = cell.addNew<Label>(getGoodName(item.goods_id), 18);
	name.setColor(INK);
	name.setAnchor({0.5f, 0.5f});
	name.setPosition(0, NAME_Y);
	// The handler runs long after this call, so it holds its own copy of the item. It takes the
	// icon as a plain pointer, since a shared one, stored in a handler attached to that same icon,
	// would let the icon keep itself alive.
	Button::addClickHandler(*icon, [item, icon = icon.get()] {
		the<TipsManager>().showTips(TipsType::eEquip, TipItem(item, TipItem::others), *icon);
	});
}

void renderGeneral(ListItem &cell, const DATA_OTHER_GENERAL_INFO &info)
{
	const GeneralRow *general = the<GeneralCfg>().get(info.base_id);
	if(!general)
		return;
	Layout &layout = cell.load("ui/other_player_info_general_item");
	constexpr float PORTRAIT_WIDTH = 76;
	// The portrait is found through the monster that the general's row names, not through the
	// general's own id.
	const auto portrait = std::make_shared<Sprite>(getHeadAndHalf(ObjType::eMonster, general->monster_id).head);
	addPortrait(layout.node("nodeIcon"), portrait, PORTRAIT_WIDTH);
	layout.node<Sprite>("careerIcon").setFrame(get_career_icon_res(general->career));
	writeInQualityColor(layout.node<Label>("labelName"), general->name, general->color);
	layout.node<Label>("labelLv").setText("Lv" + std::to_string(info.lv));
	render_general_starlv(layout.node("nodeStar"), info.star_lv);
	layout.node<Label>("labelPower").setText(std::to_string(info.power));
}
}

void OtherPlayerUI::initUI()
{
	constexpr int ICONS_PER_PAGE = 5;
	onButton("menuItemStrengthCompare", [this] { StrengthCompareUI::showDlg(player.player_id); });
	// The profile may be the player's own, and then there is nobody to compare with.
	node("nodeStrengthCompare").setVisible(player.player_id != the<RoleController>().getRoleID());

	initHeader();
	showAttributes(*this, PLAYER_ATTRIBUTES, player.battle_info);
	initSkills();
	initMount();
	initSacredWeapons();
	initEquipment();
	initGenerals();

	// The strip gets the functions in the order of PAGES, so its position n, counted from 1,
	// stands for PAGES[n - 1].
	const std::vector<int> functions(std::begin(PAGES), std::end(PAGES));
	strip.emplace(node("nodeList"), functions, ICONS_PER_PAGE,
				  [this](FunctionStrip::Choice choice) { showPage(choice.function); });
	// Position 1 stands for function 0, the page with the attributes. The strip is an optional and
	// is empty until emplace, so this has to come after it.
	strip->selectIcon(1, true);
	initRole();
}

void OtherPlayerUI::initHeader()
{
	const auto &info = player.gen_info;
	node<Label>("ttfPlayerName").setText(info.name + " Lv:" + std::to_string(info.lv));
	node<Label>("ttfGuild").setText(info.guild_name);
	node<Label>("ttfPower").setText(std::to_string(info.power));
	node<Label>("ttfArenaRank").setText(std::to_string(info.arena_rank));
	constexpr float HEAD_WIDTH = 85;
	addPortrait(node("nodeHead"), createRoleHeadSprite(info.career, info.gender), HEAD_WIDTH);
}

void OtherPlayerUI::initRole()
{
	constexpr float TITLE_HEIGHT = 227; // larger than usual, like the figure
	constexpr float POWER_NUMBER_SCALE = 0.7f;

	const auto &info = player.gen_info;
	Node &place = node("nodeRole");
	// The order -1 puts the light behind the figure.
	place.add(SceneEffect::create(HERO_LIGHT), -1);
	const auto figure = RoleGraph::create(the<RoleTpltCfg>().getByCareerGender(info.career, info.gender).res_id);
	figure->setGraphScale(HERO_SCALE);
	place.add(figure);
	// The offset is relative to the figure's own height, so that titles end up equally high above
	// figures of different sizes. A figure 200 high gives 227 - 200 = 27, one 240 high gives -13.
	figure->nameNode().setOffsetAndVisibility(TITLE_HEIGHT - figure->getResourceHeight(), true);
	dress(*figure, {player.wing_id, player.title_id, player.jade_stone_suite_id, player.shining_weapon});

	const auto power = getArtNum("common_zhandouli", info.power);
	power->setScale(POWER_NUMBER_SCALE);
	// Centres the number on the node by moving it left by half of its scaled width. A width of 200
	// becomes 140 at scale 0.7, so x is -70.
	power->setPosition(-power->size().width * POWER_NUMBER_SCALE / 2, 0);
	node("nodePower").add(power);
}

void OtherPlayerUI::showPage(int functionId)
{
	// Goes through all the pages, so the one shown before needn't be remembered. A function that
	// isn't in PAGES would hide them all.
	for(int pageFunction : PAGES)
		node("nodePage" + std::to_string(pageFunction)).setVisible(pageFunction == functionId);
}

// The skills in the order of the message, without the normal attack.
void OtherPlayerUI::initSkills()
{
	// A copy, since the profile is constant and an entry has to be removed.
	auto skills = player.skill_info;
	// Depends on the career of the player shown, not on that of the viewer.
	const int normalAttack = the<SkillCfg>().getNormalAttackId(player.gen_info.career);
	std::erase_if(skills, [=](auto &skill) { return skill.id == normalAttack; });
	auto &list = List<DATA_OTHER_SKILL_INFO>::createIn(node("nodeSkills"),
													   {.repeat_x = 2, .repeat_y = 2, .enable_scroll = false});
	list.renderItemHandler = renderSkill;
	list.set_data(std::move(skills));
}

void OtherPlayerUI::initMount()
{
	// The training level selects the description, while the label below shows the mount's level,
	// which is a different field. Without a row for the training level, the description stays
	// empty.
	const MountTrainRow *training = the<MountCfg>().getMountTrainListByLevel(player.mount_info.train_lv);
	node<Label>("ttfMountLv").setText(std::to_string(player.mount_info.level));
	node<Label>("ttfMountSkillDesc").setText(training ? training->skill_desc : "");
	showAttributes(*this, MOUNT_ATTRIBUTES, player.mount_info.battle_attr);
}

void OtherPlayerUI::initSacredWeapons()
{
	initPagedList("nodeSacredWeapons", "SacredWeaponPage", 2, player.sacredWeapon_info, renderSacredWeapon);
	// The message brings these attributes in a field of their own, so nothing is added up from the
	// weapons in the list.
	showAttributes(*this, SACRED_WEAPON_ATTRIBUTES, player.sacredWeapon_ba);
}

void OtherPlayerUI::initEquipment()
{
	initPagedList("nodeEquips", "EquipPage", 4, player.equip_info, renderEquipment);
}

void OtherPlayerUI::initGenerals()
{
	initPagedList("nodeGenerals", "GeneralPage", 2, player.general_info, renderGeneral);
	showAttributes(*this, GENERAL_ATTRIBUTES, player.general_ba);
}

// Creates a list that scrolls by whole pages. The buttons at its ends turn the pages, too.
template <class Row>
void OtherPlayerUI::initPagedList(const char *nodeName, const std::string &buttonSuffix, int rowsPerPage,
								  std::vector<Row> rows, void (*render)(ListItem &, const Row &))
{
	// One row of cells makes up a page, so the number of cells across is also the size of the
	// page: 4 for equipment, 2 for generals.
	auto &list = List<Row>::createIn(node(nodeName), {.repeat_x = rowsPerPage, .align_page = true});
	list.renderItemHandler = render;
	list.set_data(std::move(rows));
	// The handlers keep a reference to the list, which therefore has to live as long as the
	// buttons. Both belong to nodes of this screen.
	onButton("menuItemPrev" + buttonSuffix, [&list] { list.prev_page(); });
	onButton("menuItemNext" + buttonSuffix, [&list] { list.next_page(); });
	// The layout needs two names for each button. With the suffix EquipPage, the tap is bound to
	// menuItemPrevEquipPage, and btnPrevEquipPage is the item that gets disabled.
	autoDisablePageButtons(list, node<MenuItem>("btnPrev" + buttonSuffix), node<MenuItem>("btnNext" + buttonSuffix));
}

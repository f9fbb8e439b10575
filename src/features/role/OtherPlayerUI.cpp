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
constexpr int STRIP = 5; // icons per page
constexpr float HEAD_WIDTH = 85, TITLE_HEIGHT = 227, GENERAL_WIDTH = 76, POWER_NUMBER_SCALE = 0.7f;
constexpr const char *PAGE = "nodePage"; // followed by the number of the page's function

// The functions of the pages, in their order. 0 is the page with the player's attributes.
constexpr int PAGES[] = {0,
						 FunctionIDS::Skill,
						 FunctionIDS::Mount,
						 FunctionIDS::SacredWeapon,
						 FunctionIDS::Strengthen,
						 FunctionIDS::General};

struct Figure {
	const char *label;
	int attribute;
};
using enum BattleAttribute::Value;
constexpr Figure OWN[] = {
	{"ttfHp", hp},		 {"ttfAccuracy", accuracy}, {"ttfTenacity", tenacity},	   {"ttfAttack", total_attack},
	{"ttfDodge", dodge}, {"ttfBlessing", blessing}, {"ttfDefence", total_defence}, {"ttfCrit", crit},
	{"ttfAp", ap}};
constexpr Figure MOUNT[] = {{"ttfMountHp", hp}, {"ttfMountAttack", total_attack}, {"ttfMountDefence", total_defence}};
constexpr Figure SACRED[] = {
	{"ttfSacredWeaponHp", hp}, {"ttfSacredWeaponAttack", total_attack}, {"ttfSacredWeaponDefence", total_defence}};
constexpr Figure GENERALS[] = {{"ttfGeneralHp", hp},
							   {"ttfGeneralAp", ap},
							   {"ttfGeneralAttack", total_attack},
							   {"ttfGeneralDefence", total_defence}};

template <class Figures> void showAttributes(const DialogUI &screen, const Figures &figures, const DATA_BATTLE_ATTR &ba)
{
	const auto known = parse_ba_list(ba);
	for(auto &[label, attribute] : figures) {
		const auto it = std::find_if(known.begin(), known.end(), [&](auto &value) { return value.type == attribute; });
		screen.node<Label>(label).setText(std::to_string(it == known.end() ? 0 : it->value));
	}
}

void standOn(Node &place, const std::shared_ptr<Sprite> &picture, float width)
{
	if(!picture || !picture->frame())
		return;
	picture->setScale(width / picture->size().width);
	picture->setAnchor({0.5f, 0});
	place.add(picture);
}

void renderSkill(ListItem &cell, const DATA_OTHER_SKILL_INFO &info)
{
	const SkillRow *skill = the<SkillCfg>().get(info.id);
	if(!skill)
		return;
	Layout &form = cell.load("ui/other_player_info_skill_item");
	if(const auto icon = getSkillIcon(info.id)) {
		icon->setScale(0.8f);
		form.node("nodeIcon").add(icon);
	}
	form.node<Label>("ttfSkillName").setText(skill->name);
	form.node<Label>("ttfSkillLv").setText("Lv" + std::to_string(info.level));
	form.node<Label>("ttfEquipState").setText(text(info.seq > 0 ? "skill.equiped" : "skill.not_equiped"));
}

void renderSacredWeapon(ListItem &cell, const DATA_OTHER_SACREDWEAPON_INFO &info)
{
	const SacredWeaponRow *weapon = the<SacredWeaponCfg>().get(info.base_id);
	if(!weapon)
		return;
	Layout &form = cell.load("ui/other_player_info_sacredWeapon_item");
	writeInQualityColor(form.node<Label>("ttfSacredWeaponName"), weapon->name, weapon->color);
	form.node<Label>("ttfSacredWeaponLv").setText("Lv" + std::to_string(info.level));
	form.node<Label>("ttfSacredWeaponStar").setText("x" + std::to_string(info.star));
	form.node("nodeSacredWeaponIcon").add(createGoodIcon(weapon->icon));
}

// A tap only shows the item's tip: the player can't change another player's equipment.
void renderEquipment(ListItem &cell, const DATA_GOODS_BRIEF &item)
{
	constexpr float SIZE = 86, NAME_BELOW = 56;
	const auto icon = createEquipIcon(item.goods_id, item.equip_info ? item.equip_info->strengthen_step : 0, false,
									  {.size = {SIZE, SIZE}});
	icon->setPosition(0, 14);
	cell.add(icon);
	auto &name = cell.addNew<Label>(getGoodName(item.goods_id), 18);
	name.setColor(INK);
	name.setAnchor({0.5f, 0.5f});
	name.setPosition(0, 14 - NAME_BELOW);
	Button::addClickHandler(*icon, [item, icon = icon.get()] {
		the<TipsManager>().showTips(TipsType::eEquip, TipItem(item, TipItem::others), *icon);
	});
}

void renderGeneral(ListItem &cell, const DATA_OTHER_GENERAL_INFO &info)
{
	const GeneralRow *general = the<GeneralCfg>().get(info.base_id);
	if(!general)
		return;
	Layout &form = cell.load("ui/other_player_info_general_item");
	standOn(form.node("nodeIcon"),
			std::make_shared<Sprite>(getHeadAndHalf(ObjType::eMonster, general->monster_id).head), GENERAL_WIDTH);
	form.node<Sprite>("careerIcon").setFrame(get_career_icon_res(general->career));
	writeInQualityColor(form.node<Label>("labelName"), general->name, general->color);
	form.node<Label>("labelLv").setText("Lv" + std::to_string(info.lv));
	render_general_starlv(form.node("nodeStar"), info.star_lv);
	form.node<Label>("labelPower").setText(std::to_string(info.power));
}
}

void OtherPlayerUI::initUI()
{
	onButton("menuItemStrengthCompare", [this] { StrengthCompareUI::showDlg(player.player_id); });
	node("nodeStrengthCompare").setVisible(player.player_id != the<RoleController>().getRoleID());
	initHeader();
	showAttributes(*this, OWN, player.battle_info);
	initSkills();
	initMount();
	initSacredWeapons();
	initEquipment();
	initGenerals();
	strip.emplace(node("nodeList"), std::vector<int>(std::begin(PAGES), std::end(PAGES)), STRIP,
				  [this](FunctionStrip::Choice choice) { showPage(choice.function); });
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
	standOn(node("nodeHead"), createRoleHeadSprite(info.career, info.gender), HEAD_WIDTH);
}

void OtherPlayerUI::initRole()
{
	Node &place = node("nodeRole");
	place.add(SceneEffect::create(HERO_LIGHT), -1);
	const auto figure =
		RoleGraph::create(the<RoleTpltCfg>().getByCareerGender(player.gen_info.career, player.gen_info.gender).res_id);
	figure->setGraphScale(HERO_SCALE);
	place.add(figure);
	// The title is raised, since the figure is larger here.
	figure->nameNode().setOffsetAndVisibility(TITLE_HEIGHT - figure->getResourceHeight(), true);
	dress(*figure, {player.wing_id, player.title_id, player.jade_stone_suite_id, player.shining_weapon});
	const auto power = getArtNum("common_zhandouli", player.gen_info.power);
	power->setScale(POWER_NUMBER_SCALE);
	power->setPosition(-power->size().width * POWER_NUMBER_SCALE / 2, 0);
	node("nodePower").add(power);
}

void OtherPlayerUI::showPage(int functionId)
{
	for(int page : PAGES)
		node(PAGE + std::to_string(page)).setVisible(page == functionId);
}

// The skills in the order of the message, without the normal attack.
void OtherPlayerUI::initSkills()
{
	auto skills = player.skill_info;
	std::erase_if(skills, [usual = the<SkillCfg>().getNormalAttackId(player.gen_info.career)](auto &skill) {
		return skill.id == usual;
	});
	auto &list = List<DATA_OTHER_SKILL_INFO>::createIn(node("nodeSkills"),
													   {.repeat_x = 2, .repeat_y = 2, .enable_scroll = false});
	list.renderItemHandler = renderSkill;
	list.set_data(std::move(skills));
}

void OtherPlayerUI::initMount()
{
	const MountTrainRow *training = the<MountCfg>().getMountTrainListByLevel(player.mount_info.train_lv);
	node<Label>("ttfMountLv").setText(std::to_string(player.mount_info.level));
	node<Label>("ttfMountSkillDesc").setText(training ? training->skill_desc : "");
	showAttributes(*this, MOUNT, player.mount_info.battle_attr);
}

void OtherPlayerUI::initSacredWeapons()
{
	initPagedList("nodeSacredWeapons", "SacredWeaponPage", 2, player.sacredWeapon_info, renderSacredWeapon);
	showAttributes(*this, SACRED, player.sacredWeapon_ba);
}

void OtherPlayerUI::initEquipment()
{
	initPagedList("nodeEquips", "EquipPage", 4, player.equip_info, renderEquipment);
}

void OtherPlayerUI::initGenerals()
{
	initPagedList("nodeGenerals", "GeneralPage", 2, player.general_info, renderGeneral);
	showAttributes(*this, GENERALS, player.general_ba);
}

// Creates a list that scrolls by whole pages. The buttons at its ends turn the pages, too.
template <class Row>
void OtherPlayerUI::initPagedList(const char *nodeName, const char *handlerSuffix, int perPage, std::vector<Row> rows,
								  void (*render)(ListItem &, const Row &))
{
	auto &list = List<Row>::createIn(node(nodeName), {.repeat_x = perPage, .align_page = true});
	list.renderItemHandler = render;
	list.set_data(std::move(rows));
	onButton(std::string("menuItemPrev") + handlerSuffix, [&list] { list.prev_page(); });
	onButton(std::string("menuItemNext") + handlerSuffix, [&list] { list.next_page(); });
	autoDisablePageButtons(list, node<MenuItem>(std::string("btnPrev") + handlerSuffix),
						   node<MenuItem>(std::string("btnNext") + handlerSuffix));
}

#include "features/skill/TalentAndSkillUI.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/SkillCfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "features/skill/SkillStage.h"
#include "features/skill/TalentPages.h"
#include "net/messages/pt_21.h"
#include "ui/Dialog.h"
#include "ui/FloatingMsg.h"
#include "ui/Formats.h"
#include "ui/LackOfRes.h"
#include "ui/NodeTools.h"
#include "ui/Portraits.h"
#include "ui/widgets/Growth.h"
#include "ui/widgets/PageList.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int ROWS = 4, SLOTS = 4, NOTICE = 7001, GLOW = 36;
constexpr int NAME_TAG = 1, ICON_TAG = 2; // child tags of a slot
constexpr float ICON = 0.8f, CHOSEN_SCALE = 1.25f, STAGE = 196;
constexpr Vec2 NOTICE_PLACE{-20, 25};
constexpr Size SLOT{88, 88};
constexpr double FLIGHT = 1; // seconds for the flight of a learnt skill's icon to its slot

bool canLearn(int id)
{
	return the<SkillController>().check_if_skill_can_activate(id).isPossible;
}

bool canLearnOrUpgrade(int id)
{
	return canLearn(id) || the<SkillController>().check_if_skill_can_upgrade(id).isPossible;
}

// The ids of the listed skills, in ascending order. Skills that only a newer server knows are left out, as this client
// has no names for them.
std::vector<int> listSkillIds()
{
	std::vector<int> ids;
	for(auto &[id, skill] : the<SkillController>().get_all_skill_infos())
		if(the<SkillCfg>().get(id) && id != the<SkillCfg>().getNormalAttackId(the<RoleController>().get_career()))
			ids.push_back(id);
	return ids;
}

void showSkillIcon(Node &place, int id)
{
	place.removeChildren();
	if(const auto icon = getSkillIcon(id)) {
		icon->setScale(ICON);
		place.add(icon);
	}
}

void scaleIcon(Layout &entry, float scale)
{
	for(const char *part : {"nodeIcon", "nodeLock"})
		entry.node(part).setScale(scale);
}
}

TalentAndSkillUI::TalentAndSkillUI() = default;
TalentAndSkillUI::~TalentAndSkillUI() = default;

void TalentAndSkillUI::initUI()
{
	stage = &node("nodeRoleContainer").addNew<SkillStage>(STAGE);
	skillList = &List<int>::createIn(node("nodeSkillPanel"),
									 {.repeat_y = ROWS, .direction = DIRECTION_VERTICAL, .create_all_page = true});
	skillList->renderItemHandler = [this](ListItem &cell, int id) { renderSkill(cell, id); };
	skillList->clickItemHandler = [this](int id, ListTap tap) {
		the<SoundManager>().playTabClickEffect();
		if(tap.previous)
			scaleIcon(tap.previous->layout(), 1);
		scaleIcon(tap.cell.layout(), CHOSEN_SCALE);
		selectSkill(id, !std::exchange(firstTap, false));
	};
	initSkillSlots();
	initButtons();
	showBalance(node<Label>("ttfCoin"), node("nodeCoin"), CurrencyType::eCoin);
	showBalance(node<Label>("ttfExperience"), node("nodeExperience"), CurrencyType::eExperience);
	initTalents();
	refreshOnReplies<SCMD21003>();
	keepSubscription(the<Event>().Register(ON_ROLE_ATTR_UPDATED, [this] { refresh(); }));
	keepSubscription(the<Event>().Register(ON_LOADED_SKILL_CHANGE, [this] {
		fillSkillList();
		fillSkillSlots();
	}));
	keepSubscription(
		the<Event>().Register(ON_SKILL_ACTIVATED, [this](int id, int slot) { playSkillFlight(id, slot); }));
}

void TalentAndSkillUI::initButtons()
{
	on("menuItemMoveUp", [this] { turnPage(*skillList, -1); });
	on("menuItemMoveDown", [this] { turnPage(*skillList, 1); });
	autoDisablePageButtons(*skillList, node<MenuItem>("btnUp"), node<MenuItem>("btnDown"));
	onButton("menuItemActivateSkill", [this] { learnSelectedSkill(); });
	onButton("menuItemUpgradeSkill", [this] { upgradeSelectedSkill(); });
	on("onBtnShowSource",
	   [](int source) { showLackOfResCfgAlert(source == 1 ? LackOfResType::eExperience : LackOfResType::eCoin); });
}

void TalentAndSkillUI::initTalents()
{
	node("ttfTab1").setVisible(false);
	node("nodeTalent").setVisible(false);
	talentPages = std::make_unique<TalentPages>(*this);
	on("menuItemNext", [this] { talentPages->turnPage(1); });
	on("menuItemPrev", [this] { talentPages->turnPage(-1); });
	onButton("menuItemActivateClick", [this] { talentPages->activateSelectedPoint(); });
	keepSubscription(the<Event>().Register(ON_TALENT_POINT_INFO_UPDATE, [this] { talentPages->showCurrentPage(); }));
	keepSubscription(the<Event>().Register(ON_TALENT_POINT_STATE_CHANGE,
										   [this](int id, int state) { talentPages->onPointChanged(id, state); }));
}

void TalentAndSkillUI::showTalentTree()
{
	node("nodeTalent").setVisible(true);
	the<TalentController>().getActivatableTalentPointInfo();
}

void TalentAndSkillUI::refresh()
{
	node<Label>("ttfTeamPower").setText(format_currency_num(the<RoleController>().get_power()));
	fillSkillList();
	fillSkillSlots();
	stage->updateEquipment();
}

Node *TalentAndSkillUI::findTutorialTarget(const std::string &)
{
	constexpr size_t FOURTH = 4;
	const auto canRaise = [](int id) { return the<SkillController>().check_if_skill_can_upgrade(id).isPossible; };
	const auto ids = listSkillIds();
	const int fourth = ids.size() < FOURTH ? 0 : ids[FOURTH - 1];
	const bool isDone =
		!fourth || (the<SkillController>().get_skill_info_by_id(fourth)->activated == 1 && !canRaise(fourth));
	const auto rows = skillList->get_data();
	const auto row = std::ranges::find_if(rows, [&](int id) { return isDone ? canRaise(id) : id == fourth; });
	if(row == rows.end())
		return nullptr;
	const int place = row - rows.begin() + 1, page = (place + ROWS - 1) / ROWS;
	if(page != skillList->get_cur_page())
		skillList->set_page(page);
	return skillList->get_item(place);
}

// ---------------------------------------------------------------- the list

void TalentAndSkillUI::fillSkillList()
{
	auto ids = listSkillIds();
	std::stable_partition(ids.begin(), ids.end(), canLearnOrUpgrade);
	const int row = findRowToSelect(ids);
	const int id = row ? ids[row - 1] : 0;
	skillList->set_data(std::move(ids));
	skillList->set_page((row + ROWS - 1) / ROWS);
	skillList->set_selected_item(row);
	const bool hasLearntIt =
		getSelectedSkill() && getSelectedSkill()->activated == 1 && node("btnSkillActivate").visible();
	if(selectedSkill && (id != selectedSkill || hasLearntIt))
		ignoreTapAfterReply(*dialog()); // Ignore a tap that was meant for the previous skill or its learn button.
	selectSkill(id, false);
	skillList->refresh(); // The selected skill is drawn larger.
	addNotice();
}

int TalentAndSkillUI::findRowToSelect(const std::vector<int> &skillIds) const
{
	const auto rowOf = [&](auto it) { return it == skillIds.end() ? 0 : int(it - skillIds.begin()) + 1; };
	if(selectedSkill && canLearnOrUpgrade(selectedSkill))
		if(const int row = rowOf(std::find(skillIds.begin(), skillIds.end(), selectedSkill)))
			return row;
	if(const int row = rowOf(std::find_if(skillIds.begin(), skillIds.end(), canLearn)))
		return row;
	return skillIds.empty() ? 0 : 1; // The first row has a skill that can be upgraded, if there is any.
}

void TalentAndSkillUI::renderSkill(ListItem &cell, int skillId)
{
	const SkillInfo *info = the<SkillController>().get_skill_info_by_id(skillId);
	const SkillRow *row = the<SkillCfg>().get(skillId);
	if(!info)
		return;
	Layout &form = cell.load("ui/talentAndSkill/tianfuui_skillitem");
	const auto all = listSkillIds();
	cell.name = "skill" + std::to_string(std::find(all.begin(), all.end(), skillId) - all.begin() + 1);
	cell.selectedBox = &form.node("sprBG");
	const bool learnt = info->activated == 1, can = !learnt && canLearn(skillId);
	Node &icon = form.node("nodeIcon");
	showSkillIcon(icon, skillId);
	if(can)
		icon.add(SceneEffect::create(GLOW, {.removes = false}), -1);
	scaleIcon(form, skillId == selectedSkill ? CHOSEN_SCALE : 1);
	form.node("nodeLock").setVisible(!learnt && !can);
	form.node("newFlag").setVisible(can);
	form.node("ttfEquipState").setVisible(info->seq > 0);
	form.node<Label>("ttfSkillName").setText(row ? row->name : "");
	const SkillLevelRow *first = the<SkillCfg>().getSkillLevel(skillId, 1);
	form.node<Label>("ttfSkillLv")
		.setText(learnt ? "Lv" + std::to_string(info->level)
				 : can	? text("skill.state.can_activate")
						: text("skill.state.cannot_activate", first ? first->learnLevel : 0));
	form.node<Label>("ttfSkillLv").setColor(can ? Rgb{0x6C, 0xC8, 0xA0} : Rgb{0xFF, 0xD6, 0x84});
}

void TalentAndSkillUI::addNotice()
{
	if(!find("nodeTab"))
		return;
	const auto ids = skillList->get_data();
	for(int row = 1; row <= std::ssize(ids); row++) {
		const ListItem *entry = skillList->get_item(row);
		if(!entry)
			continue;
		Node &icon = entry->layout().node("nodeIcon");
		Node *mark = icon.findChild(NOTICE);
		const bool due = canLearnOrUpgrade(ids[row - 1]);
		if(mark && !due)
			mark->remove();
		if(mark || !due)
			continue;
		const auto made = std::make_shared<Sprite>("common_gantanhao.png");
		made->setPosition(NOTICE_PLACE);
		made->setScale(0.8f);
		icon.add(made, 1, NOTICE);
	}
}

// ---------------------------------------------------------------- the selected skill

void TalentAndSkillUI::selectSkill(int skillId, bool demonstrate)
{
	selectedSkill = skillId;
	showSkillDetails();
	if(const SkillInfo *info = getSelectedSkill(); info && demonstrate)
		stage->demonstrateSkill(skillId, info->activated == 1 ? info->level : 1);
}

void TalentAndSkillUI::showSkillDetails()
{
	const SkillInfo *info = getSelectedSkill();
	const SkillRow *row = the<SkillCfg>().get(selectedSkill);
	const bool learnt = info && info->activated == 1;
	node("btnSkillActivate").setVisible(!learnt);
	node("btnSkillUpgrade").setVisible(learnt);
	node<Label>("ttfBtnDesc").setText(text(learnt ? "skill.upgradeskill" : "skill.activateskill"));
	node<Label>("ttfName").setText(row ? row->name : "");
	node<Label>("ttfLevel").setText(learnt ? "Lv" + std::to_string(info->level) : "");
	const int level = learnt ? info->level : 0;
	const SkillLevelRow *now = the<SkillCfg>().getSkillLevel(selectedSkill, level);
	node<Label>("ttfSkillDesc").setText(now ? now->desc : "");
	const auto &role = the<RoleController>();
	if(const SkillLevelRow *next = the<SkillCfg>().getSkillLevel(selectedSkill, level + 1)) {
		showCost("ttfUpgradeSkillExperience", std::to_string(next->learnEnergy),
				 next->learnEnergy <= role.get_experience());
		showCost("ttfUpgradeSkillCoin", std::to_string(next->learnCoin), next->learnCoin <= role.get_coin());
		showCost("ttfUpgradeSkillLv", levelText(next->learnLevel), next->learnLevel <= role.get_lv());
	} else
		for(const char *label : {"ttfUpgradeSkillExperience", "ttfUpgradeSkillCoin", "ttfUpgradeSkillLv"}) {
			node<Label>(label).setText("--");
			node<Label>(label).setColor(colorOnLightBackground(Color::CANARY));
		}
}

void TalentAndSkillUI::showCost(const char *labelName, const std::string &cost, bool enough)
{
	node<Label>(labelName).setText(cost);
	node<Label>(labelName).setColor(colorOnLightBackground(enough ? Color::GREEN : Color::RED));
}

void TalentAndSkillUI::learnSelectedSkill()
{
	const SkillInfo *info = getSelectedSkill();
	if(!info)
		return showFailMsg(text("skill.no_selected_skill"));
	// The skill is learnt already. The button stays until the skill's icon has reached its slot.
	if(info->activated == 1)
		return;
	the<SkillController>().activate_skill(selectedSkill);
	the<SkillController>().getNewAcitivalbelSkills().erase(selectedSkill);
}

void TalentAndSkillUI::upgradeSelectedSkill()
{
	if(!getSelectedSkill())
		return showFailMsg(text("skill.no_selected_skill"));
	if(const auto check = the<SkillController>().check_if_skill_can_upgrade(selectedSkill); check.missingResource)
		return showLackOfResAlert(*check.missingResource);
	the<SkillController>().upgrade_skill(selectedSkill);
}

// ---------------------------------------------------------------- the slots

void TalentAndSkillUI::initSkillSlots()
{
	for(int slot = 1; slot <= SLOTS; slot++)
		if(Node *place = node("nodeLoadedSkills").findChild(slot)) {
			auto &button = place->addNew<MenuItem>();
			button.setAnchor({0.5f, 0.5f});
			button.setSize(SLOT);
			button.onTap = [this, slot](int, MenuItem &) { onSlotTapped(slot); };
		}
	showSkillIcon(node("nodeNormalAttack"), the<SkillCfg>().getNormalAttackId(the<RoleController>().get_career()));
}

void TalentAndSkillUI::fillSkillSlots()
{
	for(int slot = 1; slot <= SLOTS; slot++) {
		Node *place = node("nodeLoadedSkills").findChild(slot);
		Node *icon = place ? place->findChild(ICON_TAG) : nullptr;
		auto *name = place ? dynamic_cast<Label *>(place->findChild(NAME_TAG)) : nullptr;
		if(!icon || !name)
			continue;
		const SkillInfo *info = the<SkillController>().get_skill_info_by_seq(slot);
		const SkillRow *row = info ? the<SkillCfg>().get(info->id) : nullptr;
		icon->removeChildren();
		if(info)
			showSkillIcon(*icon, info->id);
		name->setText(row ? row->name : "");
	}
}

void TalentAndSkillUI::onSlotTapped(int slot)
{
	the<SoundManager>().playTabClickEffect();
	const SkillInfo *info = getSelectedSkill();
	if(!info)
		return showFailMsg(text("skill.no_selected_skill"));
	if(info->seq == slot)
		the<SkillController>().unload_skill(selectedSkill);
	else
		the<SkillController>().load_skill(selectedSkill, slot);
}

void TalentAndSkillUI::playSkillFlight(int skillId, int slot)
{
	constexpr float TO_ICON = 52;
	const auto ids = skillList->get_data(); // Another skill may be selected by now.
	const auto row = std::find(ids.begin(), ids.end(), skillId) - ids.begin() + 1;
	const Node *from = skillList->get_item(row), *to = node("nodeLoadedSkills").findChild(slot);
	if(!to)
		to = &node("btnSkillTab");
	const auto flying = std::make_shared<Node>();
	showSkillIcon(*flying, skillId);
	flying->add(SceneEffect::create(GLOW, {.removes = false}), -1);
	flying->setScale(to->localToWorld({1, 0}).x - to->localToWorld({0, 0}).x);
	const auto here = [this](const Node &place, Vec2 at) { return dialog()->worldToLocal(place.localToWorld(at)); };
	flying->setPosition(from ? here(*from, {-TO_ICON, 0}) : Vec2());
	dialog()->add(flying, LayerOrder::eULTips);
	flying->run(sequence(ease(Ease::in, moveTo(FLIGHT, here(*to, {})), 5), call([this, node = flying.get()] {
							 node->remove();
							 fillSkillList();
							 fillSkillSlots();
						 })));
}

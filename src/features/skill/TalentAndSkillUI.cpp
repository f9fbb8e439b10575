#include "features/skill/TalentAndSkillUI.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/SkillCfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "features/skill/SkillController.h"
#include "features/skill/SkillRules.h"
#include "features/skill/SkillSlots.h"
#include "features/skill/SkillStage.h"
#include "features/skill/TalentPages.h"
#include "net/messages/pt_21.h"
#include "ui/Dialog.h"
#include "ui/FloatingMsg.h"
#include "ui/Formats.h"
#include "ui/LackOfRes.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/Growth.h"
#include "ui/widgets/PageList.h"

namespace {
constexpr int SKILLS_PER_PAGE = 4;
constexpr float SELECTED_SCALE = 1.25f;
constexpr int GLOW_EFFECT = 36;

int getPageOfRow(int row) // both from 1
{
	return (row + SKILLS_PER_PAGE - 1) / SKILLS_PER_PAGE;
}

const SkillInfo *findSkill(int id) // null for 0
{
	return the<SkillController>().get_skill_info_by_id(id);
}

void scaleIcon(Layout &entry, float scale)
{
	for(const char *part : {"nodeIcon", "nodeLock"})
		entry.node(part).setScale(scale);
}

void setNoticeMark(Node &icon, bool isMarked)
{
	constexpr int MARK_TAG = 7001;
	Node *oldMark = icon.findChild(MARK_TAG);
	if(oldMark && !isMarked)
		oldMark->remove();
	if(oldMark || !isMarked)
		return;

	const auto newMark = std::make_shared<Sprite>("common_gantanhao.png");
	newMark->setPosition({-20, 25});
	newMark->setScale(0.8f);
	icon.add(newMark, 1, MARK_TAG);
}

std::string describeSkillState(const SkillInfo &skill, bool canLearnNow)
{
	if(isLearnt(skill))
		return "Lv" + std::to_string(skill.level);
	if(canLearnNow)
		return text("skill.state.can_activate");
	const SkillLevelRow *firstLevel = the<SkillCfg>().getSkillLevel(skill.id, 1);
	return text("skill.state.cannot_activate", firstLevel ? firstLevel->learnLevel : 0);
}
}

TalentAndSkillUI::TalentAndSkillUI() = default;
TalentAndSkillUI::~TalentAndSkillUI() = default;

void TalentAndSkillUI::initUI()
{
	constexpr float HALF_STAGE_WIDTH = 196;
	stage = &node("nodeRoleContainer").addNew<SkillStage>(HALF_STAGE_WIDTH);

	initSkillList();
	slots = std::make_unique<SkillSlots>(node("nodeLoadedSkills"), [this](int slot) { onSlotTapped(slot); });
	showSkillIcon(node("nodeNormalAttack"), the<SkillCfg>().getNormalAttackId(the<RoleController>().get_career()));
	initButtons();
	showBalance(node<Label>("ttfCoin"), node("nodeCoin"), CurrencyType::eCoin);
	showBalance(node<Label>("ttfExperience"), node("nodeExperience"), CurrencyType::eExperience);
	initTalents();

	refreshOnReplies<SkillList>();
	keepSubscription(the<Event>().Register(ON_ROLE_ATTR_UPDATED, [this] { refresh(); }));
	keepSubscription(the<Event>().Register(ON_LOADED_SKILL_CHANGE, [this] {
		fillSkillList();
		slots->refresh();
	}));
	keepSubscription(
		the<Event>().Register(ON_SKILL_ACTIVATED, [this](int id, int slot) { playSkillFlight(id, slot); }));
}

void TalentAndSkillUI::initSkillList()
{
	skillList =
		&List<int>::createIn(node("nodeSkillPanel"),
							 {.repeat_y = SKILLS_PER_PAGE, .direction = DIRECTION_VERTICAL, .create_all_page = true});
	skillList->renderItemHandler = [this](ListItem &cell, int id) { renderSkill(cell, id); };
	skillList->clickItemHandler = [this](int id, ListTap tap) {
		the<SoundManager>().playTabClickEffect();
		if(tap.previous)
			scaleIcon(tap.previous->layout(), 1);
		scaleIcon(tap.cell.layout(), SELECTED_SCALE);

		selectSkill(id);
		if(hasTappedSkill)
			demonstrateSkill(id);
		hasTappedSkill = true;
	};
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
	slots->refresh();
	stage->updateEquipment();
}

Node *TalentAndSkillUI::findTutorialTarget(const std::string &)
{
	const auto listedIds = skillList->get_data();
	const auto target = std::ranges::find(listedIds, getSkillForTutorial(listedIds));
	if(target == listedIds.end())
		return nullptr;

	const int row = target - listedIds.begin() + 1;
	const int page = getPageOfRow(row);
	if(page != skillList->get_cur_page())
		skillList->set_page(page);
	return skillList->get_item(row);
}

// ---------------------------------------------------------------- the list

void TalentAndSkillUI::fillSkillList()
{
	auto ids = getSkillIdsForList();
	const int skillId = chooseSkill(ids, selectedSkill);
	const int row = skillId ? std::ranges::find(ids, skillId) - ids.begin() + 1 : 0;
	skillList->set_data(std::move(ids));
	skillList->set_page(getPageOfRow(row));
	skillList->set_selected_item(row);

	// Ignore a tap that was meant for the previous skill or its learn button.
	const SkillInfo *oldSkill = findSkill(selectedSkill);
	const bool hasJustLearntIt = oldSkill && isLearnt(*oldSkill) && !details.showsLearntSkill();
	if(selectedSkill && (skillId != selectedSkill || hasJustLearntIt))
		ignoreImpatientTap(*dialog());

	selectSkill(skillId);
	skillList->refresh(); // The selected skill is drawn larger.
	addNotice();
}

void TalentAndSkillUI::renderSkill(ListItem &cell, int skillId)
{
	const SkillInfo *info = the<SkillController>().get_skill_info_by_id(skillId);
	const SkillRow *row = the<SkillCfg>().get(skillId);
	if(!info)
		return;

	Layout &form = cell.load("ui/talentAndSkill/tianfuui_skillitem");
	const auto allIds = getSkillIds();
	const auto number = std::find(allIds.begin(), allIds.end(), skillId) - allIds.begin() + 1;
	cell.name = "skill" + std::to_string(number);
	cell.selectedBox = &form.node("sprBG");

	const bool canLearnNow = !isLearnt(*info) && canLearn(skillId);
	Node &icon = form.node("nodeIcon");
	showSkillIcon(icon, skillId);
	if(canLearnNow)
		icon.add(SceneEffect::create(GLOW_EFFECT, {.removes = false}), -1);
	scaleIcon(form, skillId == selectedSkill ? SELECTED_SCALE : 1);
	form.node("nodeLock").setVisible(!isLearnt(*info) && !canLearnNow);
	form.node("newFlag").setVisible(canLearnNow);

	form.node("ttfEquipState").setVisible(info->seq > 0);
	form.node<Label>("ttfSkillName").setText(row ? row->name : "");
	form.node<Label>("ttfSkillLv").setText(describeSkillState(*info, canLearnNow));
	form.node<Label>("ttfSkillLv").setColor(canLearnNow ? Rgb{0x6C, 0xC8, 0xA0} : Rgb{0xFF, 0xD6, 0x84});
}

void TalentAndSkillUI::addNotice()
{
	if(!find("nodeTab"))
		return;

	const auto ids = skillList->get_data();
	for(int row = 1; row <= std::ssize(ids); row++)
		if(const ListItem *entry = skillList->get_item(row))
			setNoticeMark(entry->layout().node("nodeIcon"), canLearnOrUpgrade(ids[row - 1]));
}

// ---------------------------------------------------------------- the selected skill

void TalentAndSkillUI::selectSkill(int skillId)
{
	selectedSkill = skillId;
	details.show(skillId);
}

void TalentAndSkillUI::demonstrateSkill(int skillId)
{
	const SkillInfo *skill = findSkill(skillId);
	if(skill)
		stage->demonstrateSkill(skillId, isLearnt(*skill) ? skill->level : 1);
}

void TalentAndSkillUI::onSlotTapped(int slot)
{
	the<SoundManager>().playTabClickEffect();
	const SkillInfo *skill = findSkill(selectedSkill);
	if(!skill)
		return showFailMsg(text("skill.no_selected_skill"));
	if(skill->seq == slot)
		the<SkillController>().unload_skill(selectedSkill);
	else
		the<SkillController>().load_skill(selectedSkill, slot);
}

void TalentAndSkillUI::learnSelectedSkill()
{
	const SkillInfo *info = findSkill(selectedSkill);
	if(!info)
		return showFailMsg(text("skill.no_selected_skill"));
	// The skill is learnt already. The button stays until the skill's icon has reached its slot.
	if(isLearnt(*info))
		return;
	the<SkillController>().activate_skill(selectedSkill);
	the<SkillController>().getNewAcitivalbelSkills().erase(selectedSkill);
}

void TalentAndSkillUI::upgradeSelectedSkill()
{
	if(!findSkill(selectedSkill))
		return showFailMsg(text("skill.no_selected_skill"));
	const auto check = the<SkillController>().check_if_skill_can_upgrade(selectedSkill);
	if(check.missingResource)
		return showLackOfResAlert(*check.missingResource);
	the<SkillController>().upgrade_skill(selectedSkill);
}

// Lets the skill's icon fly from the list to its slot, or to the tab's button if it has none. Until it arrives, the
// screen still shows the skill as not learnt.
void TalentAndSkillUI::playSkillFlight(int skillId, int slot)
{
	constexpr Vec2 ICON_IN_ROW{-52, 0};
	constexpr double FLIGHT_SECONDS = 1;

	const auto ids = skillList->get_data(); // Another skill may be selected by now.
	const int row = std::ranges::find(ids, skillId) - ids.begin() + 1;
	const Node *start = skillList->get_item(row);
	const Node *destination = slots->findSlot(slot);
	if(!destination)
		destination = &node("btnSkillTab");

	const auto flyingIcon = std::make_shared<Node>();
	showSkillIcon(*flyingIcon, skillId);
	flyingIcon->add(SceneEffect::create(GLOW_EFFECT, {.removes = false}), -1);
	const float destinationScale = destination->localToWorld({1, 0}).x - destination->localToWorld({0, 0}).x;
	flyingIcon->setScale(destinationScale);

	const auto toDialog = [this](const Node &parent, Vec2 position) {
		return dialog()->worldToLocal(parent.localToWorld(position));
	};
	flyingIcon->setPosition(start ? toDialog(*start, ICON_IN_ROW) : Vec2());
	dialog()->add(flyingIcon, LayerOrder::eULTips);

	const auto onArrived = [this, icon = flyingIcon.get()] {
		icon->remove();
		fillSkillList();
		slots->refresh();
	};
	flyingIcon->run(sequence(ease(Ease::in, moveTo(FLIGHT_SECONDS, toDialog(*destination, {})), 5), call(onArrived)));
}

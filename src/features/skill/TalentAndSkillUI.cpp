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
#include "ui/Portraits.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/Growth.h"
#include "ui/widgets/PageList.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int SKILLS_PER_PAGE = 4, SKILL_SLOTS = 4;
constexpr float SELECTED_SCALE = 1.25f;
constexpr int GLOW_EFFECT = 36;

int getPageOfRow(int row) // both from 1
{
	return (row + SKILLS_PER_PAGE - 1) / SKILLS_PER_PAGE;
}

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
	for(auto &[id, skill] : the<SkillController>().get_all_skill_infos()) {
		const bool isNormalAttack = id == the<SkillCfg>().getNormalAttackId(the<RoleController>().get_career());
		if(!isNormalAttack && the<SkillCfg>().get(id))
			ids.push_back(id);
	}
	return ids;
}

void showSkillIcon(Node &parent, int id)
{
	constexpr float SCALE = 0.8f;
	parent.removeChildren();
	if(const auto icon = getSkillIcon(id)) {
		icon->setScale(SCALE);
		parent.add(icon);
	}
}

void scaleIcon(Layout &entry, float scale)
{
	for(const char *part : {"nodeIcon", "nodeLock"})
		entry.node(part).setScale(scale);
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

	skillList =
		&List<int>::createIn(node("nodeSkillPanel"),
							 {.repeat_y = SKILLS_PER_PAGE, .direction = DIRECTION_VERTICAL, .create_all_page = true});
	skillList->renderItemHandler = [this](ListItem &cell, int id) { renderSkill(cell, id); };
	skillList->clickItemHandler = [this](int id, ListTap tap) {
		the<SoundManager>().playTabClickEffect();
		if(tap.previous)
			scaleIcon(tap.previous->layout(), 1);
		scaleIcon(tap.cell.layout(), SELECTED_SCALE);
		const bool demonstrate = !firstTap;
		firstTap = false;
		selectSkill(id, demonstrate);
	};

	initSkillSlots();
	initButtons();
	showBalance(node<Label>("ttfCoin"), node("nodeCoin"), CurrencyType::eCoin);
	showBalance(node<Label>("ttfExperience"), node("nodeExperience"), CurrencyType::eExperience);
	initTalents();

	refreshOnReplies<SkillList>();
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
	const auto canUpgrade = [](int id) { return the<SkillController>().check_if_skill_can_upgrade(id).isPossible; };
	const auto ids = listSkillIds();
	const int fourthSkill = ids.size() < FOURTH ? 0 : ids[FOURTH - 1];
	const bool isFourthLearnt = fourthSkill && isLearnt(*the<SkillController>().get_skill_info_by_id(fourthSkill));
	const bool isFourthDone = !fourthSkill || (isFourthLearnt && !canUpgrade(fourthSkill));

	const auto listedIds = skillList->get_data();
	const auto target =
		isFourthDone ? std::ranges::find_if(listedIds, canUpgrade) : std::ranges::find(listedIds, fourthSkill);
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
	auto ids = listSkillIds();
	std::stable_partition(ids.begin(), ids.end(), canLearnOrUpgrade);
	const int row = findRowToSelect(ids);
	const int skillId = row ? ids[row - 1] : 0;
	skillList->set_data(std::move(ids));
	skillList->set_page(getPageOfRow(row));
	skillList->set_selected_item(row);

	// Ignore a tap that was meant for the previous skill or its learn button.
	const bool hasJustLearntIt =
		getSelectedSkill() && isLearnt(*getSelectedSkill()) && node("btnSkillActivate").visible();
	if(selectedSkill && (skillId != selectedSkill || hasJustLearntIt))
		ignoreImpatientTap(*dialog());

	selectSkill(skillId, false);
	skillList->refresh(); // The selected skill is drawn larger.
	addNotice();
}

int TalentAndSkillUI::findRowToSelect(const std::vector<int> &skillIds) const
{
	const auto getRow = [&](auto it) { return int(it - skillIds.begin()) + 1; };
	if(selectedSkill && canLearnOrUpgrade(selectedSkill)) {
		const auto it = std::find(skillIds.begin(), skillIds.end(), selectedSkill);
		if(it != skillIds.end())
			return getRow(it);
	}

	const auto learnableSkill = std::find_if(skillIds.begin(), skillIds.end(), canLearn);
	if(learnableSkill != skillIds.end())
		return getRow(learnableSkill);
	return skillIds.empty() ? 0 : 1; // The first row has a skill that can be upgraded, if there is any.
}

void TalentAndSkillUI::renderSkill(ListItem &cell, int skillId)
{
	const SkillInfo *info = the<SkillController>().get_skill_info_by_id(skillId);
	const SkillRow *row = the<SkillCfg>().get(skillId);
	if(!info)
		return;

	Layout &form = cell.load("ui/talentAndSkill/tianfuui_skillitem");
	const auto allIds = listSkillIds();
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
	constexpr int NOTICE_TAG = 7001;
	if(!find("nodeTab"))
		return;

	const auto ids = skillList->get_data();
	for(int row = 1; row <= std::ssize(ids); row++) {
		const ListItem *entry = skillList->get_item(row);
		if(!entry)
			continue;
		Node &icon = entry->layout().node("nodeIcon");
		Node *oldMark = icon.findChild(NOTICE_TAG);
		const bool needsMark = canLearnOrUpgrade(ids[row - 1]);
		if(oldMark && !needsMark)
			oldMark->remove();
		if(!oldMark && needsMark) {
			const auto newMark = std::make_shared<Sprite>("common_gantanhao.png");
			newMark->setPosition({-20, 25});
			newMark->setScale(0.8f);
			icon.add(newMark, 1, NOTICE_TAG);
		}
	}
}

// ---------------------------------------------------------------- the selected skill

void TalentAndSkillUI::selectSkill(int skillId, bool demonstrate)
{
	selectedSkill = skillId;
	showSkillDetails();

	const SkillInfo *info = getSelectedSkill();
	if(info && demonstrate)
		stage->demonstrateSkill(skillId, isLearnt(*info) ? info->level : 1);
}

void TalentAndSkillUI::showSkillDetails()
{
	const SkillInfo *info = getSelectedSkill();
	const SkillRow *row = the<SkillCfg>().get(selectedSkill);
	const bool hasSkill = info && isLearnt(*info);
	node("btnSkillActivate").setVisible(!hasSkill);
	node("btnSkillUpgrade").setVisible(hasSkill);
	node<Label>("ttfBtnDesc").setText(text(hasSkill ? "skill.upgradeskill" : "skill.activateskill"));
	node<Label>("ttfName").setText(row ? row->name : "");
	node<Label>("ttfLevel").setText(hasSkill ? "Lv" + std::to_string(info->level) : "");

	const int level = hasSkill ? info->level : 0;
	const SkillLevelRow *currentLevel = the<SkillCfg>().getSkillLevel(selectedSkill, level);
	node<Label>("ttfSkillDesc").setText(currentLevel ? currentLevel->desc : "");
	showNextLevelCosts(the<SkillCfg>().getSkillLevel(selectedSkill, level + 1));
}

void TalentAndSkillUI::showNextLevelCosts(const SkillLevelRow *nextLevel)
{
	if(!nextLevel) {
		for(const char *label : {"ttfUpgradeSkillExperience", "ttfUpgradeSkillCoin", "ttfUpgradeSkillLv"}) {
			node<Label>(label).setText("--");
			node<Label>(label).setColor(colorOnLightBackground(Color::CANARY));
		}
		return;
	}

	const auto &role = the<RoleController>();
	showCost("ttfUpgradeSkillExperience", std::to_string(nextLevel->learnEnergy),
			 nextLevel->learnEnergy <= role.get_experience());
	showCost("ttfUpgradeSkillCoin", std::to_string(nextLevel->learnCoin), nextLevel->learnCoin <= role.get_coin());
	showCost("ttfUpgradeSkillLv", levelText(nextLevel->learnLevel), nextLevel->learnLevel <= role.get_lv());
}

void TalentAndSkillUI::showCost(const char *labelName, const std::string &cost, bool hasEnough)
{
	node<Label>(labelName).setText(cost);
	node<Label>(labelName).setColor(colorOnLightBackground(hasEnough ? Color::GREEN : Color::RED));
}

void TalentAndSkillUI::learnSelectedSkill()
{
	const SkillInfo *info = getSelectedSkill();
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
	if(!getSelectedSkill())
		return showFailMsg(text("skill.no_selected_skill"));
	const auto check = the<SkillController>().check_if_skill_can_upgrade(selectedSkill);
	if(check.missingResource)
		return showLackOfResAlert(*check.missingResource);
	the<SkillController>().upgrade_skill(selectedSkill);
}

// ---------------------------------------------------------------- the slots

void TalentAndSkillUI::initSkillSlots()
{
	constexpr Size SLOT_SIZE{88, 88};
	for(int slot = 1; slot <= SKILL_SLOTS; slot++) {
		Node *slotNode = node("nodeLoadedSkills").findChild(slot);
		if(!slotNode)
			continue;
		auto &button = slotNode->addNew<MenuItem>();
		button.setAnchor({0.5f, 0.5f});
		button.setSize(SLOT_SIZE);
		button.onTap = [this, slot](int, MenuItem &) { onSlotTapped(slot); };
	}
	showSkillIcon(node("nodeNormalAttack"), the<SkillCfg>().getNormalAttackId(the<RoleController>().get_career()));
}

void TalentAndSkillUI::fillSkillSlots()
{
	constexpr int NAME_TAG = 1, ICON_TAG = 2;
	for(int slot = 1; slot <= SKILL_SLOTS; slot++) {
		Node *slotNode = node("nodeLoadedSkills").findChild(slot);
		Node *icon = slotNode ? slotNode->findChild(ICON_TAG) : nullptr;
		auto *name = slotNode ? dynamic_cast<Label *>(slotNode->findChild(NAME_TAG)) : nullptr;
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
	constexpr Vec2 ICON_IN_ROW{-52, 0};
	constexpr double FLIGHT_SECONDS = 1;

	const auto ids = skillList->get_data(); // Another skill may be selected by now.
	const auto row = std::find(ids.begin(), ids.end(), skillId) - ids.begin() + 1;
	const Node *start = skillList->get_item(row);
	const Node *destination = node("nodeLoadedSkills").findChild(slot);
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
		fillSkillSlots();
	};
	flyingIcon->run(sequence(ease(Ease::in, moveTo(FLIGHT_SECONDS, toDialog(*destination, {})), 5), call(onArrived)));
}

/*
 * Connects the parts of the skill screen: the list, the details, the slots, the stage and the
 * talent pages. Taps become requests to the controller, and its events come back here to redraw
 * the parts. The list holds the selection on which the slots and buttons act. A newly learnt skill
 * is the exception to the direct redraw: its icon first flies to the slot, and the list and slots
 * follow on arrival.
 */
#include "features/skill/TalentAndSkillUI.h"
#include "config/tables/SkillCfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "features/skill/SkillIcons.h"
#include "features/skill/SkillRules.h"
#include "features/skill/SkillSlots.h"
#include "features/skill/SkillStage.h"
#include "features/skill/TalentPages.h"
#include "net/GameSocket.h"
#include "net/messages/pt_21.h"
#include "ui/Dialog.h"
#include "ui/FloatingMsg.h"
#include "ui/Formats.h"
#include "ui/LackOfRes.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/Growth.h"

// Constructor and destructor are defined here, where the types behind the unique pointers are
// complete.
TalentAndSkillUI::TalentAndSkillUI() = default;
TalentAndSkillUI::~TalentAndSkillUI() = default;

void TalentAndSkillUI::initUI()
{
	constexpr float HALF_STAGE_WIDTH = 196;
	stage = &node("nodeRoleContainer").addNew<SkillStage>(HALF_STAGE_WIDTH);

	// The list and the slots must exist before the subscriptions below, whose handlers use them
	// without a check.
	skillList.emplace(*this, [this](int id) { onSkillTapped(id); });
	slots = std::make_unique<SkillSlots>(node("nodeLoadedSkills"), [this](int slot) { onSlotTapped(slot); });
	showSkillIcon(node("nodeNormalAttack"), the<SkillCfg>().getNormalAttackId(the<RoleController>().get_career()));
	initButtons();
	showBalance(node<Label>("ttfCoin"), node("nodeCoin"), CurrencyType::eCoin);
	showBalance(node<Label>("ttfExperience"), node("nodeExperience"), CurrencyType::eExperience);
	initTalents();

	refreshOnReplies<SkillList>();
	keepSubscription(the<Event>().Register(ON_ROLE_ATTR_UPDATED, [this] { refresh(); }));
	// Check the marks after a refusal, too.
	keepSubscription(the<GameSocket>().subscribeTo<SkillUpgraded>([this](const SkillUpgraded &) { addNotice(); }));
	// An upgrade triggers this event too, so the list and the details are refilled along with the
	// slots.
	keepSubscription(the<Event>().Register(ON_LOADED_SKILL_CHANGE, [this] {
		fillSkillList();
		slots->refresh();
	}));
	keepSubscription(
		the<Event>().Register(ON_SKILL_ACTIVATED, [this](int id, int slot) { playSkillFlight(id, slot); }));
}

void TalentAndSkillUI::initButtons()
{
	on("menuItemMoveUp", [this] { skillList->turnPage(-1); });
	on("menuItemMoveDown", [this] { skillList->turnPage(1); });
	onButton("menuItemActivateSkill", [this] { learnSelectedSkill(); });
	onButton("menuItemUpgradeSkill", [this] { upgradeSelectedSkill(); });
	// Source 1 is the experience; other values lead to the coins.
	on("onBtnShowSource",
	   [](int source) { showLackOfResCfgAlert(source == 1 ? LackOfResType::eExperience : LackOfResType::eCoin); });
}

void TalentAndSkillUI::initTalents()
{
	node("ttfTab1").setVisible(false);
	node("nodeTalent").setVisible(false);
	// The pages are created before the handlers that use them are registered.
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
	// Looking up the target also turns the list to its page. If no skill qualifies, the id is 0,
	// which isn't listed, and the result is null.
	return skillList->turnToEntry(getSkillForTutorial(skillList->getListedSkills()));
}

void TalentAndSkillUI::addNotice()
{
	skillList->markPossibleSkills();
}

void TalentAndSkillUI::fillSkillList()
{
	// The old state has to be read before show() replaces the selection and the details.
	const SkillInfo *oldSkill = getSelectedSkill();
	// True when the selected skill has been learnt since the details were drawn, so that the same
	// place is about to hold the upgrade button.
	const bool isLearnButtonOutdated = oldSkill && isLearnt(*oldSkill) && details.showsLearnButton();
	const auto ids = getSkillIdsForList();
	const int newSelection = chooseSkill(ids, skillList->getSelectedSkill());

	// Ignore a tap that was meant for the previous skill or its learn button.
	const bool selectsAnother = skillList->getSelectedSkill() && newSelection != skillList->getSelectedSkill();
	// If skill 5 was selected and 7 takes its place, a quick second tap would otherwise act on 7.
	// A first selection, from 0, needs no such protection.
	if(isLearnButtonOutdated || selectsAnother)
		ignoreImpatientTap(*dialog());

	skillList->show(ids, newSelection);
	details.show(newSelection);
}

// ---------------------------------------------------------------- the selected skill

const SkillInfo *TalentAndSkillUI::getSelectedSkill() const
{
	return the<SkillController>().get_skill_info_by_id(skillList->getSelectedSkill());
}

// The first tap only shows the details. The next ones also demonstrate the skill.
void TalentAndSkillUI::onSkillTapped(int skillId)
{
	details.show(skillId);
	// The list has stored the tapped skill already, so this is the record of `skillId`.
	const SkillInfo *skill = getSelectedSkill();
	// A skill that isn't learnt is demonstrated on level 1.
	if(skill && hasTappedSkill)
		stage->demonstrateSkill(skillId, isLearnt(*skill) ? skill->level : 1);
	hasTappedSkill = true;
}

void TalentAndSkillUI::onSlotTapped(int slot)
{
	the<SoundManager>().playTabClickEffect();
	const SkillInfo *skill = getSelectedSkill();
	if(!skill)
		return showFailMsg(text("skill.no_selected_skill"));
	// With the selected skill in slot 2, a tap on slot 2 takes it out, and a tap on slot 3 moves
	// it there.
	if(skill->seq == slot)
		the<SkillController>().unload_skill(skill->id);
	else
		the<SkillController>().load_skill(skill->id, slot);
}

void TalentAndSkillUI::learnSelectedSkill()
{
	const SkillInfo *skill = getSelectedSkill();
	if(!skill)
		return showFailMsg(text("skill.no_selected_skill"));
	// The skill is learnt already. The button stays until the skill's icon has reached its slot.
	if(isLearnt(*skill))
		return;
	const int id = skill->id;
	the<SkillController>().activate_skill(id);
	// The skill stops counting as new with the request, without waiting for the reply.
	the<SkillController>().getNewAcitivalbelSkills().erase(id);
}

void TalentAndSkillUI::upgradeSelectedSkill()
{
	const SkillInfo *skill = getSelectedSkill();
	if(!skill)
		return showFailMsg(text("skill.no_selected_skill"));
	const auto check = the<SkillController>().check_if_skill_can_upgrade(skill->id);
	// A lack that is known here opens the matching alert, and no request is sent.
	if(check.missingResource)
		return showLackOfResAlert(*check.missingResource);
	the<SkillController>().upgrade_skill(skill->id);
}

// Lets the skill's icon fly from the list to its slot, or to the tab's button if it has none. The list and the slots
// show the skill as learnt when the icon arrives, or earlier if the hero's attributes change on the way.
void TalentAndSkillUI::playSkillFlight(int skillId, int slot)
{
	constexpr Vec2 ICON_IN_ROW{-52, 0};
	constexpr double FLIGHT_SECONDS = 1;

	// Null if the skill has no entry in the list. The icon then starts at the dialog's origin.
	const Node *start = skillList->findEntry(skillId); // Another skill may be selected by now.
	const Node *destination = slots->findSlot(slot);
	if(!destination)
		destination = &node("btnSkillTab");

	const auto flyingIcon = std::make_shared<Node>();
	showSkillIcon(*flyingIcon, skillId);
	addSkillGlow(*flyingIcon);
	// Maps two points that are one unit apart to the world; their distance is the scale at the
	// destination. If they land at x = 300 and x = 300.5, the scale is 0.5. Subtracting the origin
	// removes the destination's position from the result.
	const float destinationScale = destination->localToWorld({1, 0}).x - destination->localToWorld({0, 0}).x;
	flyingIcon->setScale(destinationScale);

	const auto toDialog = [this](const Node &parent, Vec2 position) {
		// The row and the slot have different parents, so both positions go through world
		// coordinates into those of the dialog, where the icon is placed.
		return dialog()->worldToLocal(parent.localToWorld(position));
	};
	flyingIcon->setPosition(start ? toDialog(*start, ICON_IN_ROW) : Vec2());
	dialog()->add(flyingIcon, LayerOrder::eULTips);

	// The callback holds a plain pointer. A shared one would let the icon own itself through its
	// running action and never be released.
	const auto onArrived = [this, icon = flyingIcon.get()] {
		icon->remove();
		// The details still show the learn button at this point, so this call also makes the
		// screen ignore a hasty tap on it.
		fillSkillList();
		slots->refresh();
	};
	// The sequence calls onArrived only after the movement has ended.
	flyingIcon->run(sequence(ease(Ease::in, moveTo(FLIGHT_SECONDS, toDialog(*destination, {})), 5), call(onArrived)));
}

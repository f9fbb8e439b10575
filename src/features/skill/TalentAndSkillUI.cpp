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
constexpr double FLIGHT = 1; // seconds

bool canLearn(int id)
{
	return the<SkillController>().check_if_skill_can_activate(id).can;
}

bool canDo(int id)
{
	return canLearn(id) || the<SkillController>().check_if_skill_can_upgrade(id).can;
}

// The ids of the listed skills, in ascending order. Skills that only a newer server knows are left out, as this client
// has no names for them.
std::vector<int> listed()
{
	std::vector<int> ids;
	for(auto &[id, skill] : the<SkillController>().get_all_skill_infos())
		if(the<SkillCfg>().get(id) && id != the<SkillCfg>().getNormalAttackId(the<RoleController>().get_career()))
			ids.push_back(id);
	return ids;
}

void showIcon(Node &place, int id)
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
	skills = &List<int>::createIn(node("nodeSkillPanel"),
								  {.repeat_y = ROWS, .direction = DIRECTION_VERTICAL, .create_all_page = true});
	skills->renderItemHandler = [this](ListItem &cell, int id) { renderSkill(cell, id); };
	skills->clickItemHandler = [this](int id, ListTap tap) {
		the<SoundManager>().playTabClickEffect();
		if(tap.previous)
			scaleIcon(tap.previous->layout(), 1);
		scaleIcon(tap.cell.layout(), CHOSEN_SCALE);
		choose(id, !std::exchange(firstTap, false));
	};
	initSlots();
	initControls();
	showBalance(node<Label>("ttfCoin"), node("nodeCoin"), CurrencyType::eCoin);
	showBalance(node<Label>("ttfExperience"), node("nodeExperience"), CurrencyType::eExperience);
	initTalents();
	refreshOnReplies<SCMD21003>();
	keepSubscription(the<Event>().Register(ON_ROLE_ATTR_UPDATED, [this] { refresh(); }));
	keepSubscription(the<Event>().Register(ON_LOADED_SKILL_CHANGE, [this] {
		fillList();
		fillSlots();
	}));
	keepSubscription(the<Event>().Register(ON_SKILL_ACTIVATED, [this](int id, int slot) { flyToSlot(id, slot); }));
}

void TalentAndSkillUI::initControls()
{
	on("menuItemMoveUp", [this] { turnPage(*skills, -1); });
	on("menuItemMoveDown", [this] { turnPage(*skills, 1); });
	autoDisablePageButtons(*skills, node<MenuItem>("btnUp"), node<MenuItem>("btnDown"));
	onButton("menuItemActivateSkill", [this] { learn(); });
	onButton("menuItemUpgradeSkill", [this] { upgrade(); });
	on("onBtnShowSource",
	   [](int source) { showLackOfResCfgAlert(source == 1 ? LackOfResType::eExperience : LackOfResType::eCoin); });
}

void TalentAndSkillUI::initTalents()
{
	node("ttfTab1").setVisible(false);
	node("nodeTalent").setVisible(false);
	talentPages = std::make_unique<TalentPages>(*this);
	on("menuItemNext", [this] { talentPages->turn(1); });
	on("menuItemPrev", [this] { talentPages->turn(-1); });
	onButton("menuItemActivateClick", [this] { talentPages->activate(); });
	keepSubscription(the<Event>().Register(ON_TALENT_POINT_INFO_UPDATE, [this] { talentPages->show(); }));
	keepSubscription(the<Event>().Register(ON_TALENT_POINT_STATE_CHANGE,
										   [this](int id, int state) { talentPages->changed(id, state); }));
}

void TalentAndSkillUI::showTalents()
{
	node("nodeTalent").setVisible(true);
	the<TalentController>().getActivatableTalentPointInfo();
}

void TalentAndSkillUI::refresh()
{
	node<Label>("ttfTeamPower").setText(format_currency_num(the<RoleController>().get_power()));
	fillList();
	fillSlots();
	stage->dress();
}

Node *TalentAndSkillUI::findTutorialTarget(const std::string &)
{
	constexpr size_t FOURTH = 4;
	const auto canRaise = [](int id) { return the<SkillController>().check_if_skill_can_upgrade(id).can; };
	const auto ids = listed();
	const int fourth = ids.size() < FOURTH ? 0 : ids[FOURTH - 1];
	const bool isDone =
		!fourth || (the<SkillController>().get_skill_info_by_id(fourth)->activated == 1 && !canRaise(fourth));
	const auto rows = skills->get_data();
	const auto row = std::ranges::find_if(rows, [&](int id) { return isDone ? canRaise(id) : id == fourth; });
	if(row == rows.end())
		return nullptr;
	const int place = row - rows.begin() + 1, page = (place + ROWS - 1) / ROWS;
	if(page != skills->get_cur_page())
		skills->set_page(page);
	return skills->get_item(place);
}

// ---------------------------------------------------------------- the list

void TalentAndSkillUI::fillList()
{
	auto ids = listed();
	std::stable_partition(ids.begin(), ids.end(), canDo);
	const int row = rowToSelect(ids);
	const int id = row ? ids[row - 1] : 0;
	skills->set_data(std::move(ids));
	skills->set_page((row + ROWS - 1) / ROWS);
	skills->set_selected_item(row);
	const bool hasLearntIt = skill() && skill()->activated == 1 && node("btnSkillActivate").visible();
	if(selected && (id != selected || hasLearntIt))
		ignoreTapAfterReply(
			*dialog()); // Ignore a tap that was meant for the previous skill, or for the button to learn it.
	choose(id, false);
	skills->refresh(); // The selected skill is drawn larger.
	addNotice();
}

int TalentAndSkillUI::rowToSelect(const std::vector<int> &ids) const
{
	const auto rowOf = [&](auto it) { return it == ids.end() ? 0 : int(it - ids.begin()) + 1; };
	if(selected && canDo(selected))
		if(const int row = rowOf(std::find(ids.begin(), ids.end(), selected)))
			return row;
	if(const int row = rowOf(std::find_if(ids.begin(), ids.end(), canLearn)))
		return row;
	return ids.empty() ? 0 : 1; // Skills that can be upgraded come first.
}

void TalentAndSkillUI::renderSkill(ListItem &cell, int id)
{
	const SkillInfo *its = the<SkillController>().get_skill_info_by_id(id);
	const SkillRow *row = the<SkillCfg>().get(id);
	if(!its)
		return;
	Layout &form = cell.load("ui/talentAndSkill/tianfuui_skillitem");
	const auto all = listed();
	cell.name = "skill" + std::to_string(std::find(all.begin(), all.end(), id) - all.begin() + 1);
	cell.selectedBox = &form.node("sprBG");
	const bool learnt = its->activated == 1, can = !learnt && canLearn(id);
	Node &icon = form.node("nodeIcon");
	showIcon(icon, id);
	if(can)
		icon.add(SceneEffect::create(GLOW, {.removes = false}), -1);
	scaleIcon(form, id == selected ? CHOSEN_SCALE : 1);
	form.node("nodeLock").setVisible(!learnt && !can);
	form.node("newFlag").setVisible(can);
	form.node("ttfEquipState").setVisible(its->seq > 0);
	form.node<Label>("ttfSkillName").setText(row ? row->name : "");
	const SkillLevelRow *first = the<SkillCfg>().getSkillLevel(id, 1);
	form.node<Label>("ttfSkillLv")
		.setText(learnt ? "Lv" + std::to_string(its->level)
				 : can	? text("skill.state.can_activate")
						: text("skill.state.cannot_activate", first ? first->learnLevel : 0));
	form.node<Label>("ttfSkillLv").setColor(can ? Rgb{0x6C, 0xC8, 0xA0} : Rgb{0xFF, 0xD6, 0x84});
}

void TalentAndSkillUI::addNotice()
{
	if(!find("nodeTab"))
		return;
	const auto ids = skills->get_data();
	for(int row = 1; row <= std::ssize(ids); row++) {
		const ListItem *entry = skills->get_item(row);
		if(!entry)
			continue;
		Node &icon = entry->layout().node("nodeIcon");
		Node *mark = icon.findChild(NOTICE);
		const bool due = canDo(ids[row - 1]);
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

void TalentAndSkillUI::choose(int id, bool demonstrates)
{
	selected = id;
	showDetails();
	if(const SkillInfo *its = skill(); its && demonstrates)
		stage->perform(id, its->activated == 1 ? its->level : 1);
}

void TalentAndSkillUI::showDetails()
{
	const SkillInfo *its = skill();
	const SkillRow *row = the<SkillCfg>().get(selected);
	const bool learnt = its && its->activated == 1;
	node("btnSkillActivate").setVisible(!learnt);
	node("btnSkillUpgrade").setVisible(learnt);
	node<Label>("ttfBtnDesc").setText(text(learnt ? "skill.upgradeskill" : "skill.activateskill"));
	node<Label>("ttfName").setText(row ? row->name : "");
	node<Label>("ttfLevel").setText(learnt ? "Lv" + std::to_string(its->level) : "");
	const int level = learnt ? its->level : 0;
	const SkillLevelRow *now = the<SkillCfg>().getSkillLevel(selected, level);
	node<Label>("ttfSkillDesc").setText(now ? now->desc : "");
	const auto &role = the<RoleController>();
	if(const SkillLevelRow *next = the<SkillCfg>().getSkillLevel(selected, level + 1)) {
		showCost("ttfUpgradeSkillExperience", std::to_string(next->learnEnergy),
				 next->learnEnergy <= role.get_experience());
		showCost("ttfUpgradeSkillCoin", std::to_string(next->learnCoin), next->learnCoin <= role.get_coin());
		showCost("ttfUpgradeSkillLv", levelText(next->learnLevel), next->learnLevel <= role.get_lv());
	} else
		for(const char *label : {"ttfUpgradeSkillExperience", "ttfUpgradeSkillCoin", "ttfUpgradeSkillLv"}) {
			node<Label>(label).setText("--");
			node<Label>(label).setColor(colorOnPaper(Color::CANARY));
		}
}

void TalentAndSkillUI::showCost(const char *label, const std::string &cost, bool enough)
{
	node<Label>(label).setText(cost);
	node<Label>(label).setColor(colorOnPaper(enough ? Color::GREEN : Color::RED));
}

void TalentAndSkillUI::learn()
{
	const SkillInfo *its = skill();
	if(!its)
		return showFailMsg(text("skill.no_selected_skill"));
	if(its->activated == 1) // The skill's icon is still flying to its slot.
		return;
	the<SkillController>().activate_skill(selected);
	the<SkillController>().getNewAcitivalbelSkills().erase(selected);
}

void TalentAndSkillUI::upgrade()
{
	if(!skill())
		return showFailMsg(text("skill.no_selected_skill"));
	if(const auto check = the<SkillController>().check_if_skill_can_upgrade(selected); check.lacks)
		return showLackOfResAlert(*check.lacks);
	the<SkillController>().upgrade_skill(selected);
}

// ---------------------------------------------------------------- the slots

void TalentAndSkillUI::initSlots()
{
	for(int slot = 1; slot <= SLOTS; slot++)
		if(Node *place = node("nodeLoadedSkills").findChild(slot)) {
			auto &button = place->addNew<MenuItem>();
			button.setAnchor({0.5f, 0.5f});
			button.setSize(SLOT);
			button.onTap = [this, slot](int, MenuItem &) { tapSlot(slot); };
		}
	showIcon(node("nodeNormalAttack"), the<SkillCfg>().getNormalAttackId(the<RoleController>().get_career()));
}

void TalentAndSkillUI::fillSlots()
{
	for(int slot = 1; slot <= SLOTS; slot++) {
		Node *place = node("nodeLoadedSkills").findChild(slot);
		Node *icon = place ? place->findChild(ICON_TAG) : nullptr;
		auto *name = place ? dynamic_cast<Label *>(place->findChild(NAME_TAG)) : nullptr;
		if(!icon || !name)
			continue;
		const SkillInfo *its = the<SkillController>().get_skill_info_by_seq(slot);
		const SkillRow *row = its ? the<SkillCfg>().get(its->id) : nullptr;
		icon->removeChildren();
		if(its)
			showIcon(*icon, its->id);
		name->setText(row ? row->name : "");
	}
}

void TalentAndSkillUI::tapSlot(int slot)
{
	the<SoundManager>().playTabClickEffect();
	const SkillInfo *its = skill();
	if(!its)
		return showFailMsg(text("skill.no_selected_skill"));
	if(its->seq == slot)
		the<SkillController>().unload_skill(selected);
	else
		the<SkillController>().load_skill(selected, slot);
}

void TalentAndSkillUI::flyToSlot(int id, int slot)
{
	constexpr float TO_ICON = 52;
	const auto ids = skills->get_data(); // Look the skill up: paying for it may have changed the selection.
	const auto row = std::find(ids.begin(), ids.end(), id) - ids.begin() + 1;
	const Node *from = skills->get_item(row), *to = node("nodeLoadedSkills").findChild(slot);
	if(!to)
		to = &node("btnSkillTab");
	const auto flying = std::make_shared<Node>();
	showIcon(*flying, id);
	flying->add(SceneEffect::create(GLOW, {.removes = false}), -1);
	flying->setScale(to->localToWorld({1, 0}).x - to->localToWorld({0, 0}).x);
	const auto here = [this](const Node &place, Vec2 at) { return dialog()->worldToLocal(place.localToWorld(at)); };
	flying->setPosition(from ? here(*from, {-TO_ICON, 0}) : Vec2());
	dialog()->add(flying, LayerOrder::eULTips);
	flying->run(sequence(ease(Ease::in, moveTo(FLIGHT, here(*to, {})), 5), call([this, node = flying.get()] {
							 node->remove();
							 fillList();
							 fillSlots();
						 })));
}

/*
 * Shows the skills in pages of four and keeps track of the selected one. show() stores the
 * selection, hands the ids to the list, turns to the right page and marks the entries;
 * renderSkill() draws each cell from the controller's current record. A tap changes the selection
 * first and then informs the screen. Rows and pages count from 1, and row 0 stands for a skill
 * that isn't listed.
 */
#include "features/skill/SkillListPanel.h"
#include "config/tables/SkillCfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "engine/Sprite.h"
#include "features/skill/SkillController.h"
#include "features/skill/SkillIcons.h"
#include "features/skill/SkillRules.h"
#include "ui/Screen.h"
#include "ui/widgets/PageList.h"

namespace {
constexpr int SKILLS_PER_PAGE = 4;
constexpr float SELECTED_SCALE = 1.25f;

int getPageOfRow(int row) // both from 1
{
	// Integer division that rounds up: row 4 gives 7 / 4 = 1 and row 5 gives 8 / 4 = 2. Row 0
	// gives page 0.
	return (row + SKILLS_PER_PAGE - 1) / SKILLS_PER_PAGE;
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
	// The mark is found again by its tag, so repeated calls neither stack marks nor leave an
	// outdated one behind.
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

SkillListPanel::SkillListPanel(const DialogUI &screen, std::function<void(int)> onTapped)
	: list(List<int>::createIn(screen.node("nodeSkillPanel"),
							   {.repeat_y = SKILLS_PER_PAGE, .direction = DIRECTION_VERTICAL, .create_all_page = true}))
{
	// Both handlers hold `this`, so the panel must stay at its address while the list can call
	// them.
	list.renderItemHandler = [this](ListItem &cell, int id) { renderSkill(cell, id); };
	list.clickItemHandler = [this, onTapped](int id, ListTap tap) {
		the<SoundManager>().playTabClickEffect();
		if(tap.previous)
			scaleIcon(tap.previous->layout(), 1);
		scaleIcon(tap.cell.layout(), SELECTED_SCALE);
		// The selection is stored before the callback, because the screen asks for the selected
		// skill in there.
		selectedSkill = id;
		onTapped(id);
	};
	autoDisablePageButtons(list, screen.node<MenuItem>("btnUp"), screen.node<MenuItem>("btnDown"));
}

void SkillListPanel::show(const std::vector<int> &skillIds, int newSelection)
{
	// This must be set before the list draws its cells, since renderSkill() compares each id with
	// it to choose the scale.
	selectedSkill = newSelection;
	list.set_data(skillIds);
	const int row = findRow(newSelection);
	list.set_page(getPageOfRow(row));
	list.set_selected_item(row);
	// The marks are attached to existing entries, so they come after the list has been filled and
	// turned.
	markPossibleSkills();
}

void SkillListPanel::turnPage(int step)
{
	::turnPage(list, step);
}

int SkillListPanel::findRow(int skillId)
{
	const auto ids = list.get_data();
	const auto skill = std::ranges::find(ids, skillId);
	// The third id gives row 3. The first id gives 1, which keeps 0 free for "not listed".
	return skill == ids.end() ? 0 : skill - ids.begin() + 1;
}

ListItem *SkillListPanel::findEntry(int skillId)
{
	return list.get_item(findRow(skillId));
}

ListItem *SkillListPanel::turnToEntry(int skillId)
{
	const int row = findRow(skillId);
	if(row == 0)
		return nullptr;
	const int page = getPageOfRow(row);
	if(page != list.get_cur_page())
		list.set_page(page);
	return list.get_item(row);
}

void SkillListPanel::renderSkill(ListItem &cell, int skillId)
{
	const SkillInfo *info = the<SkillController>().get_skill_info_by_id(skillId);
	const SkillRow *row = the<SkillCfg>().get(skillId);
	if(!info)
		return;

	Layout &form = cell.load("ui/talentAndSkill/tianfuui_skillitem");
	// The number comes from the order by id, not from the row, because the list puts learnable and
	// upgradable skills first. The entry's name thus stays the same when the rows change places.
	const auto allIds = getSkillIds();
	const auto number = std::find(allIds.begin(), allIds.end(), skillId) - allIds.begin() + 1;
	cell.name = "skill" + std::to_string(number); // for the tutorial
	cell.selectedBox = &form.node("sprBG");

	// An entry has one of three looks: learnt, learnable now with glow and flag, or locked.
	const bool canLearnNow = !isLearnt(*info) && canLearn(skillId);
	Node &icon = form.node("nodeIcon");
	showSkillIcon(icon, skillId);
	if(canLearnNow)
		addSkillGlow(icon);
	scaleIcon(form, skillId == selectedSkill ? SELECTED_SCALE : 1);
	form.node("nodeLock").setVisible(!isLearnt(*info) && !canLearnNow);
	form.node("newFlag").setVisible(canLearnNow);

	form.node("ttfEquipState").setVisible(info->seq > 0);
	form.node<Label>("ttfSkillName").setText(row ? row->name : "");
	form.node<Label>("ttfSkillLv").setText(describeSkillState(*info, canLearnNow));
	form.node<Label>("ttfSkillLv").setColor(canLearnNow ? Rgb{0x6C, 0xC8, 0xA0} : Rgb{0xFF, 0xD6, 0x84});
}

void SkillListPanel::markPossibleSkills()
{
	// An id may have no entry at the moment; it is skipped.
	for(const int id : list.get_data())
		if(const ListItem *entry = findEntry(id))
			setNoticeMark(entry->layout().node("nodeIcon"), canLearnOrUpgrade(id));
}

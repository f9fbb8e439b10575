/*
 * Lists the boss grades in pages of three and lets the player open a ranking or enter a fight.
 * Opening the screen requests the list, and refresh copies it from the controller into the cells.
 * renderBoss decides whether a cell offers the button or a cooldown. Entering goes through a check
 * of the skill animations before the controller sends the request.
 */
#include "features/worldboss/WorldBossUI.h"
#include "app/update/UpdateController.h"
#include "config/tables/MonsterCfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "features/worldboss/WorldBossController.h"
#include "features/worldboss/WorldBossRankUI.h"
#include "ui/Formats.h"
#include "ui/NodeTools.h"
#include "ui/Portraits.h"
#include "ui/widgets/CountDown.h"
#include "ui/widgets/PageList.h"

namespace {
void showBossPortrait(Node &place, int monsterId)
{
	constexpr float SCALE = 0.6f;
	const std::string file = getHeadAndHalf(ObjType::eMonster, monsterId).half;
	if(file.empty())
		return;
	auto &portrait = place.addNew<Sprite>(file);
	portrait.setAnchor({0.5f, 0});
	portrait.setScale(SCALE);
}
}

std::vector<int> WorldBossUI::onPullData()
{
	the<WorldBossController>().queryWorldBossInfo();
	return replyCommandNumbers<WorldBosses>();
}

void WorldBossUI::initUI()
{
	bosses =
		&List<WorldBoss>::createIn(node("nodeBossList"), {.repeat_x = 3, .enable_scroll = false, .align_page = true});
	hidePageArrows(*bosses);
	bosses->renderItemHandler = [this](ListItem &cell, const WorldBoss &boss) { renderBoss(cell, boss); };
	bosses->clickItemHandler = [](const WorldBoss &, ListTap tap) {
		// Selections made by code stay silent.
		if(!tap.byCode)
			the<SoundManager>().playTabClickEffect();
	};
	on("menuItemPrev", [this] { turnPage(*bosses, -1); });
	on("menuItemNext", [this] { turnPage(*bosses, 1); });
}

void WorldBossUI::refresh()
{
	bosses->set_data(the<WorldBossController>().getWorldBossInfo());
}

void WorldBossUI::renderBoss(ListItem &cell, const WorldBoss &boss)
{
	Layout &layout = cell.load("ui/worldboss/boss_item");
	// The handlers copy the grade, because the boss they were made from may be replaced by the
	// next list.
	onClick(layout, "menuItemShowRank", [grade = boss.boss_lv] { WorldBossRankUI::showDlg(grade); });
	layout.setHandler("menuItemEnter", [grade = boss.boss_lv](int, Node &) { enter(grade); });

	const MonsterRow *monster = the<MonsterCfg>().get(boss.boss_id);
	// A cooldown counts just for an open boss. Open with 30 seconds left shows the counter instead
	// of the button; closed with 30 seconds left shows the disabled button and the shut mark.
	const bool isOpen = boss.is_open == 1, isCoolingDown = isOpen && boss.cooldown.seconds() > 0;
	Node &cooldownNode = layout.node("nodeCD");
	auto &enterButton = layout.node<MenuItem>("btnEnter");
	layout.node("sprShut").setVisible(!isOpen);
	cooldownNode.setVisible(monster && isCoolingDown);
	enterButton.setVisible(monster && !isCoolingDown);
	enterButton.setEnabled(isOpen);
	// The nodes above are set first, so a boss without a table row shows neither button nor
	// counter.
	if(!monster)
		return;

	layout.node<Label>("ttfBossLv").setText(text("worldboss.boss_lv", boss.boss_lv));
	layout.node<Label>("ttfBossName").setText(monster->name);
	// Hour 9 and minute 5 give 09:05:00.
	layout.node<Label>("ttfOpenTime").setText(fillPlaceholders("%02d:%02d:00", {boss.hour, boss.minute}));
	showBossPortrait(layout.node("nodeBossImg"), boss.boss_id);
	if(isCoolingDown)
		countDown(layout.node<Label>("ttfCD"), boss.cooldown, format_time1, [&cooldownNode, &enterButton] {
			cooldownNode.setVisible(false);
			enterButton.setVisible(true);
		});
}

void WorldBossUI::enter(int grade)
{
	// The rest runs as a callback, perhaps after this screen has closed, so it captures the grade
	// and not the screen.
	the<UpdateController>().check_sacred_weapon_skill_armature([grade] {
		the<SoundManager>().playButtonClickEffect();
		the<WorldBossController>().enter(grade);
	});
}

/*
 * Runs a screen with two independent tabs. For the targets, onPullData requests the list, refresh
 * hands it to the titles, and their selection comes back through showTarget, which fills the
 * details and sets `selected` for the two buttons. The strategy tab needs no server data: it
 * filters a fixed table of entries and either opens a screen or lists a group's entries in the
 * same place. initUI has to run before refresh, because it creates `titles`.
 */
#include "features/target/TargetUI.h"
#include "battle/show/RoleGraph.h"
#include "config/tables/TargetCfg.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "engine/Sprite.h"
#include "features/role/RoleController.h"
#include "scene/Dress.h"
#include "ui/Dialog.h"
#include "ui/FloatingMsg.h"
#include "ui/Navigation.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/RewardSlots.h"

// An entry in the guide that tells how to get stronger and gain resources. It opens a screen or a list of more entries.
struct TargetUI::StrategyEntry {
	// `list` names the listing in which the entry appears: a tab's list or the `text` of a group.
	// `text` is also the key of the translated name, and `icon` is the middle of a file name, so
	// "renwu" becomes "milestones_renwu.png".
	const char *list, *text, *icon;
	const char *screen = nullptr; // null for a group: a tap on it lists the entries whose `list` equals its `text`
	int function = 0; // the function that must be open; 0 for none
	// Handed to the opened screen as the number in its argument; empty if the screen needs none.
	std::optional<int> number = {};
};

// Groups and their entries are linked only by equal strings in the table. If a group's `text` is
// changed without the `list` of its entries, a tap on the group shows an empty list.
void TargetUI::initStrategyTab()
{
	using namespace FunctionIDS;
	// clang-format off
	static constexpr StrategyEntry ENTRIES[] = {
		{"stronger", "target.stronger_strength", "qianghua", "EquipUI", Strengthen},
		{"stronger", "target.stronger_mount", "zuoqi", "ZuoqiUI", Mount},
		{"stronger", "target.stronger_weapon", "shenbing", "SacredWeaponUI", SacredWeapon},
		{"stronger", "target.stronger_stone", "xiangqian", "EquipUI", Strengthen},
		{"stronger", "target.stronger_skill", "jineng", "TalentAndSkillUI", Skill, 2},
		{"level", "target.level_task", "renwu", "TaskUI"},
		{"level", "target.level_guoguanzhanjiang", "guoguanzhanjiang", "EliteDungeonUI", EliteDungeon},
		{"level", "target.level_multicopy", "qunyingpodi", "MultiCopyUI", TeamDungeon},
		{"res", "target.res_coin", "tongqian"},
		{"res", "target.res_exp", "jingyanfuben"},
		{"res", "target.res_train_material", "zuoqipeiyang"},
		{"res", "target.res_level_material", "zuoqijinjie"},
		{"res", "target.res_stone", "yushi"},
		{"res", "target.res_shenbing", "shenbing"},
		{"res", "target.res_binglue", "pozheng"},
		{"target.res_coin", "target.res_coin_camps", "bingying", "CampUI", Camp},
		{"target.res_coin", "target.res_coin_tower", "shilianzhita", "TowerUI", Tower},
		{"target.res_exp", "target.res_exp_copy", "fuben", "DungeonEntryUI"},
		{"target.res_exp", "target.res_exp_hunt", "xutianweilie", "HuntEntrance", Hunt},
		{"target.res_train_material", "target.res_train_material_fuben", "fuben", "DungeonEntryUI"},
		{"target.res_train_material", "target.res_train_material_xiaoxiong", "xiaoxiong", "DemonUI", Demon},
		{"target.res_level_material", "target.res_level_material_dan", "jixing", "ParkourEntrance", Parkour},
		{"target.res_level_material", "target.res_level_material_xiaoxiong", "xiaoxiong", "DemonUI", Demon},
		{"target.res_stone", "target.res_stone_yfdg", "yifudangguan", "GuardBarrierEntry", GuardBarrier},
		{"target.res_stone", "target.res_stone_fuben", "fuben", "DungeonEntryUI"},
		{"target.res_shenbing", "target.res_shenbing_ggzj", "guoguanzhanjiang", "EliteDungeonUI", EliteDungeon},
		{"target.res_shenbing", "target.res_shenbing_draw", "choujiang", "DrawUI", Draw},
		{"target.res_binglue", "target.res_binglue_arena", "jingjichang", "ArenaUI", Arena},
	};
	// clang-format on

	entryList = &List<const StrategyEntry *>::createIn(node("nodeWays"), {.repeat_x = 3, .repeat_y = 2});
	entryList->renderItemHandler = [](ListItem &cell, const StrategyEntry *entry) {
		Layout &form = cell.load("ui/target/targetItem");
		form.node<Label>("ttfName").setText(text(entry->text));
		form.node<Sprite>("sprIcon").setFrame(std::string("milestones_") + entry->icon + ".png");
	};

	// Replaces the whole content of entryList, in the order of the table. "level" gives three
	// entries, while "res" gives seven, one more than the 3 by 2 cells. The list keeps pointers,
	// which stay valid because ENTRIES is static.
	const auto showEntries = [this](std::string_view list) {
		std::vector<const StrategyEntry *> listedEntries;
		for(auto &entry : ENTRIES)
			if(entry.list == list)
				listedEntries.push_back(&entry);
		entryList->set_data(std::move(listedEntries));
		entryList->refresh();
	};
	entryList->clickItemHandler = [this, showEntries](const StrategyEntry *entry, ListTap) {
		the<SoundManager>().playButtonClickEffect();
		// A tap on "target.res_coin" has no screen, so it lists the entries for the camps and the
		// tower; a tap on one of those opens CampUI or TowerUI.
		if(entry->screen)
			return openStrategyScreen(*entry);
		showEntries(entry->text);
		ignoreDoubleTap(*dialog()); // A second tap would open the entry that has just appeared there.
	};

	// In the same order as the tab buttons below. Tabs count from 1, so tab 3 reads index 2,
	// "res".
	static constexpr const char *TAB_LISTS[] = {"stronger", "level", "res"};
	Tab({.items = nodes<MenuItem>({"btnStrength", "btnLevel", "btnRes"}),
		 .labels = nodes<Label>({"ttfStrength", "ttfLevel", "ttfRes"}),
		 .clickHandler = [showEntries](int tab, int) { showEntries(TAB_LISTS[tab - 1]); }});
}

void TargetUI::openStrategyScreen(const StrategyEntry &entry)
{
	// Entries with function 0 skip this check and open for everyone. For the others the player
	// gets a message instead of the screen.
	if(entry.function && !the<RoleController>().is_function_open(entry.function))
		return showFailMsg(text("common.function_not_open"));
	the<Screens>().show(entry.screen, {.number = entry.number});
}

// The reply is stored by TargetController's own handler; this only sends the request and returns
// the command numbers of the reply that carries the list.
std::vector<int> TargetUI::onPullData()
{
	the<TargetController>().query_info();
	return replyCommandNumbers<GrowthTargets>();
}

void TargetUI::initUI()
{
	const auto hero = createHeroFigure();
	hero->turnLeft();
	node("nodeHero").add(hero);

	// The callback runs for selections by code as well as for taps, so refresh needs no call to
	// showTarget of its own.
	titles.emplace(node("nodeTitles"), [this](const Target &target) { showTarget(target); });
	// Both buttons act on the target shown last and do nothing while there is none.
	onButton("onGoTargetUI", [this] {
		if(selected)
			goToFunction(selected->function_id);
	});
	onButton("onGetTargetReward", [this] {
		if(selected)
			the<TargetController>().take_target_reward(*selected);
	});
	initStrategyTab();

	const auto tabLabels = nodes<Label>({"ttfTarget", "ttfStrategy"});
	// Captures the labels by value, since the handler is still called after initUI has returned.
	const auto onTabSelected = [this, tabLabels](int tab, int) {
		constexpr Rgb SELECTED_COLOR{0xFF, 0xF3, 0xD2};
		tabLabels[tab - 1]->setColor(SELECTED_COLOR);

		// Each tab has its own background.
		node("sprRoad").setVisible(tab == Targets);
		node("nodeHero").setVisible(tab == Targets);
		node("sprTeahouse").setVisible(tab == Strategy);
	};
	tabs = Tab({.items = nodes<MenuItem>({"btnTarget", "btnStrategy"}),
				.labels = tabLabels,
				.views = nodes({"nodeTarget", "nodeStrategy"}),
				.clickHandler = onTabSelected});
	// An absent number equals neither page, so the tabs then keep their own initial choice, as
	// they do for a number other than 1 or 2.
	if(initialTab == Targets || initialTab == Strategy)
		tabs.set_cur_tab(*initialTab, true);
}

void TargetUI::refresh()
{
	const bool hasTargets = titles->updateAndSelectTarget(titles->getSelectedIndex());
	node("nodeStone").setVisible(hasTargets);
	node("sprNoteTarget").setVisible(hasClaimableTarget());
	// Without targets showTarget may not run, and the buttons would still act on the row selected
	// before.
	if(!hasTargets)
		selected = nullptr;
}

void TargetUI::showTarget(const Target &target)
{
	// Only the row is kept, because the Target belongs to a list that the next refresh replaces.
	// It is the row from TargetCfg, as take_target_reward requires.
	selected = target.row;
	node<Label>("ttfTargetTitle").setText(target.row->title);
	node<Label>("ttfTargetDesc").setText(target.row->content);
	node<Label>("ttfTips").setText(target.row->tips);
	// Follows the state at the time of selection, so a changed state shows here only after the
	// target is selected again, as refresh does.
	node<MenuItem>("btnGetTarget").setEnabled(target.isClaimable());
	showRewardSlots(node("nodeTargetReward"), rewardsStrToRewardItems(target.row->rewards));
}

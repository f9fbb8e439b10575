/*
 * Shows the demons in a list, and the details of the selected one. showDemons() fills the list and
 * clicks the first entry; a click leads to selectDemon(), which updates the figure, the reward,
 * the buttons and the fighter. The page keeps just the id of the selected demon. The buttons and
 * the fighter look it up again in DemonController, so they can be updated alone when the server
 * has changed something.
 */
#include "features/demon/DemonPage.h"
#include "battle/show/RoleGraph.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/DemonCfg.h"
#include "config/tables/MonsterCfg.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "engine/Gauge.h"
#include "engine/Label.h"
#include "features/demon/DemonCallSelectionUI.h"
#include "features/demon/DemonLook.h"
#include "features/role/RoleController.h"
#include "ui/Formats.h"
#include "ui/RewardText.h"
#include "ui/Screen.h"
#include "ui/widgets/CountDown.h"
#include "ui/widgets/Palette.h"

namespace {
const DemonRow *findDemonRow(const Demon &demon)
{
	return the<DemonCfg>().get(demon.demon_base_id);
}

// Null if the demon or its monster has no row. A result that isn't null also proves that
// findDemonRow() finds a row, and callers rely on this when they use that row without a check.
const MonsterRow *findMonsterRow(const Demon &demon)
{
	const DemonRow *row = findDemonRow(demon);
	return row ? the<MonsterCfg>().get(row->monster_id) : nullptr;
}

// The entry for calling a demon is an empty record.
bool isCallEntry(const Demon &demon)
{
	return !demon.demon_id;
}

// Shows whether the player owns the demon and has shared it. Demons of other players have no mark.
void showOwner(Layout &form, const Demon &demon)
{
	const bool isOwn = demon.player_id == the<RoleController>().getRoleID();
	form.node("nodeMine").setVisible(isOwn && !demon.is_shared);
	form.node("nodeShared").setVisible(isOwn && demon.is_shared);
	// Stays empty for another player's demon, so that the label is cleared and doesn't keep its
	// former text.
	std::string ownership;
	if(isOwn)
		ownership = text(demon.is_shared ? "demon.ownership_shared" : "demon.ownership_mine");
	form.node<Label>("ttfDemonOwnership").setText(ownership);
}

void renderDemon(ListItem &cell, const Demon &demon)
{
	Layout &form =
		cell.load("ui/demon/demon_item", {{"menuItemCallDemon", [](int, Node &) { DemonCallSelectionUI::showDlg(); }}});
	// One layout serves both kinds of entry, so each cell sets both nodes.
	form.node("nodeCallDemon").setVisible(isCallEntry(demon));
	form.node("nodeDemon").setVisible(!isCallEntry(demon));
	if(isCallEntry(demon))
		return;

	showDemonPicture(*form.root(), demon.demon_base_id, demon.isSlain());
	showOwner(form, demon);
	form.node("nodeIsNew").setVisible(demon.is_new);

	// Rounded down, so a demon that is barely alive can show 0%. Whether it is defeated is decided
	// by isSlain(), not by this number.
	const int life = lifePercent(demon.hp, demon.hp_lim);
	form.node<Label>("ttfDemonHpPercentage").setText(std::to_string(life) + "%");
	form.node<Gauge>("gaugeHp").setPercent(life);

	if(const MonsterRow *monster = findMonsterRow(demon)) {
		const Rgb color = colorOnDarkBackground(getRGBColorByQuality(findDemonRow(demon)->color));
		form.node<Label>("ttfDemonName").setText(monster->name);
		form.node<Label>("ttfDemonName").setColor(color);
		form.node("sprRim").setColor(color);
	}

	// A defeated demon can't flee any more, so an empty TimeLeft replaces its own.
	countDown(form.node<Label>("ttfEscapeTime"), demon.isSlain() ? TimeLeft() : demon.fleeTimeLeft,
			  [](double seconds) { return text("demon.escape", format_time(seconds)); });
}
}

DemonPage::DemonPage(const DialogUI &screen)
	: screen(screen), demons(List<Demon>::createIn(screen.node("nodeDemonList"),
												   {.repeat_x = 2, .repeat_y = 2, .direction = DIRECTION_VERTICAL}))
{
	demons.renderItemHandler = renderDemon;
	demons.clickItemHandler = [this](const Demon &demon, ListTap) { selectDemon(demon); };
}

void DemonPage::showDemons()
{
	// This is a copy, so the entry added below doesn't get into the controller's demons.
	auto entries = the<DemonController>().get_demon_info();
	entries.emplace_back(); // see isCallEntry()
	demons.set_data(std::move(entries));
	// Entries count from 1. Without any demon, the first entry is the one for calling a demon. An
	// earlier selection is lost here, so this isn't suited to updates that leave the list as it
	// is.
	demons.click_item(1); // the best demon, which may have just been found
}

void DemonPage::selectDemon(const Demon &demon)
{
	if(selectedDemon != demon.demon_id) // the player was choosing cards for another demon
		screen.node("demonEntryView").setVisible(false);
	// Set after the comparison above, which needs the former id, and before the calls below,
	// because updateButtons() and showCurrentFighter() look up the demon by this field.
	selectedDemon = demon.demon_id;
	showFigure(demon);
	showFinderReward(demon);
	updateButtons();
	showCurrentFighter();
}

// The player can challenge a living demon. A defeated one has a reward for its finder.
void DemonPage::updateButtons()
{
	// Null for an id that the controller doesn't know. Then the challenge button is visible but
	// disabled, and the reward button is hidden.
	const Demon *demon = the<DemonController>().findDemon(selectedDemon);
	const bool isSlain = demon && demon->isSlain();
	screen.node("btnChallenge").setVisible(!isSlain);
	screen.node<MenuItem>("btnChallenge").setEnabled(demon);
	screen.node("btnTakeFoundRewards").setVisible(isSlain);
	// isSlain is true only if the demon was found, so it also guards the access to the pointer.
	screen.node<MenuItem>("btnTakeFoundRewards").setEnabled(isSlain && demon->hasUnclaimedReward());
}

// Shows the demon's figure. The entry for calling a demon has none.
void DemonPage::showFigure(const Demon &demon)
{
	constexpr int LIGHT_EFFECT = 54;
	const MonsterRow *monster = findMonsterRow(demon);
	auto &name = screen.node<Label>("ttfSelectedName");
	name.setText(monster ? monster->name : "");
	Node &parent = screen.node("roleContainer");
	// Emptied before the return below, or else the entry for calling a demon would still show the
	// figure selected before.
	parent.removeChildren();
	if(!monster)
		return;

	name.setColor(colorOnDarkBackground(getRGBColorByQuality(findDemonRow(demon)->color)));
	parent.add(SceneEffect::create(LIGHT_EFFECT, {.removes = false}));
	const auto figure = RoleGraph::create(monster->res_id);
	figure->runAnimation(demon.isSlain() ? "lay" : "fightIdle");
	parent.add(figure);
}

void DemonPage::showFinderReward(const Demon &demon)
{
	if(!findMonsterRow(demon)) {
		screen.node<Label>("ttfFoundRewardExp").setText("");
		screen.node<Label>("ttfFoundRewardCoin").setText("");
		return;
	}

	// Items of the same kind are added up, and both types of experience count as one: 100 of eExp
	// and 50 of eExperience make 150. Rewards of other types aren't shown here.
	int64_t exp = 0, coins = 0;
	for(auto &item : rewardsStrToRewardItems(findDemonRow(demon)->rewards)) {
		if(item.type == RewardType::eExp || item.type == RewardType::eExperience)
			exp += item.num;
		if(item.type == RewardType::eCoin)
			coins += item.num;
	}
	screen.node<Label>("ttfFoundRewardExp").setText(format_currency_num(exp));
	screen.node<Label>("ttfFoundRewardCoin").setText(format_currency_num(coins));
}

void DemonPage::showCurrentFighter()
{
	const Demon *demon = the<DemonController>().findDemon(selectedDemon);
	auto &fighterName = screen.node<Label>("ttfFighterName");
	auto &timeLeft = screen.node<Label>("ttfLeftTime");
	if(!demon) {
		fighterName.setText("");
		timeLeft.setText("");
		timeLeft.setVisible(false);
		return;
	}

	const bool isBeingFought(demon->cur_fighter_id);
	fighterName.setText(isBeingFought ? demon->cur_fighter_name : text("demon.no_fighter"));
	countDown(timeLeft, demon->fightTimeLeft, format_time);
	// The countdown is set in any case, but the label is visible only while someone fights the
	// demon.
	timeLeft.setVisible(isBeingFought);
}

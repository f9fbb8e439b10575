/*
 * Lists the trials as gates, each with its lock, cooldown, attempts, VIP bonus and sweep button.
 * The gates come from the config table once, in initUI(), while their state is read from the trial
 * controller whenever a cell is rendered. refresh() therefore only has to draw the cells again.
 * Tapping an open gate leads to its dungeons, and tapping a closed one shows a tip. The tutorial
 * can ask for the first gate that the player may enter.
 */
#include "features/trial/TrialBarrierUI.h"
#include "config/tables/TrialBarrierCfg.h"
#include "core/Format.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/role/RoleController.h"
#include "features/trial/TrialBarrierController.h"
#include "features/trial/TrialBarrierInfoUI.h"
#include "features/trial/TrialBarrierOneKeyUI.h"
#include "features/trial/TrialDungeonUI.h"
#include "ui/FloatingMsg.h"
#include "ui/Formats.h"
#include "ui/TipsManager.h"
#include "ui/widgets/CountDown.h"

namespace {
// For each trial, in the order of TrialType: its title, its colour, and the name by which the tutorial finds its gate.
// Closed gates don't get this name.
constexpr struct {
	const char *title, *colour, *tutorialName;
} GATE_LOOKS[] = {{"shilianfuben_tianluguan.png", "tianlu", "btnTianlu"},
				  {"shilianfuben_qilingguan.png", "qiling", "btnQilin"},
				  {"shilianfuben_bixieguan.png", "bixie", "btnPixie"},
				  {"shilianfuben_wushenguan.png", "wushen", "btnWushen"}};

TrialBarrierController &trials()
{
	return the<TrialBarrierController>();
}

void openSweepScreen(int trial)
{
	// Checked at the tap too, as the trial's state may have changed since the cell was drawn.
	if(trials().isOpen(trial))
		TrialBarrierOneKeyUI::showDlg(trial);
	else
		showFailMsg(text("trialBarrier.barrier_not_open"));
}

void showVipBonus(Layout &form, int trial)
{
	// Reads the table directly and not through getTrialVipBonus(), so players below the required
	// VIP level also see which bonus the trial offers.
	const TrialVipWelfareRow *row = the<TrialBarrierCfg>().getBarrierVipWelfare(trial);
	form.node("nodeVip").setVisible(row && trials().isOpen(trial));
	if(!row)
		return;
	form.node<Sprite>("sprVip").setFrame("shilianfuben_VIP" + std::to_string(row->vip_req) + ".png");
	const bool hasExtraRewards = row->type == TrialBonusType::extraRewards;
	form.node<Sprite>("sprExtraAdd")
		.setFrame(hasExtraRewards ? "shilianfuben_ewaijiacheng.png" : "shilianfuben_jiacheng5.png");
}

// Players with a high level see the sweep button of an open trial. Others may see a text in its place: the level that
// the trial requires.
void showSweepButton(Layout &form, const TrialBarrierRow &trial)
{
	constexpr int SWEEP_LEVEL = 50;
	constexpr float HEIGHT = 112, HEIGHT_WITH_BUTTON = 180;
	const int level = the<RoleController>().get_lv();
	const bool canSweep = level >= SWEEP_LEVEL;
	// At level 60 an open trial has the button and a closed one has nothing. At level 30 a trial
	// with open_lv 40 shows the text, open or not; at level 45 it shows neither.
	const bool hasButtonOrText = canSweep ? trials().isOpen(trial.id) : level < trial.open_lv;

	form.node("btnOneKey").setVisible(canSweep && hasButtonOrText);
	auto &label = form.node<Label>("ttfBtnName");
	label.setVisible(hasButtonOrText);
	label.setText(canSweep ? text("trialBarrier.btn_name_onekey")
						   : text("trialBarrier.btn_state_not_open", trial.open_lv));
	// Only the height changes: the background grows to make room for the button or the text.
	form.node("bg").setSize({form.node("bg").size().width, hasButtonOrText ? HEIGHT_WITH_BUTTON : HEIGHT});
}
}

std::vector<int> TrialBarrierUI::onPullData()
{
	trials().query_info();
	return replyCommandNumbers<TrialList>();
}

void TrialBarrierUI::initUI()
{
	// Both replies change the controller's trials while this screen is open, so the gates have to
	// be drawn again.
	refreshOnReplies<TrialCooldownCleared, TrialSwept>();
	onButton("menuItemShowIntroduction", [] { TrialBarrierInfoUI::showDlg(); });

	gates = &List<const TrialBarrierRow *>::createIn(node("nodeBarrierList"), {.repeat_x = 4, .enable_scroll = false});
	gates->renderItemHandler = [](ListItem &cell, const TrialBarrierRow *trial) { renderGate(cell, *trial); };
	gates->clickItemHandler = [](const TrialBarrierRow *trial, ListTap tap) { onGateTapped(*trial, tap.cell); };

	// The list holds pointers to the table's rows, not copies, so the rows have to stay in place
	// while the screen is open.
	std::vector<const TrialBarrierRow *> allTrials;
	for(auto &[id, trial] : the<TrialBarrierCfg>().get_all_barriers())
		allTrials.push_back(&trial);
	gates->set_data(allTrials);
}

void TrialBarrierUI::refresh()
{
	gates->refresh();
}

void TrialBarrierUI::renderGate(ListItem &cell, const TrialBarrierRow &trial)
{
	const int id = trial.id;
	const bool isOpen = trials().isOpen(id);
	// The handlers run long after this call, so they capture the id by value and not the row.
	Layout &form =
		cell.load("ui/shilianfuben_barrier_item", {{"menuItemClearCD", [id](int, Node &) { trials().clear_cd(id); }},
												   {"menuItemOneKey", [id](int, Node &) { openSweepScreen(id); }}});

	// Ids count from 1 and the array from 0: id 1 takes the first look, id 4 the last. Other ids
	// are clamped, so that id 9 also takes the last look instead of reading past the end.
	const auto &look = GATE_LOOKS[std::clamp<int>(id, 1, std::size(GATE_LOOKS)) - 1];
	cell.name = isOpen ? look.tutorialName : "";
	const std::string gatePictures = std::string("trials_") + look.colour;
	form.node<Sprite>("sprTitle").setFrame(look.title);
	form.node<Sprite>("sprPlaque").setFrame(isOpen ? gatePictures + "_plaque.png" : "trials_plaque.png");
	// The picture of the open gate is set in both cases; a closed trial differs by the cover and
	// the lock, which are shown below.
	form.node<Sprite>("sprGate").setFrame(gatePictures + "_open.png");
	form.node<Sprite>("sprLockCover").setFrame(gatePictures + "_shut.png");
	form.node("sprLockCover").setVisible(!isOpen);
	form.node("sprLock").setVisible(!isOpen);
	auto &background =
		form.node("nodeThumb").addNew<Sprite>(fillPlaceholders("images/trialBarrier/trial_barrier_%d.jpg", {id}));
	background.setGrey(!isOpen);

	showVipBonus(form, id);
	showSweepButton(form, trial);

	// A closed trial counts as having no cooldown, even if the controller still stores one.
	const TimeLeft cooldown = isOpen ? trials().getCooldown(id) : TimeLeft();
	form.node("nodeCD").setVisible(cooldown.seconds() > 0);
	countDown(form.node<Label>("ttfCD"), cooldown, format_time1);

	const auto &info = trials().get_trial_barrier_info(id);
	form.node<Label>("ttfDesc").setText(trial.desc);
	form.node<Label>("ttfEnterTimes").setText(fillPlaceholders("%d/%d", {info.enter_times, info.total_enter_times}));
}

void TrialBarrierUI::onGateTapped(const TrialBarrierRow &trial, const ListItem &cell)
{
	if(trials().isOpen(trial.id)) {
		TrialDungeonUI::showDlg(trial);
		return;
	}
	// The tip names the days on which the trial opens. It is placed at the lock, which is visible
	// on closed gates only.
	the<TipsManager>().showTips(TipsType::eTrailBarrier, TipTrialBarrier{trial.name, trial.desc, trial.open_days_desc},
								cell.layout().node("sprLock"));
}

// Ignores the requested name: the target is the first listed gate that is open and whose level the
// player has reached, or null if there is none.
Node *TrialBarrierUI::findTutorialTarget(const std::string &)
{
	const int level = the<RoleController>().get_lv();
	const auto listedTrials = gates->get_data();
	for(size_t i = 0; i < listedTrials.size(); i++) {
		const TrialBarrierRow &trial = *listedTrials[i];
		const bool canEnter = trials().isOpen(trial.id) && trial.open_lv <= level;
		// The list's items count from 1, so the trial at index 0 belongs to item 1. An item that
		// doesn't exist is skipped.
		ListItem *gate = gates->get_item(i + 1);
		if(gate && canEnter)
			return gate;
	}
	return nullptr;
}

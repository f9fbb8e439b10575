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
constexpr int ONE_KEY_LEVEL = 50;
constexpr float SHORT = 112, TALL = 180; // heights of a gate's description, without and with a button

// For each trial: its title, its colour, and the name by which the tutorial finds its gate. Closed gates don't get this
// name.
constexpr struct {
	const char *title, *colour, *gate;
} LOOKS[] = {{"shilianfuben_tianluguan.png", "tianlu", "btnTianlu"},
			 {"shilianfuben_qilingguan.png", "qiling", "btnQilin"},
			 {"shilianfuben_bixieguan.png", "bixie", "btnPixie"},
			 {"shilianfuben_wushenguan.png", "wushen", "btnWushen"}};

TrialBarrierController &trials()
{
	return the<TrialBarrierController>();
}

void openSweepScreen(int trial)
{
	if(trials().isOpen(trial))
		TrialBarrierOneKeyUI::showDlg(trial);
	else
		showFailMsg(text("trialBarrier.barrier_not_open"));
}

void showVipBonus(Layout &form, int trial)
{
	const TrialVipWelfareRow *row = the<TrialBarrierCfg>().getBarrierVipWelfare(trial);
	form.node("nodeVip").setVisible(row && trials().isOpen(trial));
	if(!row)
		return;
	form.node<Sprite>("sprVip").setFrame("shilianfuben_VIP" + std::to_string(row->vip_req) + ".png");
	form.node<Sprite>("sprExtraAdd")
		.setFrame(row->type == 2 ? "shilianfuben_ewaijiacheng.png" : "shilianfuben_jiacheng5.png");
}

void showSweepButton(Layout &form, const TrialBarrierRow &trial)
{
	const int level = the<RoleController>().get_lv();
	const bool sweeps = level >= ONE_KEY_LEVEL, tells = sweeps ? trials().isOpen(trial.id) : level < trial.open_lv;
	form.node("btnOneKey").setVisible(sweeps && tells);
	auto &words = form.node<Label>("ttfBtnName");
	words.setVisible(tells);
	words.setText(sweeps ? text("trialBarrier.btn_name_onekey")
						 : text("trialBarrier.btn_state_not_open", trial.open_lv));
	form.node("bg").setSize({form.node("bg").size().width, tells ? TALL : SHORT});
}
}

std::vector<int> TrialBarrierUI::onPullData()
{
	trials().query_info();
	return replyCommandNumbers<SCMD12570>();
}

void TrialBarrierUI::initUI()
{
	refreshOnReplies<SCMD12573, SCMD12575>();
	onButton("menuItemShowIntroduction", [] { TrialBarrierInfoUI::showDlg(); });
	gates = &List<const TrialBarrierRow *>::createIn(node("nodeBarrierList"), {.repeat_x = 4, .enable_scroll = false});
	gates->renderItemHandler = [](ListItem &cell, const TrialBarrierRow *trial) { renderGate(cell, *trial); };
	gates->clickItemHandler = [](const TrialBarrierRow *trial, ListTap tap) { onGateTapped(*trial, tap.cell); };
	std::vector<const TrialBarrierRow *> all;
	for(auto &[id, trial] : the<TrialBarrierCfg>().get_all_barriers())
		all.push_back(&trial);
	gates->set_data(all);
}

void TrialBarrierUI::refresh()
{
	gates->refresh();
}

void TrialBarrierUI::renderGate(ListItem &cell, const TrialBarrierRow &trial)
{
	const int id = trial.id;
	const auto &info = trials().get_trial_barrier_info(id);
	const TimeLeft rest = trials().getCooldown(id);
	const auto &look = LOOKS[std::clamp<int>(id, 1, std::size(LOOKS)) - 1];
	const bool open = trials().isOpen(id);
	Layout &form =
		cell.load("ui/shilianfuben_barrier_item", {{"menuItemClearCD", [id](int, Node &) { trials().clear_cd(id); }},
												   {"menuItemOneKey", [id](int, Node &) { openSweepScreen(id); }}});
	cell.name = open ? look.gate : "";
	const std::string gate = std::string("trials_") + look.colour;
	form.node<Sprite>("sprTitle").setFrame(look.title);
	form.node<Sprite>("sprPlaque").setFrame(open ? gate + "_plaque.png" : "trials_plaque.png");
	form.node<Sprite>("sprGate").setFrame(gate + "_open.png");
	form.node<Sprite>("sprLockCover").setFrame(gate + "_shut.png");
	form.node("sprLockCover").setVisible(!open);
	form.node("sprLock").setVisible(!open);
	auto &behind =
		form.node("nodeThumb").addNew<Sprite>(fillPlaceholders("images/trialBarrier/trial_barrier_%d.jpg", {id}));
	behind.setGrey(!open);
	showVipBonus(form, id);
	showSweepButton(form, trial);
	form.node("nodeCD").setVisible(open && rest.seconds() > 0);
	countDown(form.node<Label>("ttfCD"), open ? rest : TimeLeft(), format_time1);
	form.node<Label>("ttfDesc").setText(trial.desc);
	form.node<Label>("ttfEnterTimes").setText(fillPlaceholders("%d/%d", {info.enter_times, info.total_enter_times}));
}

void TrialBarrierUI::onGateTapped(const TrialBarrierRow &trial, const ListItem &cell)
{
	if(trials().isOpen(trial.id))
		return void(TrialDungeonUI::showDlg(trial));
	the<TipsManager>().showTips(TipsType::eTrailBarrier, TipTrialBarrier{trial.name, trial.desc, trial.open_days_desc},
								cell.layout().node("sprLock"));
}

Node *TrialBarrierUI::findTutorialTarget(const std::string &)
{
	const int level = the<RoleController>().get_lv();
	int place = 0;
	for(const TrialBarrierRow *trial : gates->get_data())
		if(ListItem *gate = gates->get_item(++place); gate && trials().isOpen(trial->id) && trial->open_lv <= level)
			return gate;
	return nullptr;
}

#include "features/parkour/ParkourEntrance.h"
#include "app/update/UpdateController.h"
#include "config/tables/ParkourCfg.h"
#include "core/Format.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/mount/MountController.h"
#include "features/mount/MountFigure.h"
#include "features/parkour/ParkourController.h"
#include "features/role/RoleController.h"
#include "features/trial/TrialBarrierController.h"
#include "net/GameSocket.h"
#include "ui/AlertManager.h"
#include "ui/FloatingMsg.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/widgets/CountDown.h"
#include "ui/widgets/List.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int MOST_ROADS = 3;
constexpr float GAP = 10;

ParkourController &runner()
{
	return the<ParkourController>();
}

void renderRoad(ListItem &cell, const ParkourBarrierRow &road)
{
	Layout &form = cell.load("ui/parkour/entrance_item");
	const std::string view = fillPlaceholders("ui/pk_25_%d.jpg", {cell.get_cell_id()});
	form.node("nodeView").addNew<Sprite>(the<Frames>().loadPicture(view) ? view : "ui/pk_25_1.jpg");
	auto &level = form.node<Label>("ttfLevel");
	level.setText(text("parkour.entry_lv", road.id));
	level.setColor(colorOnDarkBackground(road.id > the<RoleController>().get_lv() ? Color::RED : Color::GREEN));
}
}

std::vector<int> ParkourEntrance::onPullData()
{
	runner().query_info();
	the<MountController>().query_info();
	return replyCommandNumbers<SCMD12529, SCMD16000>();
}

void ParkourEntrance::initUI()
{
	refreshOnReplies<SCMD12534, SCMD12535>();
	onButton("onStart", [this] { startRun(); });
	on("onBuyToken", [] { askToBuyToken(); });
	onButton("onCleanCD", [] {
		showAlert(AlertOKCancel{.content = text("parkour.confirm_clean_cd", getCooldownPrice(runner().getCooldown())),
								.okCallback = [] { runner().clean_cd(); }});
	});
	createRoadList();
}

void ParkourEntrance::createRoadList()
{
	std::vector<const ParkourBarrierRow *> all;
	for(auto &[id, row] : the<ParkourCfg>().get_barriers())
		all.push_back(&row);
	auto &roads = List<const ParkourBarrierRow *>::createIn(
		node("nodeBarrierList"), {.repeat_x = std::clamp<int>(all.size(), 1, MOST_ROADS), .enable_scroll = false});
	roads.renderItemHandler = [](ListItem &cell, const ParkourBarrierRow *row) { renderRoad(cell, *row); };
	roads.clickItemHandler = [this](const ParkourBarrierRow *row, ListTap) { selectRoad(*row); };
	roads.set_data(all);
	roads.click_item(1);
}

// Shows the rewards of all chests, the best first.
void ParkourEntrance::selectRoad(const ParkourBarrierRow &chosen)
{
	selectedRoad = &chosen;
	RewardItems all;
	if(const auto *chests = the<ParkourCfg>().getScoreRewardsByLevel(selectedRoad->id))
		for(auto &chest : *chests)
			for(auto &item : chest.reward)
				all.push_back(item);
	node("nodeRewardList").removeChildren();
	showGoodTips(all, node("nodeRewardList"), {GAP, Align::start});
}

void ParkourEntrance::refresh()
{
	const auto &info = runner().getParkourInfo();
	const int tokens = info ? info->token : 0;
	const TimeLeft rest = runner().getCooldown();
	const bool buys = tokens <= 0, rests = !buys && rest.seconds() > 0;
	node<Label>("ttfToken").setText(std::to_string(tokens));
	node<Label>("ttfPrice").setText(std::to_string(info ? info->buy_token_cost : 0));
	node("btnBuyToken").setVisible(buys);
	node("nodePrice").setVisible(buys);
	node("btnStartGame").setVisible(!buys && !rests);
	node("nodeRest").setVisible(rests);
	node("ttfBtnLabel").setVisible(!rests);
	node<Label>("ttfBtnLabel").setText(text(buys ? "parkour.button_label_buy" : "parkour.button_label_start"));
	if(rests) // the displayed time doesn't include the current second
		countDown(
			node<Label>("ttfCD"), rest, [](double seconds) { return format_time1(std::max(0.0, seconds - 1)); },
			[this] { refresh(); });
	node<MenuItem>("btnStartGame").setEnabled(the<MountController>().getMountInfo().train_lv > 0);
	showMount();
}

void ParkourEntrance::showMount()
{
	const auto &mounts = the<MountController>().getMountInfo();
	int id = mounts.cur_mount;
	if(!id && !mounts.unlocked_mounts.empty())
		id = mounts.unlocked_mounts[0];
	if(std::exchange(shownMount, id) == id)
		return;
	node("nodeMount").removeChildren();
	node("nodeMount").addNew<MountFigure>(id, true);
}

void ParkourEntrance::startRun() const
{
	if(selectedRoad)
		the<UpdateController>().check_res_by_scene(selectedRoad->scene_id,
												   [level = selectedRoad->id] { runner().enter(level); });
}

void ParkourEntrance::askToBuyToken()
{
	// Wait for the reply to the previous purchase, since it may change the price.
	if(the<GameSocket>().isReplyPending(SCMD12534::command))
		return;
	const auto &info = runner().getParkourInfo();
	if(!info || info->buy_remain_times == 0)
		return showFailMsg(text("parkour.scmd12534_ret_1"));
	showUseGoldAlert({.goldNum = info->buy_token_cost,
					  .content = text("parkour.on_buy_token_alert", info->buy_token_cost),
					  .buy = [] { runner().buy_token(); }});
}

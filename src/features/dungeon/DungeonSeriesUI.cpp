/*
 * Shows the open barriers of one series and, for the selected one, its cost, its rewards and the
 * ways to enter or sweep it. initUI() loads the series, lets showSerie() fill the list and then
 * picks a barrier with click_item(). The list's click handler is select(), which stores `selected`
 * for the enter and sweep buttons. The wish influences which barrier is picked first, when the
 * sweep tip appears and how many goods the sweep screen still asks for.
 */
#include "features/dungeon/DungeonSeriesUI.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/BarrierCfg.h"
#include "config/tables/BarrierSeriesCfg.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/dungeon/Campaign.h"
#include "features/dungeon/CampaignSweep.h"
#include "features/dungeon/DungeonRewardUI.h"
#include "features/dungeon/DungeonWidgets.h"
#include "features/pack/PackController.h"
#include "features/role/BuyPsUI.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "features/sacredweapon/SacredWeaponController.h"
#include "features/target/TargetUI.h"
#include "features/task/TaskController.h"
#include "ui/FloatingMsg.h"
#include "ui/Icons.h"
#include "ui/widgets/Growth.h"
#include "ui/widgets/Palette.h"

namespace {
// A barrier without an entry counts as 0 stars, which select() treats as not passed yet. The
// result is also compared with DungeonEvaluation values, so stars and grades share one scale.
int getStars(int barrier)
{
	const auto *info = the<Campaign>().getBarrierInfo(barrier);
	return info ? info->evaluation : 0;
}

// Scales the rewards so that all of them fit.
void showRewards(Node &parent, const RewardItems &items, float maxWidth)
{
	constexpr float ICON_WIDTH = 80, GAP = 10, MAX_SCALE = 0.9f;
	// Four icons need 4 * 90 = 360, so a maxWidth of 262 scales them to about 0.73. Two need only
	// 180 and get MAX_SCALE. An empty list counts as one icon, which avoids a division by 0.
	const float fullWidth = std::max<size_t>(1, items.size()) * (ICON_WIDTH + GAP);
	parent.removeChildren();
	parent.setScale(std::min(MAX_SCALE, maxWidth / fullWidth));
	showGoodTips(items, parent, {GAP, Align::start});
}
}

DungeonSeriesUI::DungeonSeriesUI(const SerieWish &wish)
	: wish(wish), neededGoodsAtFirst(the<PackController>().get_good_num_by_base_good_id(wish.needGoods))
{
}

void DungeonSeriesUI::initUI()
{
	serie = the<BarrierSeriesCfg>().get(wish.serie);
	// The code below and the button handlers use `serie` without a check, so the screen must close
	// before any of them is set up.
	if(!serie) {
		ccerr("[DungeonSeries]: can't find base_barrier_series for serie %d", wish.serie);
		return hideDlg();
	}

	onButton("menuItemEnterBarrier", [this] {
		// 0 means that no barrier is selected, for example because the wished one is still closed.
		if(selected)
			enterBarrier(selected);
	});
	onButton("menuItemSweep", [this] { openSweep(); });
	onButton("menuItemShowSerieReward", [this] { DungeonRewardUI::showDlg(*serie); });
	onButton("menuItemOpenTargetUI", [] { TargetUI::showDlg(ScreenArg{.number = TargetUI::Strategy}); });
	onButton("menuItemBuyPs", [] { BuyPsUI::showDlg(); });
	onButton("menuItemCharge", [] { the<Screens>().show("RechargeUI"); });
	BuyPsUI::showStaminaRecoveryWhileHeld(node<PushButton>("btnPs"));
	// Closing the screen this way also gives up the return to the sacred weapons. DungeonSweepUI
	// reads the same return info to decide where its back button leads.
	on("onCloseDialog", [this] {
		hideDlg();
		the<SacredWeaponController>().erase_return_info();
	});

	barriers =
		&List<int>::createIn(node("nodeBarrierList"), {.repeat_x = 3, .repeat_y = 2, .direction = DIRECTION_VERTICAL});
	barriers->renderItemHandler = [this](ListItem &cell, int barrier) { renderBarrier(cell, barrier); };
	barriers->clickItemHandler = [this](int barrier, ListTap) { select(barrier); };
	showGoldAndPower();
	// Must come before the selection, which reads the open barriers back from the list.
	showSerie();
	selectTargetOrNewestBarrier();

	keepSubscription(the<Event>().Register(ON_ROLE_ATTR_UPDATED, [this] { showGoldAndPower(); }));
	keepSubscription(the<Event>().Register(ON_BARRIER_SERIES_REWARD_TAKEN_SUCCESS, [this](int) {
		removeBoxGlow(node("nodeSeriesReward"));
		node<MenuItem>("btnSerieReward").setEnabled(false);
	}));
	keepSubscription(the<Event>().Register(ON_DUNGEON_SWEEP_SUC, [this] {
		node("nodeSweepTips").removeChildren();
		sweepTip = false;
	}));

	showBalance(node<Label>("ttfPS"), node("nodePs"), CurrencyType::ePs);
	addCurrencyEffect(node("nodeGold"), CurrencyType::eGold);
	addCurrencyEffect(node("nodeStar"), "star");
}

// Opens the reward screen without a tap if showSerie() found all stars collected and the reward
// not taken yet.
void DungeonSeriesUI::finishAnimation()
{
	if(serieRewardReady)
		DungeonRewardUI::showDlg(*serie);
}

void DungeonSeriesUI::showGoldAndPower()
{
	const auto &role = the<RoleController>();
	node<Label>("ttfGold").setText(std::to_string(role.get_gold()));
	node<Label>("ttfMyPower").setText(std::to_string(role.get_power()));
}

void DungeonSeriesUI::showSerie()
{
	const auto &campaign = the<Campaign>();
	// Keeps the order of the series, so the last entry is the newest barrier, as
	// selectTargetOrNewestBarrier() expects.
	std::vector<int> openBarriers;
	for(int barrier : serie->barrier_list) {
		const auto *info = campaign.getBarrierInfo(barrier);
		if(info && info->enable == 1)
			openBarriers.push_back(barrier);
	}

	// The maximum includes closed barriers: a series of six needs 6 * STARS_PER_BARRIER stars,
	// even if only two are open.
	const int stars = campaign.get_serie_star_num(serie->id), allStars = STARS_PER_BARRIER * serie->barrier_list.size();
	node<Label>("ttfSerieName").setText(serie->name);
	node<Label>("ttfBarrierSNum").setText(fillPlaceholders("%d/%d", {stars, allStars}));

	const bool isRewardTaken = campaign.is_serie_reward_token(serie->id);
	node<MenuItem>("btnSerieReward").setEnabled(!isRewardTaken);
	serieRewardReady = !isRewardTaken && stars == allStars;
	if(serieRewardReady)
		addBoxGlow(node("nodeSeriesReward"), 0.5f);

	barriers->set_data(std::move(openBarriers));
}

// Selects the newest barrier, unless the player is looking for a certain one. If that one is closed, selects none.
void DungeonSeriesUI::selectTargetOrNewestBarrier()
{
	const auto shownBarriers = barriers->get_data();
	const auto target = std::find(shownBarriers.begin(), shownBarriers.end(), wish.barrier);
	// click_item() counts from 1: a target at index 0 becomes 1, and the newest of four barriers
	// is 4, the size of the list.
	if(target != shownBarriers.end())
		barriers->click_item(target - shownBarriers.begin() + 1);
	else if(!wish.barrier)
		barriers->click_item(shownBarriers.size());
}

void DungeonSeriesUI::renderBarrier(ListItem &cell, int barrier)
{
	const BarrierRow *row = the<BarrierCfg>().get(barrier);
	if(!row)
		return;
	Layout &form = cell.load("ui/dungeon/xuanzeguanka_item");
	form.node<Label>("ttfBarrierName").setText(row->name);
	form.node("nodeEvalution").add(create_dungeon_evaluation_stars(getStars(barrier)));
	form.node("sprBossFlag").setVisible(row->boss_flag);
	showBarrierPicture(form.node("nodeThumb"), *row);
}

void DungeonSeriesUI::select(int barrier)
{
	// A barrier without a row changes nothing, so the previous selection and its details stay.
	const BarrierRow *row = the<BarrierCfg>().get(barrier);
	if(!row)
		return;
	selected = barrier;

	for(auto &item : rewardsStrToRewardItems(row->reward))
		if(item.type == RewardType::eExp)
			node<Label>("ttfRewardExp").setText(std::to_string(item.num));
	showRewards(node("nodeBarrierRewards"), rewardsStrToRewardItems(row->possible_reward), 262);
	showRewards(node("nodeFirstPassReward"), rewardsStrToRewardItems(row->first_pass_reward), 176);

	// Equal power is enough: 5000 against a recommended 5000 turns the player's number green, 4999
	// turns it red.
	const bool isStrongEnough = the<RoleController>().get_power() >= row->power;
	node<Label>("ttfRecPower").setText(std::to_string(row->power));
	node<Label>("ttfPSConsume").setText(std::to_string(row->phy_strength));
	node<Label>("ttfMyPower").setColor(colorOnLightBackground(isStrongEnough ? Color::GREEN : Color::RED));

	// The first-pass reward and the sweep button exclude each other. One star already shows the
	// button, but openSweep() answers with a message below eFirstGrade.
	const int stars = getStars(barrier);
	node("nodeFirstPass").setVisible(stars == 0);
	node("btnSweep").setVisible(stars > 0);
	showSweepTip(*row, stars);
}

void DungeonSeriesUI::showSweepTip(const BarrierRow &row, int stars)
{
	constexpr int SWEEP_TIP_EFFECT = 200;
	// Runs on each selection, so the previous tip has to go first, or it would stay on a barrier
	// that it isn't meant for.
	node("nodeSweepTips").removeChildren();
	sweepTip = row.id == wish.barrier && stars == DungeonEvaluation::eFirstGrade &&
			   the<TaskController>().is_finding_sweep_task();
	if(sweepTip)
		node("nodeSweepTips").add(SceneEffect::create(SWEEP_TIP_EFFECT, {.removes = false}));
}

void DungeonSeriesUI::openSweep()
{
	if(!selected)
		return;
	if(getStars(selected) < DungeonEvaluation::eFirstGrade)
		return showFailMsg(text("dungeon.startsweepfail_barrier_not_s"));

	SerieWish remainingWish = wish;
	// Subtracts what the player has gained since this screen opened: if 10 were needed, with 3
	// owned at first and 7 now, 10 + 3 - 7 = 6 remain. At 0 or below, the sweep screen shows that
	// no more are needed.
	remainingWish.needNum += neededGoodsAtFirst - the<PackController>().get_good_num_by_base_good_id(wish.needGoods);
	the<Screens>().show("DungeonSweepUI", {.number = selected, .record = remainingWish});
}

// The tutorial leads the player to a certain barrier. If this series doesn't contain that barrier, returns null.
// "choice" returns the barrier's entry in the list, or null if the barrier is already selected. Any other name returns
// the button to enter the barrier.
Node *DungeonSeriesUI::findTutorialTarget(const std::string &what)
{
	const auto shownBarriers = barriers->get_data();
	const auto target = std::ranges::find(shownBarriers, wish.barrier);
	// The list holds open barriers only, so a wished barrier that is still closed counts as
	// absent.
	const bool isTargetHere = target != shownBarriers.end();
	if(what == "choice") {
		const bool mustSelectTarget = isTargetHere && selected != wish.barrier;
		return mustSelectTarget ? barriers->get_item(target - shownBarriers.begin() + 1) : nullptr;
	}
	// Without a wished barrier, the search finds nothing, but any selection will do, so the button
	// is still returned.
	return isTargetHere || !wish.barrier ? &node("btnEnter") : nullptr;
}

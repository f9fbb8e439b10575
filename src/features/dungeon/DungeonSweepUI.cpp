#include "features/dungeon/DungeonSweepUI.h"
#include "config/tables/BarrierCfg.h"
#include "core/Enums.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "engine/Shapes.h"
#include "features/activity/ActivityController.h"
#include "features/dungeon/CampaignSweep.h"
#include "features/dungeon/DungeonSeriesUI.h"
#include "features/dungeon/DungeonWidgets.h"
#include "features/guide/GuideManager.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "features/sacredweapon/SacredWeaponController.h"
#include "net/GameSocket.h"
#include "net/messages/pt_12.h"
#include "ui/FloatingMsg.h"
#include "ui/Icons.h"
#include "ui/LackOfRes.h"
#include "ui/UIMgr.h"
#include "ui/UnwantedTaps.h"

namespace {
constexpr struct {
	int times, minVip;
	const char *button, *handler;
} SWEEP_COUNTS[] = {{1, 0, "btn1Times", "onSweep1Times"},
					{3, 0, "btn3Times", "onSweep3Times"},
					{10, 2, "btn10Times", "onSweep10Times"}};

// The goods that a run can bring: first those of the barrier and its cards, without duplicates, then the goods that an
// activity adds, even if the barrier brings some of them, too.
std::vector<RewardItem> getPossibleGoods(const BarrierRow &row)
{
	std::map<int, RewardItem> goodsById;
	const auto addGoods = [&](const RewardItems &rewards) {
		for(auto &reward : rewards) {
			const RewardItem item = adaptToPlayerCareer(reward);
			if(item.goods_id)
				goodsById.insert_or_assign(item.goods_id, RewardItem{item.type, 0, item.goods_id});
		}
	};
	addGoods(row.reward);
	for(const DrawPools *pools : {&row.free_draw_reward, &row.gold_draw_reward})
		for(auto &pool : *pools)
			addGoods(pool);
	addGoods(rewardsStrToRewardItems(row.possible_reward));

	std::vector<RewardItem> goods;
	for(auto &[id, item] : goodsById)
		goods.push_back(item);
	for(int id : the<ActivityController>().getDrops().goods_id)
		goods.emplace_back(RewardType::eGoods, 0, id);
	return goods;
}
}

void DungeonSweepUI::showDlg(const ScreenArg &arg)
{
	const int barrier = arg.number.value_or(0);
	if(!the<BarrierCfg>().get(barrier))
		return ccwarn("can't find config for barrier %d", barrier);
	Screen::showDlg(arg);
}

DungeonSweepUI::DungeonSweepUI(const ScreenArg &arg)
	: barrier(*the<BarrierCfg>().get(*arg.number)),
	  needGoods(arg.recordAs<SerieWish>() ? arg.recordAs<SerieWish>()->needGoods : 0),
	  needNum(arg.recordAs<SerieWish>() ? arg.recordAs<SerieWish>()->needNum : 0)
{
}

std::vector<int> DungeonSweepUI::onPullData()
{
	the<CampaignSweep>().startSweepInfo();
	the<GameSocket>().send(RequestActivityDrops{});
	return replyCommandNumbers<SweepTokenCount, ActivityDrops>();
}

void DungeonSweepUI::initUI()
{
	connectButtons();
	node<Label>("ttfTitle").setText(barrier.name);
	showBarrierPicture(node("nodeThumb"), barrier);
	node<Label>("ttfBack").setText(
		text(the<SacredWeaponController>().get_return_info() ? "dungeon.return_to_sacred" : "dungeon.return_to_town"));

	createBoard();
	showCardOption();
	selectSweepCount(1);
	showStaminaAndTickets();
	subscribeToSweep();
}

void DungeonSweepUI::connectButtons()
{
	for(auto &count : SWEEP_COUNTS)
		onButton(count.handler, [this, &count] { selectSweepCount(count.times, count.minVip); });
	onButton("onCoinUp", [this] {
		if(the<CampaignSweep>().isSweeping())
			return;
		drawsCards = !drawsCards;
		node<MenuItem>("btnAutoSelected").setSelected(drawsCards);
	});
	onButton("onStartSweep", [this] { startOrStopSweep(); });
	onButton("onBack", [this] { goBack(); });

	on("onBtnShowSource", [](int tag) {
		constexpr int STAMINA_TAG = 1, TICKET_GOODS = 91210001;
		the<SoundManager>().playButtonClickEffect();
		if(tag == STAMINA_TAG)
			showLackOfPsAlert(false);
		else
			showLackOfResCfgAlert(TICKET_GOODS);
	});
}

// A sweep may still be running, since it continues while this screen is closed. It may belong to another barrier. There
// is only one sweep at a time, so the player can stop it here to start the next one.
void DungeonSweepUI::createBoard()
{
	constexpr int GOODS_COLUMNS = 6;
	board = std::make_unique<SweepBoard>(*dialog()->layout(), GOODS_COLUMNS);
	board->addDetails = [this](ListItem &cell, const RewardItem &item) { showNeededCount(cell, item); };
	board->showPossibleGoods(getPossibleGoods(barrier));

	auto &sweep = the<CampaignSweep>();
	if(!sweep.isSweeping())
		sweep.clearSweepReward();
	board->showSweeping(sweep.isSweeping());
}

void DungeonSweepUI::subscribeToSweep()
{
	keepSubscription(the<Event>().Register(ON_DUNGEON_SWEEP_SUC, [this] { showSweepState(); }));
	keepSubscription(the<Event>().Register(ON_CANCEL_DUNGEON_SWEEP_SUC, [this] { showSweepState(); }));
	keepSubscription(the<Event>().Register(ON_SWEEP_REWARD_UPDATE,
										   [this](auto &goods, auto &rewards) { onRunEnded(goods, rewards); }));
	keepSubscription(the<Event>().Register(ON_ROLE_ATTR_UPDATED, [this] { showStaminaAndTickets(); }));
	keepSubscription(the<Event>().Register(BUY_PS_SUCCESS, [this] { showStaminaAndTickets(); }));
}

// The option to buy a card after each run. Elite barriers have no cards.
void DungeonSweepUI::showCardOption()
{
	const bool hasCards = std::ranges::any_of(barrier.gold_draw_reward, [](auto &rewards) { return !rewards.empty(); });
	node<MenuItem>("btnAutoSelected").setSelected(true);
	node("btnAutoSelected").setVisible(hasCards);
	node("ttfCardPrice").setVisible(hasCards);

	const DrawPrice &price = barrier.gold_draw_need;
	const char *currency = price.currency == CurrencyType::eGold ? "common.gold" : "common.coin";
	node<Label>("ttfCardPrice").setText(text("dungeon.sweep.card_price", price.amount, text(currency)));
}

void DungeonSweepUI::showStaminaAndTickets()
{
	node<Label>("ttfTili").setText(std::to_string(the<RoleController>().get_ps()));
	node<Label>("ttfSaoDangJuan").setText(std::to_string(the<CampaignSweep>().getSweepToolsNum()));
}

// Below the goods that the player is looking for: how many are still missing.
void DungeonSweepUI::showNeededCount(ListItem &cell, const RewardItem &item) const
{
	if(item.goods_id != needGoods)
		return;
	constexpr float ICON_HEIGHT = 80, GAP = 9;
	const std::string need = needNum > 0 ? text("dungeon.material_need", needNum) : text("dungeon.material_no_need");
	auto &label = cell.addNew<Label>(need, TextStyle{.size = 14});
	label.setColor(the<LayoutStyles>().color("umber"));
	label.setY(-ICON_HEIGHT / 2 - GAP);
}

// ---------------------------------------------------------------- the runs of the sweep

void DungeonSweepUI::selectSweepCount(int newTimes, int minVip)
{
	if(the<RoleController>().get_vip() >= minVip)
		times = newTimes;
	else
		showFailMsg(text("dungeon.startsweepfail_scmd_ret_7"));
	for(auto &count : SWEEP_COUNTS)
		node<MenuItem>(count.button).setSelected(count.times == times);
}

void DungeonSweepUI::startOrStopSweep()
{
	the<CampaignSweep>().clearSweepReward(); // the sums start again at 0 in any case
	if(the<CampaignSweep>().isSweeping())
		stopSweep();
	else
		startSweep();
}

void DungeonSweepUI::startSweep()
{
	board->showPossibleGoods(getPossibleGoods(barrier));
	the<CampaignSweep>().startSweep(barrier.id, times, drawsCards);
}

// During the tutorial for sacred weapons, the player needs the sweep and can't cancel it.
void DungeonSweepUI::stopSweep()
{
	const bool isNeeded = the<GuideManager>().getCurGuideInfo().guide == GuideId::GUIDE_SACRED_WEAPON_6;
	if(!isNeeded)
		the<CampaignSweep>().cancelSweep();
}

void DungeonSweepUI::showSweepState()
{
	const bool isSweeping = the<CampaignSweep>().isSweeping();
	if(board->isShowingSweep() == isSweeping)
		return;
	board->showSweeping(isSweeping);
	ignoreImpatientTap(node("btnStartSweep")); // a second tap would undo the first one
}

void DungeonSweepUI::onRunEnded(const std::map<int, RewardItem> &goods, const RewardItems &rewards)
{
	const auto &sweep = the<CampaignSweep>();
	showStaminaAndTickets();
	showSweepState(); // the last run has ended, or the sweep has continued during a lost connection
	hasSweepFinished = !sweep.isSweeping();

	for(auto &reward : rewards)
		if(reward.goods_id && reward.goods_id == needGoods)
			needNum -= reward.num;

	const bool isOtherBarrier = sweep.getSweptBarrier() && sweep.getSweptBarrier() != barrier.id;
	if(isOtherBarrier) { // the player would take its rewards for this barrier's
		board->showPossibleGoods(getPossibleGoods(barrier)); // with the new number of missing materials
		return;
	}
	for(auto &[id, item] : goods)
		board->onItemGained(item, sweep.getSweepRewardInfo());
	board->showTotals(sweep.getSweepRewardInfo());
}

Node *DungeonSweepUI::findTutorialTarget(const std::string &)
{
	return hasSweepFinished ? &node("btnGoBack") : nullptr;
}

void DungeonSweepUI::goBack()
{
	if(the<SacredWeaponController>().get_return_info())
		return the<SacredWeaponController>().check_return_to_ui();
	the<UIMgr>().closeAllDlg();
}

#include "features/guardbarrier/GuardBarrierEntry.h"
#include "app/update/UpdateController.h"
#include "config/tables/GuardBarrierCfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "features/guardbarrier/GuardBarrierController.h"
#include "features/role/RoleController.h"
#include "net/GameSocket.h"
#include "ui/AlertManager.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/NodeTools.h"
#include "ui/widgets/CountDown.h"
#include "ui/widgets/PageList.h"
#include <cmath>

namespace {
constexpr int PER_PAGE = 3;
constexpr float ICON = 0.875f;
constexpr Size FIGURE{150, 190};
constexpr Rgb SHADOW{46, 19, 12};

GuardBarrierController &guard()
{
	return the<GuardBarrierController>();
}

// Returns why a level is locked, or an empty text if it is open. The first level is always open. The others require a
// minimum level of the hero, and a victory in the previous level.
std::string getLockReason(int index)
{
	const auto &all = guard().getLevels();
	if(index == 0)
		return "";
	if(the<RoleController>().get_lv() < all[index].level)
		return text("guard_barrier.open_desc_1", all[index].level);
	return all[index - 1].isPassed() ? "" : text("guard_barrier.open_desc_2");
}

// Returns the position of the level to select first: the level after the last one that was passed. The hero's level may
// still be too low for it.
int findLevelToSelect()
{
	const auto &all = guard().getLevels();
	int chosen = 1;
	for(int i = 1; i <= std::ssize(all); i++)
		if(all[i - 1].isPassed())
			chosen = i < std::ssize(all) && the<RoleController>().get_lv() >= all[i - 1].level ? i + 1 : i;
	return chosen;
}

// Asks again with the new price if an earlier purchase has raised it in the meantime.
void askToBuyTimes(int id)
{
	const GuardLevel *level = guard().get_barrier_item(id);
	if(!level)
		return;
	const int price = level->buy_cost;
	showUseGoldAlert({.goldNum = price, .content = text("guard_barrier.confirm_buy", price), .buy = [id, price] {
						  const GuardLevel *now = guard().get_barrier_item(id);
						  if(now && now->buy_cost != price)
							  askToBuyTimes(id);
						  else
							  guard().buy_fight_times(id);
					  }});
}

List<RewardItem> &createRewardList(Node &place, int across)
{
	auto &list = List<RewardItem>::createIn(place, {.repeat_x = across, .enable_scroll = false, .enable_click = false});
	list.renderItemHandler = [](ListItem &cell, const RewardItem &item) {
		showGoodTips({item}, cell);
		cell.children().back()->setScale(ICON);
	};
	return list;
}
}

std::vector<int> GuardBarrierEntry::onPullData()
{
	guard().query_info();
	return replyCommandNumbers<SCMD12521>();
}

void GuardBarrierEntry::initUI()
{
	constexpr int GAINS = 4, FIRST_GAINS = 3;
	gains = &createRewardList(node("nodeRewardList"), GAINS);
	firstGains = &createRewardList(node("nodeFirstRewardList"), FIRST_GAINS);
	levels = &List<GuardLevel>::createIn(node("nodeList"), {.repeat_x = PER_PAGE});
	autoDisablePageButtons(*levels, node<MenuItem>("btnPrev"), node<MenuItem>("btnNext"));
	levels->renderItemHandler = [this](ListItem &cell, const GuardLevel &level) { renderLevel(cell, level); };
	levels->clickItemHandler = [this](const GuardLevel &level, ListTap tap) {
		if(!tap.byCode)
			the<SoundManager>().playTabClickEffect();
		select(level);
	};
	on("onPrevPage", [this] { turnPage(*levels, -1); });
	on("onNextPage", [this] { turnPage(*levels, 1); });
	onButton("onEnterDungeon", [this] { challenge(); });
	onButton("onSweepDungeon", [this] { guard().sweep_dungeon(getSelectedLevel()); });
	// The player may tap the sweep button again before the result is visible, which would start another sweep.
	keepSubscription(
		the<GameSocket>().subscribeTo<SCMD12524>([this](auto &) { ignoreTapAfterReply(node("btnSweep")); }));
	onButton("onBuyFightTimes", [this] { buyAttempts(); });
	onButton("onCleanCD", [this] { askToClearCooldown(); });
}

void GuardBarrierEntry::refresh()
{
	const int before = levels->get_selectedIndex();
	levels->set_data(guard().getLevels());
	const int chosen = before && before <= levels->get_total_cell() ? before : findLevelToSelect();
	levels->set_page((chosen + PER_PAGE - 1) / PER_PAGE);
	levels->click_item(chosen);
}

void GuardBarrierEntry::renderLevel(ListItem &cell, const GuardLevel &level) const
{
	const GuardBarrierRow *row = the<GuardBarrierCfg>().get_barrier(level.level);
	if(!row)
		return;
	Layout &form = cell.load("ui/guardbarrier/item");
	const std::string lock = getLockReason(cell.get_cell_id() - 1);
	form.node("nodeLocked").setVisible(!lock.empty());
	form.node("nodeOpen").setVisible(lock.empty());
	form.node<Label>("ttfLock").setText(lock);
	for(const char *place : {"nodeFigure", "nodeShadow"}) {
		auto &who = form.node(place).addNew<Sprite>("images/headandhalf/half_" + std::to_string(row->image) + ".png");
		who.stretchTo(FIGURE);
		who.setColor(SHADOW);
	}
	form.node<Label>("ttfName").setText(row->name);
	form.node("ttfBest").setVisible(lock.empty());
	form.node<Label>("ttfBest").setText(std::to_string(level.passed_max_wave) + "/" + std::to_string(level.max_wave));
}

void GuardBarrierEntry::select(const GuardLevel &level)
{
	const GuardBarrierRow *row = the<GuardBarrierCfg>().get_barrier(level.level);
	firstGains->set_data(row ? rewardsStrToRewardItems(row->first_passed_rewards) : RewardItems());
	gains->set_data(RewardItems(level.reward_items));
	node("sprTaken").setVisible(level.isPassed());
	showAttemptsAndCooldown();
}

void GuardBarrierEntry::showAttemptsAndCooldown()
{
	const GuardLevel *level = getSelectedLevelData();
	if(!level)
		return;
	node<Label>("ttfTimes")
		.setText(std::to_string(level->remain_fight_times) + "/" + std::to_string(level->max_fight_times));
	Node &rests = node("nodeCD");
	rests.setVisible(level->cooldown.seconds() > 0);
	countDown(node<Label>("ttfCD"), level->cooldown, format_time1, [&rests] { rests.setVisible(false); });
}

const GuardLevel *GuardBarrierEntry::getSelectedLevelData() const
{
	return guard().get_barrier_item(getSelectedLevel());
}

int GuardBarrierEntry::getSelectedLevel() const
{
	const int index = levels ? levels->get_selectedIndex() : 0;
	return index && index <= std::ssize(levels->get_data()) ? levels->get_data()[index - 1].level : 0;
}

void GuardBarrierEntry::challenge()
{
	const int level = getSelectedLevel();
	if(const GuardBarrierRow *row = the<GuardBarrierCfg>().get_barrier(level))
		the<UpdateController>().check_res_by_scene(row->scene_id, [level] { guard().enter_dungeon(level); });
}

void GuardBarrierEntry::buyAttempts()
{
	askToBuyTimes(getSelectedLevel());
}

void GuardBarrierEntry::askToClearCooldown()
{
	constexpr double MINUTE = 60;
	if(const GuardLevel *level = getSelectedLevelData())
		showAlert(AlertOKCancel{
			.content = text("guard_barrier.confirm_clean_cd", int(std::ceil(level->cooldown.seconds() / MINUTE))),
			.okCallback = [id = level->level] { guard().clean_cd(id); }});
}

#include "features/reward/WelfarePages.h"
#include "config/tables/RewardCfg.h"
#include "core/MultiLang.h"
#include "engine/Action.h"
#include "engine/Sprite.h"
#include "features/activity/Prizes.h"
#include "features/arena/ArenaController.h"
#include "features/reward/GiftRow.h"
#include "features/role/RoleController.h"
#include "ui/ArtNum.h"
#include "ui/Formats.h"
#include "ui/Screen.h"
#include "ui/widgets/ClaimRow.h"
#include "ui/widgets/CountDown.h"
#include "ui/widgets/PageList.h"

namespace {
constexpr int ROWS = 4; // per page
constexpr const char *DIGITS = "common_num_golden_";

template <class Row> TwofoldGift getGiftState(const Row &row)
{
	return {GiftState(row.state), GiftState(row.vip3_state)};
}

template <class Row> int countWaiting(const std::vector<Row> &rows)
{
	return std::ranges::count_if(rows, [](auto &row) { return getGiftState(row).isClaimable(); });
}

template <class Row> List<Row> &createList(const DialogUI &screen, const char *place, int rows)
{
	return List<Row>::createIn(screen.node(place),
							   {.repeat_y = rows, .direction = DIRECTION_VERTICAL, .enable_click = false});
}

// Fills the list and scrolls to the last gift that can be taken. Later calls only scroll if a gift has changed and the
// current page has none to take.
template <class Row> void showGifts(List<Row> &list, const std::vector<Row> &rows)
{
	const bool stands = list.get_total_cell() > 0;
	const bool same = std::ranges::equal(list.get_data(), rows, {}, getGiftState<Row>, getGiftState<Row>);
	list.set_data(rows);
	int last = 0, seen = 0;
	for(int i = 0; i < std::ssize(rows); i++)
		if(getGiftState(rows[i]).isClaimable()) {
			last = i / ROWS + 1;
			seen += last == list.get_cur_page();
		}
	if(!stands)
		list.set_page(std::max(1, last));
	else if(last && !seen && !same)
		list.set_page(last);
}

const std::vector<DATA_ONLINE_REWARD> &onlineGifts()
{
	return the<RewardController>().getRewards().online_rewards;
}
}

// ---------------------------------------------------------------- gifts for online time

OnlinePage::OnlinePage(const DialogUI &screen)
	: screen(screen), gifts(createList<DATA_ONLINE_REWARD>(screen, "nodeOnlineReward", 5))
{
	gifts.renderItemHandler = [](ListItem &cell, const DATA_ONLINE_REWARD &gift) {
		Layout &row = cell.load("ui/welfare/onlineItem");
		const GiftState state{gift.state};
		const auto &all = the<RewardCfg>().getOnlineRewards();
		row.node<Label>("ttfTime").setText(text("reward.time_minute", gift.minute));
		if(const auto it = all.find(gift.minute); it != all.end())
			showPrizes(row.node("nodeReward"), rewardsStrToRewardItems(it->second.rewards),
					   {.columns = 5, .pitch = {74, 0}, .size = 64, .name = PrizeLook::none});
		showClaimState(row, {.isClaimable = state == GiftState::claimable,
							 .isClaimed = state == GiftState::taken,
							 .onClaim = [minute = gift.minute] { the<RewardController>().takeOnlineGift(minute); }});
	};
	screen.node("sprIncense").run(forever(sequence(wait(1), call([this] { updateIncenseProgress(); }))));
}

void OnlinePage::refresh()
{
	auto rows = onlineGifts();
	rows.resize(std::min<size_t>(rows.size(), gifts.m_parameters().repeat_y));
	gifts.set_data(std::move(rows));
	countDown(screen.node<Label>("ttfRemainTime"), the<RewardController>().getTimeToOnlineGift(), format_time);
	updateIncenseProgress();
}

// When the time is over, a gift can be taken, even if the server's list doesn't say so yet.
bool OnlinePage::hasClaimableGift() const
{
	constexpr int LAST = 60; // the last gift is due after this many minutes
	const auto &rewards = the<RewardController>();
	return rewards.getRewards().minute_id <= LAST && rewards.getTimeToOnlineGift().seconds() <= 0 &&
		   std::ranges::none_of(onlineGifts(), [](auto &gift) {
			   return gift.minute == LAST && GiftState(gift.state) == GiftState::taken;
		   });
}

// Relies on the server's count, since the countdown may end a little earlier here than on the server.
bool OnlinePage::isListOutdated() const
{
	const int claimable = std::ranges::count(onlineGifts(), uint8_t(GiftState::claimable), &DATA_ONLINE_REWARD::state);
	return the<RewardController>().getGiftCounts().online_reward_num > claimable;
}

// Moves the ember down the stick. It reaches a gift's dot when the gift is due.
void OnlinePage::updateIncenseProgress()
{
	// The height of the first dot, the distance between dots, and the height of the stick's foot.
	constexpr float FIRST = 480, PITCH = 88, FOOT = 60;
	constexpr float TOP = 0.5f, MINUTE = 60;
	const auto &rewards = the<RewardController>();
	float burnt = 0; // number of dots that the ember has passed
	int before = 0;
	for(auto &gift : onlineGifts()) {
		const bool next = gift.minute == rewards.getRewards().minute_id;
		const double left = next ? rewards.getTimeToOnlineGift().seconds() : 0;
		if(GiftState(gift.state) == GiftState::early && (!next || left > 0)) {
			if(next)
				burnt += std::max(0.0, 1 - left / ((gift.minute - before) * MINUTE));
			break;
		}
		burnt++;
		before = gift.minute;
	}
	const float tip = std::max(FOOT, FIRST - (std::max(TOP, burnt) - 1) * PITCH);
	screen.node("sprEmber").setY(tip);
	auto &stick = screen.node<Panel>("sprIncense");
	stick.setSize({stick.size().width, tip - FOOT});
}

// ---------------------------------------------------------------- gifts for login days and levels

LoginPage::LoginPage(const DialogUI &screen)
	: screen(screen), gifts(createList<DATA_LOGIN_REWARD>(screen, "nodeDailyReward", ROWS))
{
	hidePageArrows(gifts);
	gifts.renderItemHandler = [](ListItem &cell, const DATA_LOGIN_REWARD &gift) {
		constexpr int TWO_DIGITS = 10;
		Layout &row = cell.load("ui/welfare/dailyItem");
		const TwofoldGift state = getGiftState(gift);
		row.node<Sprite>("sprLeaf").setFrame(state.regular == GiftState::early ? "welfare_leaf_off.png"
																			   : "welfare_leaf.png");
		row.node(gift.day < TWO_DIGITS ? "nodeDay1" : "nodeDay2").add(getArtNum(DIGITS, gift.day));
		const auto &all = the<RewardCfg>().getTotalRewards(); // the keys are positions in the list, not days
		const auto it = all.find(cell.get_cell_id());
		showRegularAndVipGift(row, it == all.end() ? nullptr : &it->second, state,
							  [day = gift.day] { the<RewardController>().takeLoginGift(day); });
	};
}

void LoginPage::refresh()
{
	Node &rank = screen.node("nodeRankArt");
	rank.removeChildren();
	rank.add(getArtNum(DIGITS, the<ArenaController>().getWelfareInfo().rank));
	showGifts(gifts, the<RewardController>().getRewards().login_rewards);
}

int LoginPage::countClaimableGifts() const
{
	return countWaiting(the<RewardController>().getRewards().login_rewards);
}

LevelPage::LevelPage(const DialogUI &screen) : gifts(createList<DATA_LEVEL_REWARD>(screen, "nodeLevelReward", ROWS))
{
	gifts.renderItemHandler = [](ListItem &cell, const DATA_LEVEL_REWARD &gift) {
		Layout &row = cell.load("ui/welfare/levelItem");
		const TwofoldGift state = getGiftState(gift);
		row.node<Sprite>("sprFloor")
			.setFrame(state.regular == GiftState::early ? "welfare_floor_off.png" : "welfare_floor.png");
		const auto number = getArtNum(DIGITS, gift.lv);
		number->setX(-number->size().width / 2);
		row.node("nodeLevel").add(number);
		const auto &all = the<RewardCfg>().getLevelRewards();
		const auto it = all.find(gift.lv);
		showRegularAndVipGift(
			row, it == all.end() ? nullptr : &it->second, state,
			[lv = gift.lv] { the<RewardController>().takeLevelGift(lv); }, the<RoleController>().get_career());
	};
}

void LevelPage::refresh()
{
	showGifts(gifts, the<RewardController>().getRewards().level_rewards);
}

int LevelPage::countClaimableGifts() const
{
	return countWaiting(the<RewardController>().getRewards().level_rewards);
}

Node *LevelPage::findTakeButton(int level) const
{
	const auto rows = gifts.get_data();
	const auto it = std::ranges::find(rows, level, &DATA_LEVEL_REWARD::lv);
	if(it == rows.end() || GiftState(it->state) != GiftState::claimable)
		return nullptr;
	const int row = it - rows.begin();
	if(const int page = row / ROWS + 1; page != gifts.get_cur_page()) // the list may have scrolled to a later gift
		gifts.set_page(page);
	const ListItem *cell = gifts.get_item(row + 1);
	return cell ? cell->layout().find("btnGet") : nullptr;
}

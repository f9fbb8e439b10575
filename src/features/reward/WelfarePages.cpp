/*
 * Runs three pages of gifts, for online time, login days and levels. Each constructor creates a
 * list and sets how a row is drawn, and refresh() hands it the rows that RewardController holds.
 * Taking a gift goes back through that controller, so a row changes its look only when refresh()
 * brings new states. The login and level pages share the helpers for rows with a regular and a VIP
 * gift, while the online page also moves a stick of incense by a timer that reads the same
 * controller data.
 */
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
// Used both to size the login and level lists and to work out page numbers, so the two always
// agree.
constexpr int ROWS_PER_PAGE = 4;
constexpr const char *DIGITS = "common_num_golden_";

template <class Row> TwofoldGift getGiftState(const Row &row)
{
	return {GiftState(row.state), GiftState(row.vip3_state)};
}

// Counts rows, not gifts: a row adds one at most, even though it has a regular and a VIP gift.
template <class Row> int countClaimable(const std::vector<Row> &rows)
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
	// This and the comparison below need the list's old rows, so both must come before set_data().
	// A list that was empty until now counts as a first call too.
	const bool isFirstCall = list.get_total_cell() <= 0;
	// Compares only the two gift states of each row, in order. A different number of rows also
	// counts as a change.
	const bool hasChanged = !std::ranges::equal(list.get_data(), rows, {}, getGiftState<Row>, getGiftState<Row>);
	list.set_data(rows);

	int lastPageWithGift = 0; // 0 for none
	bool hasGiftOnCurrentPage = false;
	for(int i = 0; i < std::ssize(rows); i++) {
		if(!getGiftState(rows[i]).isClaimable())
			continue;
		// Pages count from 1: row index 3 is on page 1, index 4 on page 2. Later rows overwrite
		// earlier ones, so the last page with a gift remains.
		lastPageWithGift = i / ROWS_PER_PAGE + 1;
		if(lastPageWithGift == list.get_cur_page())
			hasGiftOnCurrentPage = true;
	}

	if(isFirstCall)
		list.set_page(std::max(1, lastPageWithGift));
	else if(hasChanged && lastPageWithGift && !hasGiftOnCurrentPage)
		list.set_page(lastPageWithGift);
}

// Returns null if there is no such row.
template <class Rows> const RewardRow *findRewardRow(const Rows &rows, int key)
{
	// The result points into the map that was passed in, so it must not be kept longer than that
	// map.
	const auto row = rows.find(key);
	return row == rows.end() ? nullptr : &row->second;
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
		row.node<Label>("ttfTime").setText(text("reward.time_minute", gift.minute));
		// A gift whose minute is missing from the table still gets its row and button, but no
		// prizes.
		if(const RewardRow *rewardRow = findRewardRow(the<RewardCfg>().getOnlineRewards(), gift.minute))
			showPrizes(row.node("nodeReward"), rewardsStrToRewardItems(rewardRow->rewards),
					   {.columns = 5, .pitch = {74, 0}, .size = 64, .name = PrizeLook::none});

		const GiftState state{gift.state};
		showClaimState(row, {.isClaimable = state == GiftState::claimable,
							 .isClaimed = state == GiftState::taken,
							 .onClaim = [minute = gift.minute] { the<RewardController>().takeOnlineGift(minute); }});
	};
	// Repeats each second on the node itself. The action holds `this`, so the page must live as
	// long as the action runs.
	screen.node("sprIncense").run(forever(sequence(wait(1), call([this] { updateIncenseProgress(); }))));
}

void OnlinePage::refresh()
{
	// A copy, because the cut below must not shorten the controller's own list, which
	// isListOutdated() and countPassedDots() read in full.
	auto rows = onlineGifts();
	// Seven rows are cut to the five that the list shows; three rows stay three, since resize()
	// would otherwise append blank ones.
	rows.resize(std::min<size_t>(rows.size(), gifts.m_parameters().repeat_y));
	gifts.set_data(std::move(rows));
	countDown(screen.node<Label>("ttfRemainTime"), the<RewardController>().getTimeToOnlineGift(), format_time);
	updateIncenseProgress();
}

// When the time is over, a gift can be taken, even if the server's list doesn't say so yet.
bool OnlinePage::hasClaimableGift() const
{
	constexpr int LAST_GIFT_MINUTE = 60;
	const auto &rewards = the<RewardController>();
	const bool isTimeOver = rewards.getTimeToOnlineGift().seconds() <= 0;
	// A minute_id above 60 means no gift is left to wait for, whatever the countdown says.
	if(!isTimeOver || rewards.getRewards().minute_id > LAST_GIFT_MINUTE)
		return false;
	// Once the time is over, only a taken 60-minute gift makes the answer false; the states of the
	// other gifts don't matter here.
	const bool isLastGiftTaken = std::ranges::any_of(onlineGifts(), [](auto &gift) {
		return gift.minute == LAST_GIFT_MINUTE && GiftState(gift.state) == GiftState::taken;
	});
	return !isLastGiftTaken;
}

// Relies on the server's count, since the countdown may end a little earlier here than on the server.
bool OnlinePage::isListOutdated() const
{
	// If the server counts two gifts and the list has one that can be taken, the list is outdated.
	// Equal or lower counts are not.
	const int claimable = std::ranges::count(onlineGifts(), uint8_t(GiftState::claimable), &DATA_ONLINE_REWARD::state);
	return the<RewardController>().getGiftCounts().online_reward_num > claimable;
}

// Moves the ember down the stick. It reaches a gift's dot when the gift is due.
void OnlinePage::updateIncenseProgress()
{
	constexpr float FIRST_DOT_Y = 480, DOT_DISTANCE = 88, FOOT_Y = 60;
	constexpr float MIN_PASSED_DOTS = 0.5f; // the stick begins half a distance above the first dot
	const float passedDots = std::max(MIN_PASSED_DOTS, countPassedDots());
	// With 2.5 passed dots the ember is at 480 - 1.5 * 88 = 348, and with the minimum of 0.5 at
	// 524. It never sinks below the foot.
	const float emberY = std::max(FOOT_Y, FIRST_DOT_Y - (passedDots - 1) * DOT_DISTANCE);
	screen.node("sprEmber").setY(emberY);
	auto &stick = screen.node<Panel>("sprIncense");
	// The stick's height is what remains between foot and ember, such as 288 for an ember at 348.
	stick.setSize({stick.size().width, emberY - FOOT_Y});
}

// Returns how many gifts are due. The fraction is the share of the time that has passed until the next one.
float OnlinePage::countPassedDots()
{
	constexpr float SECONDS_PER_MINUTE = 60;
	const auto &rewards = the<RewardController>();
	float passedDots = 0;
	int previousMinute = 0;
	// Relies on the gifts being sorted by minute, because the walk stops at the first one that
	// isn't due and measures from the one before it.
	for(auto &gift : onlineGifts()) {
		const bool isNextGift = gift.minute == rewards.getRewards().minute_id;
		const double secondsLeft = isNextGift ? rewards.getTimeToOnlineGift().seconds() : 0;
		// The awaited gift counts as due as soon as the local countdown ends, even while its state
		// is still early.
		const bool isDue = GiftState(gift.state) != GiftState::early || (isNextGift && secondsLeft <= 0);
		if(!isDue) {
			// If gifts are set at 5 and 10 minutes and 120 seconds are left to the second, the gap
			// is 300 seconds and the share 1 - 120 / 300 = 0.6, so the result is 1.6. The lower
			// limit of 0 applies when more time is left than the whole gap.
			const float secondsBetweenGifts = (gift.minute - previousMinute) * SECONDS_PER_MINUTE;
			if(isNextGift)
				passedDots += std::max(0.0, 1 - secondsLeft / secondsBetweenGifts);
			return passedDots;
		}
		passedDots++;
		previousMinute = gift.minute;
	}
	return passedDots;
}

// ---------------------------------------------------------------- gifts for login days and levels

LoginPage::LoginPage(const DialogUI &screen)
	: screen(screen), gifts(createList<DATA_LOGIN_REWARD>(screen, "nodeDailyReward", ROWS_PER_PAGE))
{
	hidePageArrows(gifts);
	gifts.renderItemHandler = [](ListItem &cell, const DATA_LOGIN_REWARD &gift) {
		Layout &row = cell.load("ui/welfare/dailyItem");
		const TwofoldGift state = getGiftState(gift);
		// The leaf follows the regular gift alone; the VIP gift has no influence on it.
		const bool isEarly = state.regular == GiftState::early;
		row.node<Sprite>("sprLeaf").setFrame(isEarly ? "welfare_leaf_off.png" : "welfare_leaf.png");
		const bool hasOneDigit = gift.day < 10;
		row.node(hasOneDigit ? "nodeDay1" : "nodeDay2").add(getArtNum(DIGITS, gift.day));

		const int position = cell.get_cell_id(); // the table's keys are positions in the list, not days
		// Prizes are looked up by position, but the claim is sent with the day. The two numbers
		// must not be swapped.
		showRegularAndVipGift(row, findRewardRow(the<RewardCfg>().getTotalRewards(), position), state,
							  [day = gift.day] { the<RewardController>().takeLoginGift(day); });
	};
}

void LoginPage::refresh()
{
	Node &rank = screen.node("nodeRankArt");
	// Each refresh adds a new number, so the old one has to go first.
	rank.removeChildren();
	rank.add(getArtNum(DIGITS, the<ArenaController>().getWelfareInfo().rank));
	showGifts(gifts, the<RewardController>().getRewards().login_rewards);
}

int LoginPage::countClaimableGifts() const
{
	return countClaimable(the<RewardController>().getRewards().login_rewards);
}

LevelPage::LevelPage(const DialogUI &screen)
	: gifts(createList<DATA_LEVEL_REWARD>(screen, "nodeLevelReward", ROWS_PER_PAGE))
{
	gifts.renderItemHandler = [](ListItem &cell, const DATA_LEVEL_REWARD &gift) {
		Layout &row = cell.load("ui/welfare/levelItem");
		const TwofoldGift state = getGiftState(gift);
		const bool isEarly = state.regular == GiftState::early;
		row.node<Sprite>("sprFloor").setFrame(isEarly ? "welfare_floor_off.png" : "welfare_floor.png");
		const auto levelNumber = getArtNum(DIGITS, gift.lv);
		// Shifts the number left by half its own width, to -30 for a width of 60, so that the
		// offset suits any count of digits.
		levelNumber->setX(-levelNumber->size().width / 2);
		row.node("nodeLevel").add(levelNumber);

		const auto takeGift = [level = gift.lv] { the<RewardController>().takeLevelGift(level); };
		// Unlike the login table, this one is keyed by the level itself.
		showRegularAndVipGift(row, findRewardRow(the<RewardCfg>().getLevelRewards(), gift.lv), state, takeGift,
							  the<RoleController>().get_career());
	};
}

void LevelPage::refresh()
{
	showGifts(gifts, the<RewardController>().getRewards().level_rewards);
}

int LevelPage::countClaimableGifts() const
{
	return countClaimable(the<RewardController>().getRewards().level_rewards);
}

// Searches the rows held by the list, so it finds nothing before the first refresh(). Only the
// regular gift counts, and although the method is const, it may turn the list's page.
Node *LevelPage::findTakeButton(int level) const
{
	const auto rows = gifts.get_data();
	const auto row = std::ranges::find(rows, level, &DATA_LEVEL_REWARD::lv);
	if(row == rows.end() || GiftState(row->state) != GiftState::claimable)
		return nullptr;

	const int rowIndex = row - rows.begin();
	const int page = rowIndex / ROWS_PER_PAGE + 1;
	if(page != gifts.get_cur_page()) // the list may have scrolled to a later gift
		gifts.set_page(page);
	// Items count from 1, hence the added one. The page is turned first so that the row's cell is
	// on view; a missing cell still gives null.
	const ListItem *cell = gifts.get_item(rowIndex + 1);
	return cell ? cell->layout().find("btnGet") : nullptr;
}

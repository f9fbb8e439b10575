/*
 * Opens the screens of the game's events, saves pictures of them and checks a text or a state in
 * each test, so that a picture of the wrong page doesn't go unnoticed. A test prepares what it
 * needs, opens a screen, perhaps taps a button, and lets the game run for a chosen time before it
 * saves a picture. Timing matters, as several pictures show an animation halfway. Tests run for
 * each window size, and the fixture opens the whole calendar, so the date doesn't decide which
 * events are there.
 */
#include "AlertHand.h"
#include "PictureSteps.h"
#include "TextsIn.h"
#include "WindowPictureTest.h"
#include "config/tables/ActivityCfg.h"
#include "core/MultiLang.h"
#include "features/GrownTest.h"
#include "features/activity/ShowActivities.h"
#include "features/role/RoleController.h"
#include "gameserver/Activities.h"
#include "ui/UIMgr.h"
#include "ui/widgets/Slot.h"

namespace {
// All events are open.
class ActivityPictureTest : public Grown<PictureSteps<WindowPictureTest>> {
protected:
	static constexpr int LOTUS_LAMP = 91410001, CARP_LAMP = 91410002, BOAT_LAMP = 91410003, MAGPIE_LAMP = 91410004;
	static constexpr int PRIZE_BOARD = 3, SLOT_MACHINE = 4; // positions in the list of events

	ActivityPictureTest() : Grown(32) { the<ActivityCalendar>().allOpen = true; }

	// Closing takes time, so this waits until no dialog is left. Otherwise the next pass of a loop
	// could find the page of the screen before it. A failed ASSERT leaves only this method, and
	// the test goes on.
	void closeScreens()
	{
		the<UIMgr>().closeAllDlg();
		ASSERT_TRUE(wait([] { return the<UIMgr>().getShowingDlgs().empty(); }));
	}

	// Arguments that open a page of the list of events.
	static ScreenArg pageOf(int activityKind)
	{
		return {.number = the<ActivityCalendar>().findOpenEvent(activityKind)->row->id};
	}
	// The link carries a position in the list instead of the id of an event, which pageOf looks up
	// in the calendar.
	static ScreenArg pageAt(int position) { return {.record = ActivityLink{position}}; }

	const Node &page() { return *findVisibleNode("nodeContent"); }
	bool isShownOnPage(const std::string &text) { return isTextVisible(page(), text); }
};
INSTANTIATE_TEST_SUITE_P(Windows, ActivityPictureTest, testing::ValuesIn(windowSizes({{1024, 768}, {1422, 640}})));
}

TEST_P(ActivityPictureTest, EachEventHasAPage)
{
	constexpr int VIP_FOR_FUND = 8, LAST = 99;
	// Writing the server's role doesn't tell the client, so the client's copy in RoleController
	// gets the same level.
	player().role.ga.vip = the<RoleController>().getRoleInfo().vip = VIP_FOR_FUND;
	const struct {
		const char *picture;
		ScreenArg page;
		const char *title;
	} pages[] = {
		{"activity_fund", pageOf(ActivityKind::fund), "灯油基金"},
		{"activity_way", pageOf(ActivityKind::sale), "商城特卖"},
		{"activity_first_recharge", pageOf(ActivityKind::firstRecharge), "首充大礼"},
		{"activity_merged", pageOf(ActivityKind::mergedFirstRecharge), "同城首充"},
		{"activity_month_card", pageOf(ActivityKind::monthCard), "月卡"},
		{"activity_ranking", pageOf(ActivityKind::rechargeRanks), "充值榜"},
		{"activity_draw_ranking", pageOf(ActivityKind::drawRanks), "抽奖榜"},
		{"activity_boxes", pageOf(ActivityKind::boxHunt), "糖盒争夺"},
		{"activity_three_ways", pageOf(ActivityKind::mountsAndDraws), "坐骑与抽奖"},
		{"activity_finger_guess", pageOf(ActivityKind::fingerGuess), "猜拳"},
		{"activity_prize_board", pageAt(PRIZE_BOARD), "登录大抽奖"},
		{"activity_slot", pageAt(SLOT_MACHINE), "八日抽元宝"},
		{"activity_standing", pageAt(LAST), "灯影城公约"},
	};
	for(auto &row : pages) {
		openScreen("ShowActivities", row.page);
		savePictureWithWidth(row.picture);
		EXPECT_EQ(page().find<Label>("ttfTitle")->text(), row.title);
		closeScreens();
	}
}

TEST_P(ActivityPictureTest, RechargePageShowsTheProgress)
{
	countActivityProgress(player(), ActivityKind::rechargeSteps, 1240);
	openScreen("ShowActivities", pageOf(ActivityKind::rechargeSteps));
	savePictureWithWidth("activity_progress");
	// The count isn't cut off at the goal of a step: 1240 of 60 stays 1240.
	EXPECT_TRUE(isShownOnPage("1240/60"));
}

TEST_P(ActivityPictureTest, ScreensOfSingleEvents)
{
	// The ranking screens take a whole Activity. Its three ids for suite, event and kind are
	// enough here to find the ranking.
	const auto event = *the<ActivityCalendar>().findOpenEvent(ActivityKind::rechargeRanks);
	Activity ranking;
	ranking.act_suite_id = event.suite->id;
	ranking.act_ins_id = event.row->id;
	ranking.act_temp_id = ActivityKind::rechargeRanks;
	const struct {
		const char *screen;
		ScreenArg arg;
		const char *shownText;
	} screens[] = {
		{"LimitedTimePurchaseUI", {}, "洗练石"},
		{"SmallRechargeRewardUI", {}, "流光砂"},
		{"OneRmbActUI", {}, "第1份礼包"},
		{"TenYuanActivityUI", {}, "活动时间：2027-6-1 00:00:00 至 2027-6-7 23:59:59"},
		{"DoubleSevenActUI", {}, "全城满2000件可得"},
		{"ActShowUI", {.record = the<ActivityCfg>().getActivities().begin()->second}, "在线有礼"},
		{"ActivityRankUI", {.record = ranking}, "燕小七"},
		{"ActivityRechargeRankRewardUI", {.record = ranking}, "第4-10名"},
	};
	for(auto &row : screens) {
		openScreen(row.screen, row.arg);
		tick(1); // until the rows of a ranking have moved in
		savePictureWithWidth(std::string("event_") + row.screen);
		EXPECT_TRUE(isTextVisible(*the<Screens>().findScreen(row.screen)->dialog(), row.shownText)) << row.screen;
		closeScreens();
	}
}

TEST_P(ActivityPictureTest, LampRisesFromItsBag)
{
	constexpr int LAMPS = 4;
	for(const int lamp : {LOTUS_LAMP, CARP_LAMP, BOAT_LAMP})
		putIntoBag(player(), lamp, LAMPS);
	tick(0.2);
	openScreen("ShowActivities", pageOf(ActivityKind::riverLamps));
	savePictureWithWidth("activity_lamps");
	EXPECT_TRUE(isShownOnPage("×4"));

	tap("btnFloat2");
	tick(1); // The bag is open.
	savePictureWithWidth("lamps_played_1");
	// The second button uses up one carp lamp, so 3 of 4 are left.
	EXPECT_EQ(player().data<Bag>().count(CARP_LAMP), LAMPS - 1);

	ASSERT_TRUE(wait([this] { return findVisibleNode("nodeCD"); }));
	tick(0.5); // until the message is fully visible
	savePictureWithWidth("lamps_played_2");
	// The countdown has just dropped below six hours. Its seconds depend on the time spent
	// waiting, so they aren't compared.
	EXPECT_TRUE(page().find<Label>("labelCDTime")->text().starts_with("05:59:"));
}

TEST_P(ActivityPictureTest, LightHopsToThePrize)
{
	openScreen("ShowActivities", pageAt(PRIZE_BOARD));
	tap("btn");
	tick(2); // The light is hopping over the prizes.
	savePictureWithWidth("prize_board_played_1");
	EXPECT_FALSE(isAlertActive());

	ASSERT_TRUE(wait(isAlertActive));
	tick(0.5); // until the alert has grown to its full size
	savePictureWithWidth("prize_board_played_2");
	EXPECT_TRUE(isTextVisible(*currentAlert(), text("show_activity.draw_title")));
}

TEST_P(ActivityPictureTest, SlotMachineStopsAtTheWonGold)
{
	constexpr int WON_GOLD = 142;
	// The fixed answer makes the prize known, so the test can wait for 142 on the page.
	server().answer<DrawSlot>([](Player &, const DrawSlot &) { return SlotDrawn{.gold_number = WON_GOLD}; });
	openScreen("ShowActivities", pageAt(SLOT_MACHINE));
	tap("btn");
	tick(1);
	savePictureWithWidth("slot_played_1");
	tick(3);
	savePictureWithWidth("slot_played_2");
	EXPECT_TRUE(Slot::isRolling());

	// The reels still roll after four seconds, so this wait gets a limit of its own.
	ASSERT_TRUE(wait([this] { return isShownOnPage(std::to_string(WON_GOLD)); }, 20));
	savePictureWithWidth("slot_played_3");
	EXPECT_FALSE(Slot::isRolling());
}

TEST_P(ActivityPictureTest, SkippingTheRestOfTheBoxHuntCostsGold)
{
	// A minute that has begun costs a whole gold: 1122 seconds are 18 minutes and 42 seconds,
	// which makes 19. The half second before the check doesn't change that, as the price holds
	// until 1080 seconds are left.
	constexpr int SECONDS_LEFT = 1122, PRICE = 19; // one gold for each minute
	startActivityCooldown(player(), ActivityKind::boxHunt, SECONDS_LEFT);
	openScreen("ShowActivities", pageOf(ActivityKind::boxHunt));
	tap("btnCD");
	tick(0.5); // until the alert has grown to its full size
	savePictureWithWidth("boxes_rest_1");
	EXPECT_EQ(alertText(), text("show_activity.confirm_clear_beat_cd", PRICE));
}

TEST_P(ActivityPictureTest, MagpieFliesToTheBridge)
{
	putIntoBag(player(), MAGPIE_LAMP, 1);
	openScreen("DoubleSevenActUI");
	tap("btnCommit");
	tick(0.7); // The magpie is on its way.
	savePictureWithWidth("magpie_flies");
	// The commit is counted while the magpie is still flying.
	EXPECT_EQ(readLabel("ttfCurCommit"), "1");
}

/*
 * Checks the list of events, their pages and their rewards from the tap to the server and back.
 * Many tests give a player progress on the server, open a page, tap a button and let time run;
 * then they compare the request the server received, the client's activities and the nodes on the
 * page. Others hand a message straight to the client or move the clock from one ranking to the
 * next. The fixture opens all events, and the tests that depend on dates switch this off first.
 */
#include "AlertHand.h"
#include "SavedData.h"
#include "Shown.h"
#include "config/tables/ActivityCfg.h"
#include "core/MultiLang.h"
#include "engine/Input.h"
#include "engine/Label.h"
#include "features/GrownTest.h"
#include "features/activity/ActivityController.h"
#include "features/activity/ActivityWays.h"
#include "features/activity/ShowActivities.h"
#include "features/chat/ChatItem.h"
#include "features/chat/ChatLinks.h"
#include "gameserver/Activities.h"
#include "gameserver/Mail.h"
#include "net/GameSocket.h"
#include "ui/ScreenLock.h"
#include "ui/UIMgr.h"

namespace {
void showWithAllEvents(const char *screen, const ScreenArg &arg = {})
{
	the<ActivityCalendar>().allOpen = true;
	the<Screens>().show(screen, arg);
}
void showEventPage(int event)
{
	showWithAllEvents("ShowActivities", {.number = event});
}
constexpr int RECHARGE = 21, FUND = 71, LEVELS = 81, LAST = 1101;
// Both have a ranking of draws: 2027-02-19 and 2027-09-15, at noon.
constexpr double LANTERN_FESTIVAL = 1803038400, AUTUMN_FESTIVAL = 1821009600;
const Shown pages[] = {Shown([] { showEventPage(LEVELS); }),
					   Shown([] { showEventPage(FUND); }),
					   Shown([] { showEventPage(101); }), // first recharge
					   Shown([] { showEventPage(1011); }), // first recharge after a server merger
					   Shown([] { showEventPage(271); }), // month card
					   Shown([] { showEventPage(121); }), // ranking
					   Shown([] { showEventPage(161); }), // boxes
					   Shown([] { showEventPage(181); }), // lamps
					   Shown([] { showWithAllEvents("ShowActivities", {.record = ActivityLink{3}}); }),
					   Shown([] { showWithAllEvents("ShowActivities", {.record = ActivityLink{4}}); }),
					   Shown([] { showWithAllEvents("OneRmbActUI"); }),
					   Shown([] { showWithAllEvents("TenYuanActivityUI"); })};

class ActivityTest : public Grown<GameTest> {
protected:
	ActivityTest() { the<ActivityCalendar>().allOpen = true; }

	void openEvent(int event)
	{
		showEventPage(event);
		ASSERT_TRUE(wait([] { return ShowActivities::getBuiltInstance(); }));
		tick(0.5);
	}

	// The rows of the list count from 1 and the vector from 0, so row 1 is entries()[0]. A row
	// must be selected, and listActivities has to return the events in the order in which the list
	// shows them.
	ActivityEntry selectedEntry() { return entries()[findList("nodeTitle").get_selectedIndex() - 1]; }
	std::vector<ActivityEntry> entries() { return listActivities(); }
	Node &page() { return ShowActivities::getBuiltInstance()->node("nodeContent"); }
	ListView &rewardRows() { return *dynamic_cast<ListView *>(page().find("nodePart")->children().front()); }

	// Puts the row at the top of the list, if enough rows follow it.
	void scrollTo(int row)
	{
		// At minOffset the list shows its top, and a larger offset moves it on. With rows 100 high
		// and a minimum of -400, row 3 gets -200, while row 6 would get 100 and is held at 0, the
		// end of the list. The height of the first row stands for all rows.
		const float above = (row - 1) * rewardRows().get_item(1)->size().height;
		rewardRows().setOffset({0, std::min(0.f, rewardRows().minOffset().y + above)});
	}

	std::string labelText(const Node &parent, const std::string &label) { return parent.find<Label>(label)->text(); }
	// The event must be in the client's list. The reference points into that list, so the tests
	// call this again after a message instead of keeping it.
	const Activity &findActivity(int event)
	{
		return *std::ranges::find(the<ActivityController>().getActivities(), event, &Activity::act_ins_id);
	}
	// Skips the connection and the server, so the client changes while the server's player stays
	// as he was.
	template <ServerMessage M> void receive(const M &message) { the<GameSocket>().dispatchMessage(message); }
};
}

TEST_F(ActivityTest, ListScrollsToTheNextClaimableRewardAfterAClaim)
{
	countActivityProgress(player(), ActivityKind::rechargeSteps, 5000);
	openEvent(RECHARGE);
	EXPECT_EQ(labelText(page(), "ttfTitle"), "累充有礼");
	const auto steps = findActivity(RECHARGE).act_reward_infos;
	ASSERT_EQ(steps.size(), 6u);

	// Row 1 is passed over on purpose: it stays claimable above the visible part, so the claim of
	// row 2 has to bring the list back up.
	scrollTo(2);
	tick(0.1);

	const int coinsBefore = player().role.ga.coin;
	const Vec2 positionBefore = rewardRows().get_item(2)->localToWorld({});
	tap(*rewardRows().get_item(2)->find("btnGet"));
	tick(0.2);
	EXPECT_EQ(server().lastReceived<ClaimActivityReward>()->level, steps[1].level);
	EXPECT_EQ(player().role.ga.coin, coinsBefore + 20000);
	EXPECT_EQ(tierState(findActivity(RECHARGE).act_reward_infos[1]), TierState::claimed);
	EXPECT_TRUE(rewardRows().get_item(2)->find("sprGot")->visible());
	EXPECT_TRUE(selectedEntry().marked) << "the event stays marked, as it has more claimable rewards";
	EXPECT_EQ(rewardRows().offset().y, rewardRows().minOffset().y)
		<< "the list scrolls up to the first claimable reward";
	EXPECT_NE(rewardRows().get_item(2)->localToWorld({}), positionBefore);
}

TEST_F(ActivityTest, ClaimReplyDoesNotMoveAButtonThatIsTouched)
{
	countActivityProgress(player(), ActivityKind::rechargeSteps, 5000);
	openEvent(RECHARGE);
	tap(*rewardRows().get_item(1)->find("btnGet"));
	// Row 2 is the next claimable one, and scrolling to it would pull the button from under the
	// finger. The touch ends at the same place, so the second claim succeeds only if the button
	// has stayed there.
	const Vec2 buttonPosition = rewardRows().get_item(2)->find("btnGet")->localToWorld({20, 20});
	the<Input>().touchBegan(1, buttonPosition);
	tick(0.2);
	EXPECT_EQ(tierState(findActivity(RECHARGE).act_reward_infos[0]), TierState::claimed);

	the<Input>().touchEnded(1, buttonPosition);
	tick(0.2);
	EXPECT_EQ(tierState(findActivity(RECHARGE).act_reward_infos[1]), TierState::claimed);
}

TEST_F(ActivityTest, ButtonCanBeTappedWhileThePageIsRefreshed)
{
	constexpr int BOXES = 161;
	startActivityCooldown(player(), ActivityKind::boxHunt, 1122);
	openEvent(BOXES);
	const Vec2 buttonPosition = page().find("btnCD")->localToWorld({20, 20});
	the<Input>().touchBegan(1, buttonPosition);
	for(int refresh = 0; refresh < 4; refresh++) { // four times within a second
		tick(0.25);
		// Stands for new data from the server. If a refresh replaced the button, the touch that
		// has begun would be lost and no alert would open.
		ShowActivities::getBuiltInstance()->onPullData();
	}

	tick(0.2);
	the<Input>().touchEnded(1, buttonPosition);
	tick(0.2);
	EXPECT_TRUE(isAlertActive());
}

TEST_F(ActivityTest, OpenPageIsRefreshedAtMidnight)
{
	constexpr int TODAYS_RECHARGE = 431;
	the<Days>().setDayLength(10);
	countActivityProgress(player(), ActivityKind::todaysRecharge, 5000);
	openEvent(TODAYS_RECHARGE);
	EXPECT_TRUE(selectedEntry().marked);
	// realSecondsUntil turns hour 0 of the changed day into real seconds, and the extra 0.1 takes
	// the clock past midnight. Today's recharge then starts again, so nothing is left to claim.
	the<WallClock>().advance(the<Days>().realSecondsUntil(0) + 0.1);
	tick(0.3);
	EXPECT_FALSE(selectedEntry().marked);
}

TEST_F(ActivityTest, SelectedEventStaysSelectedWhenOtherEventsEnd)
{
	openEvent(LEVELS);
	const std::string title = selectedEntry().title;
	receive(ActivityList{.act_infos = {findActivity(LEVELS)}});
	tick(0.1);
	EXPECT_EQ(selectedEntry().title, title);
	EXPECT_EQ(labelText(page(), "ttfTitle"), title);

	DATA_ACT_INFO similarEvent = findActivity(LEVELS); // another event of the same kind
	similarEvent.act_ins_id++;
	const ActivityList bothEvents{.act_infos = {findActivity(LEVELS), similarEvent}};
	receive(bothEvents);
	tick(0.1);
	// The two events differ only in act_ins_id. If the selection were kept by kind, the next list
	// could move it back to the first one.
	findList("nodeTitle").click_item(2);
	receive(bothEvents);
	tick(0.1);
	EXPECT_EQ(selectedEntry().event, similarEvent.act_ins_id);
}

TEST_F(ActivityTest, EachTypeOfDrawAndJadeHasItsOwnProgress)
{
	constexpr int DRAWS = 501, STONES = 531;
	// Progress is kept for each type. Adding the types up would give 18/10 and 18/5 on the draw
	// page instead of 12/10 and 6/5.
	countActivityProgress(player(), ActivityKind::drawsOfEachKind, 12, 1);
	countActivityProgress(player(), ActivityKind::drawsOfEachKind, 6, 2);
	countActivityProgress(player(), ActivityKind::jade, 1, 3);
	const struct {
		int event, row, expectedType, expectedLevel;
		const char *progress;
	} claims[] = {{DRAWS, 1, 1, 10, "12/10"}, {DRAWS, 4, 2, 5, "6/5"}, {STONES, 3, 3, 1, "1/1"}};
	for(auto &claim : claims) {
		openEvent(claim.event);
		scrollTo(claim.row);
		tick(0.1);
		ListItem &row = *rewardRows().get_item(claim.row);
		EXPECT_EQ(labelText(row, "ttfPrg"), claim.progress);

		const Vec2 offsetBefore = rewardRows().offset();
		tap(*row.find("btnGet"));
		tick(0.2);
		EXPECT_EQ(rewardRows().offset(), offsetBefore) << "the list doesn't scroll after this claim";
		EXPECT_EQ(server().lastReceived<ClaimTypedActivityReward>()->type, claim.expectedType);
		EXPECT_EQ(server().lastReceived<ClaimTypedActivityReward>()->level, claim.expectedLevel);
		EXPECT_EQ(tierState(findActivity(claim.event).act_reward_infos[claim.row - 1]), TierState::claimed);

		ShowActivities::closeDlg();
		tick(1);
	}
}

TEST_F(ActivityTest, RefusedClaimChangesNothing)
{
	openEvent(LEVELS);
	// The answer repeats the ids of the request and ends with 3, which the client takes as a
	// refusal. A reply that leaves this field out counts as a success, as in
	// ReplyUpdatesEveryEventWithTheSameIds.
	server().answer<ClaimActivityReward>([](Player &, const ClaimActivityReward &request) {
		return ActivityRewardClaimed{request.act_suite_id, request.act_ins_id, request.act_temp_id, request.level, 3};
	});
	tap(*rewardRows().get_item(1)->find("btnGet"));
	tick(0.2);
	EXPECT_EQ(server().countReceived<ClaimActivityReward>(), 1);
	EXPECT_TRUE(rewardRows().get_item(1)->find("btnGet")->visible());
	EXPECT_EQ(tierState(findActivity(LEVELS).act_reward_infos[0]), TierState::claimable);
	EXPECT_FALSE(the<ScreenLock>().isLocked());
}

TEST_F(ActivityTest, FundNeedsVipAndCanBeBoughtOnlyOnce)
{
	openEvent(FUND);
	const auto tapAndWait = [this](const char *button) {
		tap(*page().find(button));
		tick(0.5);
	};
	tapAndWait("btnBuy");
	EXPECT_EQ(alertText(), "达到VIP2方可购买基金，是否前往充值？");

	tapAlertButton("btnCancel");
	tick(0.5);
	constexpr int VIP = 39;
	// Changing the role sends nothing by itself, so the message below tells the client about the
	// new level.
	player().role.ga.vip = 2;
	player().push(HeroAttributesChanged{{{VIP, 2}}});
	tick(0.1);
	const int goldBefore = player().role.ga.gold;
	EXPECT_FALSE(selectedEntry().marked);

	tapAndWait("btnBuy");
	EXPECT_EQ(player().role.ga.gold, goldBefore - 1000);
	EXPECT_TRUE(selectedEntry().marked);

	tapAndWait("btnBuy");
	// Counts from the start of the test: neither the first tap without VIP nor this one after the
	// purchase has sent a request.
	EXPECT_EQ(server().countReceived<BuyFund>(), 1);
	tapAndWait("btnGet");
	// The fund cost 1000 and the first reward returns 200, which leaves 800 less than before.
	EXPECT_EQ(player().role.ga.gold, goldBefore - 800);
}

TEST_F(ActivityTest, EveryPageOpens)
{
	openEvent(LAST);
	const auto events = entries();
	EXPECT_EQ(selectedEntry().event, LAST);

	for(size_t i = 1; i <= events.size(); i++) {
		SCOPED_TRACE(events[i - 1].title);
		auto &titles = findList("nodeTitle");
		// Moves the list before the tap so that row i is in sight. With titles 124 apart, row 3
		// needs an offset 248 above the minimum.
		titles.setOffset(titles.minOffset() + Vec2{0, (i - 1) * 124.0f});
		tapRow("nodeTitle", i);
		tick(0.3);
		EXPECT_EQ(labelText(page(), "ttfTitle"), events[i - 1].title);
	}
}

TEST_F(ActivityTest, PlayerWhoRechargesMostLeadsTheRanking)
{
	constexpr int RANKS = 121;
	Player &rival = *server().createRole("another", "阿九", Career::eSword, 1);
	countActivityProgress(rival, ActivityKind::rechargeRanks, 5450);
	countActivityProgress(player(), ActivityKind::rechargeRanks, 5500);
	openEvent(RANKS);
	EXPECT_EQ(findActivity(RANKS).act_rank_infos[0].player_id, player().id);
	EXPECT_EQ(findActivity(RANKS).act_rank_infos[1].rank, 2);
	EXPECT_EQ(findActivity(RANKS).act_rank_infos[1].player_id, rival.id) << "an offline player is ranked, too";

	the<ActivityCalendar>().allOpen = false; // the event is over
	tick(0.2);
	EXPECT_EQ(player().data<MailBox>().mails.back().title, "充值榜");
}

TEST_F(ActivityTest, LinkSwitchesPagesIfTheScreenIsAlreadyOpen)
{
	openEvent(LAST);
	the<Screens>().show("ShowActivities", {.record = ActivityLink{3}});
	tick(0.5);
	EXPECT_EQ(findList("nodeTitle").get_selectedIndex(), 3);

	followLink(ChatLink("eventType=openDlg,ui=ui/ShowActivities"), LinkPlace::strip);
	tick(0.5);
	EXPECT_EQ(findList("nodeTitle").get_selectedIndex(), 3) << "a link without a position keeps the page";
}

// Players can write such links in the chat.
TEST_F(ActivityTest, LinkToAMissingPageShowsTheFirstPage)
{
	the<Screens>().show("ShowActivities", {.record = ActivityLink{0}});
	ASSERT_TRUE(wait([] { return ShowActivities::getBuiltInstance(); }));
	EXPECT_EQ(findList("nodeTitle").get_selectedIndex(), 1);
}

TEST_F(ActivityTest, EveryEventButtonHasAnEffect)
{
	openEvent(LAST);
	// The buttons are collected first and their onTap is called directly, so the loop works even
	// after closeAllDlg has closed the page.
	std::vector<std::pair<std::string, PageButton>> buttons; // each with the name of its event
	for(auto &activity : the<ActivityController>().getActivities())
		for(auto &button : listPageButtons(activity))
			buttons.emplace_back(std::to_string(activity.act_temp_id), button);
	for(auto &[id, activity] : the<ActivityCfg>().getActivities())
		for(auto &button : listPageButtons(activity))
			buttons.emplace_back(activity.title, button);

	const auto isOtherDialogOpen = [](auto &dialog) {
		return dialog.name != std::string(ShowActivities::NAME) && the<Screens>().findScreen(dialog.name);
	};
	std::string eventsWithoutEffect;
	for(auto &[event, button] : buttons) {
		// A button passes if it opens another dialog at once or, failing that, sends a trade.
		// Counting before the tap keeps the trades of earlier buttons out.
		const int tradesBefore = server().countReceived<TradeOldGoods>();
		callIfSet(button.onTap);
		const bool opensDialog = std::ranges::any_of(allDialogs(), isOtherDialogOpen);
		if(!opensDialog && !wait([&] { return server().countReceived<TradeOldGoods>() > tradesBefore; }))
			eventsWithoutEffect += event + " ";
		tick(0.5);
		the<UIMgr>().closeAllDlg();
		tick(0.5);
	}
	EXPECT_EQ(eventsWithoutEffect, "");
}

TEST_F(ActivityTest, ReplyUpdatesEveryEventWithTheSameIds)
{
	// Both tiers have level 5, so one claim of this level has to change both. The casts are needed
	// because braces don't allow narrowing from int.
	const auto makeEvent = [](int suite, int event, int kind) {
		return DATA_ACT_INFO{.act_suite_id = suite,
							 .act_ins_id = int16_t(event),
							 .act_temp_id = int16_t(kind),
							 .exist_untakereward = 1,
							 .value = {0, 60, 60},
							 .act_reward_infos = {{.level = 5, .reward_state = 1}, {.level = 5, .reward_state = 1}}};
	};

	// Events 0 and 3 have the same three ids. Event 1 differs in kind and event 2 in act_ins_id,
	// so the replies for 1, 1, 16 must leave those two alone.
	receive(ActivityList{{makeEvent(1, 1, 16), makeEvent(1, 1, 18), makeEvent(1, 2, 16), makeEvent(1, 1, 16)}});
	const auto &events = the<ActivityController>().getActivities();
	receive(ActivityRestEnded{.act_suite_id = 1, .act_ins_id = 1, .act_temp_id = 16});
	receive(ActivityRewardClaimed{.act_suite_id = 1, .act_ins_id = 1, .act_temp_id = 16, .level = 5});
	struct {
		bool hasCooldown;
		TierState state;
	} const expected[] = {{false, TierState::claimed},
						  {true, TierState::claimable}, // this kind of event stores its cooldown in another counter
						  {true, TierState::claimable},
						  {false, TierState::claimed}};
	for(size_t i = 0; i < events.size(); i++) {
		EXPECT_EQ(events[i].waitingTime.seconds() > 0, expected[i].hasCooldown) << i;
		for(auto &tier : events[i].act_reward_infos)
			EXPECT_EQ(tierState(tier), expected[i].state) << i;
		EXPECT_EQ(events[i].exist_untakereward, expected[i].state != TierState::claimed) << i;
	}
}

TEST_F(ActivityTest, PlayerWhoReturnsAtTheNextRankingGetsTheRewardForTheLast)
{
	// Makes the dates count again, so moving the clock from February to September ends one ranking
	// and starts the next.
	the<ActivityCalendar>().allOpen = false;
	the<WallClock>().setTime(LANTERN_FESTIVAL);
	countActivityProgress(player(), ActivityKind::drawRanks, 9999);
	player().line->disconnect();
	tick(0.5);
	the<WallClock>().setTime(AUTUMN_FESTIVAL);
	the<GameSocket>().connect();
	ASSERT_TRUE(wait([this] { return !server().onlinePlayers().empty(); }));
	tick(1);
	// Exactly 1: the old ranking is settled on return, neither lost in the new one nor paid twice.
	EXPECT_EQ(std::ranges::count(player().data<MailBox>().mails, "抽奖榜", &OpenedMail::title), 1);
}

TEST_F(ActivityTest, RankingIncludesAPlayerWhoHasJoinedTheNextOne)
{
	the<ActivityCalendar>().allOpen = false;
	the<WallClock>().setTime(LANTERN_FESTIVAL);
	Player &winner = *server().createRole("another", "阿九", Career::eSword, 1);
	countActivityProgress(winner, ActivityKind::drawRanks, 9999);
	countActivityProgress(player(), ActivityKind::drawRanks, 9998);
	player().line->disconnect();
	tick(0.5);

	the<WallClock>().setTime(AUTUMN_FESTIVAL);
	// Has to happen before the player returns: the old ranking must still hold when the winner
	// already has progress in the new one. If that hid the winner's 9999, the player's 9998 would
	// come first instead of second.
	countActivityProgress(winner, ActivityKind::drawRanks);
	the<GameSocket>().connect();
	ASSERT_TRUE(wait([this] { return !server().onlinePlayers().empty(); }));
	tick(1);
	const auto &mails = player().data<MailBox>().mails;
	const auto mail = std::ranges::find(mails, "抽奖榜", &OpenedMail::title);
	ASSERT_NE(mail, mails.end());
	EXPECT_NE(mail->content.find("第2名"), std::string::npos) << mail->content;
}

TEST(ActivitySuiteTest, EventsAreOpenOnlyDuringTheirDailyHours)
{
	// The dates limit the days and the times limit the hours of each day: on 6 June, 9:59:59 is
	// closed although the event began on the 5th. The closing second, 22:00:00, is still open.
	const ActivitySuiteRow suite{.open_time = {2015, 6, 5, 10, 0, 0, 2015, 6, 7, 22, 0, 0}};
	const auto isOpen = [&](int day, int hour, int minute, int second) {
		// tm counts months from 0 and years from 1900, so 5 and 115 mean June 2015.
		return suite.isOpen(
			std::tm{.tm_sec = second, .tm_min = minute, .tm_hour = hour, .tm_mday = day, .tm_mon = 5, .tm_year = 115});
	};

	EXPECT_FALSE(isOpen(4, 12, 0, 0));
	EXPECT_FALSE(isOpen(6, 9, 59, 59));
	EXPECT_TRUE(isOpen(6, 10, 0, 0));
	EXPECT_TRUE(isOpen(7, 22, 0, 0));
	EXPECT_FALSE(isOpen(7, 22, 0, 1));
	EXPECT_FALSE(ActivitySuiteRow().isOpen({}));
}

TEST_F(ActivityTest, SavedProgressOfARemovedEventIsIgnored)
{
	Archive savedProgress("0 0 1 9999 1 0 0 0 0 "); // progress in event 9999, which the tables don't contain
	// The archive already holds text, so serializeKept reads the progress into the player.
	serializeKept("events", player(), savedProgress);
	the<ActivityCalendar>().allOpen = false; // some events close, so the server checks all progress for rankings
	EXPECT_NO_THROW(tick(1));
}

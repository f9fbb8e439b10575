#include "AlertHand.h"
#include "Shown.h"
#include "config/tables/ActivityCfg.h"
#include "core/MultiLang.h"
#include "engine/Input.h"
#include "engine/Label.h"
#include "features/GrownTest.h"
#include "features/activity/ActivityController.h"
#include "features/activity/ActivityWays.h"
#include "features/activity/ShowActivities.h"
#include "gameserver/Activities.h"
#include "gameserver/Kept.h"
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
	ActivityEntry selectedEntry() { return entries()[findList("nodeTitle").get_selectedIndex() - 1]; }
	std::vector<ActivityEntry> entries() { return listActivities(); }
	Node &page() { return ShowActivities::getBuiltInstance()->node("nodeContent"); }
	ListView &rewardRows() { return *dynamic_cast<ListView *>(page().find("nodePart")->children().front()); }
	// Puts the row at the top of the list, if enough rows follow it.
	void scrollTo(int row)
	{
		const float above = (row - 1) * rewardRows().get_item(1)->size().height;
		rewardRows().setOffset({0, std::min(0.f, rewardRows().minOffset().y + above)});
	}
	std::string labelText(const Node &parent, const std::string &label) { return parent.find<Label>(label)->text(); }
	const Activity &findActivity(int event)
	{
		return *std::ranges::find(the<ActivityController>().getActivities(), event, &Activity::act_ins_id);
	}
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

	scrollTo(2);
	tick(0.1);
	const int coins = player().role.ga.coin;
	const Vec2 at = rewardRows().get_item(2)->localToWorld({});
	tap(*rewardRows().get_item(2)->find("btnGet"));
	tick(0.2);
	EXPECT_EQ(server().lastReceived<ClaimActivityReward>()->level, steps[1].level);
	EXPECT_EQ(player().role.ga.coin, coins + 20000);
	EXPECT_EQ(tierState(findActivity(RECHARGE).act_reward_infos[1]), TierState::claimed);
	EXPECT_TRUE(rewardRows().get_item(2)->find("sprGot")->visible());
	EXPECT_TRUE(selectedEntry().marked) << "the event stays marked, as it has more claimable rewards";
	EXPECT_EQ(rewardRows().offset().y, rewardRows().minOffset().y)
		<< "the list scrolls up to the first claimable reward";
	EXPECT_NE(rewardRows().get_item(2)->localToWorld({}), at);
}

TEST_F(ActivityTest, ClaimReplyDoesNotMoveAButtonThatIsTouched)
{
	countActivityProgress(player(), ActivityKind::rechargeSteps, 5000);
	openEvent(RECHARGE);
	tap(*rewardRows().get_item(1)->find("btnGet"));
	const Vec2 at = rewardRows().get_item(2)->find("btnGet")->localToWorld({20, 20});
	the<Input>().touchBegan(1, at);
	tick(0.2);
	EXPECT_EQ(tierState(findActivity(RECHARGE).act_reward_infos[0]), TierState::claimed);

	the<Input>().touchEnded(1, at);
	tick(0.2);
	EXPECT_EQ(tierState(findActivity(RECHARGE).act_reward_infos[1]), TierState::claimed);
}

TEST_F(ActivityTest, ButtonCanBeTappedWhileThePageIsRefreshed)
{
	constexpr int BOXES = 161;
	startActivityCooldown(player(), ActivityKind::boxHunt, 1122);
	openEvent(BOXES);
	const Vec2 at = page().find("btnCD")->localToWorld({20, 20});
	the<Input>().touchBegan(1, at);
	for(int told = 0; told < 4; told++) { // four times within a second
		tick(0.25);
		ShowActivities::getBuiltInstance()->onPullData();
	}

	tick(0.2);
	the<Input>().touchEnded(1, at);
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

	DATA_ACT_INFO alike = findActivity(LEVELS); // another event of the same kind
	alike.act_ins_id++;
	const ActivityList both{.act_infos = {findActivity(LEVELS), alike}};
	receive(both);
	tick(0.1);
	findList("nodeTitle").click_item(2);
	receive(both);
	tick(0.1);
	EXPECT_EQ(selectedEntry().event, alike.act_ins_id);
}

TEST_F(ActivityTest, EachTypeOfDrawAndJadeHasItsOwnProgress)
{
	constexpr int DRAWS = 501, STONES = 531;
	countActivityProgress(player(), ActivityKind::drawsOfEachKind, 12, 1);
	countActivityProgress(player(), ActivityKind::drawsOfEachKind, 6, 2);
	countActivityProgress(player(), ActivityKind::jade, 1, 3);
	const struct {
		int event, row, type, level;
		const char *progress;
	} claims[] = {{DRAWS, 1, 1, 10, "12/10"}, {DRAWS, 4, 2, 5, "6/5"}, {STONES, 3, 3, 1, "1/1"}};
	for(auto &it : claims) {
		openEvent(it.event);
		scrollTo(it.row);
		tick(0.1);
		ListItem &row = *rewardRows().get_item(it.row);
		EXPECT_EQ(labelText(row, "ttfPrg"), it.progress);

		const Vec2 at = rewardRows().offset();
		tap(*row.find("btnGet"));
		tick(0.2);
		EXPECT_EQ(rewardRows().offset(), at) << "the list doesn't scroll after this claim";
		EXPECT_EQ(server().lastReceived<ClaimTypedActivityReward>()->type, it.type);
		EXPECT_EQ(server().lastReceived<ClaimTypedActivityReward>()->level, it.level);
		EXPECT_EQ(tierState(findActivity(it.event).act_reward_infos[it.row - 1]), TierState::claimed);

		ShowActivities::closeDlg();
		tick(1);
	}
}

TEST_F(ActivityTest, RefusedClaimChangesNothing)
{
	openEvent(LEVELS);
	server().answer<ClaimActivityReward>([](Player &, const ClaimActivityReward &asked) {
		return ActivityRewardClaimed{asked.act_suite_id, asked.act_ins_id, asked.act_temp_id, asked.level, 3};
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
	const auto press = [this](const char *button) {
		tap(*page().find(button));
		tick(0.5);
	};
	press("btnBuy");
	EXPECT_EQ(alertText(), "达到VIP2方可购买基金，是否前往充值？");

	tapAlertButton("btnCancel");
	tick(0.5);
	constexpr int VIP = 39;
	player().role.ga.vip = 2;
	player().push(HeroAttributesChanged{{{VIP, 2}}});
	tick(0.1);
	const int before = player().role.ga.gold;
	EXPECT_FALSE(selectedEntry().marked);

	press("btnBuy");
	EXPECT_EQ(player().role.ga.gold, before - 1000);
	EXPECT_TRUE(selectedEntry().marked);

	press("btnBuy");
	EXPECT_EQ(server().countReceived<BuyFund>(), 1);
	press("btnGet");
	EXPECT_EQ(player().role.ga.gold, before - 800);
}

TEST_F(ActivityTest, EveryPageOpens)
{
	openEvent(LAST);
	const auto all = entries();
	EXPECT_EQ(selectedEntry().event, LAST);

	for(size_t i = 1; i <= all.size(); i++) {
		SCOPED_TRACE(all[i - 1].title);
		auto &slips = findList("nodeTitle");
		slips.setOffset(slips.minOffset() + Vec2{0, (i - 1) * 124.0f});
		tapRow("nodeTitle", i);
		tick(0.3);
		EXPECT_EQ(labelText(page(), "ttfTitle"), all[i - 1].title);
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
	std::vector<std::pair<std::string, PageButton>> all;
	for(auto &act : the<ActivityController>().getActivities())
		for(auto &way : listPageButtons(act))
			all.emplace_back(std::to_string(act.act_temp_id), way);
	for(auto &[id, offer] : the<ActivityCfg>().getActivities())
		for(auto &way : listPageButtons(offer))
			all.emplace_back(offer.title, way);
	const auto shows = [](auto &dialog) {
		return dialog.name != std::string(ShowActivities::NAME) && the<Screens>().findScreen(dialog.name);
	};
	std::string nowhere;
	for(auto &[of, way] : all) {
		const int traded = server().countReceived<TradeOldGoods>();
		callIfSet(way.onTap);
		if(std::ranges::none_of(allDialogs(), shows) &&
		   !wait([&] { return server().countReceived<TradeOldGoods>() > traded; }))
			nowhere += of + " ";
		tick(0.5);
		the<UIMgr>().closeAllDlg();
		tick(0.5);
	}
	EXPECT_EQ(nowhere, "");
}

TEST_F(ActivityTest, ReplyUpdatesEveryEventWithTheSameIds)
{
	const auto act = [](int suite, int event, int kind) {
		return DATA_ACT_INFO{.act_suite_id = suite,
							 .act_ins_id = int16_t(event),
							 .act_temp_id = int16_t(kind),
							 .exist_untakereward = 1,
							 .value = {0, 60, 60},
							 .act_reward_infos = {{.level = 5, .reward_state = 1}, {.level = 5, .reward_state = 1}}};
	};

	receive(ActivityList{{act(1, 1, 16), act(1, 1, 18), act(1, 2, 16), act(1, 1, 16)}});
	const auto &all = the<ActivityController>().getActivities();
	receive(ActivityRestEnded{.act_suite_id = 1, .act_ins_id = 1, .act_temp_id = 16});
	receive(ActivityRewardClaimed{.act_suite_id = 1, .act_ins_id = 1, .act_temp_id = 16, .level = 5});
	struct {
		bool rests;
		TierState state;
	} const expected[] = {{false, TierState::claimed},
						  {true, TierState::claimable}, // this kind of event stores its cooldown in another counter
						  {true, TierState::claimable},
						  {false, TierState::claimed}};
	for(size_t i = 0; i < all.size(); i++) {
		EXPECT_EQ(all[i].waitingTime.seconds() > 0, expected[i].rests) << i;
		for(auto &tier : all[i].act_reward_infos)
			EXPECT_EQ(tierState(tier), expected[i].state) << i;
		EXPECT_EQ(all[i].exist_untakereward, expected[i].state != TierState::claimed) << i;
	}
}

TEST(ActivitySuiteTest, EventsAreOpenOnlyDuringTheirDailyHours)
{
	const ActivitySuiteRow suite{.open_time = {2015, 6, 5, 10, 0, 0, 2015, 6, 7, 22, 0, 0}};
	const auto isOpen = [&](int day, int hour, int minute, int second) {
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
	Archive saved("0 0 1 9999 1 0 0 0 0 "); // progress in event 9999, which the tables don't contain
	Kept::forEach([&](const std::string &name, Kept::Serialize restore) {
		if(name == "events")
			restore(player(), saved);
	});
	the<ActivityCalendar>().allOpen = false; // some events close, so the server checks all progress for rankings
	EXPECT_NO_THROW(tick(1));
}

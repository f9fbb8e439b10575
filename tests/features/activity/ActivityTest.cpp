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
#include "gameserver/Mail.h"
#include "net/GameSocket.h"
#include "ui/ScreenLock.h"
#include "ui/UIMgr.h"

namespace {
void show(const char *screen, const ScreenArg &arg = {})
{
	the<ActivityCalendar>().allOpen = true;
	the<Screens>().show(screen, arg);
}
void showAll(int event)
{
	show("ShowActivities", {.number = event});
}
constexpr int RECHARGE = 21, FUND = 71, LEVELS = 81, LAST = 1101;
const Shown pages[] = {Shown([] { showAll(LEVELS); }),
					   Shown([] { showAll(FUND); }),
					   Shown([] { showAll(101); }), // first recharge
					   Shown([] { showAll(1011); }), // first recharge after a server merger
					   Shown([] { showAll(271); }), // month card
					   Shown([] { showAll(121); }), // ranking
					   Shown([] { showAll(161); }), // boxes
					   Shown([] { showAll(181); }), // lamps
					   Shown([] { show("ShowActivities", {.record = ActivityLink{3}}); }),
					   Shown([] { show("ShowActivities", {.record = ActivityLink{4}}); }),
					   Shown([] { show("OneRmbActUI"); }),
					   Shown([] { show("TenYuanActivityUI"); })};

class ActivityTest : public Grown<GameTest> {
protected:
	ActivityTest() { the<ActivityCalendar>().allOpen = true; }
	void open(int event)
	{
		showAll(event);
		ASSERT_TRUE(wait([] { return ShowActivities::getBuiltInstance(); }));
		tick(0.5);
	}
	ActivityEntry chosen() { return entries()[list("nodeTitle").get_selectedIndex() - 1]; }
	std::vector<ActivityEntry> entries() { return listActivities(); }
	Node &page() { return ShowActivities::getBuiltInstance()->node("nodeContent"); }
	ListView &rows() { return *dynamic_cast<ListView *>(page().find("nodePart")->children().front()); }
	// Puts the row at the top of the list, if enough rows follow it.
	void scrollTo(int row)
	{
		const float above = (row - 1) * rows().get_item(1)->size().height;
		rows().setOffset({0, std::min(0.f, rows().minOffset().y + above)});
	}
	std::string read(const Node &in, const std::string &label) { return in.find<Label>(label)->text(); }
	const Activity &record(int event)
	{
		return *std::ranges::find(the<ActivityController>().getActivities(), event, &Activity::act_ins_id);
	}
	template <ServerMessage M> void hear(const M &message) { the<GameSocket>().dispatchMessage(message); }
};
}

TEST_F(ActivityTest, ListScrollsToTheNextClaimableRewardAfterAClaim)
{
	countActivityProgress(player(), ActivityKind::rechargeSteps, 5000);
	open(RECHARGE);
	EXPECT_EQ(read(page(), "ttfTitle"), "累充有礼");
	const auto steps = record(RECHARGE).act_reward_infos;
	ASSERT_EQ(steps.size(), 6u);
	scrollTo(2);
	tick(0.1);
	const int coins = player().role.ga.coin;
	const Vec2 at = rows().get_item(2)->localToWorld({});
	tap(*rows().get_item(2)->find("btnGet"));
	tick(0.2);
	EXPECT_EQ(server().lastReceived<CCMD13401>()->level, steps[1].level);
	EXPECT_EQ(player().role.ga.coin, coins + 20000);
	EXPECT_EQ(tierState(record(RECHARGE).act_reward_infos[1]), TierState::claimed);
	EXPECT_TRUE(rows().get_item(2)->find("sprGot")->visible());
	EXPECT_TRUE(chosen().marked) << "the event stays marked, as it has more claimable rewards";
	EXPECT_EQ(rows().offset().y, rows().minOffset().y) << "the list scrolls up to the first claimable reward";
	EXPECT_NE(rows().get_item(2)->localToWorld({}), at);
}

TEST_F(ActivityTest, ClaimReplyDoesNotMoveAButtonThatIsTouched)
{
	countActivityProgress(player(), ActivityKind::rechargeSteps, 5000);
	open(RECHARGE);
	tap(*rows().get_item(1)->find("btnGet"));
	const Vec2 at = rows().get_item(2)->find("btnGet")->localToWorld({20, 20});
	the<Input>().touchBegan(1, at);
	tick(0.2);
	EXPECT_EQ(tierState(record(RECHARGE).act_reward_infos[0]), TierState::claimed);
	the<Input>().touchEnded(1, at);
	tick(0.2);
	EXPECT_EQ(tierState(record(RECHARGE).act_reward_infos[1]), TierState::claimed);
}

TEST_F(ActivityTest, TouchOnAButtonSurvivesPageRefreshes)
{
	constexpr int BOXES = 161;
	startActivityCooldown(player(), ActivityKind::boxHunt, 1122);
	open(BOXES);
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
	open(TODAYS_RECHARGE);
	EXPECT_TRUE(chosen().marked);
	the<WallClock>().advance(the<Days>().realSecondsUntil(0) + 0.1);
	tick(0.3);
	EXPECT_FALSE(chosen().marked);
}

TEST_F(ActivityTest, SelectedEventStaysSelectedWhenOtherEventsEnd)
{
	open(LEVELS);
	const std::string title = chosen().title;
	hear(ActivityList{.act_infos = {record(LEVELS)}});
	tick(0.1);
	EXPECT_EQ(chosen().title, title);
	EXPECT_EQ(read(page(), "ttfTitle"), title);
	DATA_ACT_INFO alike = record(LEVELS); // another event of the same kind
	alike.act_ins_id++;
	const ActivityList both{.act_infos = {record(LEVELS), alike}};
	hear(both);
	tick(0.1);
	list("nodeTitle").click_item(2);
	hear(both);
	tick(0.1);
	EXPECT_EQ(chosen().event, alike.act_ins_id);
}

TEST_F(ActivityTest, DrawsAndJadeAreCountedPerKind)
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
		open(it.event);
		scrollTo(it.row);
		tick(0.1);
		ListItem &row = *rows().get_item(it.row);
		EXPECT_EQ(read(row, "ttfPrg"), it.progress);
		const Vec2 at = rows().offset();
		tap(*row.find("btnGet"));
		tick(0.2);
		EXPECT_EQ(rows().offset(), at) << "the list doesn't scroll after this claim";
		EXPECT_EQ(server().lastReceived<CCMD13436>()->type, it.type);
		EXPECT_EQ(server().lastReceived<CCMD13436>()->level, it.level);
		EXPECT_EQ(tierState(record(it.event).act_reward_infos[it.row - 1]), TierState::claimed);
		ShowActivities::closeDlg();
		tick(1);
	}
}

TEST_F(ActivityTest, RefusedClaimChangesNothing)
{
	open(LEVELS);
	server().answer<CCMD13401>([](Player &, const CCMD13401 &asked) {
		return SCMD13401{asked.act_suite_id, asked.act_ins_id, asked.act_temp_id, asked.level, 3};
	});
	tap(*rows().get_item(1)->find("btnGet"));
	tick(0.2);
	EXPECT_EQ(server().countReceived<CCMD13401>(), 1);
	EXPECT_TRUE(rows().get_item(1)->find("btnGet")->visible());
	EXPECT_EQ(tierState(record(LEVELS).act_reward_infos[0]), TierState::claimable);
	EXPECT_FALSE(the<ScreenLock>().isLocked());
}

TEST_F(ActivityTest, FundNeedsVipAndCanBeBoughtOnlyOnce)
{
	open(FUND);
	const auto press = [this](const char *button) {
		tap(*page().find(button));
		tick(0.5);
	};
	press("btnBuy");
	EXPECT_EQ(askedByAlert(), "达到VIP2方可购买基金，是否前往充值？");
	answerAlert("btnCancel");
	tick(0.5);
	constexpr int VIP = 39;
	player().role.ga.vip = 2;
	player().push(SCMD13018{{{VIP, 2}}});
	tick(0.1);
	const int before = player().role.ga.gold;
	EXPECT_FALSE(chosen().marked);
	press("btnBuy");
	EXPECT_EQ(player().role.ga.gold, before - 1000);
	EXPECT_TRUE(chosen().marked);
	press("btnBuy");
	EXPECT_EQ(server().countReceived<BuyFund>(), 1);
	press("btnGet");
	EXPECT_EQ(player().role.ga.gold, before - 800);
}

TEST_F(ActivityTest, EveryPageOpens)
{
	open(LAST);
	const auto all = entries();
	EXPECT_EQ(chosen().event, LAST);
	for(size_t i = 1; i <= all.size(); i++) {
		SCOPED_TRACE(all[i - 1].title);
		auto &slips = list("nodeTitle");
		slips.setOffset(slips.minOffset() + Vec2{0, (i - 1) * 124.0f});
		tapRow("nodeTitle", i);
		tick(0.3);
		EXPECT_EQ(read(page(), "ttfTitle"), all[i - 1].title);
	}
}

TEST_F(ActivityTest, HighestRechargeLeadsTheRanking)
{
	constexpr int RANKS = 121;
	Player &rival = *server().createRole("another", "阿九", Career::eSword, 1);
	countActivityProgress(rival, ActivityKind::rechargeRanks, 5450);
	countActivityProgress(player(), ActivityKind::rechargeRanks, 5500);
	open(RANKS);
	EXPECT_EQ(record(RANKS).act_rank_infos[0].player_id, player().id);
	EXPECT_EQ(record(RANKS).act_rank_infos[1].rank, 2);
	EXPECT_EQ(record(RANKS).act_rank_infos[1].player_id, rival.id) << "an offline player is ranked, too";
	the<ActivityCalendar>().allOpen = false; // the event is over
	tick(0.2);
	EXPECT_EQ(player().data<MailBox>().mails.back().title, "充值榜");
}

TEST_F(ActivityTest, LinkSelectsItsPageOnTheOpenScreen)
{
	open(LAST);
	the<Screens>().show("ShowActivities", {.record = ActivityLink{3}});
	tick(0.5);
	EXPECT_EQ(list("nodeTitle").get_selectedIndex(), 3);
}

// Players can write such links in the chat.
TEST_F(ActivityTest, LinkToAMissingPageShowsTheFirstPage)
{
	the<Screens>().show("ShowActivities", {.record = ActivityLink{0}});
	ASSERT_TRUE(wait([] { return ShowActivities::getBuiltInstance(); }));
	EXPECT_EQ(list("nodeTitle").get_selectedIndex(), 1);
}

TEST_F(ActivityTest, EveryEventButtonHasAnEffect)
{
	open(LAST);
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

TEST_F(ActivityTest, RepliesUpdateAllMatchingRecords)
{
	const auto act = [](int suite, int event, int kind) {
		return DATA_ACT_INFO{.act_suite_id = suite,
							 .act_ins_id = int16_t(event),
							 .act_temp_id = int16_t(kind),
							 .exist_untakereward = 1,
							 .value = {0, 60, 60},
							 .act_reward_infos = {{.level = 5, .reward_state = 1}, {.level = 5, .reward_state = 1}}};
	};
	hear(ActivityList{{act(1, 1, 16), act(1, 1, 18), act(1, 2, 16), act(1, 1, 16)}});
	const auto &all = the<ActivityController>().getActivities();
	hear(SCMD13404{.act_suite_id = 1, .act_ins_id = 1, .act_temp_id = 16});
	hear(SCMD13401{.act_suite_id = 1, .act_ins_id = 1, .act_temp_id = 16, .level = 5});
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

TEST(ActivitySuiteTest, IsOpenOnlyDuringItsHoursOnEachDay)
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

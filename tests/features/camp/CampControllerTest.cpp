/*
 * Checks the camp's rules on their own first, and then the controller together with a test server.
 * The fixture logs a player in, hands out gold and coins and loads the camp. The tests then send
 * requests through the controller, let time pass until the reply has arrived, and compare the
 * client's view with the server's barracks. Several tests edit the barracks directly to skip
 * waiting times; the client learns of such a change only through a later message or query.
 */
#include "features/camp/CampController.h"
#include "AlertHand.h"
#include "GameTest.h"
#include "core/Enums.h"
#include "core/Random.h"
#include "features/camp/CampEvents.h"
#include "features/camp/CampRules.h"
#include "features/role/RoleController.h"
#include "gameserver/Barracks.h"
#include "gameserver/Progress.h"
#include "net/GameSocket.h"
#include "ui/Functions.h"

using enum FacilityType::Value;
using enum FacilityState::Value;
using enum VisitorType::Value;

TEST(CampRules, QualityTextNamesOneColourPerListEntry)
{
	// The contents of the entries don't matter, only how many there are: three entries name three
	// colours, one entry with a 4 still gives the first colour, and six entries stop at the five
	// known colours.
	EXPECT_EQ(format_visitor_quality({{2, 9}, {3, 9}, {4, 9}}), "白-绿-蓝");
	EXPECT_EQ(format_visitor_quality({{4, 1}}), "白");
	EXPECT_EQ(format_visitor_quality({}), "");
	EXPECT_EQ(format_visitor_quality({{}, {}, {}, {}, {}, {}}), "白-绿-蓝-紫-橙");
}

TEST(CampRules, PlayerCanBuyOnlyAsManyVisitorsAsThereIsRoomFor)
{
	EXPECT_EQ(countBuyableVisitors(8, 8), 0);
	EXPECT_EQ(countBuyableVisitors(8, 7), 1);
	EXPECT_EQ(countBuyableVisitors(10, 0), 6);
	EXPECT_EQ(countBuyableVisitors(4, 9), 0);
}

TEST(CampRules, VisitorsShareASpotOnlyWhenNoneIsFree)
{
	RandomSource random;
	VisitorSpots spots(4);
	std::set<int> rows;
	std::set<std::pair<int, int>> takenSpots;
	for(int i = 0; i < 12; i++) {
		const auto spot = spots.takeRandomSpot(random);
		if(i < 4)
			rows.insert(spot.row);
		takenSpots.insert({spot.row, spot.column});
	}

	EXPECT_EQ(rows.size(), 4u) << "the first four visitors stand in different rows";
	EXPECT_EQ(takenSpots.size(), 12u);
	// All twelve spots are taken by now, so the thirteenth visitor has to get one that is already
	// in the set.
	const auto sharedSpot = spots.takeRandomSpot(random);
	EXPECT_TRUE(takenSpots.contains({sharedSpot.row, sharedSpot.column}));

	spots.freeSpot({2, 3});
	EXPECT_EQ(spots.takeRandomSpot(random), (VisitorSpots::Spot{2, 3}));
	// Nothing is asserted for a default-constructed object: taking a spot and giving it back just
	// have to get through without a crash.
	VisitorSpots noSpots;
	noSpots.freeSpot(noSpots.takeRandomSpot(random));
}

namespace {
class CampTest : public GameTest {
protected:
	// The order matters: player() needs someone online, so enterGame() comes first, and the last
	// tick lets the reply to the query arrive before a test body reads the controller.
	CampTest()
	{
		enterGame();
		giveRewards(player(), {{RewardType::eGold, 500}, {RewardType::eCoin, 500000}});
		camp().query_camp_info();
		tick(0.2);
	}
	Player &player() { return *server().onlinePlayers()[0]; }
	Barracks &barracks() { return barracksOf(player()); }
	CampController &camp() { return the<CampController>(); }
	// Returns the last key of the visitors, which is the new visitor's id as long as ids grow. The
	// member hides the global function of the same name, hence the :: in the call.
	int addVisitor(VisitorType::Value type, int color = 0)
	{
		::addVisitor(player(), type, color);
		tick(0.1);
		return barracks().visitors.rbegin()->first;
	}
	// Sends a request by `call` and waits for the reply.
	template <class Call> void callAndWait(Call call)
	{
		call();
		tick(0.2);
	}
	// Reads the client's copy of the coins, so a test has to let time pass after a request before
	// it compares them.
	int coins() const { return the<RoleController>().get_coin(); }
};
}

TEST_F(CampTest, FieldPaysCoinsWhenCleanedAfterWork)
{
	barracks().visitors.clear();
	const int firstRecruit = addVisitor(VISITOR_TYPE_RECRUIT, 1);
	const int secondRecruit = addVisitor(VISITOR_TYPE_RECRUIT);

	callAndWait([&] { camp().assign_visitor(firstRecruit); });
	EXPECT_EQ(camp().get_camp_exp(), 1);

	callAndWait([&] { camp().assign_visitor(secondRecruit); });
	EXPECT_EQ(camp().get_camp_exp(), 1) << "the second recruit finds no free field";

	// The recruit is still at work, so this attempt must not end the job: the field still has to
	// reach the state that asks for cleaning below.
	callAndWait([&] { camp().clean_camp_facility(FACILITY_TYPE_FIELD, 1); });
	const int coinsBefore = coins();
	// An end time of 0 lies in the past, so the server finishes the work on the next tick and the
	// client hears of it.
	barracks().facilities[0].workEnd = 0;
	tick(0.2);
	EXPECT_EQ(camp().findFacility(FACILITY_TYPE_FIELD, 1)->state, CAMP_FACILITY_STATE_CLEAN_REQUIRED);

	callAndWait([&] { camp().clean_camp_facility(FACILITY_TYPE_FIELD, 1); });
	EXPECT_EQ(camp().findFacility(FACILITY_TYPE_FIELD, 1)->state, CAMP_FACILITY_STATE_NORMAL);
	EXPECT_EQ(coins(), coinsBefore + 1600);
}

TEST_F(CampTest, EnoughVisitorsRaiseTheCampLevel)
{
	std::vector<std::pair<int, int>> openableFacilities; // type and id
	// The callback writes to the vector above. The subscription is declared after it and is
	// therefore destroyed first.
	const auto subscription =
		the<Event>().Register(ON_CAMP_FACILITY_INFO_UPDATE, [&](const DATA_CAMP_FACILITY &facility, bool canOpen) {
			if(canOpen)
				openableFacilities.push_back({facility.type, facility.id});
		});
	// Level 1 takes 60 points: the vagrant adds one to 59, which gives level 2 and leaves 0. The
	// query is needed because the client doesn't notice the edit on the server.
	barracks().exp = 59;
	callAndWait([&] { camp().query_camp_info(); });
	callAndWait([&] { camp().assign_visitor(addVisitor(VISITOR_TYPE_VAGRANT)); });
	EXPECT_EQ(camp().get_camp_lv(), 2);
	EXPECT_EQ(camp().get_camp_exp(), 0);
	EXPECT_EQ(openableFacilities, (std::vector<std::pair<int, int>>{{FACILITY_TYPE_STABLE, 2}}));

	const int goldBefore = the<RoleController>().get_gold();
	callAndWait([&] { camp().activate_facility(FACILITY_TYPE_STABLE, 2); });
	EXPECT_EQ(the<RoleController>().get_gold(), goldBefore - 10);
	EXPECT_EQ(camp().findFacility(FACILITY_TYPE_STABLE, 2)->state, CAMP_FACILITY_STATE_NORMAL);
}

TEST_F(CampTest, RewardsAreListedWithoutASeparator)
{
	const RewardItem coins(RewardType::eCoin, 300), lore(RewardType::eExperience, 20);
	// The expected text is put together from two single lists, so the test doesn't depend on how a
	// reward is worded.
	EXPECT_EQ(formatRewardList({coins, lore}, " × "),
			  formatRewardList({coins}, " × ") + formatRewardList({lore}, " × "));
}

TEST_F(CampTest, MerchantRepaysAnInvestmentInPartsAndThenLeaves)
{
	constexpr int HALF_AN_HOUR = 1800;
	const int merchant = addVisitor(VISITOR_TYPE_MERCHANT);
	const int coinsBefore = coins();
	callAndWait([&] { camp().invest(merchant); });
	EXPECT_EQ(coins(), coinsBefore - 2000);

	callAndWait([&] { camp().get_investment_income(merchant); });
	EXPECT_EQ(coins(), coinsBefore - 2000) << "the merchant has no income to pay yet";

	// Moving the start back replaces the waiting. Each half hour repays 800 of the 2000 coins: two
	// give 1600, and the third brings the sum to 2400 and ends the investment.
	barracks().visitors[merchant].investedAt -= 2 * HALF_AN_HOUR;
	callAndWait([&] { camp().get_investment_income(merchant); });
	EXPECT_EQ(coins(), coinsBefore - 2000 + 1600);

	barracks().visitors[merchant].investedAt -= HALF_AN_HOUR;
	callAndWait([&] { camp().get_investment_income(merchant); });
	EXPECT_EQ(coins(), coinsBefore - 2000 + 2400);
	EXPECT_FALSE(barracks().visitors.contains(merchant));
}

TEST_F(CampTest, ManagerServesAllVisitorsAndKeepsTheIncome)
{
	addVisitor(VISITOR_TYPE_OFFICE);
	const int goldBefore = the<RoleController>().get_gold();
	const int coinsBefore = coins();

	callAndWait([&] { camp().employ_manager(); });
	EXPECT_TRUE(camp().is_auto());
	EXPECT_EQ(the<RoleController>().get_gold(), goldBefore - 30);
	EXPECT_TRUE(barracks().visitors.empty());
	EXPECT_EQ(camp().get_camp_visitor_num(), 0) << "no visitor waits for the player";
	// The income stays with the manager at first. It reaches the player in one step of 600 + 900
	// coins when the rewards are taken.
	EXPECT_EQ(coins(), coinsBefore);

	callAndWait([&] { camp().query_manager_info(); });
	EXPECT_TRUE(camp().hasManager());
	EXPECT_EQ(camp().get_management_info().size(), 2u) << "the visitors in the field and the stable are still working";
	EXPECT_TRUE(the<Functions>().isIconMarked(FunctionIDS::Camp));

	callAndWait([&] { camp().take_management_rewards(); });
	EXPECT_EQ(coins(), coinsBefore + 600 + 900);
	EXPECT_FALSE(camp().has_management_rewards());
}

TEST_F(CampTest, ManagerWorksWhileTheGameIsClosed)
{
	callAndWait([&] { camp().employ_manager(); });
	player().line->disconnect();
	// The restarted server is a new object, so the result is read from it and not through
	// barracks(), which still looks at the old one.
	const auto newServer = restartServer(server());
	the<WallClock>().advance(8 * 3600);
	the<GameSocket>().connect();
	tick(2);
	EXPECT_GT(barracksOf(*newServer->onlinePlayers().at(0)).managerEarnings.size(), 10u);
}

TEST_F(CampTest, VisitorsOfTheEveningDoNotCountForTheNextDay)
{
	constexpr int VISITORS_BEFORE_MIDNIGHT = 12;
	advanceToTuesdayEvening();
	callAndWait([&] { camp().employ_manager(); });
	player().line->disconnect();
	tick(0.2);
	the<WallClock>().advance(2.5 * 3600); // half an hour after midnight
	the<GameSocket>().connect();
	tick(2);
	// The same number limits both values: more than 12 points show that visitors came in the
	// evening too, and fewer than 12 on the day's counter show that it started again at midnight.
	EXPECT_GT(barracks().exp, VISITORS_BEFORE_MIDNIGHT);
	EXPECT_LT(barracks().seenOffOnDay, VISITORS_BEFORE_MIDNIGHT);
}

TEST_F(CampTest, RefusedOrUnknownMessagesChangeNothing)
{
	const auto visitorsBefore = camp().get_visitors().size();
	server().answer<RequestBarracksState>([](Player &, const RequestBarracksState &) { return BarracksState{1}; });
	callAndWait([&] { camp().query_camp_info(); });
	EXPECT_EQ(camp().get_visitors().size(), visitorsBefore);

	player().push(BarracksWorkFinished{FACILITY_TYPE_GRANARY, 1});
	tick(0.1);
	EXPECT_TRUE(errors.empty());

	// An unknown facility number is reported as one error, whereas the granary above is passed
	// over silently.
	player().push(BarracksWorkFinished{FACILITY_TYPE_FIELD, 9});
	tick(0.1);
	EXPECT_EQ(errors.size(), 1u);

	errors.clear();
	server().answer<ClaimBarracksManagerRewards>([](Player &, const ClaimBarracksManagerRewards &) {
		return BarracksManagerRewardsClaimed{0, 5};
	});
	// The report offers 5 coins, but the prepared reply to the claim lists no rewards, so the
	// client must not drop them.
	player().push(BarracksManagerReport{1, 5, {{1, VISITOR_TYPE_VAGRANT, 0, {{RewardType::eCoin, 5}}}}});
	callAndWait([&] { camp().take_management_rewards(); });
	EXPECT_TRUE(camp().has_management_rewards()) << "rewards that the reply doesn't contain stay available";
}

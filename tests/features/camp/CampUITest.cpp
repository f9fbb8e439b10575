/*
 * Plays the camp through its screen: the tests tap visitors, fields and buttons, drag the map, and
 * compare labels, the controller and the requests that the server has counted. The fixture starts
 * with an empty yard and an open CampUI. Since the yard is wider than the view, a visitor is
 * scrolled into sight before being tapped. Counting requests on the server shows whether a second
 * tap was really ignored, which the screen alone wouldn't reveal.
 */
#include "features/camp/CampUI.h"
#include "AlertHand.h"
#include "engine/Controls.h"
#include "engine/ScrollView.h"
#include "features/GrownTest.h"
#include "features/camp/CampController.h"
#include "features/camp/CampInvestUI.h"
#include "features/camp/CampManagerUI.h"
#include "features/role/RoleController.h"
#include "gameserver/Barracks.h"

using enum FacilityType::Value;
using enum FacilityState::Value;
using enum VisitorType::Value;

namespace {
class CampUITest : public Grown<GameTest> {
protected:
	// The visitors are removed before the screen opens, so the counters start at zero. A
	// constructor can't use ASSERT_TRUE, because that macro returns from the function, so a failed
	// wait is only recorded here.
	CampUITest() : Grown(45)
	{
		barracks().visitors.clear();
		CampUI::showDlg();
		EXPECT_TRUE(wait([] { return CampUI::getBuiltInstance(); }));
		tick(1);
	}

	Barracks &barracks() { return barracksOf(player()); }
	CampController &camp() { return the<CampController>(); }
	int gold() const { return the<RoleController>().get_gold(); }
	int coins() const { return the<RoleController>().get_coin(); }
	// The cast is unchecked and the node is dereferenced at once, so this works only while the
	// yard is visible.
	ScrollView &map() { return static_cast<ScrollView &>(*findVisibleNode("layerMovable")); }

	int addVisitor(VisitorType::Value type, int color = 0)
	{
		::addVisitor(player(), type, color);
		tick(4); // the visitor walks in
		return barracks().visitors.rbegin()->first;
	}
	const Node *findVisitorNode(int visitorId) { return findVisibleNode("visitor" + std::to_string(visitorId)); }
	// Moves the map so that the figure's parent stands at x = 300: a position of 700 gives the
	// offset -400. A position of 200 would give +100 and is limited to 0, the left end. The
	// returned point is computed after the scrolling and is out of date once the map moves again.
	Vec2 scrollToVisitor(int visitorId)
	{
		const Node &figure = *findVisitorNode(visitorId);
		map().setOffset({std::min(0.f, 300 - figure.parent()->position().x), 0});
		return figure.localToWorld(figure.bounds().middle());
	}
	void tapVisitor(int visitorId)
	{
		tap(scrollToVisitor(visitorId));
		tick(0.3);
	}
	// Each phase of the touch gets its own frame, and the whole distance is covered in a single
	// move.
	void drag(Vec2 from, Vec2 offset)
	{
		auto &input = the<Input>();
		input.touchBegan(1, from);
		tick();
		input.touchMoved(1, from + offset);
		tick();
		input.touchEnded(1, from + offset);
		tick();
	}
};
}

TEST_F(CampUITest, PlayerEarnsCoinsBySendingARecruitToAField)
{
	const int recruit = addVisitor(VISITOR_TYPE_RECRUIT, 1);
	EXPECT_EQ(readLabel("ttfVisitorCount"), "1/4");

	tapVisitor(recruit);
	EXPECT_EQ(readLabel("ttfVisitorCount"), "0/4");
	EXPECT_EQ(readLabel("ttfCampExp"), "1/60");

	tick(5);
	EXPECT_EQ(camp().findFacility(FACILITY_TYPE_FIELD, 1)->state, CAMP_FACILITY_STATE_CD);

	barracks().facilities[0].workEnd = 0;
	tick(0.3);
	// Sending the recruit may have scrolled the yard, so it goes back to the left end before the
	// field's button is tapped.
	map().setOffset({});
	const int coinsBefore = coins();
	tap("btnField1");
	tap("btnField1"); // ignored, as the field is being swept
	tick(3);
	EXPECT_EQ(server().countReceived<CleanBarracksFacility>(), 1);
	EXPECT_EQ(coins(), coinsBefore + 1600);
	EXPECT_EQ(camp().findFacility(FACILITY_TYPE_FIELD, 1)->state, CAMP_FACILITY_STATE_NORMAL);
}

TEST_F(CampUITest, OnlyTheFirstLockedFieldCanBeOpenedForGold)
{
	barracks().level = 10;
	// These fields carry no state of their own and count as locked. The client sees them only
	// after the query below.
	for(uint8_t id : {2, 3})
		barracks().facilities.push_back({{id, FACILITY_TYPE_FIELD}});
	camp().query_camp_info();
	tick(0.3);
	tap("btnField3");
	EXPECT_FALSE(currentAlert());

	const int goldBefore = gold();
	tap("btnField2");
	tapAlertButton("btnOk");
	tick(3);
	EXPECT_EQ(gold(), goldBefore - 10);
	EXPECT_EQ(camp().findFacility(FACILITY_TYPE_FIELD, 2)->state, CAMP_FACILITY_STATE_NORMAL);

	tap("btnField3");
	EXPECT_TRUE(currentAlert()) << "the third field is now the first locked one";
}

TEST_F(CampUITest, DraggingTheMapTapsNoVisitor)
{
	const Vec2 visitorPosition = scrollToVisitor(addVisitor(VISITOR_TYPE_VAGRANT));
	const float offsetBefore = map().offset().x;
	// The map needs room in the direction of the drag: if it has been scrolled by more than 20, it
	// is pulled back to the right, otherwise to the left. A move of 11 is already a drag.
	drag(visitorPosition, {offsetBefore < -20 ? 11.f : -11.f, 0});
	EXPECT_EQ(server().countReceived<AssignBarracksVisitor>(), 0);
	EXPECT_NE(map().offset().x, offsetBefore);

	// Both drags go far beyond the ends, and the map has to stop at 0 and at its minimum. The
	// vertical part of the first one must have no effect.
	drag({500, 300}, {5000, 300});
	EXPECT_EQ(map().offset(), Vec2());

	drag({500, 300}, {-5000, 0});
	tick(1);
	EXPECT_EQ(map().offset(), map().minOffset());

	// This move is about 14 long, more than the 11 above, and still counts as a tap. The limit
	// therefore can't be the straight distance.
	drag(scrollToVisitor(barracks().visitors.begin()->first), {10, 10});
	tick(0.3);
	EXPECT_EQ(server().countReceived<AssignBarracksVisitor>(), 1) << "a touch that moves only a little is still a tap";
}

TEST_F(CampUITest, DoubleTapAssignsAVisitorOnlyOnce)
{
	const int first = addVisitor(VISITOR_TYPE_VAGRANT), second = addVisitor(VISITOR_TYPE_VAGRANT);
	// The calls go to the controller directly and in the same frame, so the second one for the
	// first visitor comes before any reply.
	for(int id : {first, first, second})
		camp().assign_visitor(id);
	tick(0.3);
	EXPECT_EQ(server().countReceived<AssignBarracksVisitor>(), 2);
	EXPECT_TRUE(barracks().visitors.empty());
}

TEST_F(CampUITest, GoldBuysVisitorsAndAManager)
{
	const int goldBefore = gold();
	tap("btnRefresh");
	// The yard is empty and has four places, so four visitors are offered.
	EXPECT_NE(alertText().find("4位"), std::string::npos) << alertText();

	tapAlertButton("btnOk");
	tick(0.5);
	EXPECT_EQ(gold(), goldBefore - 10);
	EXPECT_EQ(readLabel("ttfVisitorCount"), "4/4");

	tap("btnRefresh");
	EXPECT_FALSE(currentAlert()) << "no more visitors are for sale if the yard is full";

	CampManagerUI::showDlg();
	tick(1);
	tap("btnEmploy");
	tick(1);
	// The 40 consists of 10 for the visitors and 30 for the manager.
	EXPECT_EQ(gold(), goldBefore - 40);
	EXPECT_FALSE(CampManagerUI::getInstance());
	EXPECT_TRUE(camp().is_auto());

	CampManagerUI::showDlg();
	tick(1);
	EXPECT_TRUE(findVisibleNode("nodeManagerDetail"));
}

TEST_F(CampUITest, MerchantLeavesIfThePlayerDoesNotInvest)
{
	const int first = addVisitor(VISITOR_TYPE_MERCHANT);
	tapVisitor(first);
	tick(1);
	tap("menuInvest");
	tick(1);
	tapVisitor(first);
	tick(1);
	EXPECT_TRUE(findVisibleNode("menuGetInvestment"));

	tap("btnClose");
	tick(1);
	EXPECT_TRUE(findVisitorNode(first)) << "the merchant stays until the investment is paid back";

	const int second = addVisitor(VISITOR_TYPE_MERCHANT);
	tapVisitor(second);
	tick(1);
	// Declining sends the merchant away, unlike closing the window of a running investment as
	// above.
	tap("btnNextTime");
	tick(1);
	EXPECT_FALSE(camp().get_visitor_by_id(second));
}

TEST_F(CampUITest, MerchantOfferOpensOnlyOnce)
{
	const int merchant = addVisitor(VISITOR_TYPE_MERCHANT);
	// A slow connection leaves time for a second tap before the offer opens.
	setLatency(0.4);
	tapVisitor(merchant);
	tick(0.3);
	tapVisitor(merchant);
	ASSERT_TRUE(wait([] { return CampInvestUI::getBuiltInstance(); }));
	tick(0.4);
	tap("menuInvest");
	tick(2);
	// If the second tap had opened another offer, it would still be there after the investment
	// closed the first.
	EXPECT_FALSE(CampInvestUI::getBuiltInstance());
}

TEST_F(CampUITest, SoldierLeavesAfterOneBet)
{
	int wins = 0;
	for(const uint32_t luck : {1, 2, 3, 4}) {
		const int soldier = addVisitor(VISITOR_TYPE_SOLDIER, 1);
		tapVisitor(soldier);
		tick(1);
		EXPECT_EQ(readLabel("ttfCurWinCoin"), "1");

		tap("btnCloseGamble");
		tick(1);
		ASSERT_TRUE(findVisitorNode(soldier)) << "the soldier stays if the player hasn't bet";

		tapVisitor(soldier);
		tick(1);
		const int coinsBefore = coins();
		const int betsBefore = server().countReceived<PlayBarracksDice>();
		// The seed is set right before the bet, so each of the four rounds has a fixed outcome.
		barracks().random.seed(luck);
		tap("btnSmall");
		tick(0.3);
		tap("btnBig");
		tick(8);
		EXPECT_EQ(server().countReceived<PlayBarracksDice>(), betsBefore + 1);

		const bool hasWon = coins() > coinsBefore;
		if(hasWon)
			wins++;
		// A win pays 10000 coins and turns the 1 in the label into 2. A defeat turns it into 0 but
		// costs no coins, so the player's own money is never at stake.
		EXPECT_EQ(coins(), coinsBefore + (hasWon ? 10000 : 0));
		EXPECT_EQ(readLabel("ttfCurWinCoin"), hasWon ? "2" : "0");

		tap("btnEnd");
		tick(1);
		EXPECT_FALSE(camp().get_visitor_by_id(soldier));
	}
	// The four seeds have to produce both outcomes, otherwise one of the two cases above would go
	// unchecked.
	EXPECT_TRUE(wins > 0 && wins < 4) << wins;
}

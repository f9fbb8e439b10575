/*
 * Checks the wishing pool, where lamps pay for wishes and for a new set of prizes. WishLight,
 * which hops from place to place until it stops on the prize, is tested alone; the other tests use
 * the screen, the server's counts of received messages and the player's bag and gold. A single
 * wish locks the screen while the light runs, whereas all wishes together finish without that run.
 * The number of lamps and of prizes left is followed through each test, so inserting a step
 * changes the later numbers.
 */
#include "engine/Controls.h"
#include "features/GrownTest.h"
#include "features/revels/RevelsController.h"
#include "features/revels/WishLight.h"
#include "features/revels/WishingPoolUI.h"
#include "gameserver/Activities.h"
#include "net/GameSocket.h"
#include "ui/ScreenLock.h"

namespace {
constexpr int LAMP = 91250001, PRICE = 20;

class WishingPoolTest : public Grown<GameTest> {
protected:
	WishingPoolTest() { the<ActivityCalendar>().allOpen = true; }
	// Adds to the lamps that the player already has, so a second call without a number reopens the
	// screen with what is left.
	void openPool(int lampCount = 0)
	{
		putIntoBag(player(), LAMP, lampCount);
		tick(0.2);
		the<Screens>().show("WishingPoolUI");
		ASSERT_TRUE(wait([] { return WishingPoolUI::getBuiltInstance(); }));
		tick(0.5);
	}
	// Suits taps that are settled by one reply. A single wish takes over three seconds, so its
	// light is still running when this returns.
	void tapAndWait(const char *button)
	{
		tap(button);
		tick(0.3);
	}
	const WishingPoolState &pool() { return the<RevelsController>().getWishingPool(); }
	bool isScreenLocked() { return the<ScreenLock>().isLocked(); }
};
}

TEST(WishLightTest, LightStopsOnItsTargetAfterAtLeastThreeSeconds)
{
	for(const double secondsPerFrame : {0.01, 1 / 60.0, 1 / 30.0, 0.1})
		for(int target = 1; target <= WishLight::PLACES; target++) {
			WishLight light(target);
			int ticks = 0, timesOnTarget = 0;
			// The value only serves to enter the loop. The limit of 1000 ticks ends it if the
			// light never stops; at 0.01 seconds per frame the allowed 7 seconds are 700 ticks.
			auto step = WishLight::rests;
			while(step != WishLight::stays && ticks < 1000) {
				step = light.tick(secondsPerFrame);
				ticks++;
				if(step == WishLight::hops && light.getCurrentPlace() == target)
					timesOnTarget++;
			}
			EXPECT_EQ(light.getCurrentPlace(), target) << secondsPerFrame;
			EXPECT_GT(ticks * secondsPerFrame, 3);
			EXPECT_LT(ticks * secondsPerFrame, 7);
			EXPECT_GT(timesOnTarget, 1) << "the light passes its target before it stops there";
		}
}

TEST_F(WishingPoolTest, PlayerWinsThePrizeWhereTheLightStops)
{
	openPool(10);
	EXPECT_EQ(readLabel("labelMakeWishesConsume"), "8");
	tap("btnMakeAWish");
	EXPECT_TRUE(isScreenLocked()) << "the screen is locked in the same frame";

	tick(2);
	EXPECT_EQ(readLabel("labelToolsNum"), "10") << "the lamp is only subtracted once the light stops";

	ASSERT_TRUE(wait([&] { return !isScreenLocked(); }));
	EXPECT_EQ(readLabel("labelToolsNum"), "9");
	EXPECT_EQ(readLabel("labelMakeWishesConsume"), "7");
	const auto &wishes = pool().cur_wishing;
	// State 1 marks the prize that was won. Its index starts at 0 and the child numbers at 1, so
	// index 2 belongs to child 3. The last child of nodeWishPoor must lie exactly there.
	const int wonIndex = std::ranges::find(wishes, 1, &DATA_WISHING_INFO::state) - wishes.begin();
	EXPECT_EQ(findVisibleNode("nodeWishPoor")->children().back()->position(),
			  findVisibleNode("nodeWishPoor")->findChild(wonIndex + 1)->position());

	tapAndWait("btnMakeWishes"); // the seven that are left
	EXPECT_FALSE(isScreenLocked());
	EXPECT_EQ(readLabel("labelMakeWishesConsume"), "0");
	EXPECT_EQ(readLabel("labelToolsNum"), "2");
	// The seven wishes made together form one record, next to the one of the single wish.
	EXPECT_EQ(pool().wishing_record.size(), 2u);

	tapAndWait("btnMakeAWish"); // the pool is empty
	EXPECT_FALSE(isScreenLocked());

	// The new set of prizes costs two lamps, which are the last ones.
	tapAndWait("btnRefresh");
	EXPECT_EQ(readLabel("labelMakeWishesConsume"), "8");
	EXPECT_EQ(readLabel("labelRefreshRemainTimes"), "2");
	EXPECT_EQ(readLabel("labelToolsNum"), "0");
}

TEST_F(WishingPoolTest, EmptyPoolIsFullAgainWhenTheEventReturns)
{
	constexpr double SPRING = 1801915200, AUTUMN = 1821096000; // 2027-02-06 and 2027-09-16, at noon
	// The dates only decide which event is open once allOpen is off.
	the<ActivityCalendar>().allOpen = false;
	the<WallClock>().setTime(SPRING);
	openPool(10);
	tapAndWait("btnMakeWishes");
	EXPECT_EQ(readLabel("labelMakeWishesConsume"), "0");

	WishingPoolUI::closeDlg();
	tick(1);
	the<WallClock>().setTime(AUTUMN);
	// No lamps are added and nothing is refreshed, so the eight prizes can only come from the new
	// event.
	openPool();
	EXPECT_EQ(readLabel("labelMakeWishesConsume"), "8");
}

TEST_F(WishingPoolTest, WishBeforeThePoolIsShownWinsATreasure)
{
	putIntoBag(player(), LAMP, 1);
	// Sent without opening the screen, so the server gets a wish from a player who has not yet
	// asked for the pool. The spent lamp shows that it was accepted.
	the<GameSocket>().send(MakeWish{.type = 1});
	tick(0.3);
	EXPECT_EQ(player().data<Bag>().count(LAMP), 0);
}

TEST_F(WishingPoolTest, SecondTapOnASlowConnectionIsIgnored)
{
	openPool(20);
	setLatency(0.4);
	tap("btnRefresh");
	ASSERT_TRUE(wait([&] { return !isScreenLocked(); }));
	// The lock isn't what stops this tap, as the screen is already unlocked; still, no second
	// request may reach the server.
	tap("btnRefresh");
	tick(1);
	EXPECT_EQ(server().countReceived<ChangeWishes>(), 1);

	tap("btnRefresh");
	tick(1);
	EXPECT_EQ(server().countReceived<ChangeWishes>(), 2);

	tap("btnMakeWishes");
	ASSERT_TRUE(wait([&] { return !isScreenLocked(); }));
	tap("btnMakeWishes");
	tick(1);
	EXPECT_EQ(server().countReceived<MakeWish>(), 1) << "no wish is sent when the pool is empty";
}

TEST_F(WishingPoolTest, LampsCanBeBoughtByHandOrAutomatically)
{
	// Pays for three lamps and leaves 5 of the 65 gold. Setting the field doesn't tell the client,
	// so the amount is sent as well.
	player().role.ga.gold = PRICE * 3 + 5;
	sendCurrencyAmount(player(), RewardType::eGold);
	openPool();
	tapAndWait("btnMakeWishes");
	EXPECT_EQ(readLabel("labelMakeWishesConsume"), "8") << "a wish without a lamp is refused";

	tapAndWait("btnShowBuyTools");
	tapAndWait("btnMakeAWish"); // this button lies behind the panel
	// The one request is the refused wish from before the panel opened; the tap behind the panel
	// adds none.
	EXPECT_EQ(server().countReceived<MakeWish>(), 1);

	// One lamp is the smallest number that can be selected.
	tapAndWait("btnSub");
	EXPECT_EQ(readLabel("labelBuyToolsNum"), "1");

	// Four taps would lead to five lamps, but a fourth already costs 80 and the player has 65
	// gold.
	for(int more = 0; more < 4; more++)
		tapAndWait("btnAdd");
	EXPECT_EQ(readLabel("labelBuyToolsNum"), "3") << "the player can't select more lamps than the gold pays for";
	EXPECT_EQ(readLabel("labelTotalPrice"), std::to_string(3 * PRICE));

	tapAndWait("btnSub");
	// Buys two lamps for 40, which leaves 25 gold.
	tapAndWait("btnAddTools");
	EXPECT_FALSE(findVisibleNode("nodeBuy"));
	EXPECT_EQ(readLabel("labelToolsNum"), "2");

	WishingPoolUI::closeDlg();
	tick(1);
	openPool();
	tapAndWait("sprAutoBuyState");
	EXPECT_EQ(readLabel("labelAutoBuy"), "自动买灯，" + std::to_string(PRICE) + "元宝");

	WishingPoolUI::closeDlg();
	tick(1);
	openPool();
	tapAndWait("btnRefresh");
	EXPECT_EQ(server().lastReceived<ChangeWishes>()->auto_buy, 1) << "the choice to buy lamps automatically is kept";

	// The refresh has used up both lamps, so this wish buys one for 20 of the 25 gold.
	tapAndWait("btnMakeAWish");
	EXPECT_EQ(player().role.ga.gold, 5);
}

TEST_F(WishingPoolTest, ScreenUnlocksAfterALostLateOrAbortedWish)
{
	openPool(5);
	server().ignoreMessage<MakeWish>();
	tap("btnMakeAWish");
	tick(9);
	EXPECT_TRUE(isScreenLocked());

	tick(1.2);
	EXPECT_FALSE(isScreenLocked()) << "the screen unlocks after a lost reply";

	// The prize is taken from the current wishes, so that the light has a place in the pool to run
	// to.
	const WishMade lateReply{.type = 1, .tools_num = 4, .get_goods_index = {pool().cur_wishing.at(6).goods_index}};
	the<GameSocket>().dispatchMessage(lateReply);
	tick(1);
	EXPECT_TRUE(isScreenLocked()) << "the light also runs after a late reply";

	the<GameSocket>().dispatchMessage(WishMade{.type = 2}); // answer to another wish made meanwhile
	tick(1);
	EXPECT_FALSE(isScreenLocked()) << "the reply to another wish stops the light";

	the<GameSocket>().dispatchMessage(lateReply);
	tick(1);
	WishingPoolUI::closeDlg(); // as when the scene changes
	tick(0.1);
	EXPECT_FALSE(isScreenLocked());

	// With the dialog closed, a reply must not start the light or lock the screen again.
	the<GameSocket>().dispatchMessage(lateReply);
	tick(5);
	EXPECT_FALSE(isScreenLocked());
}

#include "WindowPictureTest.h"
#include "features/GrownTest.h"
#include "gameserver/Activities.h"
#include "gameserver/Bag.h"
#include "ui/Screen.h"

namespace {
class RevelsPictureTest : public Grown<WindowPictureTest> {
protected:
	RevelsPictureTest() : Grown(32, 5000000)
	{
		the<ActivityCalendar>().allOpen = true;
		tick(0.2);
	}
	void open(const std::string &screen, const ScreenArg &arg = {})
	{
		the<Screens>().show(screen, arg);
		ASSERT_TRUE(
			wait([&] { return the<Screens>().findScreen(screen) && the<Screens>().findScreen(screen)->isBuilt(); }));
		tick(1.5);
	}
	void close(const std::string &screen)
	{
		the<Screens>().findScreen(screen)->hideDlg();
		tick(1);
	}
};
INSTANTIATE_TEST_SUITE_P(Windows, RevelsPictureTest, testing::ValuesIn(windows({{1024, 768}, {1422, 640}})));
}

TEST_P(RevelsPictureTest, PrizeWheelAndMultiplierWheel)
{
	open("DrawRouletteUI");
	picture("roulette");
	tap("btnDrawRoulette");
	tick(1.2);
	picture("roulette_turns");
	tick(5);
	picture("roulette_won");
	close("DrawRouletteUI");
	open("DrawRouletteUI", {.number = 47});
	picture("roulette_multiplier");
}

TEST_P(RevelsPictureTest, RockPaperScissors)
{
	open("FingerGuessUI");
	picture("fingers_matching");
	ASSERT_TRUE(wait([&] { return seen("nodeMenu"); }));
	tick(0.5);
	picture("fingers");
	for(int half = 0; half < 160 && !seen("nodeResult"); half++) {
		if(seen("nodeMenu"))
			tap(*seen("nodeMenu")->findChild(4));
		tick(0.5);
		if(half < 8)
			picture("fingers_" + std::to_string(half));
	}
	tick(0.5);
	picture("fingers_over");
}

TEST_P(RevelsPictureTest, HalberdShooting)
{
	open("ShootHalberdUI");
	for(int shot = 1; shot <= 7; shot++) {
		tap(*seen("nodeHalberd")->parent()->findChild(shot % 3 + 1));
		tick(0.3);
		if(shot == 1)
			picture("halberd_drawn");
		tick(0.2);
		if(shot == 1)
			picture("halberd_flies");
		tick(1.6);
		if(shot < 4)
			picture("halberd_" + std::to_string(shot));
		tick(2);
	}
	picture("halberd");
}

TEST_P(RevelsPictureTest, WishingPool)
{
	constexpr int LAMP = 91250001;
	putIntoBag(player(), LAMP, 12);
	tick(0.2);
	open("WishingPoolUI");
	picture("pool");
	tap("btnMakeAWish");
	tick(0.8);
	picture("pool_light");
	tick(7);
	picture("pool_won");
	tap("btnShowBuyTools");
	tick(0.3);
	for(int more = 0; more < 3; more++)
		tap("btnAdd");
	tick(0.5);
	picture("pool_lamps");
	tap("btnCloseBuyTools");
	tap("btnMakeWishes");
	tick(0.6);
	picture("pool_all");
	tap("btnShowRules");
	tick(0.3);
	picture("pool_rules");
}

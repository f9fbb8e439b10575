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
	void openEvent(const std::string &screen, const ScreenArg &arg = {})
	{
		the<Screens>().show(screen, arg);
		ASSERT_TRUE(
			wait([&] { return the<Screens>().findScreen(screen) && the<Screens>().findScreen(screen)->isBuilt(); }));
		tick(1.5);
	}
	void closeScreen(const std::string &screen)
	{
		the<Screens>().findScreen(screen)->hideDlg();
		tick(1);
	}
};
INSTANTIATE_TEST_SUITE_P(Windows, RevelsPictureTest, testing::ValuesIn(windowSizes({{1024, 768}, {1422, 640}})));
}

TEST_P(RevelsPictureTest, PrizeWheelAndMultiplierWheel)
{
	openEvent("DrawRouletteUI");
	savePictureWithWidth("roulette");
	tap("btnDrawRoulette");
	tick(1.2);
	savePictureWithWidth("roulette_turns");
	tick(5);
	savePictureWithWidth("roulette_won");

	closeScreen("DrawRouletteUI");
	openEvent("DrawRouletteUI", {.number = 47});
	savePictureWithWidth("roulette_multiplier");
}

TEST_P(RevelsPictureTest, RockPaperScissors)
{
	openEvent("FingerGuessUI");
	savePictureWithWidth("fingers_matching");
	ASSERT_TRUE(wait([&] { return findVisibleNode("nodeMenu"); }));
	tick(0.5);
	savePictureWithWidth("fingers");

	for(int half = 0; half < 160 && !findVisibleNode("nodeResult"); half++) {
		if(findVisibleNode("nodeMenu"))
			tap(*findVisibleNode("nodeMenu")->findChild(4));
		tick(0.5);
		if(half < 8)
			savePictureWithWidth("fingers_" + std::to_string(half));
	}

	tick(0.5);
	savePictureWithWidth("fingers_over");
}

TEST_P(RevelsPictureTest, HalberdShooting)
{
	openEvent("ShootHalberdUI");
	for(int shot = 1; shot <= 7; shot++) {
		tap(*findVisibleNode("nodeHalberd")->parent()->findChild(shot % 3 + 1));
		tick(0.3);
		if(shot == 1)
			savePictureWithWidth("halberd_drawn");
		tick(0.2);
		if(shot == 1)
			savePictureWithWidth("halberd_flies");
		tick(1.6);
		if(shot < 4)
			savePictureWithWidth("halberd_" + std::to_string(shot));
		tick(2);
	}
	savePictureWithWidth("halberd");
}

TEST_P(RevelsPictureTest, WishingPool)
{
	constexpr int LAMP = 91250001;
	putIntoBag(player(), LAMP, 12);
	tick(0.2);
	openEvent("WishingPoolUI");
	savePictureWithWidth("pool");

	tap("btnMakeAWish");
	tick(0.8);
	savePictureWithWidth("pool_light");
	tick(7);
	savePictureWithWidth("pool_won");

	tap("btnShowBuyTools");
	tick(0.3);
	for(int more = 0; more < 3; more++)
		tap("btnAdd");
	tick(0.5);
	savePictureWithWidth("pool_lamps");

	tap("btnCloseBuyTools");
	tap("btnMakeWishes");
	tick(0.6);
	savePictureWithWidth("pool_all");

	tap("btnShowRules");
	tick(0.3);
	savePictureWithWidth("pool_rules");
}

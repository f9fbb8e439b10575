/*
 * Takes pictures of four festival games at two window sizes, following each from its opening to a
 * result. The tests assert little beyond the screens opening; the pictures are the outcome. Each
 * fixed wait before a picture selects a moment of an animation, so changing a wait changes what
 * the picture shows.
 */
#include "features/GrownTest.h"
#include "gameserver/Activities.h"
#include "gameserver/Bag.h"
#include "ui/Screen.h"

namespace {
class RevelsPictureTest : public Grown<GamePictureTest>, public testing::WithParamInterface<Size> {
protected:
	RevelsPictureTest() : Grown(32, 5000000, Settings(), GetParam())
	{
		the<ActivityCalendar>().all = true;
		tick(0.2);
	}
	void open(const std::string &screen, const ScreenArg &arg = {})
	{
		the<Screens>().show(screen, arg);
		// The screen is looked up again on each try, since it may not exist yet and has to be
		// present before it can be asked whether it is built.
		ASSERT_TRUE(wait([&] { return the<Screens>().current(screen) && the<Screens>().current(screen)->built(); }));
		tick(1.5);
	}
	// The width in the name keeps the two window sizes apart, as in roulette_1024 and
	// roulette_1422.
	void show(const std::string &name) { picture(name + "_" + std::to_string(int(GetParam().width))); }
	void close(const std::string &screen)
	{
		the<Screens>().current(screen)->hideDlg();
		tick(1);
	}
};
INSTANTIATE_TEST_SUITE_P(Windows, RevelsPictureTest, testing::ValuesIn(windows({{1024, 768}, {1422, 640}})));
}

TEST_P(RevelsPictureTest, TwoWheels)
{
	open("DrawRouletteUI");
	show("roulette");
	tap("btnDrawRoulette");
	tick(1.2);
	show("roulette_turns");
	tick(5);
	show("roulette_won");
	close("DrawRouletteUI");
	open("DrawRouletteUI", {.number = 47});
	show("roulette_multiplier");
}

TEST_P(RevelsPictureTest, FingersAreGuessed)
{
	open("FingerGuessUI");
	show("fingers_matching");
	ASSERT_TRUE(wait([&] { return seen("nodeMenu"); }));
	tick(0.5);
	show("fingers");
	// Plays for at most 160 half seconds, that is 80 seconds, and stops early once the result is
	// visible. Pictures are taken only in the first eight rounds.
	for(int half = 0; half < 160 && !seen("nodeResult"); half++) {
		if(seen("nodeMenu"))
			tap(*seen("nodeMenu")->child(4));
		tick(0.5);
		if(half < 8)
			show("fingers_" + std::to_string(half));
	}
	tick(0.5);
	show("fingers_over");
}

TEST_P(RevelsPictureTest, TheHalberdIsShotAt)
{
	open("ShootHalberdUI");
	for(int shot = 1; shot <= 7; shot++) {
		// The remainder varies the target: shots 1 to 7 tap the children 2, 3, 1, 2, 3, 1, 2.
		tap(*seen("nodeHalberd")->parent()->child(shot % 3 + 1));
		tick(0.3);
		if(shot == 1)
			show("halberd_drawn");
		tick(0.2);
		if(shot == 1)
			show("halberd_flies");
		tick(1.6);
		if(shot < 4)
			show("halberd_" + std::to_string(shot));
		tick(2);
	}
	show("halberd");
}

TEST_P(RevelsPictureTest, LampsRiseFromThePool)
{
	constexpr int LAMP = 91250001;
	putIntoBag(player(), LAMP, 12);
	tick(0.2);
	open("WishingPoolUI");
	show("pool");
	tap("btnMakeAWish");
	tick(0.8);
	show("pool_light");
	tick(7);
	show("pool_won");
	tap("btnShowBuyTools");
	tick(0.3);
	for(int more = 0; more < 3; more++)
		tap("btnAdd");
	tick(0.5);
	show("pool_lamps");
	tap("btnCloseBuyTools");
	tap("btnMakeWishes");
	tick(0.6);
	show("pool_all");
	tap("btnShowRules");
	tick(0.3);
	show("pool_rules");
}

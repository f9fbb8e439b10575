/*
 * Checks the short-lived effects of a battle: the sign for its start, the announcement of a boss
 * and the power-up animation. They are added to the game scene as children, so the tests count
 * these to see when an effect comes and goes. Another test sends taps to a layer with overlapping
 * objects.
 */
#include "hud/BattleCues.h"
#include "app/GameMgr.h"
#include "battle/fighter/Obj.h"
#include "config/tables/ResCfg.h"
#include "hud/Huds.h"
#include "hud/ObjTouch.h"
#include "ui/PowerUpEffect.h"
#include "ui/UiFiles.h"
#include "ui/WidgetTest.h"

namespace {
class BattleCues : public WidgetTest {
protected:
	BattleCues()
	{
		useGameFiles();
		the<ResCfg>().load();
	}
};
}

TEST_F(BattleCues, EffectsAreRemovedWhenTheyEnd)
{
	int endCount = 0;
	showReadyFight([&] { endCount++; }); // without a scene, the callback runs at once
	EXPECT_EQ(endCount, 1);

	the<GameMgr>().createGame();
	const auto scene = the<GameMgr>().getGameScene();
	const size_t oldNodeCount = scene->children().size();
	showReadyFight([&] { endCount++; });

	show_power_up_animation(7);
	show_power_up_animation(0);
	tick(0.02);
	// The two new nodes are the start sign and the animation for 7; the call with 0 adds nothing.
	EXPECT_EQ(scene->children().size(), oldNodeCount + 2);
	tick(0.5);
	EXPECT_EQ(endCount, 1);
	tick(5);
	EXPECT_EQ(endCount, 2);
	EXPECT_EQ(scene->children().size(), oldNodeCount);
}

// A boss may be there when the battle starts. His announcement must not cover the sign for the start.
TEST_F(BattleCues, BossIsAnnouncedAfterTheStartSign)
{
	the<GameMgr>().createGame();
	const auto scene = the<GameMgr>().getGameScene();
	const size_t oldNodeCount = scene->children().size();
	bool hasFightBegun = false;
	showBossAlert("169", "", "");
	showReadyFight([&] { hasFightBegun = true; });
	// Although the announcement was requested first, just one of the two is in the scene.
	EXPECT_EQ(scene->children().size(), oldNodeCount + 1);

	for(int i = 0; i < 50 && !hasFightBegun; i++)
		tick(0.1);
	EXPECT_TRUE(hasFightBegun);

	tick(0.1);
	// The sign has gone, and the announcement has taken its place.
	EXPECT_EQ(scene->children().size(), oldNodeCount + 1);
	tick(5);
	EXPECT_EQ(scene->children().size(), oldNodeCount);
}

TEST_F(BattleCues, TapOnOverlappingObjectsReachesOnlyOne)
{
	auto &layer = stage().addNew<Node>();
	layer.setPosition(100, 0);
	std::vector<Obj *> objs;
	for(int x : {0, 200, 210}) {
		objs.push_back(&layer.addNew<Obj>(1, ObjType::eNPC));
		objs.back()->setPosition(x, 0);
	}
	std::vector<const Obj *> touched;
	const auto subscription = the<Event>().Register(ON_OBJ_TOUCH, [&](Obj &obj, Vec2) { touched.push_back(&obj); });
	// The layer is moved by 100, so the objects stand at 100, 300 and 310. The tap at 305 lies on
	// the last two and goes to the earlier one, the tap at 800 meets none, and the tap at 105
	// meets the first.
	for(Vec2 at : {Vec2{305, 20}, {800, 20}, {105, 20}})
		onObjLayerTouch({.at = at}, layer, objs);
	EXPECT_EQ(touched, (std::vector<const Obj *>{objs[1], objs[0]}));
}

/*
 * Checks what the player sees: how the camera moves, how backgrounds repeat without a gap, and how
 * the screen splits, rides on a boat, pauses and shakes. Camera and scrollEndlessly are called
 * directly; the other tests start the whole game, enter a scene, change positions or the map mode,
 * and let time pass before they measure. Positions under different parents are compared after
 * localToWorld, since splitting and pausing hang fighters or layers under other nodes. The scene,
 * the game and MapView are shared objects, and tests wait for a scene to be ready before they use
 * it.
 */
#include "scene/map/MapView.h"
#include "GameTest.h"
#include "battle/show/BattleShow.h"
#include "engine/Sprite.h"
#include "engine/Theatre.h"
#include "features/dungeon/DungeonController.h"
#include "scene/BattleCourse.h"
#include "scene/Game.h"
#include "scene/GameSpeed.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/SceneEntry.h"
#include "scene/actors/MainRole.h"
#include "scene/brains/Brain.h"
#include "scene/map/MapLayer.h"
#include "scene/map/View.h"

TEST(CameraTest, CameraMovesLinearlyOrSlowsDownBeforeItsGoal)
{
	using enum Camera::Motion;
	struct Case {
		Camera::Motion motion;
		double seconds;
		Vec2 position; // after this time, on the way from (0, 0) to (100, 50)
	};
	// Slowing down covers a fifth of the way in 0.1 s, but no more than half in a step of 3 s, so
	// a long frame can't overshoot. Linear motion treats the axes separately: 300 * 0.1 = 30 on
	// both, and after 1 s it stops at the goal although 300 units would be possible.
	for(const Case &expected :
		{Case{eSlowDown, 0.1, {20, 10}}, Case{eSlowDown, 3, {50, 25}}, Case{eLinear, 0.1, {30, 30}},
		 Case{eLinear, 1, {100, 50}}, Case{eNone, 0.01, {100, 50}}}) {
		Camera camera;
		camera.motion = expected.motion;
		camera.linearSpeed = 300;
		EXPECT_EQ(camera.moveTowards({100, 50}, expected.seconds), expected.position);
		// eNone jumps to the goal once and then turns into eSlowDown; the other two motions stay
		// as they are.
		EXPECT_EQ(camera.motion, expected.motion == eLinear ? eLinear : eSlowDown);
	}
}

TEST(PassInTurnTest, NoGapOpensBetweenTheTwoBackgroundCopies)
{
	constexpr float WIDTH = 1500;
	Node firstCopy, secondCopy;
	firstCopy.setSize({WIDTH, 640});
	secondCopy.setSize({WIDTH, 640});
	secondCopy.setPosition(WIDTH, 0);

	// 20000 steps of 15 * 0.0171 = 0.2565 make 5130 units, more than three widths, so the copies
	// change places several times. The comparison below is exact, so rounding errors must not add
	// up between them.
	for(int frame = 0; frame < 20000; frame++)
		scrollEndlessly(firstCopy, secondCopy, nullptr, 15 * 0.0171f, 0);
	EXPECT_EQ(std::abs(firstCopy.position().x - secondCopy.position().x), WIDTH);
}

TEST(PassInTurnTest, BackgroundCopiesAlwaysFillTheScreen)
{
	constexpr float WIDTH = 1500, SCREEN = 1136, EDGE = 18660, STEP = 0.5;
	Node pictureAhead, firstCopy, secondCopy;
	for(Node *picture : {&pictureAhead, &firstCopy, &secondCopy})
		picture->setSize({WIDTH, 640});
	// The leading picture reaches to EDGE - 350 + 1500 = EDGE + 1150, just 14 units beyond the
	// screen, so the copies are soon needed to fill it.
	pictureAhead.setX(EDGE - 350);
	firstCopy.setX(pictureAhead.position().x + WIDTH);
	secondCopy.setX(firstCopy.position().x + WIDTH);

	float smallestReserve = WIDTH; // how far the copies reach beyond the right edge of the screen
	for(int frame = 0; frame < 30000; frame++) {
		pictureAhead.setX(pictureAhead.position().x - STEP);
		scrollEndlessly(firstCopy, secondCopy, &pictureAhead, STEP, EDGE);
		const float right = std::max(firstCopy.position().x, secondCopy.position().x) + WIDTH;
		// A negative reserve would be a bare strip at the right edge. 30000 steps of 0.5 make
		// 15000 units, ten widths of the picture.
		smallestReserve = std::min(smallestReserve, right - EDGE - SCREEN);
	}
	EXPECT_GE(smallestReserve, 0);
}

// The hero in a barrier, with automatic battle switched off.
class MapViewTest : public GameTest {
protected:
	MapViewTest()
	{
		enterGame();
		enterBarrier(41000201);
		// The area may not be there yet after entering, and area() dereferences it without a
		// check.
		wait([] { return bool(the<Scene>().areas.current); });
		the<Scene>().areas.current->height = 200;
		hero().brain->stop();
	}
	static MainRole &hero() { return *the<Game>().getMainRole(); }
	// Refers to the live area, so a test that changes its width sees the new value here. This
	// holds for visibleRect(), too.
	static const Rect &area() { return *the<Scene>().areas.current; }
	static const Rect &visibleRect() { return the<Scene>().visibleRect; }
	void placeHeroAt(float x)
	{
		hero().setPosition(x, area().y + 50);
		// The jump skips the gradual approach. Otherwise the tests would measure a camera that is
		// still on its way.
		the<MapView>().jumpCameraToHero();
		tick();
	}
};

TEST_F(MapViewTest, TheScreenFollowsTheHeroWithinHisArea)
{
	placeHeroAt(area().right() - 30);
	EXPECT_NEAR(visibleRect().right(), area().right(), 0.5);
	placeHeroAt(area().x + 30);
	EXPECT_NEAR(visibleRect().x, area().x, 0.5);

	the<BattleCourse>().readyToNextArea(); // from now on the camera never moves back
	placeHeroAt(area().right());
	// A copy, since visibleRect() refers to a value that changes with the next move.
	const float furthestX = visibleRect().x;
	EXPECT_GT(furthestX, area().x);
	placeHeroAt(area().x + 100);
	EXPECT_GE(visibleRect().x, furthestX - 0.5f);
}

class UltrawideTest : public GameTest {
protected:
	UltrawideTest() : GameTest(nullptr, {}, {3440, 1440}) { enterGame(); }
};

TEST_F(UltrawideTest, SkyFillsTheWholeWidthOfTheWindow)
{
	// Near both ends of the map the camera has the least room, so a sky that is too narrow would
	// show there first.
	for(const float x : {100.f, the<MapLayer>().getTileMapSize().width - 100}) {
		the<Game>().getMainRole()->setPosition(x, 100);
		the<MapView>().jumpCameraToHero();
		tick();

		const float skyX = the<Game>().layer(LayerOrder::eBackgroundLayer + 1)->position().x;
		EXPECT_LE(skyX, the<Scene>().visibleRect.x + 0.5f);
		EXPECT_GE(skyX + the<MapLayer>().getBgSize(1).width, the<Scene>().visibleRect.right() - 0.5f);
	}
}

TEST_F(UltrawideTest, NarrowFirstAreaStartsAtTheLeftEdgeOfTheWindow)
{
	enterBarrier(41000201);
	wait([] { return bool(the<Scene>().areas.current); });
	// The case matters just when the window is wider than the area, as the screen then can't stay
	// within both edges.
	ASSERT_LT(the<Scene>().areas.current->width, the<Scene>().visibleRect.width);

	the<MapView>().jumpCameraToHero();
	tick();
	EXPECT_NEAR(the<Scene>().visibleRect.x, 0, 0.5);
}

TEST_F(MapViewTest, UnavailableMapModeIsRejected)
{
	int changes = 0;
	const auto subscription = the<Event>().Register(ON_MAP_MODE_CHANGE, [&](MapMode::Value) { changes++; });
	auto &view = the<MapView>();

	view.changeMapMode(MapMode::eNormal);
	view.changeMapMode(MapMode::eInfinite);
	view.changeMapMode(MapMode::eSeperate);

	EXPECT_EQ(view.getMapMode(), MapMode::eNormal);
	EXPECT_EQ(changes, 0);
	// Three requests but two errors: the first one asks for the mode that is already in use, which
	// is neither an error nor a change. eSeperate is refused here because no defender is given.
	EXPECT_EQ(errors.size(), 2u);
	errors.clear();
	tick();
}

TEST_F(MapViewTest, ScreenSplitsWhileTheFightersAreFarApart)
{
	const auto enemy = the<ObjMgr>().create(ObjType::eRole, 3);
	const float screenWidth = the<Theatre>().visibleSize().width;
	enemy->setPosition(area().x + screenWidth / 4, area().y + 50);
	the<Scene>().objJoinScene(enemy);
	the<MapView>().changeMapMode(MapMode::eSeperate, {.defender = enemy.get()});

	// The fighters may hang under different parents, so their own positions can't be compared
	// directly.
	const auto screenX = [](const Node &fighter) { return fighter.parent()->localToWorld(fighter.position()).x; };
	// Makes room for the hero at two screen widths. The enemy stands at a quarter, so they are
	// 1.75 screens apart.
	the<Scene>().areas.current->width = 4 * screenWidth;
	hero().setPosition(area().x + 2 * screenWidth, area().y + 50);
	tick();

	EXPECT_NE(enemy->parent(), hero().parent());
	// Each fighter is in the middle of his half: the left one at 1/4 of the screen, the right one
	// at 3/4.
	EXPECT_NEAR(screenX(*enemy), screenWidth / 4, 30);
	EXPECT_NEAR(screenX(hero()), screenWidth * 3 / 4, 30);

	enemy->setPosition(hero().position() - Vec2{400, 0});
	tick();
	EXPECT_EQ(enemy->parent(), hero().parent());
	// If the two x values add up to the screen width, the point halfway between the fighters is in
	// the middle of the screen.
	EXPECT_NEAR(screenX(*enemy) + screenX(hero()), screenWidth, 30);

	// The enemy stays behind near two screen widths, so the screen is split again when the mode
	// changes.
	hero().setPosition(area().x + 300, area().y + 50);
	tick();
	the<MapView>().changeMapMode(MapMode::eNormal); // the fighter must not disappear with his half of the screen
	EXPECT_EQ(enemy->parent(), hero().parent());

	the<MapView>().changeMapMode(MapMode::eSeperate, {.defender = enemy.get()});
	tick();
	EXPECT_NE(enemy->parent(), hero().parent()); // the game may end while the screen is split
}

TEST_F(MapViewTest, LeavingTheBoatPutsEverybodyBackOnTheGround)
{
	const auto groundY = [] { return the<Game>().layer(LayerOrder::eObjLayer)->position().y; };
	the<MapView>().changeMapMode(MapMode::eBoat);
	tick(1);
	EXPECT_LT(groundY(), -5);
	the<MapView>().changeMapMode(MapMode::eNormal);
	// There is no tick before this check: the ground must be back at 0 as soon as the mode
	// changes.
	EXPECT_EQ(groundY(), 0);
}

TEST_F(MapViewTest, SkyAboveTheBoatNeverRunsOut)
{
	the<SceneEntry>().enterScene(CREATE_ROLE_DUNGEON_ID, {}, [] {});
	wait([] { return the<SceneEntry>().isEnterSceneCompleted(); });

	// One unit inside the right edge of the map. The point is given in the game layer and
	// converted at each check, because that layer may move.
	const Vec2 bow{the<MapLayer>().getTileMapSize().width - 1, 400};
	const auto coversBow = [&](const Sprite &sprite) {
		return sprite.containsPoint(the<Game>().getGameLayer()->localToWorld(bow));
	};
	// Searches the node and its descendants. It is a std::function because a plain lambda can't
	// call itself by name. Sprites without a frame are passed over before their picture is read.
	const std::function<bool(const Node &)> hasSkyAboveBow = [&](const Node &node) {
		const auto *sprite = dynamic_cast<const Sprite *>(&node);
		const bool isSky = sprite && sprite->frame() && sprite->frame()->picture.ends_with("ferry_sky.png");
		if(isSky && coversBow(*sprite))
			return true;
		return std::ranges::any_of(node.children(), [&](const Node *child) { return hasSkyAboveBow(*child); });
	};

	for(int minute = 0; minute < 10; minute++) {
		EXPECT_TRUE(hasSkyAboveBow(*the<Game>().getGameLayer()))
			<< "there is no sky above the boat after " << minute << " minutes";
		// Calls MapView directly in steps of one second, so 600 calls stand for ten minutes
		// without running the rest of the game.
		for(int second = 0; second < 60; second++)
			the<MapView>().update(1);
	}
}

TEST_F(MapViewTest, APauseMovesNothingOnTheScreen)
{
	placeHeroAt(area().right());
	Node &camera = *the<Game>().getGameLayer();
	// A copy of the list, since the pause moves layers to another parent; the same list in the
	// same order must be back at the end.
	const auto layers = camera.children();
	std::vector<Vec2> oldPositions;
	for(Node *layer : layers)
		oldPositions.push_back(layer->localToWorld({}));
	const auto greatestMovement = [&] {
		float greatest = 0;
		for(size_t i = 0; i < layers.size(); i++)
			greatest = std::max(greatest, layers[i]->localToWorld({}).distance(oldPositions[i]));
		return greatest;
	};

	the<GameSpeed>().pause();
	// A second pause must change nothing, and the single resume below must be enough to end both.
	the<GameSpeed>().pause();
	EXPECT_LT(greatestMovement(), 0.01f);
	// While the game is paused, the hero's layer hangs under another node than the camera.
	EXPECT_NE(hero().parent()->parent(), &camera);

	the<GameSpeed>().getPauseLayer()->setScale(2); // a zoom of the pause layer must not affect the camera
	the<GameSpeed>().resume();
	EXPECT_LT(greatestMovement(), 0.01f);
	EXPECT_EQ(camera.children(), layers);
}

TEST_F(MapViewTest, NoGapAppearsAboveAShakingScene)
{
	constexpr float DROP = 20;
	const Node &camera = *the<Game>().getGameLayer(), &shakenNode = *camera.parent();
	// The top is measured at the shaken node and the bottom at the camera inside it. The top must
	// stand still while the bottom sinks by more than 10, half the drop.
	const auto getTop = [&] { return shakenNode.localToWorld({0, shakenNode.size().height}).y; };
	const auto getBottom = [&] { return camera.localToWorld({}).y; };
	const float usualTop = getTop(), usualBottom = getBottom();

	the<Scene>().show->shake(DROP);
	float lowestBottom = usualBottom;
	while(shakenNode.hasActions()) {
		runFrame();
		EXPECT_NEAR(getTop(), usualTop, 0.01f);
		lowestBottom = std::min(lowestBottom, getBottom());
	}
	EXPECT_LT(lowestBottom, usualBottom - DROP / 2);
	// Once the actions have ended, nothing of the shaking may remain.
	EXPECT_NEAR(getBottom(), usualBottom, 0.01f);
}

class MapViewPictureTest : public GamePictureTest {};

TEST_F(MapViewPictureTest, ShowsEveryMapMode)
{
	enterGame();
	tick(1);
	savePicture("view_town");

	enterBarrier(41000201);
	tick(3);
	savePicture("view_barrier");

	auto &hero = *the<Game>().getMainRole();
	const auto enemy = the<ObjMgr>().create(ObjType::eRole, 5);
	// 1400 units apart is enough to split the screen; the area is widened to make room for both
	// fighters.
	enemy->setPosition(hero.position() + Vec2{1400, 0});
	the<Scene>().objJoinScene(enemy);
	the<Scene>().areas.current->width = 3000;
	the<MapView>().changeMapMode(MapMode::eSeperate, {.defender = enemy.get()});
	tick(0.5);
	savePicture("view_split");

	const auto savePictureOfScene = [&](int scene, const char *name) {
		the<SceneEntry>().enterScene(scene, {}, [] {});
		// Entering a scene takes a while, so the picture must wait until the new scene is
		// complete.
		wait([] { return the<SceneEntry>().isEnterSceneCompleted(); });
		tick(6);
		savePicture(name);
	};
	savePictureOfScene(CREATE_ROLE_DUNGEON_ID, "view_boat");
	savePictureOfScene(5002001, "view_loop");
	EXPECT_TRUE(the<Scene>().runsInPlace);
}

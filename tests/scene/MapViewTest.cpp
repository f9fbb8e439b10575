#include "scene/map/MapView.h"
#include "GameTest.h"
#include "engine/Sprite.h"
#include "engine/Theatre.h"
#include "features/dungeon/DungeonController.h"
#include "scene/BattleCourse.h"
#include "scene/Game.h"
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
		double dt;
		Vec2 to;
	};
	for(auto &it : {Case{eSlowDown, 0.1, {20, 10}}, Case{eSlowDown, 3, {50, 25}}, Case{eLinear, 0.1, {30, 30}},
					Case{eLinear, 1, {100, 50}}, Case{eNone, 0.01, {100, 50}}}) {
		Camera camera;
		camera.motion = it.motion;
		camera.linearSpeed = 300;
		EXPECT_EQ(camera.moveTowards({100, 50}, it.dt), it.to);
		EXPECT_EQ(camera.motion, it.motion == eLinear ? eLinear : eSlowDown);
	}
}

TEST(PassInTurnTest, NoGapOpensBetweenTheTwoBackgroundCopies)
{
	Node one, other;
	for(Node *it : {&one, &other})
		it->setSize({1500, 640});
	other.setPosition(1500, 0);
	for(int frame = 0; frame < 20000; frame++)
		scrollEndlessly(one, other, nullptr, 15 * 0.0171f, 0);
	EXPECT_EQ(std::abs(one.position().x - other.position().x), 1500);
}

TEST(PassInTurnTest, BackgroundCopiesAlwaysFillTheScreen)
{
	constexpr float WIDTH = 1500, SCREEN = 1136, EDGE = 18660, STEP = 0.5;
	Node ahead, one, other;
	for(Node *it : {&ahead, &one, &other})
		it->setSize({WIDTH, 640});
	ahead.setX(EDGE - 350);
	one.setX(ahead.position().x + WIDTH);
	other.setX(one.position().x + WIDTH);
	float least = WIDTH;
	for(int frame = 0; frame < 30000; frame++) {
		ahead.setX(ahead.position().x - STEP);
		scrollEndlessly(one, other, &ahead, STEP, EDGE);
		least = std::min(least, std::max(one.position().x, other.position().x) + WIDTH - EDGE - SCREEN);
	}
	EXPECT_GE(least, 0);
}

// The hero in a barrier, with automatic battle switched off.
class MapViewTest : public GameTest {
protected:
	MapViewTest()
	{
		enterGame();
		enterBarrier(41000201);
		wait([] { return bool(the<Scene>().areas.current); });
		the<Scene>().areas.current->height = 200;
		hero().brain->stop();
	}
	static MainRole &hero() { return *the<Game>().getMainRole(); }
	static const Rect &area() { return *the<Scene>().areas.current; }
	static const Rect &sight() { return the<Scene>().visibleRect; }
	void placeHeroAt(float x)
	{
		hero().setPosition(x, area().y + 50);
		the<MapView>().jumpCameraToHero();
		tick();
	}
};

TEST_F(MapViewTest, TheScreenFollowsTheHeroWithinHisArea)
{
	placeHeroAt(area().right() - 30);
	EXPECT_NEAR(sight().right(), area().right(), 0.5);
	placeHeroAt(area().x + 30);
	EXPECT_NEAR(sight().x, area().x, 0.5);
	the<BattleCourse>().readyToNextArea(); // from now on the camera never moves back
	placeHeroAt(area().right());
	const float furthest = sight().x;
	EXPECT_GT(furthest, area().x);
	placeHeroAt(area().x + 100);
	EXPECT_GE(sight().x, furthest - 0.5f);
}

class UltrawideTest : public GameTest {
protected:
	UltrawideTest() : GameTest(nullptr, {}, {3440, 1440}) { enterGame(); }
};

TEST_F(UltrawideTest, SkyFillsTheWholeWidthOfTheWindow)
{
	for(const float x : {100.f, the<MapLayer>().getTileMapSize().width - 100}) {
		the<Game>().getMainRole()->setPosition(x, 100);
		the<MapView>().jumpCameraToHero();
		tick();
		const float begins = the<Game>().layer(LayerOrder::eBackgroundLayer + 1)->position().x;
		EXPECT_LE(begins, the<Scene>().visibleRect.x + 0.5f);
		EXPECT_GE(begins + the<MapLayer>().scenery.getBgSize(1).width, the<Scene>().visibleRect.right() - 0.5f);
	}
}

TEST_F(UltrawideTest, NarrowFirstAreaStartsAtTheLeftEdgeOfTheWindow)
{
	enterBarrier(41000201);
	wait([] { return bool(the<Scene>().areas.current); });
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
	EXPECT_EQ(errors.size(), 2u);
	errors.clear();
	tick();
}

TEST_F(MapViewTest, ScreenSplitsWhileTheFightersAreFarApart)
{
	const auto foe = the<ObjMgr>().create(ObjType::eRole, 3);
	const float screen = the<Theatre>().visibleSize().width;
	foe->setPosition(area().x + screen / 4, area().y + 50);
	the<Scene>().objJoinScene(foe);
	the<MapView>().changeMapMode(MapMode::eSeperate, {.defender = foe.get()});
	const auto seen = [](const Node &fighter) { return fighter.parent()->localToWorld(fighter.position()).x; };
	the<Scene>().areas.current->width = 4 * screen;
	hero().setPosition(area().x + 2 * screen, area().y + 50);
	tick();
	EXPECT_NE(foe->parent(), hero().parent());
	EXPECT_NEAR(seen(*foe), screen / 4, 30);
	EXPECT_NEAR(seen(hero()), screen * 3 / 4, 30);
	foe->setPosition(hero().position() - Vec2{400, 0});
	tick();
	EXPECT_EQ(foe->parent(), hero().parent());
	EXPECT_NEAR(seen(*foe) + seen(hero()), screen, 30);
	hero().setPosition(area().x + 300, area().y + 50);
	tick();
	the<MapView>().changeMapMode(MapMode::eNormal); // the fighter must not disappear with his half of the screen
	EXPECT_EQ(foe->parent(), hero().parent());
	the<MapView>().changeMapMode(MapMode::eSeperate, {.defender = foe.get()});
	tick();
	EXPECT_NE(foe->parent(), hero().parent()); // the game may end while the screen is split
}

TEST_F(MapViewTest, LeavingTheBoatPutsEverybodyBackOnTheGround)
{
	const auto sunk = [] { return the<Game>().layer(LayerOrder::eObjLayer)->position().y; };
	the<MapView>().changeMapMode(MapMode::eBoat);
	tick(1);
	EXPECT_LT(sunk(), -5);
	the<MapView>().changeMapMode(MapMode::eNormal);
	EXPECT_EQ(sunk(), 0);
}

TEST_F(MapViewTest, SkyAboveTheBoatNeverRunsOut)
{
	the<SceneEntry>().enterScene(CREATE_ROLE_DUNGEON_ID, {}, [] {});
	wait([] { return the<SceneEntry>().isEnterSceneCompleted(); });
	const Vec2 bow{the<MapLayer>().getTileMapSize().width - 1, 400};
	const std::function<bool(const Node &)> hasSky = [&](const Node &in) {
		const auto *sprite = dynamic_cast<const Sprite *>(&in);
		const bool sky = sprite && sprite->frame() && sprite->frame()->picture.ends_with("ferry_sky.png");
		return (sky && in.containsPoint(the<Game>().getGameLayer()->localToWorld(bow))) ||
			   std::ranges::any_of(in.children(), [&](const Node *kid) { return hasSky(*kid); });
	};
	for(int minute = 0; minute < 10; minute++) {
		EXPECT_TRUE(hasSky(*the<Game>().getGameLayer()))
			<< "there is no sky above the boat after " << minute << " minutes";
		for(int second = 0; second < 60; second++)
			the<MapView>().update(1);
	}
}

TEST_F(MapViewTest, APauseMovesNothingOnTheScreen)
{
	placeHeroAt(area().right());
	Node &camera = *the<Game>().getGameLayer();
	const auto order = camera.children();
	std::vector<Vec2> before;
	for(Node *layer : order)
		before.push_back(layer->localToWorld({}));
	const auto moved = [&] {
		float most = 0;
		for(size_t i = 0; i < order.size(); i++)
			most = std::max(most, order[i]->localToWorld({}).distance(before[i]));
		return most;
	};
	the<Game>().pause();
	the<Game>().pause();
	EXPECT_LT(moved(), 0.01f);
	EXPECT_NE(hero().parent()->parent(), &camera);
	the<Game>().getPauseLayer()->setScale(2); // a zoom of the pause layer must not affect the camera
	the<Game>().resume();
	EXPECT_LT(moved(), 0.01f);
	EXPECT_EQ(camera.children(), order);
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
	const auto foe = the<ObjMgr>().create(ObjType::eRole, 5);
	foe->setPosition(hero.position() + Vec2{1400, 0});
	the<Scene>().objJoinScene(foe);
	the<Scene>().areas.current->width = 3000;
	the<MapView>().changeMapMode(MapMode::eSeperate, {.defender = foe.get()});
	tick(0.5);
	savePicture("view_split");
	for(auto [scene, name] : {std::pair(CREATE_ROLE_DUNGEON_ID, "view_boat"), std::pair(5002001, "view_loop")}) {
		the<SceneEntry>().enterScene(scene, {}, [] {});
		wait([] { return the<SceneEntry>().isEnterSceneCompleted(); });
		tick(6);
		savePicture(name);
	}
	EXPECT_TRUE(the<Scene>().runsInPlace);
}

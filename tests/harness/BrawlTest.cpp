#include "GameTest.h"
#include "app/GameMgr.h"
#include "battle/BattleEvent.h"
#include "scene/Game.h"
#include "scene/GameSpeed.h"
#include "scene/Scene.h"

// Runs a fight inside the real game, with its real tables and figures.
class BrawlTest : public GameTest {
protected:
	BrawlTest() : GameTest(nullptr, {{"testScene", "brawl"}}) {}
};

TEST_F(BrawlTest, PauseStopsTheFightUntilItIsResumed)
{
	int hits = 0;
	const auto subscription = the<Scene>().events.connect([&](const BattleEvent &) { hits++; });
	the<Game>().layer(LayerOrder::eObjLayer)->parent()->setPosition(-300, 0);
	tick(15);

	// `visibleRect` is the part of the scene that the camera shows.
	EXPECT_FLOAT_EQ(the<Scene>().visibleRect.x * the<GameMgr>().getSceneScaleFactor(), 300);
	EXPECT_GT(hits, 30);

	the<GameSpeed>().pause();
	const int hitsBeforePause = hits;
	tick(5);
	EXPECT_EQ(hits, hitsBeforePause);

	the<GameSpeed>().resume();
	tick(10);
	EXPECT_GT(hits, hitsBeforePause + 10);
}

TEST_F(GameTest, PauseIsIgnoredBeforeTheFirstScene)
{
	the<GameSpeed>().pause();
	EXPECT_FALSE(the<GameSpeed>().getPauseState() || the<GameSpeed>().getPauseLayer());
}

/*
 * Checks the models that show a role outside a fight: they load their figure after they are
 * created, play a requested animation once, then stand again, and walk to a goal. Requests made
 * before loading are kept until the figure is there, which is why the tests tick before they look
 * at movements or names.
 */
#include "battle/show/RoleGraph.h"
#include "battle/FigureTest.h"
#include "battle/show/SceneEffect.h"

class RoleGraphTest : public FigureTest {
protected:
	RoleGraphTest() { addFigureResource(1, {{"run", 0}, {"stand", 0}, {"victoryPose", 0.5}}); }
	std::shared_ptr<RoleGraph> addModel(int resId, std::function<void()> onLoaded = {})
	{
		auto model = RoleGraph::create(resId, std::move(onLoaded));
		stage().add(model);
		return model;
	}
};

TEST_F(RoleGraphTest, ModelStandsAgainAfterARequestedAnimation)
{
	int loadedCount = 0, missingCount = 0;
	const auto hero = addModel(1, [&] { loadedCount++; });
	// No figure has the id 99, so its callback must stay silent.
	const auto missingModel = addModel(99, [&] { missingCount++; });
	hero->runAnimation("victoryPose");
	tick(0.3);
	EXPECT_EQ(currentMovement(*hero), "victoryPose");
	tick(1);
	EXPECT_EQ(currentMovement(*hero), "stand");
	EXPECT_EQ(loadedCount, 1);
	EXPECT_EQ(missingCount, 0);
	// The figure is already loaded by now, so a further model stands without any tick.
	EXPECT_EQ(currentMovement(*addModel(1)), "stand");
}

TEST_F(RoleGraphTest, NameAppearsTogetherWithTheModel)
{
	const auto hero = addModel(1);
	hero->setName("A");
	EXPECT_FALSE(hero->nameNode().isOnStage());
	tick(0.3);
	EXPECT_TRUE(hero->nameNode().isOnStage());
}

TEST_F(RoleGraphTest, InterruptedWalkDoesNotReportAnArrival)
{
	const auto hero = addModel(1);
	std::string arrivals;
	// The event adds "!" and the callbacks add words, so the string also shows their order: the
	// callback of a walk comes before the event.
	const auto subscription = the<Event>().Register(ON_MULTI_PLAYER_RUNEND, [&] { arrivals += "!"; });
	tick(0.3);

	hero->walkTo({-500, 0}, [&](RoleGraph &) { arrivals += "first"; });
	tick(0.1);
	EXPECT_TRUE(hero->isFaceLeft());
	// Replaces the first walk, whose callback and event must both be dropped.
	hero->walkTo({300, 40}, [&](RoleGraph &role) { arrivals += &role == hero.get() ? "second" : "?"; });
	EXPECT_FALSE(hero->isFaceLeft());
	EXPECT_EQ(currentMovement(*hero), "run");

	for(int i = 0; i < 4; i++) // these frames are so long that the hero would run past his goal
		the<Theatre>().tick(0.4);
	EXPECT_EQ(hero->position(), Vec2(300, 40));
	EXPECT_EQ(arrivals, "second!");
	EXPECT_EQ(currentMovement(*hero), "stand");

	// Even a walk without a callback sends the event on arrival.
	hero->walkTo({305, 40});
	tick();
	EXPECT_EQ(hero->position(), Vec2(305, 40));
	EXPECT_EQ(arrivals, "second!!");
}

TEST_F(RoleGraphTest, LengthOfAnAnimationIsKnownWithoutLoadingTheFigure)
{
	EXPECT_DOUBLE_EQ(resourceMovementSeconds(1, "victoryPose"), 0.5);
	// An unknown movement and an unknown figure both have a length of 0.
	EXPECT_EQ(resourceMovementSeconds(1, "dance"), 0);
	EXPECT_EQ(resourceMovementSeconds(99, "stand"), 0);
}

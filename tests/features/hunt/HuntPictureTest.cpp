/*
 * Plays the hunt through its whole course: entrance, countdown, shooting, result and entrance
 * again. The fixture's helpers depend on each other in this order: startHunt opens the entrance
 * itself, the shooting helpers need a built HuntScene, and leaveHunt ends at the entrance. Time
 * passes by ticks alone, so a hunt ends when a test has ticked long enough. Between two hunts of
 * one test, the recorded cooldown is cleared by hand. Other tests cover the state changes of a
 * single boar, the keyboard, and hunts whose report is refused, lost or not sent.
 */
#include "AlertHand.h"
#include "Shown.h"
#include "config/tables/HuntCfg.h"
#include "core/MultiLang.h"
#include "core/Random.h"
#include "features/GrownTest.h"
#include "features/hunt/HuntController.h"
#include "features/hunt/HuntEntrance.h"
#include "features/hunt/HuntResult.h"
#include "features/hunt/HuntScene.h"
#include "gameserver/Hunt.h"
#include "ui/Functions.h"
#include "ui/Navigation.h"

namespace {
const Shown scene([] { HuntScene::showDlg(1, 60.0); });
const Shown result([] { HuntResult::showDlg(1); });

class HuntPictureTest : public Grown<GamePictureTest> {
protected:
	void openEntrance()
	{
		goToFunction(FunctionIDS::Hunt);
		ASSERT_TRUE(wait([] { return HuntEntrance::getBuiltInstance(); }));
		tick(1);
	}
	// Starts a hunt and waits until its countdown is over.
	void startHunt(int groundIndex = 1)
	{
		// The scene is built before its countdown ends, so the first animals in the gallery serve
		// as the sign that shooting can begin.
		openEntrance();
		tapRow("nodeBG", groundIndex);
		tap("btnStartHunt");
		ASSERT_TRUE(wait([] { return HuntScene::getBuiltInstance(); }));
		ASSERT_TRUE(wait([] { return !gallery().getAnimals().empty(); }));
	}
	// Needs a built HuntScene, because the instance is dereferenced unchecked.
	static const HuntGallery &gallery() { return HuntScene::getBuiltInstance()->getGallery(); }
	static int points() { return the<HuntController>().get_round_points(); }
	// The lowest channel counts as nearest, and among equals the first one found wins. Animals
	// that are dead, still loading or outside of x 20 to 1100 are passed over, so the result is
	// null while nothing can be hit.
	static Animal *findNearestAnimal()
	{
		Animal *nearest = nullptr;
		for(Animal *animal : gallery().getAnimals()) {
			const float x = animal->position().x;
			const bool canBeHit = animal->isAlive() && animal->isResLoaded() && x > 20 && x < 1100;
			if(canBeHit && (!nearest || animal->getChannel() < nearest->getChannel()))
				nearest = animal;
		}
		return nearest;
	}
	// Press and release are one frame apart, so the game sees a held touch for a whole frame
	// before it ends.
	void shoot(Vec2 at, int framesPerSecond = 30)
	{
		the<Input>().touchBegan(1, at);
		client->tick(1.0 / framesPerSecond);
		the<Input>().touchEnded(1, at);
		client->tick(1.0 / framesPerSecond);
	}
	static int countFrozenAnimals()
	{
		return std::ranges::count(gallery().getAnimals(), AnimalState::FROZEN, &Animal::getState);
	}
	// Shoots the nearest animal until the time is up or the player has enough points.
	void shootAnimals(double secondsBetweenShots, int maxPoints = 100000)
	{
		while(HuntScene::getBuiltInstance()->getSecondsLeft() > 0 && points() < maxPoints) {
			if(const Animal *animal = findNearestAnimal())
				shoot(animal->getHitBox().middle());
			// The tick also runs when there is no target. Without it the clock would stand still
			// and the loop wouldn't end.
			tick(secondsBetweenShots);
		}
	}
	// Points for a fixed series of shots, at fixed times and positions, with this many frames per second.
	int scoreAtFrameRate(int framesPerSecond)
	{
		// The same seed before each hunt makes the runs comparable; otherwise different animals
		// could explain different scores.
		the<GameRandom>().seed(11);
		startHunt();
		const double timeLeftBefore = HuntScene::getBuiltInstance()->getSecondsLeft();
		for(int shot = 0; shot < 60; shot++) {
			// A fifth of a second passes before each shot: 6 frames at 30 per second, 24 frames at
			// 120. The 60 shots thus take 12 seconds at both rates. The division is integral, so
			// the rate should be a multiple of 5.
			for(int i = 0; i < framesPerSecond / 5; i++)
				client->tick(1.0 / framesPerSecond);
			// The remainder is taken before 80 is added, so x stays between 80 and 1059. Shot 6
			// gives 6 * 173 = 1038, then 58, and aims at x = 138. Even shots go to the height 260,
			// odd ones to 170.
			const Vec2 target{float(80 + shot * 173 % 980), shot % 2 ? 170.0f : 260.0f};
			the<Input>().touchBegan(1, target);
			the<Input>().touchEnded(1, target);
		}
		// About 12 seconds must have gone by. This proves that the hunt was running during the
		// series, with one second of tolerance.
		EXPECT_LT(HuntScene::getBuiltInstance()->getSecondsLeft(), timeLeftBefore - 11);
		return points();
	}
	void leaveHunt()
	{
		tap("btnExit");
		tapAlertButton("btnOk");
		ASSERT_TRUE(wait([] { return HuntResult::getBuiltInstance(); }));
		tick(0.5);
		tap("btnContinue");
		ASSERT_TRUE(wait([] { return HuntEntrance::getBuiltInstance(); }));
		tick(1);
	}
};
}

TEST_F(HuntPictureTest, HuntWithPurchasesBringsRewards)
{
	openEntrance();
	savePicture("hunt_entrance");
	EXPECT_EQ(readLabel("ttfRemainTimes"), "2");

	tapRow("nodeBG", 1);
	tap("btnStartHunt");
	ASSERT_TRUE(wait([] { return HuntScene::getBuiltInstance(); }));
	tick(2);
	savePicture("hunt_count");

	ASSERT_TRUE(wait([] { return gallery().getAnimals().size() > 2; }));
	tick(3);
	// Stopping at 150 points leaves time on the clock for the purchase of the net.
	shootAnimals(0.1, 150);
	savePicture("hunt");

	tick(4);
	const int goldBefore = player().role.ga.gold;
	tap("btnBuy");
	tick(0.4);
	savePicture("hunt_frozen");
	EXPECT_EQ(player().role.ga.gold, goldBefore - HuntController::NET_PRICE);
	EXPECT_GT(countFrozenAnimals(), 0);

	// The net's effect is temporary: after five more seconds no animal may be frozen.
	tick(5);
	EXPECT_EQ(countFrozenAnimals(), 0);
	// Without a limit on points this goes on until the time is up, which brings the alert that
	// sells more time.
	shootAnimals(0.2);
	ASSERT_NE(alertText().find("20"), std::string::npos) << "the alert names the price of more time";

	tapAlertButton("btnOk");
	ASSERT_TRUE(wait([] { return HuntScene::getBuiltInstance()->getSecondsLeft() > 9; }));
	EXPECT_EQ(player().role.ga.gold, goldBefore - HuntController::NET_PRICE - HuntController::TIME_PRICE);

	shootAnimals(0.2);
	// Read before the offer is declined, because declining ends the hunt and brings the reward.
	const int coinsBefore = player().role.ga.coin;
	tapAlertButton("btnCancel");
	ASSERT_TRUE(wait([] { return HuntResult::getBuiltInstance(); }));
	tick(1.5);
	savePicture("hunt_result");
	EXPECT_EQ(player().data<HuntRecord>().bestPoints, points());
	EXPECT_GE(points(), 450) << "the points suffice for all chests";
	EXPECT_GT(player().role.ga.coin, coinsBefore);

	tap("btnContinue");
	ASSERT_TRUE(wait([] { return HuntEntrance::getBuiltInstance(); }));
	tick(1);
	savePicture("hunt_rests");
	EXPECT_EQ(readLabel("ttfRemainTimes"), "1");

	// Of 61 seconds a little less is left after the tick, so the remaining time still rounds down
	// to one minute, and the alert must name 1 as well.
	player().push(HuntState{.remain_cd = 61});
	tick(0.1);
	tap("btnCleanCD");
	EXPECT_EQ(alertText(), text("hunt.confirm_clean_cd", 1, HuntController::COOLDOWN_PRICE)) << "the clock shows 01:00";
	tapAlertButton("btnOk");
	tick(0.5);
	EXPECT_TRUE(findVisibleNode("btnStartHunt"));
}

TEST_F(HuntPictureTest, BoarFleesFromFirstHitAndDiesFromSecond)
{
	// The gallery is built without a scene, so no frames run and the boar changes only through the
	// calls below.
	HuntGallery hillside(1);
	const auto addAnimal = [&](int id, int lane) -> Animal & {
		auto &animal = hillside.addNew<Animal>(*the<HuntCfg>().get_animal(id), lane, AnimalState::NORMAL);
		animal.setX(300);
		return animal;
	};

	Animal &boar = addAnimal(45000013, 1);
	// The result tells whether the hit killed. The first hit returns false and only makes the boar
	// flee.
	EXPECT_FALSE(boar.beAttacked());
	EXPECT_EQ(boar.getState(), AnimalState::ESCAPE);
	EXPECT_FALSE(boar.isFaceLeft()) << "a boar left of the middle keeps running to the right";

	boar.changeState(AnimalState::FROZEN);
	EXPECT_TRUE(boar.beAttacked());

	// Changing the state must not revive a dead animal, and a further hit must not count as
	// another kill.
	boar.changeState(AnimalState::NORMAL);
	EXPECT_FALSE(boar.isAlive());
	EXPECT_FALSE(boar.beAttacked());

	Animal &farBoar = addAnimal(45000013, 8);
	farBoar.beAttacked();
	EXPECT_FALSE(farBoar.isFaceLeft()) << "a boar that runs to the nearer edge turns around";
}

TEST_F(HuntPictureTest, ScoreDoesNotDependOnFrameRate)
{
	const int slow = scoreAtFrameRate(30);
	leaveHunt();
	// The first hunt has started a cooldown, which would block the second. The entrance is closed
	// as well, because startHunt opens it anew.
	player().data<HuntRecord>().cooldownEnd = 0;
	HuntEntrance::closeDlg();
	tick(1);
	EXPECT_GT(slow, 0);
	EXPECT_EQ(slow, scoreAtFrameRate(120));
}

TEST_F(HuntPictureTest, KeysAimAndShoot)
{
	startHunt();
	const auto pressKey = [this](const std::string &key, double seconds) {
		the<Input>().keyDown(key);
		tick(seconds);
		the<Input>().keyUp(key);
		tick();
	};

	// Moving by keys brings up the sight, whose position the loop below needs.
	pressKey("d", 0.8);
	pressKey("w", 0.3);
	EXPECT_TRUE(HuntScene::getBuiltInstance()->node("sprSight").visible());

	// Each round moves the sight along the axis with the larger gap, then shoots. The animals keep
	// moving, so the direction is worked out again every time. The limit of 200 rounds makes a
	// hunt without any hit fail instead of running on.
	for(int i = 0; i < 200 && points() == 0; i++) {
		const Vec2 sight = HuntScene::getBuiltInstance()->node("sprSight").position();
		if(const Animal *animal = findNearestAnimal()) {
			const Vec2 distance = animal->getHitBox().middle() - sight;
			if(std::abs(distance.x) > std::abs(distance.y))
				pressKey(distance.x > 0 ? "d" : "a", 0.05);
			else
				pressKey(distance.y > 0 ? "w" : "s", 0.05);
		}
		pressKey("j", 0.03);
	}
	EXPECT_GT(points(), 0);
}

TEST_F(HuntPictureTest, EntranceOpensAgainWhenResultIsRefusedOrLost)
{
	for(const bool isAnswered : {true, false}) {
		// The first round pushes a HuntReported with 1, the refusal. The second sends nothing at
		// all, so the client has to give up waiting by itself.
		server().answer<ReportHunt>([isAnswered](Player &player, const ReportHunt &) {
			if(isAnswered)
				player.push(HuntReported{1});
		});
		player().data<HuntRecord>().cooldownEnd = 0;
		startHunt(2);
		// A kill entered directly gives the hunt something to report, since a hunt without hits
		// sends no ReportHunt and the prepared answer wouldn't be used.
		the<HuntController>().add_kill(45000021, 8);
		tap("btnExit");
		tapAlertButton("btnOk");
		EXPECT_TRUE(wait([] { return HuntEntrance::getBuiltInstance(); })) << isAnswered;
		EXPECT_FALSE(HuntResult::getInstance());

		tick(1);
		HuntEntrance::closeDlg();
		tick(1);
	}
}

TEST_F(HuntPictureTest, HuntWithoutHitsSendsNoResult)
{
	startHunt();
	while(HuntScene::getBuiltInstance()->getSecondsLeft() > 0)
		tick(0.5);
	// Declines the offer of more time, which appears when the clock has run out.
	tapAlertButton("btnCancel");
	ASSERT_TRUE(wait([] { return HuntResult::getBuiltInstance(); }));
	EXPECT_FALSE(server().lastReceived<ReportHunt>());
	EXPECT_EQ(the<Functions>().timesLeft(FunctionIDS::Hunt), 1)
		<< "the number of remaining hunts decreases in town, too";
}

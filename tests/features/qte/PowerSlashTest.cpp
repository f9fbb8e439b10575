/*
 * Checks the minigame in which strokes of the finger over a boss bring coins and experience while
 * the battle is paused. The fixtures place a boss beside the hero in a barrier, start the minigame
 * directly or through the last hit, and find it again among the stage's children. Strokes count
 * only once the coin label is visible, so the tests wait for it before moving a finger. When the
 * minigame ends, the battle resumes, the callback runs and the reward is reported to the server.
 */
#include "features/qte/PowerSlash.h"
#include "engine/Input.h"
#include "engine/KeyValueStore.h"
#include "engine/Theatre.h"
#include "features/GrownTest.h"
#include "features/dungeon/DungeonController.h"
#include "features/qte/QTEController.h"
#include "gameserver/Town.h"
#include "scene/BattleOutcome.h"
#include "scene/Game.h"
#include "scene/GameSpeed.h"
#include "scene/LastHit.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"
#include "ui/ScreenLock.h"

namespace {
constexpr int BOSS = 42000102, BARRIER = 41000201;

template <class Test> class BossFight : public Grown<Test> {
protected:
	std::shared_ptr<Monster> addBoss()
	{
		const auto boss = std::dynamic_pointer_cast<Monster>(the<ObjMgr>().create(ObjType::eMonster, BOSS));
		boss->mTpltID = BOSS;
		// The boss gets its template, area and place before it joins the scene, so that it is
		// complete when the scene takes it in. A scene with a hero must exist already.
		boss->actArea = the<Scene>().areas.current;
		boss->setPosition(the<Scene>().hero()->position() + Vec2{120, 0});
		the<Scene>().objJoinScene(boss);
		this->tick(0.2);
		return boss;
	}

	// Marks the guide as done.
	void skipGuide()
	{
		// The key holds the player's id, so the guide is skipped for this player alone. The value
		// false means that the first time is over.
		the<KeyValueStore>().setBool("FirstPowerSlash_" + std::to_string(this->player().id.value()), false);
	}

	PowerSlash *findMinigame()
	{
		for(Node *child : the<Theatre>().stage()->children())
			if(auto *slash = dynamic_cast<PowerSlash *>(child))
				return slash;
		return nullptr;
	}

	bool isCountingStrokes() { return this->findVisibleNode("labelCoin"); }
};

class PowerSlashTest : public BossFight<GameTest> {
protected:
	void SetUp() override
	{
		enterBarrier(BARRIER);
		skipGuide();
	}
	bool startMinigame(const std::shared_ptr<Monster> &boss)
	{
		return the<QTEController>().checkQTEActive(*boss, [this] { endedMinigames++; });
	}
	// Moves the finger to and fro at a constant speed, whatever the length of a frame.
	void moveFinger(double seconds, double secondsPerFrame)
	{
		constexpr float SPEED = 1200, STROKE_LENGTH = 500;
		const auto fingerPosition = [](double time) {
			// The distance repeats every 1000 units, there and back. After 0.5 seconds it is 600,
			// which is past the turn at 500, so x is 300 + 1000 - 600 = 700.
			const float distance = std::fmod(time * SPEED, 2 * STROKE_LENGTH);
			const bool isOnTheWayBack = distance >= STROKE_LENGTH;
			return Vec2{300 + (isOnTheWayBack ? 2 * STROKE_LENGTH - distance : distance), 300};
		};

		double time = 0;
		the<Input>().touchBegan(1, fingerPosition(time));
		for(; time < seconds; time += secondsPerFrame) {
			// The position depends on the time passed, not on the number of frames, so the finger
			// covers the same path at any frame rate.
			the<Input>().touchMoved(1, fingerPosition(time));
			the<Theatre>().tick(secondsPerFrame);
		}
		the<Input>().touchEnded(1, fingerPosition(time));
	}
	int endedMinigames = 0;
};
}

TEST_F(PowerSlashTest, StrokesBringRewardsAndTheBattleResumes)
{
	const auto boss = addBoss();
	ASSERT_TRUE(startMinigame(boss));
	EXPECT_FALSE(startMinigame(boss)) << "a second minigame can't start meanwhile";
	EXPECT_TRUE(the<GameSpeed>().getPauseState());
	EXPECT_FALSE(boss->visible());

	ASSERT_TRUE(wait([this] { return isCountingStrokes(); }));
	moveFinger(2, 1 / 30.0);
	// The reward is copied now because the minigame is gone when the report is compared with it.
	const SlashReward reward = findMinigame()->getReward();
	// The finger travels 2 * 1200 = 2400 units. Twenty strokes on that way mean one for about 120
	// units, so a stroke is counted by distance, not by change of direction.
	EXPECT_NEAR(findMinigame()->getSlashCount(), 20, 1);
	EXPECT_EQ(reward.coin, reward.coinDrops * 2); // 200 coins shared among up to 175 drops, rounded up
	EXPECT_EQ(reward.experience, reward.experienceDrops);
	EXPECT_NEAR(reward.coinDrops + reward.experienceDrops, 30, 2);

	ASSERT_TRUE(wait([this] { return endedMinigames; }));
	EXPECT_FALSE(findMinigame());
	EXPECT_FALSE(the<ScreenLock>().isLocked());
	EXPECT_FALSE(the<GameSpeed>().getPauseState());
	EXPECT_TRUE(boss->visible());

	tick(0.2);
	const auto report = server().lastReceived<ReportQuickTimeRewards>();
	EXPECT_EQ(report->mon_id, BOSS);
	EXPECT_EQ(report->coin, reward.coin);
	EXPECT_EQ(report->coin_num, reward.coinDrops);
}

TEST_F(PowerSlashTest, StrokeCountDoesNotDependOnFrameRate)
{
	std::vector<int> strokeCounts;
	for(const double secondsPerFrame : {1 / 30.0, 1 / 60.0, 1 / 120.0}) {
		ASSERT_TRUE(startMinigame(addBoss()));
		ASSERT_TRUE(wait([this] { return isCountingStrokes(); }));
		moveFinger(3, secondsPerFrame);
		strokeCounts.push_back(findMinigame()->getSlashCount());
		// The minigame has to be gone before the next round, since a second one can't start while
		// it runs.
		ASSERT_TRUE(wait([this] { return !findMinigame(); }));
	}

	EXPECT_NEAR(strokeCounts[0], 30, 1);
	EXPECT_NEAR(strokeCounts[1], strokeCounts[0], 1);
	EXPECT_NEAR(strokeCounts[2], strokeCounts[0], 1);
}

TEST_F(PowerSlashTest, GamepadButtonCountsAsStroke)
{
	ASSERT_TRUE(startMinigame(addBoss()));
	ASSERT_TRUE(wait([this] { return isCountingStrokes(); }));
	tick(0.1);
	// Button and pause last 0.1 seconds each, so each press is seen as a new one and gives one
	// stroke.
	for(int i = 0; i < 5; i++) {
		the<Input>().padDown("buttonB");
		tick(0.1);
		the<Input>().padUp("buttonB");
		tick(0.1);
	}
	EXPECT_EQ(findMinigame()->getSlashCount(), 5);
}

TEST_F(PowerSlashTest, SceneChangeEndsTheMinigame)
{
	ASSERT_TRUE(startMinigame(addBoss()));
	tick(1);
	enterScene(player(), TOWN);
	ASSERT_TRUE(wait([] { return the<Game>().isTown(); }, 30));
	EXPECT_FALSE(findMinigame());
	EXPECT_FALSE(the<GameSpeed>().getPauseState());
	EXPECT_FALSE(the<QTEController>().isFinishingMoveActive());
	// A minigame cut off by a scene change must not call back, as the battle it would resume no
	// longer exists.
	EXPECT_EQ(endedMinigames, 0);
}

TEST_F(PowerSlashTest, MinigameDoesNotStartAfterADefeat)
{
	const auto boss = addBoss();
	// The defeat is recorded before the last hit, which would otherwise start the minigame.
	the<BattleOutcome>().alreadyFailed();
	lastHitOnMonster(*boss); // poison, for example, may still defeat the boss
	EXPECT_FALSE(findMinigame());
}

class PowerSlashPictureTest : public BossFight<GamePictureTest> {};

TEST_F(PowerSlashPictureTest, ScreensFromIntroToReward)
{
	// The guide isn't skipped here, so its two pages come up and can be pictured.
	enterBarrier(BARRIER);
	const auto boss = addBoss();
	// With one hit point left, the hero's own attack brings the last hit, so the minigame starts
	// the way it does in a battle.
	boss->setHp(1);
	the<Scene>().hero()->AIStart();
	ASSERT_TRUE(wait([this] { return findMinigame(); }, 30));
	tick(0.7);
	savePicture("slash_intro");
	ASSERT_TRUE(wait([this] { return findVisibleNode("btnNext"); }));
	savePicture("slash_guide1");

	tap("btnNext");
	tick(0.9);
	savePicture("slash_guide2");

	for(int i = 0; i < 90; i++) {
		// The finger sweeps right in steps of 50 and jumps back after ten frames, while y scatters
		// between 200 and 449. For i = 7, x is 650 and y is 200 + 259 % 250 = 209.
		const Vec2 finger{300.f + i % 10 * 50, 200.f + i * 37 % 250};
		if(i == 0)
			the<Input>().touchBegan(1, finger);
		else
			the<Input>().touchMoved(1, finger);
		tick(1 / 30.0);
	}

	savePicture("slash");
	the<Input>().touchEnded(1, {300, 200});
	tick(2.4);
	savePicture("slash_end");
	ASSERT_TRUE(wait([this] { return server().countReceived<ReportQuickTimeRewards>(); }));
	tick(1);
	savePicture("slash_after");
}

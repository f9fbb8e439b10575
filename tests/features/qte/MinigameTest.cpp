/*
 * Plays three minigames on the town's stage with simulated fingers and checks when they are won or
 * lost. A minigame reports its end through a callback that adds to a list in the fixture, so the
 * tests can tell both the outcome and how often it was reported. Each finger movement is followed
 * by a tick, which lets the game react before the next one. Nothing may be read from a game once
 * it has been removed from the stage.
 */
#include "GameTest.h"
#include "core/Enums.h"
#include "engine/Input.h"
#include "engine/Theatre.h"
#include "features/qte/CollectFallen.h"
#include "features/qte/QuickClick.h"
#include "features/qte/TouchUnlock.h"

// The minigames that can start during a fight, in front of the town.
namespace {
constexpr double LEAF_SECONDS = 4, STAR_SECONDS = 5;

template <class Base> class Minigames : public Base {
protected:
	Minigames() { this->enterGame(); }

	template <class Game> Game &startMinigame(double seconds)
	{
		// The stage shares ownership, so the returned reference stays valid after this pointer is
		// gone, but only while the game is on the stage. The callback writes to the fixture, which
		// must outlive the game.
		const auto game = std::make_shared<Game>(seconds, [this](bool won) { results.push_back(won); });
		the<Theatre>().stage()->add(game, LayerOrder::eULTips);
		this->tick();
		return *game;
	}

	void putFingerDown(Vec2 position)
	{
		the<Input>().touchBegan(1, position);
		this->tick();
	}
	void moveFinger(Vec2 position)
	{
		the<Input>().touchMoved(1, position);
		this->tick();
	}
	void liftFinger()
	{
		the<Input>().touchEnded(1, {});
		this->tick();
	}

	std::vector<bool> results; // of the games that have ended: true for a victory
};

class QteMinigameTest : public Minigames<GameTest> {
protected:
	static const Node *findFallingLeaf(const Node &game)
	{
		for(const Node *child : game.children()) {
			const bool isLeaf = child->rotation() != 0; // nothing else in the game is turned
			if(isLeaf && child->visible() && child->position().y > 0)
				return child;
		}
		return nullptr;
	}

	// Taps one falling leaf after another until so many are caught.
	void catchLeaves(const CollectFallen &game, int count)
	{
		// One tap can catch several leaves, so the count may end above the one asked for. A failed
		// ASSERT leaves just this function, which is why callers wrap it in
		// ASSERT_NO_FATAL_FAILURE.
		while(game.getCaughtLeaves() < count) {
			ASSERT_TRUE(results.empty()) << "the time is up";
			ASSERT_TRUE(wait([&] { return findFallingLeaf(game); }, 1)) << "no more leaves fall";
			putFingerDown(findFallingLeaf(game)->position());
			liftFinger();
		}
	}
	bool waitForResult(double seconds)
	{
		return wait([this] { return !results.empty(); }, seconds);
	}
};

class QteMinigamePictureTest : public Minigames<GamePictureTest> {};
}

// ---------------------------------------------------------------- catching leaves

TEST_F(QteMinigameTest, CatchingTenLeavesWins)
{
	const auto &game = startMinigame<CollectFallen>(LEAF_SECONDS);
	ASSERT_NO_FATAL_FAILURE(catchLeaves(game, 10));
	// The time limit starts with the game and catching has used up part of it, so one second more
	// than the whole limit is enough to see the result.
	ASSERT_TRUE(waitForResult(LEAF_SECONDS + 1));
	EXPECT_EQ(results, std::vector{true});
}

TEST_F(QteMinigameTest, CatchingFewerLeavesLoses)
{
	const auto &game = startMinigame<CollectFallen>(LEAF_SECONDS);
	ASSERT_NO_FATAL_FAILURE(catchLeaves(game, 5));
	// The five leaves asked for are a minimum. Ten or more would win, and the test would then say
	// nothing about losing.
	ASSERT_LT(game.getCaughtLeaves(), 10) << "a tap has caught many leaves at once";
	ASSERT_TRUE(waitForResult(LEAF_SECONDS + 1));
	EXPECT_EQ(results, std::vector{false});
}

// ---------------------------------------------------------------- joining stars

TEST_F(QteMinigameTest, JoiningTheStarsInOrderWinsOnlyOnce)
{
	const auto [first, second, third] = startMinigame<TouchUnlock>(STAR_SECONDS).getStarPositions();
	putFingerDown(first);
	moveFinger(second);
	EXPECT_TRUE(results.empty());
	moveFinger(third);
	EXPECT_EQ(results, std::vector{true});

	// This runs past the time limit, when a game still counting down would report a second result.
	tick(STAR_SECONDS + 1);
	EXPECT_EQ(results.size(), 1u) << "a game that is won can't time out";
}

TEST_F(QteMinigameTest, StarsNotJoinedInTimeLose)
{
	startMinigame<TouchUnlock>(STAR_SECONDS);
	ASSERT_TRUE(waitForResult(STAR_SECONDS + 1));
	EXPECT_EQ(results, std::vector{false});
}

TEST_F(QteMinigameTest, LiftingTheFingerResetsTheStars)
{
	const auto &game = startMinigame<TouchUnlock>(STAR_SECONDS);
	const auto [first, second, third] = game.getStarPositions();
	putFingerDown(first);
	moveFinger(second);
	ASSERT_EQ(game.countReachedStars(), 2);

	liftFinger();
	EXPECT_EQ(game.countReachedStars(), 0);
}

TEST_F(QteMinigameTest, SkippingAStarResetsTheStars)
{
	const auto &game = startMinigame<TouchUnlock>(STAR_SECONDS);
	const auto [first, second, third] = game.getStarPositions();
	putFingerDown(first);
	ASSERT_EQ(game.countReachedStars(), 1);

	// The finger goes from the first star straight to the third, so even the first no longer
	// counts.
	moveFinger(third);
	EXPECT_EQ(game.countReachedStars(), 0);
}

// ---------------------------------------------------------------- pictures

TEST_F(QteMinigamePictureTest, CatchingLeaves)
{
	const auto &game = startMinigame<CollectFallen>(LEAF_SECONDS);
	const Size screen = the<Theatre>().visibleSize();
	// The finger rests in the middle and is not lifted, so a leaf is caught when it comes to the
	// finger.
	putFingerDown({screen.width / 2, screen.height / 2});
	EXPECT_TRUE(wait([&] { return game.getCaughtLeaves() > 0; }, LEAF_SECONDS));
	savePicture("toy_leaves");
}

TEST_F(QteMinigamePictureTest, JoiningStars)
{
	const auto &game = startMinigame<TouchUnlock>(STAR_SECONDS);
	const auto [first, second, third] = game.getStarPositions();
	putFingerDown(first);
	moveFinger(second);
	// The finger stops halfway to the third star, too far away to reach it, so the picture shows
	// an unfinished line.
	moveFinger((second + third) * 0.5f);
	EXPECT_EQ(game.countReachedStars(), 2);
	savePicture("toy_stars");
}

TEST_F(QteMinigamePictureTest, TappingForTheNextLevel)
{
	int reachedLevel = 0;
	const TapGame settings{
		.seconds = 9, .buttons = 2, .levels = 3, .tapsPerLevel = {3, 6, 9}, .onLevelReached = [&](int level) {
			reachedLevel = level;
		}};
	the<Theatre>().stage()->add(std::make_shared<QuickClick>(settings), LayerOrder::eMiniGameLayer);
	tick(0.5);

	const Size screen = the<Theatre>().visibleSize();
	const Vec2 rightButton{screen.width - 100, screen.height / 2};
	// Five taps pass the 3 needed for the first level but stay below the 6 of the second, so level
	// 1 is the last one reported.
	for(int i = 0; i < 5; i++)
		tap(rightButton);
	tick(0.2); // the praise grows
	EXPECT_EQ(reachedLevel, 1);
	savePicture("toy_taps");
}

/*
 * Plays the minigames with simulated fingers, to check when they are won and to save pictures of
 * them. A shared base template enters the game, puts a minigame on the stage and turns lists of
 * points into strokes. Each result arrives through a callback in one global list, which the tests
 * read. A stroke leaves the finger down, so a test must lift it before it starts another one.
 */
#include "GameTest.h"
#include "core/Enums.h"
#include "engine/Input.h"
#include "engine/Theatre.h"
#include "features/qte/CollectFallen.h"
#include "features/qte/QuickClick.h"
#include "features/qte/TouchUnlock.h"

namespace {
// Returns the first game of this type on the stage, so a finished game must be removed before
// another of its type is opened.
template <class Game> Game &findMinigame()
{
	for(Node *node : the<Theatre>().stage()->children())
		if(auto *game = dynamic_cast<Game *>(node))
			return *game;
	throw std::logic_error("no game");
}
std::vector<bool> results;
const auto recordResult = [](bool won) { results.push_back(won); };

template <class Test> class Minigames : public Test {
protected:
	Minigames()
	{
		// The list is global and would otherwise still hold the results of the previous test.
		results.clear();
		this->enterGame();
	}
	template <class Game> Game &openMinigame(double seconds)
	{
		the<Theatre>().stage()->add(std::make_shared<Game>(seconds, recordResult),
									LayerOrder::eULTips); // in front of the town
		this->tick();
		return findMinigame<Game>();
	}
	void drawStroke(std::initializer_list<Vec2> points)
	{
		// The finger goes down on the first point and is then also moved there, so a stroke of a
		// single point still produces a movement. There is a tick after each point, which lets the
		// game see them one by one.
		the<Input>().touchBegan(1, *points.begin());
		for(Vec2 point : points) {
			the<Input>().touchMoved(1, point);
			this->tick();
		}
	}
	void liftFinger()
	{
		the<Input>().touchEnded(1, {});
		this->tick();
	}
};
class ToysTest : public Minigames<GameTest> {
protected:
	// Returns null while no leaf is in sight. Leaves that are hidden or have fallen below the
	// lower edge don't count.
	const Node *findFallingLeaf(const Node &game)
	{
		for(const Node *child : game.children()) {
			const bool isLeaf = child->rotation() != 0; // nothing else in the game is turned
			if(isLeaf && child->visible() && child->position().y > 0)
				return child;
		}
		return nullptr;
	}
};
class ToysPictureTest : public Minigames<GamePictureTest> {};
}

TEST_F(ToysTest, CatchingTenLeavesWins)
{
	const auto play = [this](int leavesToCatch) {
		results.clear();
		auto &game = openMinigame<CollectFallen>(4);
		// Each round lasts at least the tick in liftFinger, so time goes on even without a leaf.
		// Once enough leaves are caught, the loop just waits for a result. With one leaf, that is
		// the defeat when the 4 seconds are over.
		while(results.empty()) {
			if(const Node *leaf = findFallingLeaf(game); leaf && game.getCaughtLeaves() < leavesToCatch)
				drawStroke({leaf->position()});
			liftFinger();
		}
		game.remove();
		return results.front();
	};
	EXPECT_TRUE(play(CollectFallen::WIN_THRESHOLD));
	EXPECT_FALSE(play(1));
}

TEST_F(ToysTest, StarsMustBeJoinedInOrderInOneStroke)
{
	auto &game = openMinigame<TouchUnlock>(5);
	const auto [one, two, three] = game.getStarPositions();
	drawStroke({one, two});
	EXPECT_EQ(game.countReachedStars(), 2);

	// Lifting the finger before the last star loses the progress.
	liftFinger();
	EXPECT_EQ(game.countReachedStars(), 0);
	// This stroke leaves out the second star, and not even the first one still counts afterwards.
	drawStroke({one, three});
	EXPECT_EQ(game.countReachedStars(), 0);

	liftFinger();
	drawStroke({one, two, three});
	EXPECT_EQ(results, std::vector{true});

	// Longer than the 5 seconds of the game, so a timeout would have added a second result.
	tick(6);
	EXPECT_EQ(results.size(), 1u) << "a game that was won can't time out";
}

TEST_F(ToysPictureTest, BothMinigames)
{
	openMinigame<CollectFallen>(4);
	drawStroke({{400, 300}, {450, 300}});
	tick(1.6);
	savePicture("toy_leaves");

	liftFinger();
	findMinigame<CollectFallen>().remove();
	const auto [one, two, three] = openMinigame<TouchUnlock>(5).getStarPositions();
	// The stroke ends halfway between the last two stars and the finger stays down, so the picture
	// shows an unfinished line.
	drawStroke({one, two, (two + three) * 0.5f});
	savePicture("toy_stars");
}

TEST_F(ToysPictureTest, TapMinigame)
{
	the<Theatre>().stage()->add(
		std::make_shared<QuickClick>(TapGame{.seconds = 9, .buttons = 2, .levels = 3, .tapsPerLevel = {3, 6, 9}}),
		LayerOrder::eMiniGameLayer);
	tick(0.5);
	// Five taps pass the first threshold of 3 and stay one short of the second, which is 6.
	for(int i = 0; i < 5; i++)
		tap(Vec2{the<Theatre>().visibleSize().width - 100, the<Theatre>().visibleSize().height / 2});
	tick(0.2);
	savePicture("toy_taps");
}

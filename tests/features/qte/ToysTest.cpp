#include "GameTest.h"
#include "core/Enums.h"
#include "engine/Input.h"
#include "engine/Theatre.h"
#include "features/qte/CollectFallen.h"
#include "features/qte/QuickClick.h"
#include "features/qte/TouchUnlock.h"

namespace {
template <class Game> Game &shown()
{
	for(Node *it : the<Theatre>().stage()->children())
		if(auto *game = dynamic_cast<Game *>(it))
			return *game;
	throw std::logic_error("no game");
}
std::vector<bool> ends;
const auto end = [](bool won) { ends.push_back(won); };

template <class Test> class Toys : public Test {
protected:
	Toys()
	{
		ends.clear();
		this->enterGame();
	}
	template <class Game> Game &open(double seconds)
	{
		the<Theatre>().stage()->add(std::make_shared<Game>(seconds, end), LayerOrder::eULTips); // in front of the town
		this->tick();
		return shown<Game>();
	}
	void stroke(std::initializer_list<Vec2> way)
	{
		the<Input>().touchBegan(1, *way.begin());
		for(Vec2 at : way) {
			the<Input>().touchMoved(1, at);
			this->tick();
		}
	}
	void lift()
	{
		the<Input>().touchEnded(1, {});
		this->tick();
	}
};
class ToysTest : public Toys<GameTest> {};
class ToysPictureTest : public Toys<GamePictureTest> {};
}

TEST_F(ToysTest, CatchingTenLeavesWins)
{
	auto &game = open<CollectFallen>(4);
	the<Input>().touchBegan(1, {300, 300});
	for(int i = 0; ends.empty(); i++) {
		if(game.getCaughtLeaves() < CollectFallen::WIN_THRESHOLD)
			the<Input>().touchMoved(1, {100.f + i * 97 % 900, 300});
		tick();
	}
	EXPECT_EQ(ends, std::vector{game.getCaughtLeaves() >= CollectFallen::WIN_THRESHOLD});
	game.remove();
	open<CollectFallen>(1);
	tick(2);
	EXPECT_FALSE(ends.back());
}

TEST_F(ToysTest, StarsMustBeJoinedInOrderInOneStroke)
{
	auto &game = open<TouchUnlock>(5);
	const auto [one, two, three] = game.getStarPositions();
	stroke({one, two});
	EXPECT_EQ(game.countReachedStars(), 2);
	lift();
	EXPECT_EQ(game.countReachedStars(), 0);
	stroke({one, three});
	EXPECT_EQ(game.countReachedStars(), 0);
	lift();
	stroke({one, two, three});
	EXPECT_EQ(ends, std::vector{true});
	tick(6);
	EXPECT_EQ(ends.size(), 1u) << "a game that was won can't time out";
}

TEST_F(ToysPictureTest, BothMinigames)
{
	open<CollectFallen>(4);
	stroke({{400, 300}, {450, 300}});
	tick(1.6);
	picture("toy_leaves");
	lift();
	shown<CollectFallen>().remove();
	const auto [one, two, three] = open<TouchUnlock>(5).getStarPositions();
	stroke({one, two, (two + three) * 0.5f});
	picture("toy_stars");
}

TEST_F(ToysPictureTest, TapMinigame)
{
	the<Theatre>().stage()->add(
		std::make_shared<QuickClick>(TapGame{.seconds = 9, .buttons = 2, .levels = 3, .tapsPerLevel = {3, 6, 9}}),
		LayerOrder::eMiniGameLayer);
	tick(0.5);
	for(int i = 0; i < 5; i++)
		tap(Vec2{the<Theatre>().visibleSize().width - 100, the<Theatre>().visibleSize().height / 2});
	tick(0.2);
	picture("toy_taps");
}

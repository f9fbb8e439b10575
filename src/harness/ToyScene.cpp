/*
 * Creates stages that repeat one minigame endlessly. play adds the game with a callback for its
 * end, which shows the result, waits, and then empties the stage and calls play again with the
 * same duration.
 */
#include "harness/ToyScene.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "features/qte/CollectFallen.h"
#include "features/qte/TouchUnlock.h"

namespace {
template <class Game> void play(Stage &stage, double seconds)
{
	constexpr double RESULT_SECONDS = 1.5; // for reading the result
	const auto playAgain = [&stage, seconds] {
		stage.removeChildren();
		play<Game>(stage, seconds);
	};
	const auto onEnded = [&stage, playAgain](bool won) {
		auto &result = stage.addNew<Label>(won ? "赢了" : "再来", TextStyle{.size = 72, .outline = 4});
		result.setPosition(stage.size().width / 2, stage.size().height / 2);
		// Runs on the stage, because playAgain removes the stage's children, including the game
		// and the result.
		stage.run(sequence(wait(RESULT_SECONDS), call(playAgain)));
	};
	stage.add(std::make_shared<Game>(seconds, onEnded));
}

template <class Game> std::shared_ptr<Stage> createMinigameScene(double seconds)
{
	const auto stage = std::make_shared<Stage>();
	play<Game>(*stage, seconds);
	return stage;
}
}

std::shared_ptr<Stage> createFallingLeavesScene()
{
	return createMinigameScene<CollectFallen>(4);
}

std::shared_ptr<Stage> createStarJoiningScene()
{
	return createMinigameScene<TouchUnlock>(3);
}

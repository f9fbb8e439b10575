#include "harness/ToyScene.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "features/qte/CollectFallen.h"
#include "features/qte/TouchUnlock.h"

namespace {
template <class Game> void play(Stage &stage, double seconds)
{
	constexpr double REST = 1.5; // seconds for reading the result
	stage.add(std::make_shared<Game>(seconds, [&stage, seconds](bool won) {
		auto &words = stage.addNew<Label>(won ? "赢了" : "再来", TextStyle{.size = 72, .outline = 4});
		words.setPosition(stage.size().width / 2, stage.size().height / 2);
		stage.run(sequence(wait(REST), call([&stage, seconds] {
							   stage.removeChildren();
							   play<Game>(stage, seconds);
						   })));
	}));
}

template <class Game> std::shared_ptr<Stage> sceneOf(double seconds)
{
	const auto stage = std::make_shared<Stage>();
	play<Game>(*stage, seconds);
	return stage;
}
}

std::shared_ptr<Stage> createFallingLeavesScene()
{
	return sceneOf<CollectFallen>(4);
}

std::shared_ptr<Stage> createStarJoiningScene()
{
	return sceneOf<TouchUnlock>(3);
}

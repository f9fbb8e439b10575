/*
 * Rolls one or two dice on the stage and reports once when they have come to rest. A die plays
 * "stand", then the movement of its face, then lies still for a moment, removes itself and calls
 * its callback. Dice are found again by their tags on the stage, so no list of them is kept.
 */
#include "features/dailytask/DailyTaskDice.h"
#include "app/GameMgr.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Signal.h"
#include "engine/Theatre.h"
#include "features/dailytask/DiceGamble.h"

namespace {
constexpr int DICE_TAGS[] = {56, 57}; // on the stage
}

DailyTaskDice::DailyTaskDice(int face, std::function<void()> onStopped)
	: Graph(DIE_FIGURE), face(face), onStopped(std::move(onStopped))
{
	constexpr float FIGURE_SCALE = 4;
	constexpr double FALL_SECONDS = 1;
	setGraphScale(FIGURE_SCALE * the<GameMgr>().getScaleFactor());
	run(ease(Ease::out, scaleTo(FALL_SECONDS, 0.5f)));
}

void DailyTaskDice::initAfterResLoaded()
{
	runAnimation("stand");
}

void DailyTaskDice::animationHandler(const std::string &movement)
{
	// The end of "stand" starts the roll, so a face of 4 plays "run4". The end of the roll leads
	// to the rest below.
	if(movement == "stand")
		return runAnimation("run" + std::to_string(face));

	run(sequence(wait(DIE_REST_SECONDS), call([this] {
					 const auto callback = std::move(onStopped); // remove() may destroy this die
					 remove();
					 callIfSet(callback);
				 })));
}

void throwDice(const std::vector<int> &faces, std::function<void()> onStopped)
{
	constexpr float DISTANCE_FROM_CENTRE = 150; // of each of two dice
	// Old dice have to go first, since the new ones take the same tags.
	removeDice();

	Stage &stage = *the<Theatre>().stage();
	const Size screen = the<Theatre>().visibleSize();
	for(size_t i = 0; i < faces.size(); i++) {
		const bool isLast = i + 1 == faces.size();
		// Only the last die carries the callback. An empty list throws nothing and never calls it.
		const auto die = std::make_shared<DailyTaskDice>(faces[i], isLast ? onStopped : nullptr);

		float offset = 0;
		// With a scale factor of 1 and a screen 1280 wide, two dice lie at 490 and 790, and a
		// single one at 640. There may be at most two faces, as DICE_TAGS has two entries.
		if(faces.size() > 1)
			offset = i == 0 ? -DISTANCE_FROM_CENTRE : DISTANCE_FROM_CENTRE;
		die->setPosition(screen.width / 2 + offset * the<GameMgr>().getScaleFactor(), screen.height / 2);

		stage.add(die, LayerOrder::eULTips, DICE_TAGS[i]);
		die->loadAnimate();
	}
	the<SoundManager>().playEffect("sound/ui/throw_dice.wav");
}

void removeDice()
{
	Stage *stage = the<Theatre>().stage();
	if(!stage)
		return;
	for(const int tag : DICE_TAGS)
		if(auto *die = dynamic_cast<DailyTaskDice *>(stage->findChild(tag)))
			die->remove();
}

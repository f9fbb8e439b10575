/*
 * Runs one search at a time: the request goes out while the curtain closes, and the result stored
 * by setResult is picked up by a check that repeats behind the magnifying glass.
 */
#include "features/campwar/TargetSearch.h"
#include "battle/show/SceneEffect.h"
#include "core/MultiLang.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "features/campwar/CampWarController.h"

TargetSearch::TargetSearch(CampWarCurtain &curtain, std::function<void(int result)> onFinished)
	: curtain(curtain), onFinished(std::move(onFinished))
{
}

void TargetSearch::start()
{
	constexpr int MAX_CHECKS = 6;
	running = true;
	// A result left from an earlier search would end this one at its first check, so it is cleared
	// before the new request.
	result.reset();
	checksLeft = MAX_CHECKS;
	curtain.close(CampWarCurtain::Painting::day, [this] { showMagnifyingGlass(); });
	the<CampWarController>().search_target();
}

// The player sees the search for at least two seconds, even if the reply has already arrived.
void TargetSearch::showMagnifyingGlass()
{
	constexpr double CHECK_INTERVAL = 2; // seconds
	const auto picture = std::make_shared<Node>();
	const auto magnifyingGlass = SceneEffect::create(MAGNIFYING_GLASS_EFFECT, {.removes = false});
	magnifyingGlass->setScale(3);
	picture->add(magnifyingGlass);
	auto &label = picture->addNew<Label>(text("campwar.searching"), TextStyle{.size = 36, .outline = 3});
	label.setY(-190);

	picture->run(forever(sequence(wait(CHECK_INTERVAL), call([this] { finishIfReplied(); }))));
	curtain.addInFront(picture);
}

void TargetSearch::finishIfReplied()
{
	constexpr int SEARCH_FAILED = 5;
	// With six checks two seconds apart, a search without reply ends about 12 seconds after the
	// glass appears, with code 5.
	checksLeft--;
	if(!result && checksLeft > 0)
		return;
	running = false;
	onFinished(result.value_or(SEARCH_FAILED));
}

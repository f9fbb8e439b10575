/*
 * Sends a light along a curve to where the collector stood at the start; it doesn't follow him.
 */
#include "battle/show/CollectFlight.h"
#include "battle/fighter/Obj.h"
#include "battle/show/SkillEffect.h"
#include "engine/Action.h"
#include "scene/Game.h"

void flyToCollector(Vec2 from, const Obj &collector, std::function<void()> arrived)
{
	constexpr int AutoCollectResId = 505;
	constexpr double SECONDS = 0.6;
	Node *layer = the<Game>().layer(LayerOrder::eEffectLayer);
	if(!layer)
		return;
	const auto light = SkillEffect::create(AutoCollectResId, {.movement = 1, .hides = false});
	light->setPosition(from);
	layer->add(light);
	const Vec2 to = collector.position();
	light->run(sequence(curveTo(SECONDS, from - Vec2{0, 40}, to + Vec2{0, 180}, to + Vec2{0, 100}),
						call([&light = *light, arrived = std::move(arrived)] {
							// Set only on arrival, so that the end of movement 1 during the flight
							// can't remove the light. The end of movement 2 does.
							light.onAnimationEnd = [&light](const std::string &) { light.remove(); };
							light.replay(2);
							if(arrived)
								arrived();
						})));
}

/*
 * Queues a one-shot success effect instead of playing it at once, so that it waits for its turn
 * among the other announcements.
 */
#include "ui/SuccessEffect.h"
#include "app/GameMgr.h"
#include "battle/show/SceneEffect.h"
#include "core/Enums.h"
#include "engine/Runtime.h"
#include "ui/NodeTools.h"
#include "ui/Turns.h"

void playSuccessAnimation(const char *animation, float heightAboveMiddle)
{
	constexpr int TEXT_EFFECT = 38;
	if(!the<GameMgr>().getGameScene())
		return;
	the<Turns>().enqueueAnnouncement(Turns::success, [=] {
		const auto effect = SceneEffect::create(TEXT_EFFECT, {.movement = animation});
		placeInMiddle(*effect, heightAboveMiddle);
		// Fetched again, because the entry may start long after the check above.
		the<GameMgr>().getGameScene()->add(effect, LayerOrder::eULTips);
		return effect;
	});
}

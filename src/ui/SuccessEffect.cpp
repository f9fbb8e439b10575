#include "ui/SuccessEffect.h"
#include "app/GameMgr.h"
#include "battle/show/SceneEffect.h"
#include "core/Enums.h"
#include "engine/Theatre.h"
#include "ui/Turns.h"

void playSuccessAnimation(const char *animation, float heightAboveMiddle)
{
	constexpr int WORDS = 38;
	if(!the<GameMgr>().getGameScene())
		return;
	const Size screen = the<Theatre>().visibleSize();
	const Vec2 at{screen.width / 2, screen.height / 2 + heightAboveMiddle};
	the<Turns>().enqueueAnnouncement(Turns::success, [=] {
		const auto effect = SceneEffect::create(WORDS, {.movement = animation});
		effect->setPosition(at);
		the<GameMgr>().getGameScene()->add(effect, LayerOrder::eULTips);
		return effect;
	});
}

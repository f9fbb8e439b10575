#include "ui/SuccessEffect.h"
#include "app/GameMgr.h"
#include "battle/show/SceneEffect.h"
#include "core/Enums.h"
#include "engine/Theatre.h"
#include "ui/Turns.h"

void playSuccessAnimation(const char *animation, float heightAboveMiddle)
{
	constexpr int TEXT_EFFECT = 38;
	if(!the<GameMgr>().getGameScene())
		return;
	const Size screen = the<Theatre>().visibleSize();
	const float scale = the<GameMgr>().getScaleFactor();
	const Vec2 position{screen.width / 2, screen.height / 2 + heightAboveMiddle * scale};
	the<Turns>().enqueueAnnouncement(Turns::success, [=] {
		const auto effect = SceneEffect::create(TEXT_EFFECT, {.movement = animation});
		effect->setPosition(position);
		effect->setScale(scale);
		the<GameMgr>().getGameScene()->add(effect, LayerOrder::eULTips);
		return effect;
	});
}

#include "ui/SuccessEffect.h"
#include "app/GameMgr.h"
#include "battle/show/SceneEffect.h"
#include "core/Enums.h"
#include "engine/Theatre.h"
#include "ui/Turns.h"

void playSuccess(const char *movement, float raised)
{
	constexpr int WORDS = 38;
	if(!the<GameMgr>().getGameScene())
		return;
	const Size screen = the<Theatre>().visibleSize();
	const Vec2 at{screen.width / 2, screen.height / 2 + raised};
	the<Turns>().tell(Turns::success, [=] {
		const auto effect = SceneEffect::create(WORDS, {.movement = movement});
		effect->setPosition(at);
		the<GameMgr>().getGameScene()->add(effect, LayerOrder::eULTips);
		return effect;
	});
}

#include "ui/SuccessEffect.h"
#include "app/GameMgr.h"
#include "battle/show/SceneEffect.h"
#include "core/Enums.h"
#include "engine/Theatre.h"
#include "ui/News.h"

void playSuccess(const char *movement, const Node *thing)
{
	constexpr int WORDS = 38;
	constexpr Vec2 OVER_MIDDLE{0, 50}, AT_FOOT{0, -96};
	if(!the<GameMgr>().getGameScene())
		return;
	const Size screen = the<Theatre>().visibleSize();
	const Vec2 at = thing ? thing->worldOf({}) + AT_FOOT : Vec2{screen.width / 2, screen.height / 2} + OVER_MIDDLE;
	the<News>().tell(News::success, {[=] {
		const auto effect = SceneEffect::create(WORDS, {.movement = movement});
		effect->setPosition(at);
		the<GameMgr>().getGameScene()->add(effect, LayerOrder::eULTips);
		return effect;
	}});
}

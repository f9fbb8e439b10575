#include "ui/SuccessEffect.h"
#include "app/GameMgr.h"
#include "battle/show/SceneEffect.h"
#include "core/Enums.h"
#include "engine/Theatre.h"

void playSuccess(const char *movement)
{
	constexpr int WORDS = 38, WORDS_TAG = 3800;
	constexpr float OVER_MIDDLE = 50;
	const auto scene = the<GameMgr>().getGameScene();
	if(!scene)
		return;
	for(Node *earlier : scene->children()) // else its words stand behind these
		if(earlier->tag == WORDS_TAG)
			earlier->remove();
	const Size screen = the<Theatre>().visibleSize();
	const auto effect = SceneEffect::create(WORDS, {.movement = movement});
	effect->setPosition(screen.width / 2, screen.height / 2 + OVER_MIDDLE);
	effect->tag = WORDS_TAG;
	scene->add(effect, LayerOrder::eULTips);
}

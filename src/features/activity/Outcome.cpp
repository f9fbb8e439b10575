/*
 * Plays an effect above the game scene with a picture in place of one of its layers. The word is
 * swapped in once the effect has loaded, and `then` is handed to the effect as its end callback.
 */
#include "features/activity/Outcome.h"
#include "app/GameMgr.h"
#include "battle/show/SceneEffect.h"
#include "core/Enums.h"
#include "engine/Sprite.h"
#include "engine/Theatre.h"

void showOutcome(const std::string &picture, Vec2 fromMiddle, std::function<void()> then)
{
	constexpr int WORD = 116;
	constexpr Vec2 ABOVE{0, 205}; // where the effect shows it
	const auto show = [picture](Graph &carrier) {
		constexpr float LARGE = 1.4f;
		const auto word = std::make_shared<Node>();
		word->make<Sprite>(picture).setScale(LARGE);
		carrier.getArmature()->setDisplay("Layer6", word);
		carrier.getArmature()->showDisplay("band", -1); // it would hide what the game shows
	};
	const auto effect = SceneEffect::create(WORD, {.loaded = show, .ended = std::move(then)});
	const Size screen = the<Theatre>().visibleSize();
	// Subtracting ABOVE cancels the height at which the effect draws the word: for `fromMiddle`
	// {0, 0} the effect sits 205 below the middle and the word exactly on it.
	effect->setPosition(Vec2{screen.width / 2, screen.height / 2} + fromMiddle - ABOVE);
	the<GameMgr>().getGameScene()->add(effect, LayerOrder::eULTips);
}

/*
 * Queues an announcement that plays an effect in the middle of the game scene, with the gained
 * power as a row of images attached to one of the effect's bones. The row is built in onLoaded,
 * since it needs the armature to hang on.
 */
#include "ui/PowerUpEffect.h"
#include "app/GameMgr.h"
#include "battle/show/SceneEffect.h"
#include "engine/Controls.h"
#include "engine/Runtime.h"
#include "ui/ArtNum.h"
#include "ui/NodeTools.h"
#include "ui/Turns.h"

namespace {
constexpr int POWER_UP_EFFECT = 116;
constexpr const char *FIGURE_BONE = "Layer6";

// The images for "+" and "power", then the number, centred.
std::shared_ptr<Node> makeFigure(int gain)
{
	the<Frames>().addSheet("ui/common_num");
	auto figure = std::make_shared<Node>();
	for(const char *word : {"common_zhandouli+.png", "common_zhandouli.png"})
		figure->addNew<Sprite>(word);
	figure->add(getArtNum("common_zhandouli", gain));
	alignInRow(figure->children(), 0);
	return figure;
}
}

void show_power_up_animation(int gain)
{
	if(gain <= 0 || !the<GameMgr>().getGameScene())
		return;
	// Both lambdas copy `gain`, because they may run after the function that created them has
	// returned.
	the<Turns>().enqueueAnnouncement(Turns::power, [gain] {
		const auto attachFigure = [gain](Graph &carrier) {
			carrier.getArmature()->attachNode(FIGURE_BONE, makeFigure(gain));
		};
		const auto effect = SceneEffect::create(POWER_UP_EFFECT, {.onLoaded = attachFigure});
		placeInMiddle(*effect);
		the<GameMgr>().getGameScene()->add(effect, LayerOrder::eULTips);
		return effect;
	});
}

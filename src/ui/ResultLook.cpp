#include "ui/ResultLook.h"
#include "battle/show/SceneEffect.h"
#include "core/Enums.h"
#include "engine/Runtime.h"
#include "scene/Game.h"
#include "ui/Portraits.h"

void showHeroInRays(Node &raysParent, Node &portraitParent)
{
	constexpr int RAYS = 63; // effect id
	constexpr float SCALE = 1.5f;
	const auto light = SceneEffect::create(RAYS, {.removes = false});
	light->setScale(SCALE);
	raysParent.add(light);
	if(const auto figure = createMainRoleHalf())
		portraitParent.add(figure);
}

void hideSceneFigures(bool hidden)
{
	if(Node *people = the<Game>().layer(LayerOrder::eObjLayer))
		people->setVisible(!hidden);
}

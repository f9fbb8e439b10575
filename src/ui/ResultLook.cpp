/*
 * Adds a light effect and the hero's portrait to nodes that the caller provides, and switches the
 * visibility of the scene's object layer.
 */
#include "ui/ResultLook.h"
#include "battle/show/SceneEffect.h"
#include "core/Enums.h"
#include "engine/Runtime.h"
#include "scene/Game.h"
#include "ui/Portraits.h"

void showHeroInRays(Node &raysParent, Node &portraitParent)
{
	constexpr int RAYS_EFFECT = 63;
	constexpr float RAYS_SCALE = 1.5f;
	const auto rays = SceneEffect::create(RAYS_EFFECT, {.removes = false});
	rays->setScale(RAYS_SCALE);
	raysParent.add(rays);
	// Without a portrait, the rays are shown alone.
	if(const auto portrait = createMainRoleHalf())
		portraitParent.add(portrait);
}

void hideSceneFigures(bool hidden)
{
	// The layer keeps its contents, so a call with false shows them again.
	if(Node *figures = the<Game>().layer(LayerOrder::eObjLayer))
		figures->setVisible(!hidden);
}

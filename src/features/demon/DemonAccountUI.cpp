#include "features/demon/DemonAccountUI.h"
#include "battle/show/SceneEffect.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "features/demon/DemonFight.h"
#include "ui/Portraits.h"

void DemonAccountUI::initUI()
{
	constexpr int RAYS = 63; // an effect
	constexpr float RAYS_SCALE = 1.5f;
	const auto rays = SceneEffect::create(RAYS, {.removes = false});
	rays->setScale(RAYS_SCALE);
	node("nodeEffect").add(rays);
	if(const auto half = createMainRoleHalf())
		node("nodeRoleHalf").add(half);
	node<Label>("ttfHarm").setText(std::to_string(result.harm));
	node<Label>("ttfContribution").setText(std::to_string(result.contribution));
	node<Label>("ttfAllContribution").setText(std::to_string(result.totalContribution));
	onButton("onClose", [this] { hideDlg(); });
}

void DemonAccountUI::hideCompletely()
{
	if(auto *fight = the<SceneFeatures>().current<DemonFight>())
		fight->leave();
}

/*
 * Draws a skill's icon into a node and puts a glow behind an icon.
 */
#include "features/skill/SkillIcons.h"
#include "battle/show/SceneEffect.h"
#include "ui/Portraits.h"

void showSkillIcon(Node &parent, int skillId)
{
	constexpr float SCALE = 0.8f;
	// Clearing comes first, so a skill without an icon leaves the node empty. It also removes a
	// glow added earlier.
	parent.removeChildren();
	if(const auto icon = getSkillIcon(skillId)) {
		icon->setScale(SCALE);
		parent.add(icon);
	}
}

void addSkillGlow(Node &icon)
{
	constexpr int GLOW_EFFECT = 36, BEHIND_ICON = -1;
	icon.add(SceneEffect::create(GLOW_EFFECT, {.removes = false}), BEHIND_ICON);
}

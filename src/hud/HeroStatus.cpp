#include "hud/HeroStatus.h"
#include "battle/show/HPBarMove.h"
#include "engine/Label.h"
#include "features/role/RoleController.h"
#include "hud/FighterPanel.h"
#include "hud/Hud.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"
#include "ui/Formats.h"

namespace {
constexpr int HERO_NAME = 10, HERO_LEVEL = 12, HERO_LIFE = 21, HERO_FORCE = 22; // tags in the layout's block
constexpr int TO_THE_RIGHT = 1; // the direction in which the buffs are lined up

// The life of a ghost's body never changes, so the HUD shows the values of the hero's own body.
const BattleAttr &getShownAttributes(MainRole &hero)
{
	const bool isGhost = hero.mTpltID == GHOST_MON_ID;
	return isGhost ? hero.getOriginalBody().attr : hero.attr;
}

std::string formatRoundedUp(double value, double limit)
{
	return std::to_string(int64_t(std::ceil(value))) + "/" + std::to_string(int64_t(std::ceil(limit)));
}
}

HeroStatus::HeroStatus(Hud &hud)
	: block(hud.blockWithTag(HERO_BLOCK)), name(block.requireChild<Label>(HERO_NAME)),
	  level(block.requireChild<Label>(HERO_LEVEL)), lifeLabel(hud.node<Label>("ttfRoleHpVal")),
	  forceLabel(hud.node<Label>("ttfRoleForceVal")),
	  life(block.requireChild(HERO_LIFE).addNew<HPBarMove>("zhandojiemian_hongtiao.png")),
	  force(block.requireChild(HERO_FORCE).addNew<Gauge>("zhandojiemian_lantiao.png")),
	  buffs({hud.find("roleBuffIconsMarker1"), hud.find("roleBuffIconsMarker2")}, TO_THE_RIGHT)
{
	life.setBarAnchor({0, 0.5f});
	force.setAnchor({0, 0.5f});
	name.setText(the<RoleController>().get_name());
	level.setX(name.position().x + name.size().width + LEVEL_GAP);
	showHeroLevel();
	updateMainRoleInfo();
}

void HeroStatus::showHeroLevel()
{
	level.setText(levelText(the<RoleController>().get_lv()));
}

void HeroStatus::updateMainRoleInfo(bool animated)
{
	MainRole *hero = the<Game>().getMainRole();
	if(!hero) // between two scenes
		return;
	const BattleAttr &attr = getShownAttributes(*hero);
	life.setPercentage(toPercent(attr.hp, attr.hpLim), animated);
	lifeLabel.setText(formatRoundedUp(attr.hp, attr.hpLim));
	updateHeroForce();
}

// Force recovers all the time, so it is updated without the life bar. Updating that as often would interrupt its
// animation after a hit.
void HeroStatus::updateHeroForce()
{
	MainRole *hero = the<Game>().getMainRole();
	if(!hero)
		return;
	const BattleAttr &attr = getShownAttributes(*hero);
	force.setPercent(toPercent(attr.force, attr.forceLim));
	forceLabel.setText(formatRoundedUp(attr.force, attr.forceLim));
}

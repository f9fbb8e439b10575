/*
 * Fills both fighter panels once on construction, then keeps them current through battle events.
 * The hero's values come from the role controller and the main role, the enemy's from the duel's
 * description of the rival. Events about anything but life and force are passed on to the fighting
 * HUD while that is visible.
 */
#include "features/duel/DuelUI.h"
#include "battle/BattleEvent.h"
#include "features/duel/Duel.h"
#include "features/role/RoleController.h"
#include "hud/BoutClock.h"
#include "hud/Huds.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"
#include "ui/Portraits.h"

DuelUI::DuelUI() : Hud("ui/duel"), hero(*this, "Main"), enemy(*this, "Enemy", true)
{
	node("nodeTime").addNew<BoutClock>();
	const Duel *duel = the<SceneFeatures>().getCurrentBout<Duel>();
	showsNumbers = !duel || duel->showsLifeInNumbers();

	const auto &player = the<RoleController>();
	hero.showIdentity(player.get_name(), player.get_lv(),
					  createRoleHeadSprite(player.get_career(), player.get_gender()));
	if(const MainRole *role = the<Game>().getMainRole()) {
		hero.showLife(role->attr.hp, role->attr.hpLim, false, showsNumbers);
		hero.showForce(role->attr.force, role->attr.forceLim);
	}

	if(!duel)
		return;
	const Rival &rival = duel->rival;
	enemy.showIdentity(rival.name, rival.lv, createRoleHeadSprite(rival.career, rival.gender));
	// The rival starts with full life and force, since the limit serves as both the current value
	// and the maximum. Without attributes, both are 0.
	const double life = rival.battle_attr ? rival.battle_attr->hpLim : 0;
	const double force = rival.battle_attr ? rival.battle_attr->forceLim : 0;
	enemy.showLife(life, life, false, showsNumbers);
	enemy.showForce(force, force);
}

// Only life and force are shown here. All other events go to the battle's HUD below.
void DuelUI::battleEventListener(const BattleEvent &event)
{
	const bool isShownHere = event.type == EventType::eBattleHit || event.type == EventType::eRoleForceUpdate;
	if(!isShownHere) {
		Hud *battleHud = the<Huds>().at(HudKind::fighting);
		if(battleHud && battleHud->visible())
			battleHud->battleEventListener(event);
		return;
	}
	// Hits and force changes of fighters who aren't human must not reach the panels, because the
	// choice below would count them as the enemy's.
	if(!event.obj->isHuman())
		return;

	const BattleAttr &attributes = event.obj->attr;
	FighterPanel &panel = event.obj->getType() == ObjType::eMainRole ? hero : enemy;
	if(event.type == EventType::eBattleHit)
		panel.showLife(attributes.hp, attributes.hpLim, true, showsNumbers);
	else
		panel.showForce(attributes.force, attributes.forceLim);
}

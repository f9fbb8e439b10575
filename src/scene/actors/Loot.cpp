/*
 * Turns a monster's loss of life into dropped items and, on its death, into new monsters.
 * `onLifeLoss` must run before the damage is subtracted, since it works out the remaining life
 * itself.
 */
#include "scene/actors/Loot.h"
#include "battle/BattleAuthority.h"
#include "config/tables/MonsterCfg.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/actors/DropItem.h"
#include "scene/actors/Monster.h"
#include "scene/brains/Brain.h"
#include "scene/map/MapLayer.h"

void Loot::onLifeLoss(double damage)
{
	dropItems(damage);
	// With 30 life, a damage of 40 kills. A monster already at 0 doesn't count, so further blows
	// create no more traps.
	const bool isKilled = me.attr.hp > 0 && me.attr.hp <= damage;
	if(isKilled)
		createTraps();
}

void Loot::dropItems(double damage)
{
	constexpr int MAX_OFFSET_X = 100, MAX_OFFSET_Y = 50;
	auto &random = the<GameRandom>();
	const auto drops = calcDropItemWithHp(me.attr.hp, me.attr.hp - damage, me.attr.hpLim, me.row.monDrop,
										  me.row.monDrop_independent, dropped, random);
	for(const DropRow &drop : drops) {
		// Gives -100 to 100: a number from 1 to 201, minus 101.
		const float offsetX = random.fromOneTo(2 * MAX_OFFSET_X + 1) - MAX_OFFSET_X - 1;
		const float offsetY = random.fromOneTo(2 * MAX_OFFSET_Y + 1) - MAX_OFFSET_Y - 1;
		DropItem::dropFrom(me, drop, {offsetX, offsetY}, guideId);
	}
}

void Loot::createTraps()
{
	for(const MonsterTrap &trap : me.row.trap_conf) {
		if(trap.type != ObjType::eMonster)
			continue;
		const auto monster = the<ObjMgr>().create(ObjType::eMonster, trap.id);
		if(!monster)
			continue;
		// The new monster takes over the areas and position before it joins the scene and its
		// brain starts.
		monster->actArea = me.actArea;
		monster->subArea = me.subArea;
		monster->setPosition(me.position());
		me.scene()->objJoinScene(monster);
		me.authority().onMonsterAdded(*monster);
		the<MapLayer>().waves.incMonsterCountInCurArea();
		monster->brain->start();
	}
}

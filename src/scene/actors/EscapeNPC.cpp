/*
 * Sets up an escorted NPC from its monster row, or from fallback values without one, and reports
 * what happens to it. Wounds set a flag on its brain, and its death becomes a scene event.
 */
#include "scene/actors/EscapeNPC.h"
#include "battle/BattleEvent.h"
#include "config/tables/MonsterCfg.h"
#include "core/Log.h"
#include "scene/Scene.h"
#include "scene/brains/EscortBrain.h"

std::shared_ptr<EscapeNPC> EscapeNPC::create(int monId)
{
	const MonsterRow *row = the<MonsterCfg>().get(monId);
	if(!row)
		ccwarn("EscapeNPC create with bad monId:%d", monId);
	return std::make_shared<EscapeNPC>(row ? row->res_id : monId, row);
}

EscapeNPC::EscapeNPC(int resId, const MonsterRow *row) : Obj(resId, ObjType::eEscapeNPC)
{
	brain = std::make_unique<EscortBrain>(*this);
	if(!row) {
		constexpr double SPEED = 400;
		ccwarn("using default values for EscapeNPC");
		attr.hp = 1;
		mSpeed = SPEED;
		return;
	}
	attr.cloneBA(*row);
	attr.hp = attr.hpLim;
	mTpltID = row->id;
	mSpeed = row->walkSpeed;
	// Centres the area on the NPC: a width of 100 reaches from -50 to 50.
	beAtkRect = {float(-row->beAtkRangeX / 2), 0, float(row->beAtkRangeX), float(row->beAtkRangeY)};
}

void EscapeNPC::initSceneConfig(const TileMap::Object &placed)
{
	oneForAll = placed.property("oneForAll") == "true";
}

void EscapeNPC::takeBlow(const Blow &blow)
{
	Obj::takeBlow(blow);
	// The cast relies on the constructor having installed an `EscortBrain`. Blows without damage
	// don't count as hurting the NPC.
	if(blow.damage > 0)
		static_cast<EscortBrain &>(*brain).mGetHurt = true;
}

void EscapeNPC::death()
{
	Obj::death();
	if(scene())
		scene()->events({EventType::eEscapeNPCDeath, this});
}

#include "scene/actors/Monster.h"
#include "battle/fighter/Act.h"
#include "config/Registry.h"
#include "config/tables/MonsterCfg.h"
#include "core/Log.h"

std::shared_ptr<Monster> Monster::create(int id)
{
	if(const MonsterRow *row = the<MonsterCfg>().get(id))
		return std::make_shared<Monster>(*row);
	ccerr("invalid monID %d", id);
	return nullptr;
}

Monster::Monster(const MonsterRow &row, ObjType::Value type) : Obj(row.res_id, type), row(row)
{
	attr = row;
	attr.hp = attr.hpLim;
	attr.force = attr.forceLim;
	mTpltID = row.id;
	mLvl = row.lvl;
	mSpeed = row.walkSpeed;
	superBodyOverride = row.super_body;
	beAtkRect = {float(-row.beAtkRangeX / 2), 0, float(row.beAtkRangeX), float(row.beAtkRangeY)};
	refloats.limit = the<Registry>().get("battleConf.totalRefloatLimPVE", 0);
}

int Monster::getMonsterType() const
{
	return row.monsterType;
}

void Monster::initSceneConfig(SceneConfig config)
{
	sceneConfig = std::move(config);
}

bool Monster::getIsBlocking() const
{
	return isBlockingConfig && row.monsterType == MonsterType::eNonLiving;
}

int Monster::hurtSound() const
{
	return attr.hp > 0 ? row.hitted_audio : row.dead_audio;
}

void Monster::did(const Act &act)
{
	if(act.state == ObjState::eRECOVER)
		superBody.extend(row.standup_super_body_time);
}

#include "scene/actors/NPC.h"
#include "config/tables/NpcCfg.h"

std::shared_ptr<NPC> NPC::create(int id)
{
	const NpcRow *row = the<NpcCfg>().get(id);
	return std::make_shared<NPC>(id, row ? row->res_id : 0);
}

NPC::NPC(int id, int resId) : Obj(resId, ObjType::eNPC), id(id)
{
	mTpltID = id;
}

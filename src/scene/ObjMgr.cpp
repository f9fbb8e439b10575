#include "scene/ObjMgr.h"
#include "core/Log.h"
#include "scene/actors/AssistNPC.h"
#include "scene/actors/EscapeNPC.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Mount.h"
#include "scene/actors/NPC.h"

namespace {
template <class T> std::shared_ptr<Obj> make(int resId)
{
	return std::make_shared<T>(resId);
}

template <class T> std::shared_ptr<Obj> create(int id)
{
	return T::create(id);
}

// A builder of another kind adds its row.
constexpr struct {
	ObjType::Value kind;
	std::shared_ptr<Obj> (*make)(int id);
} MAKERS[] = {
	{ObjType::eRole, make<Role>},
	{ObjType::eMainRole, make<MainRole>},
	{ObjType::eMonster, create<Monster>},
	{ObjType::eAssistNPC, create<AssistNPC>},
	{ObjType::eEscapeNPC, create<EscapeNPC>},
	{ObjType::eMount, create<Mount>},
	{ObjType::eNPC, create<NPC>},
};
}

std::shared_ptr<Obj> ObjMgr::create(ObjType::Value kind, int id)
{
	for(auto &it : MAKERS)
		if(it.kind == kind)
			if(auto made = it.make(id)) {
				made->loadAnimate();
				return made;
			}
	cclog("nothing to make of kind %d, number %d", kind, id);
	return nullptr;
}

#include "scene/ObjMgr.h"
#include "core/Log.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"

namespace {
template <class T> std::shared_ptr<Obj> make(int resId)
{
	return std::make_shared<T>(resId);
}

// A builder of another kind adds its row.
constexpr struct {
	ObjType::Value kind;
	std::shared_ptr<Obj> (*make)(int id);
} MAKERS[] = {
	{ObjType::eRole, make<Role>},
	{ObjType::eMainRole, make<MainRole>},
	{ObjType::eMonster, [](int id) -> std::shared_ptr<Obj> { return Monster::create(id); }},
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

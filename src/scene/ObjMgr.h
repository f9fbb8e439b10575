#pragma once
#include "core/Enums.h"
#include "net/ObjId.h"
#include <functional>
#include <memory>

class Obj;

// Makes what stands in scenes, by its kind and its number in that kind's table. It joins no scene yet.
//
// What a map will need can be made behind the preload screen: ask for it while the map is read, keep the id, and take
// the object by that id when its time has come.
class ObjMgr {
public:
	std::shared_ptr<Obj> create(ObjType::Value kind, int id); // null when there is no such thing

	// No id while a preload runs, and for players. It is the one that the object will have.
	ObjId requestPreload(ObjType::Value /*kind*/, int /*id*/) { return {}; }
	std::shared_ptr<Obj> getWithInstID(ObjId /*id*/) const { return nullptr; } // null when it was not preloaded
	void clearPreloadWithInstID(ObjId /*id*/) {}
	bool isMonsterRequested() const { return false; }
	void requestArmCache(int /*resId*/, int /*copies*/ = 1) {}						  // figures that will be needed at once
	void requestRoleAttackLightArmCache(int /*career*/, int /*gender*/, int /*copies*/) {}
};

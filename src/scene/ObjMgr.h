#pragma once
#include "core/Enums.h"
#include <memory>

class Obj;

// Makes what stands in scenes, by its kind and its number in that kind's table. It joins no scene yet.
class ObjMgr {
public:
	std::shared_ptr<Obj> create(ObjType::Value kind, int id); // null when there is no such thing
};

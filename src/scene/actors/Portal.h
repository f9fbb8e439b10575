#pragma once
#include "battle/fighter/Obj.h"

// A way out of the scene. None opens yet.
class Portal : public Obj {
public:
	explicit Portal(int resId) : Obj(resId, ObjType::ePortal) {}
	bool getNPCEscapeAndWin() const { return false; } // people flee through it, and that wins the battle
};

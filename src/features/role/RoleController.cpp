#include "features/role/RoleController.h"

void RoleController::store(const SCMD13000 &record)
{
	static_cast<DATA_GEN_ATTR &>(role) = record.ga;
	static_cast<DATA_BATTLE_ATTR &>(role) = record.ba;
}

void RoleController::openNewFunction(int function)
{
	open.insert(function);
	fresh.insert(function);
}

#include "scene/actors/Role.h"
#include "battle/fighter/Act.h"

void Role::did(const Act &act)
{
	if(act.state == ObjState::eRECOVER)
		invulnerable.extend(SAFE_ON_ITS_FEET);
}

#include "scene/actors/AssistNPC.h"
#include "config/tables/MonsterCfg.h"
#include "core/Log.h"

std::shared_ptr<AssistNPC> AssistNPC::create(int monId)
{
	if(const MonsterRow *row = the<MonsterCfg>().get(monId))
		return std::make_shared<AssistNPC>(*row);
	ccerr("invalid monID %d", monId);
	return nullptr;
}

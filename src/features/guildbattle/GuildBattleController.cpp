#include "features/guildbattle/GuildBattleController.h"
#include "net/GameSocket.h"
#include "net/messages/pt_40.h"
#include "scene/Scene.h"
#include "scene/actors/GuildStatue.h"

void GuildBattleController::start()
{
	the<GameSocket>().on<SCMD40223>([this](const SCMD40223 &state) { onState(state); });
}

void GuildBattleController::onState(const SCMD40223 &state)
{
	top_city_owner_career_gender = state.top_city_owner_career_gender;
	top_city_owner_guild_name = state.top_city_owner_guild_name;
	if(top_city_owner_career_gender == 0)
		return;
	for(Obj *statue : the<Scene>().findObjsByType(ObjType::eGuildBattleStatue))
		static_cast<GuildStatue *>(statue)->refreshData(top_city_owner_career_gender, top_city_owner_guild_name);
}

#include "features/login/FirstQueries.h"
#include "features/camp/CampController.h"
#include "features/demon/DemonController.h"
#include "features/equip/EquipController.h"
#include "features/friend/FriendController.h"
#include "features/guild/GuildController.h"
#include "features/mail/MailController.h"
#include "features/mount/MountController.h"
#include "features/sacredweapon/SacredWeaponController.h"
#include "features/skill/SkillController.h"
#include "features/task/TaskController.h"
#include "net/GameSocket.h"
#include "net/messages/pt_13.h"

namespace {
template <ClientMessage... Queries> void ask()
{
	(the<GameSocket>().send(Queries{}), ...);
}

// Sent in this order. If a feature has a controller, the controller sends the request.
constexpr void (*QUERIES[])() = {
	[] { the<EquipController>().queryInfo(); },
	[] { the<TaskController>().queryTaskInfo(); },
	[] { the<SkillController>().query_skill(); },
	ask<RequestRemainingModeEntries>, // how often each feature can still be used today
	[] { the<MailController>().requireUnreadMailNum(); },
	[] { the<CampController>().query_camp_visitor_num(); },
	[] { the<DemonController>().query_cur_active_demon(); },
	[] { the<SacredWeaponController>().query_info(); },
	[] { the<MountController>().query_info(); },
	[] { the<FriendController>().requestFriendList(); },
	ask<RequestWelfareGifts>, // rewards for being online
	[] { the<GuildController>().query_guild_skill(); },
	ask<RequestSevenDayOffer>, // rewards for logging in
	ask<RequestSlotLottery>,
};
}

void sendInitialRequests()
{
	for(auto query : QUERIES)
		query();
}

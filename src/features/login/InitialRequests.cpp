#include "features/login/InitialRequests.h"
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

// If a feature has a controller, the controller sends the request.
void sendInitialRequests()
{
	auto &socket = the<GameSocket>();
	the<EquipController>().queryInfo();
	the<TaskController>().queryTaskInfo();
	the<SkillController>().query_skill();
	socket.send(RequestRemainingModeEntries{}); // how often each feature can still be used today
	the<MailController>().requireUnreadMailNum();
	the<CampController>().query_camp_visitor_num();
	the<DemonController>().query_cur_active_demon();
	the<SacredWeaponController>().query_info();
	the<MountController>().query_info();
	the<FriendController>().requestFriendList();
	socket.send(RequestWelfareGifts{}); // rewards for being online
	the<GuildController>().query_guild_skill();
	socket.send(RequestSevenDayOffer{}); // rewards for logging in
	socket.send(RequestSlotLottery{});
}

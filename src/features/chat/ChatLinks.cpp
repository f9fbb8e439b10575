#include "features/chat/ChatLinks.h"
#include "core/MultiLang.h"
#include "features/activity/ShowActivities.h"
#include "features/chat/ChatItem.h"
#include "features/guide/GuideManager.h"
#include "features/team3v3/Team3v3Controller.h"
#include "scene/Game.h"
#include "ui/FloatingMsg.h"
#include "ui/Screens.h"

namespace {
// Whoever chats may send a link, so it opens only what a player may open anyhow, and hands nothing over.
constexpr const char *SCREENS[] = {
	"AbyssEntryUI",		"ArenaUI",		"AttackFormUI", "CampBankUI",	   "CampUI",		  "CharacterUI",
	"DailyTaskUI",		"DemonUI",		"DrawUI",		"DungeonEntryUI",  "EatingGameUI",	  "EliteDungeonUI",
	"EquipUI",			"ExpDungeonUI", "ExpeditionUI", "FriendUI",		   "GeneralUI",		  "GuardBarrierEntry",
	"GuildBattleEntry", "HandbookUI",	"HuntEntrance", "LoginRewardUI",   "MailUI",		  "MallUI",
	"MarsUI",			"MultiCopyUI",	"MysticMallUI", "ParkourEntrance", "PvpEntry",		  "RankEntry",
	"RankUI",			"RechargeUI",	"RingUI",		"SacredWeaponUI",  "ShiningWeaponUI", "TalentAndSkillUI",
	"TaskUI",			"Team3v3Entry", "TitleUI",		"TowerUI",		   "TrainingUI",	  "TrialBarrierUI",
	"WelfareUI",		"WingUI",		"WorldBossUI",	"ZuoqiUI",
};

void openScreen(const ChatLink &link)
{
	const std::string named = link["ui"];
	if(named == "ui/ShowActivities")
		return the<Screens>().show("ShowActivities",
								   {.record = ActivitySlip{link.number("activities_item").value_or(1)}});
	for(const std::string screen : SCREENS)
		if(named == "ui/" + screen)
			return the<Screens>().show(screen);
}

void joinTeam(const ChatLink &link)
{
	const auto team = link.number("team_id"), gold = link.number("gold");
	if(team && gold)
		the<Team3v3Controller>().onClickChatInvitation(link["inviter_name"], *team, *gold);
}
}

void followLink(const ChatLink &link, LinkPlace place)
{
	if(the<GuideManager>().isCurGuideForce())
		return;
	const bool onStrip = place == LinkPlace::strip;
	if(!link.functionOpen())
		return onStrip ? showMsg(text("common.function_not_open")) : showFailMsg(text("common.function_not_open"));
	if(!the<Game>().isTown())
		return onStrip ? void() : showFailMsg(text("chat.have_been_in_dungeon"));
	if(link.opensScreen())
		openScreen(link);
	else if(link.joins3v3() && !onStrip)
		joinTeam(link);
}

#include "features/chat/ChatLinks.h"
#include "core/MultiLang.h"
#include "features/activity/ShowActivities.h"
#include "features/chat/ChatItem.h"
#include "features/guide/GuideManager.h"
#include "features/team3v3/Team3v3Controller.h"
#include "scene/Game.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/Navigation.h"
#include "ui/Screens.h"

namespace {
// Any player can send a link. So it only opens screens that every player may open, and passes no arguments to them.
constexpr std::string_view SCREENS[] = {
	"AbyssEntryUI",		"ArenaUI",		"AttackFormUI", "CampBankUI",	   "CampUI",		  "CharacterUI",
	"DailyTaskUI",		"DemonUI",		"DrawUI",		"DungeonEntryUI",  "EatingGameUI",	  "EliteDungeonUI",
	"EquipUI",			"ExpDungeonUI", "ExpeditionUI", "FriendUI",		   "GeneralUI",		  "GuardBarrierEntry",
	"GuildBattleEntry", "HandbookUI",	"HuntEntrance", "LoginRewardUI",   "MailUI",		  "MallUI",
	"MarsUI",			"MultiCopyUI",	"MysticMallUI", "ParkourEntrance", "PvpEntry",		  "RankEntry",
	"RankUI",			"RechargeUI",	"RingUI",		"SacredWeaponUI",  "ShiningWeaponUI", "TalentAndSkillUI",
	"TargetUI",			"TaskUI",		"Team3v3Entry", "TitleUI",		   "TowerUI",		  "TrainingUI",
	"TrialBarrierUI",	"UnionListUI",	"WingUI",		"WorldBossUI",	   "ZuoqiUI",
};

// Screens of events. A link only opens them while the event is open.
constexpr std::pair<std::string_view, int> EVENTS[] = {
	{"DoubleSevenActUI", TownOffer::DoubleSeven},	   {"DrawRouletteUI", TownOffer::DrawRoulette},
	{"LimitedTimePurchaseUI", TownOffer::LimitedTime}, {"OneRmbActUI", TownOffer::OneYuan},
	{"ShootHalberdUI", TownOffer::ShootHalberd},	   {"SmallRechargeRewardUI", TownOffer::SmallRecharge},
	{"TenYuanActivityUI", TownOffer::TenYuan},		   {"WishingPoolUI", TownOffer::WishingPool},
};

// In a link, one of these folders precedes the screen's name.
constexpr std::string_view FOLDERS[] = {"ui/", "ui/guildbattle/", "ui/sacredWeapon/", "ui/team3v3/"};

void openScreen(const ChatLink &link)
{
	const std::string path = link["ui"];
	const std::string name = path.substr(path.rfind('/') + 1);
	const std::string folder = path.substr(0, path.size() - name.size());
	if(!std::ranges::count(FOLDERS, folder))
		return;

	auto &screens = the<Screens>();
	if(name == "ShowActivities") {
		ScreenArg arg; // without a position, the activity centre keeps its page if it is open
		if(const auto position = link.number("activities_item"))
			arg.record = ActivityLink{*position};
		return screens.show(name, arg);
	}
	if(name == "Welfare")
		return screens.show("WelfareUI");
	if(name == "UnionUI") // opens the list of all guilds if the player has no guild
		return goToFunction(FunctionIDS::Union);
	if(std::ranges::count(SCREENS, name))
		return screens.show(name);

	for(const auto &[eventScreen, townOffer] : EVENTS) {
		if(eventScreen != name)
			continue;
		if(the<Functions>().isOpen(townOffer))
			screens.show(name);
		else
			showFailMsg(text("common.function_not_open"));
		return;
	}
}

void joinTeam(const ChatLink &link)
{
	const auto team = link.number("team_id");
	const auto gold = link.number("gold");
	if(team && gold)
		the<Team3v3Controller>().onClickChatInvitation(link["inviter_name"], *team, *gold);
}
}

void followLink(const ChatLink &link, LinkPlace place)
{
	if(the<GuideManager>().isCurGuideForce())
		return;

	const bool isNotice = place == LinkPlace::strip;
	if(!link.isLinkedFunctionOpen()) {
		if(isNotice)
			showMsg(text("common.function_not_open"));
		else
			showFailMsg(text("common.function_not_open"));
		return;
	}
	if(!the<Game>().isTown()) {
		if(!isNotice)
			showFailMsg(text("chat.have_been_in_dungeon"));
		return;
	}

	if(link.isScreenLink())
		openScreen(link);
	else if(link.is3v3Invitation() && !isNotice)
		joinTeam(link);
}

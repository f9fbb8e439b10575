#include "features/chat/ChatLinks.h"
#include "core/MultiLang.h"
#include "features/chat/ChatItem.h"
#include "features/guide/GuideManager.h"
#include "features/team3v3/Team3v3Controller.h"
#include "scene/Game.h"
#include "ui/FloatingMsg.h"
#include "ui/Screens.h"

namespace {
constexpr std::pair<std::string_view, const char *> SCREENS[] = {
	{"ui/ShowActivities", "ShowActivities"},
	{"ui/RankEntry", "RankEntry"},
	{"ui/RankUI", "RankUI"},
	{"ui/MallUI", "MallUI"},
	{"ui/MysticMallUI", "MysticMallUI"},
	{"ui/DrawUI", "DrawUI"},
	{"ui/ArenaUI", "ArenaUI"},
	{"ui/RingUI", "RingUI"},
	{"ui/MarsUI", "MarsUI"},
	{"ui/PvpEntry", "PvpEntry"},
	{"ui/WorldBossUI", "WorldBossUI"},
	{"ui/MultiCopyUI", "MultiCopyUI"},
	{"ui/Team3v3Entry", "Team3v3Entry"},
	{"ui/GuildBattleEntry", "GuildBattleEntry"},
};

void openScreen(const ChatLink &link)
{
	const std::string named = link["ui"];
	for(auto &[ui, screen] : SCREENS)
		if(ui == named) {
			the<Screens>().show(screen, {.number = link.number("activities_item")});
			return;
		}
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

#include "features/team3v3/Team3v3TeamUI.h"
#include "battle/show/RoleGraph.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/RoleTpltCfg.h"
#include "core/GameClock.h"
#include "core/MultiLang.h"
#include "features/role/RoleController.h"
#include "features/team3v3/Team3v3Controller.h"
#include "features/team3v3/Team3v3InviteUI.h"
#include "scene/Dress.h"
#include "ui/ArtNum.h"
#include "ui/FloatingMsg.h"
#include "ui/NodeTools.h"

namespace {
constexpr double MATCHING_REST = 1, CALL_REST = 5; // seconds between two taps

// Whether a tap comes too soon after the last one that counted. If so, it shows a message.
bool isTooFast(std::optional<double> &last, double rest)
{
	const double now = the<GameClock>().timeSinceAppStart();
	const bool early = last && now < *last + rest;
	if(early)
		showFailMsg(text("common.click_too_fast"));
	else
		last = now;
	return early;
}

void showMember(Layout &flag, const DATA_TEAM_MEMBER &who)
{
	constexpr int RING = 54; // the light at the figure's feet
	const bool leads = flagTeams().getTeamInfo()->leader_id == who.player_id;
	flag.node<Label>("ttfName").setText(fill("Lv.%d %s", {who.lv, who.name}));
	flag.node("nodeReady").setVisible(!leads);
	flag.node("sprReady").setVisible(who.ready == 1);
	flag.node<Label>("ttfReady").setText(text(who.ready == 1 ? "3v3.ready" : "3v3.not_ready"));
	flag.node("nodePower").add(getCentredArtNum("common_zhandouli", who.power));
	Node &place = flag.node("nodeFigure");
	place.add(SceneEffect::create(RING, {.removes = false}));
	const auto figure = RoleGraph::create(the<RoleTpltCfg>().getByCareerGender(who.career, who.gender).res_id);
	dress(*figure, {.wing = who.wing_id, .weapon = who.shining_weapon});
	place.add(figure);
}
}

void Team3v3TeamUI::initUI()
{
	constexpr int PLACES = 3;
	onButton("onChangeReadyStatus", [this] { changeReadyStatus(); });
	onButton("onChangeMatchingStatus", [this] {
		if(flagTeams().matching_state() == MatchingStateType::init && !isTooFast(lastMatching, MATCHING_REST))
			flagTeams().startTeamMatching();
	});
	onButton("onGuildInvite", [this] {
		if(!isTooFast(lastCall, CALL_REST))
			flagTeams().send_guild_invitation();
	});
	node("ttfGoldenMatchTips").setVisible(flagTeams().need_gold());
	node("nodeLeader").setVisible(flagTeams().isLeader());
	node("nodeMember").setVisible(!flagTeams().isLeader());
	flags = &List<DATA_TEAM_MEMBER>::createIn(node("nodeListBg"),
											  {.repeat_x = PLACES, .enable_scroll = false, .enable_click = false});
	flags->renderItemHandler = [](ListItem &cell, const DATA_TEAM_MEMBER &who) {
		Layout &flag =
			cell.load("ui/team_3v3_member", {{"onInviteFriend", withClickSound([] { Team3v3InviteUI::showDlg(); })}});
		const bool there = bool(who.player_id);
		flag.node("nodeMember").setVisible(there);
		flag.node("nodeFree").setVisible(!there);
		flag.node("btnInvite").setVisible(flagTeams().isLeader());
		if(there)
			showMember(flag, who);
	};
	keepSubscription(flagTeams().news.connect([this](const RoomNews &news) {
		if(news.what == RoomNews::left)
			hideDlg();
		else
			showTeam();
	}));
	showTeam();
}

void Team3v3TeamUI::showTeam()
{
	const auto *team = flagTeams().getTeamInfo();
	if(!team)
		return;
	flags->set_data(team->team_members);
	flags->refresh();
	for(auto &who : team->team_members)
		if(who.player_id == the<RoleController>().getRoleID())
			node<Label>("ttfReadyStatus").setText(text(who.ready == 1 ? "3v3.cancel" : "3v3.ready"));
}

void Team3v3TeamUI::changeReadyStatus()
{
	if(const auto *team = flagTeams().getTeamInfo())
		for(auto &who : team->team_members)
			if(who.player_id == the<RoleController>().getRoleID())
				return flagTeams().setReady(who.ready != 1);
}

bool Team3v3TeamUI::blocksInterruptions() const
{
	return flagTeams().getIsInRoom() || flagTeams().isPlaying();
}

// Closing the screen leaves the team, or dissolves it if the player leads it. It also closes when the fight begins, and
// then the team must stay.
void Team3v3TeamUI::destroy(bool)
{
	if(flagTeams().getTeamInfo() && !flagTeams().isPlaying())
		flagTeams().leaveTeam();
}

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
// Shortest time in seconds between two taps that start the matching, or that invite the guild.
constexpr double MATCHING_REST = 1, INVITATION_REST = 5;

// If a tap comes too soon after the last accepted one, tells the player so and returns true.
bool refuseFastTap(std::optional<double> &last, double rest)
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
	const bool leads = team3v3Controller().getTeamInfo()->leader_id == who.player_id;
	flag.node<Label>("ttfName").setText(fillPlaceholders("Lv.%d %s", {who.lv, who.name}));
	flag.node("nodeReady").setVisible(!leads);
	flag.node("sprReady").setVisible(who.ready == 1);
	flag.node<Label>("ttfReady").setText(text(who.ready == 1 ? "3v3.ready" : "3v3.not_ready"));
	flag.node("nodePower").add(createCentredDigitImages("common_zhandouli", who.power));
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
	onButton("onChangeReadyStatus", [this] { toggleReady(); });
	onButton("onChangeMatchingStatus", [this] {
		if(team3v3Controller().matching_state() == MatchingStateType::init &&
		   !refuseFastTap(lastMatching, MATCHING_REST))
			team3v3Controller().startTeamMatching();
	});
	onButton("onGuildInvite", [this] {
		if(!refuseFastTap(lastGuildInvitation, INVITATION_REST))
			team3v3Controller().send_guild_invitation();
	});
	node("ttfGoldenMatchTips").setVisible(team3v3Controller().need_gold());
	node("nodeLeader").setVisible(team3v3Controller().isLeader());
	node("nodeMember").setVisible(!team3v3Controller().isLeader());
	flags = &List<DATA_TEAM_MEMBER>::createIn(node("nodeListBg"),
											  {.repeat_x = PLACES, .enable_scroll = false, .enable_click = false});
	flags->renderItemHandler = [](ListItem &cell, const DATA_TEAM_MEMBER &who) {
		Layout &flag =
			cell.load("ui/team_3v3_member", {{"onInviteFriend", withClickSound([] { Team3v3InviteUI::showDlg(); })}});
		const bool there = bool(who.player_id);
		flag.node("nodeMember").setVisible(there);
		flag.node("nodeFree").setVisible(!there);
		flag.node("btnInvite").setVisible(team3v3Controller().isLeader());
		if(there)
			showMember(flag, who);
	};
	keepSubscription(team3v3Controller().roomEvents.connect([this](const RoomEvent &news) {
		if(news.what == RoomEvent::left)
			hideDlg();
		else
			showTeam();
	}));
	showTeam();
}

void Team3v3TeamUI::showTeam()
{
	const auto *team = team3v3Controller().getTeamInfo();
	if(!team)
		return;
	flags->set_data(team->team_members);
	flags->refresh();
	for(auto &who : team->team_members)
		if(who.player_id == the<RoleController>().getRoleID())
			node<Label>("ttfReadyStatus").setText(text(who.ready == 1 ? "3v3.cancel" : "3v3.ready"));
}

void Team3v3TeamUI::toggleReady()
{
	if(const auto *team = team3v3Controller().getTeamInfo())
		for(auto &who : team->team_members)
			if(who.player_id == the<RoleController>().getRoleID())
				return team3v3Controller().setReady(who.ready != 1);
}

bool Team3v3TeamUI::blocksInterruptions() const
{
	return team3v3Controller().getIsInRoom() || team3v3Controller().isInOrEnteringFight();
}

// Closing the screen leaves the team, or dissolves it if the player leads it. It also closes when the fight begins, and
// then the team must stay.
void Team3v3TeamUI::destroy(bool)
{
	if(team3v3Controller().getTeamInfo() && !team3v3Controller().isInOrEnteringFight())
		team3v3Controller().leaveTeam();
}

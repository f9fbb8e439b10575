/*
 * Shows the members of the team and lets the leader invite players and start the search, while the
 * others declare themselves ready. The buttons only send requests through the controller. Its room
 * events lead back to showTeam(), which draws all places again from the controller's team, so this
 * screen keeps no copy of the team's state. When the player has left the team, the screen closes.
 */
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
// If a tap comes too soon after the last accepted one, tells the player so and returns false.
bool acceptTap(std::optional<double> &lastTap, double minSecondsBetweenTaps)
{
	const double now = the<GameClock>().timeSinceAppStart();
	// A refused tap doesn't extend the wait. With 5 seconds between taps and one accepted at 10, a
	// tap at 12 is refused and one at 15 is accepted. The first tap finds no earlier time and
	// always passes.
	if(lastTap && now < *lastTap + minSecondsBetweenTaps) {
		showFailMsg(text("common.click_too_fast"));
		return false;
	}
	lastTap = now;
	return true;
}

void showMember(Layout &flag, const DATA_TEAM_MEMBER &member)
{
	const auto *team = team3v3Controller().getTeamInfo();
	const bool isLeader = team && team->leader_id == member.player_id;
	const bool isReady = member.ready == 1;
	flag.node<Label>("ttfName").setText(fillPlaceholders("Lv.%d %s", {member.lv, member.name}));
	// The leader has no ready mark, as the leader starts the search instead.
	flag.node("nodeReady").setVisible(!isLeader);
	flag.node("sprReady").setVisible(isReady);
	flag.node<Label>("ttfReady").setText(text(isReady ? "3v3.ready" : "3v3.not_ready"));
	flag.node("nodePower").add(createCentredDigitImages("common_zhandouli", member.power));

	constexpr int LIGHT_RING_EFFECT = 54; // at the figure's feet
	Node &figureNode = flag.node("nodeFigure");
	figureNode.add(SceneEffect::create(LIGHT_RING_EFFECT, {.removes = false}));
	const auto figure = RoleGraph::create(the<RoleTpltCfg>().getByCareerGender(member.career, member.gender).res_id);
	dress(*figure, {.wing = member.wing_id, .weapon = member.shining_weapon});
	figureNode.add(figure);
}
}

void Team3v3TeamUI::initUI()
{
	constexpr int MEMBERS = 3;
	onButton("onChangeReadyStatus", [this] { toggleReady(); });
	onButton("onChangeMatchingStatus", [this] {
		constexpr double MIN_SECONDS_BETWEEN_TAPS = 1;
		const bool canStart = team3v3Controller().matching_state() == MatchingStateType::init;
		// The state is checked first, so a tap during a search neither counts as the last tap nor
		// brings up the message.
		if(canStart && acceptTap(lastMatchingTap, MIN_SECONDS_BETWEEN_TAPS))
			team3v3Controller().startTeamMatching();
	});
	onButton("onGuildInvite", [this] {
		constexpr double MIN_SECONDS_BETWEEN_TAPS = 5;
		// Has its own time of the last tap, so inviting the guild doesn't delay the start of the
		// search.
		if(acceptTap(lastGuildInvitationTap, MIN_SECONDS_BETWEEN_TAPS))
			team3v3Controller().send_guild_invitation();
	});

	node("ttfGoldenMatchTips").setVisible(team3v3Controller().need_gold());
	node("nodeLeader").setVisible(team3v3Controller().isLeader());
	node("nodeMember").setVisible(!team3v3Controller().isLeader());

	flags = &List<DATA_TEAM_MEMBER>::createIn(node("nodeListBg"),
											  {.repeat_x = MEMBERS, .enable_scroll = false, .enable_click = false});
	flags->renderItemHandler = [](ListItem &cell, const DATA_TEAM_MEMBER &member) {
		Layout &flag =
			cell.load("ui/team_3v3_member", {{"onInviteFriend", withClickSound([] { Team3v3InviteUI::showDlg(); })}});
		// The list also contains free places, whose player id is empty. They show the free node
		// instead of a member.
		const bool isTaken = bool(member.player_id);
		flag.node("nodeMember").setVisible(isTaken);
		flag.node("nodeFree").setVisible(!isTaken);
		flag.node("btnInvite").setVisible(team3v3Controller().isLeader());
		if(isTaken)
			showMember(flag, member);
	};

	// Any event but the player's own departure may have changed the members or their readiness, so
	// everything is drawn again.
	keepSubscription(team3v3Controller().roomEvents.connect([this](const RoomEvent &event) {
		if(event.what == RoomEvent::left)
			hideDlg();
		else
			showTeam();
	}));
	// The first drawing can't wait for an event, because the team may already be complete.
	showTeam();
}

void Team3v3TeamUI::showTeam()
{
	const auto *team = team3v3Controller().getTeamInfo();
	// Without a team the list keeps what it last showed.
	if(!team)
		return;
	flags->set_data(team->team_members);
	flags->refresh();
	// The button names what a tap will do, not the present state: a player who is ready sees the
	// text for cancelling.
	for(auto &member : team->team_members)
		if(member.player_id == the<RoleController>().getRoleID())
			node<Label>("ttfReadyStatus").setText(text(member.ready == 1 ? "3v3.cancel" : "3v3.ready"));
}

void Team3v3TeamUI::toggleReady()
{
	const auto *team = team3v3Controller().getTeamInfo();
	if(!team)
		return;
	// Sends the opposite of the player's present state: ready = 1 asks for false, any other value
	// for true. No label changes here; that is left to showTeam().
	for(auto &member : team->team_members)
		if(member.player_id == the<RoleController>().getRoleID())
			return team3v3Controller().setReady(member.ready != 1);
}

bool Team3v3TeamUI::blocksInterruptions() const
{
	// Covers both the time in the room and the passage into the fight, as closing the screen in
	// the room would give up the team.
	return team3v3Controller().getIsInRoom() || team3v3Controller().isInOrEnteringFight();
}

// Closing the screen leaves the team, or dissolves it if the player leads it. It also closes when the fight begins, and
// then the team must stay.
void Team3v3TeamUI::destroy(bool)
{
	if(team3v3Controller().getTeamInfo() && !team3v3Controller().isInOrEnteringFight())
		team3v3Controller().leaveTeam();
}

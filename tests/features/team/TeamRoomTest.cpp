/*
 * Checks how the client's team rooms react to messages from the server: who stands in which slot,
 * when a room is entered or left, and which invitations are shown. No other players take part, as
 * each test pushes the messages itself and then reads the room. The rooms share their code in
 * TeamRoom; MultiCopyController stands for the dungeon and PlainRoom for the other two types. The
 * fixture has to subscribe the plain rooms before any message is pushed, and the latest event of
 * the entered room is kept in latestNews.
 */
#include "AlertHand.h"
#include "GameTest.h"
#include "Shown.h"
#include "core/Enums.h"
#include "core/GameClock.h"
#include "engine/Theatre.h"
#include "features/multicopy/MultiCopyController.h"
#include "features/team/TeamBars.h"
#include "ui/Functions.h"
#include "ui/Screens.h"

namespace {
using enum TeamSysType::Value;

// A room of any team type, without the game mode that belongs to it.
template <TeamSysType::Value TYPE> class PlainRoom : public TeamRoom {
public:
	// The constructor and the using declaration open up what the fixture needs to create such a
	// room and connect it to the server's messages.
	PlainRoom() : TeamRoom(TYPE) {}
	using TeamRoom::subscribeToMessages;

protected:
	// These overrides do nothing on purpose. Messages then change the team data and raise events
	// without opening any screen.
	int getFirstSceneId(int) const override { return 0; }
	std::string getBarrierName(int) const override { return ""; }
	void openRoomScreen() override {}
	void closeRoomScreens() override {}
};

// Each type has one room that lives on between calls, so state from an earlier step stays in it.
TeamRoom &getRoom(TeamSysType::Value type)
{
	if(type == team_dungeon)
		return the<MultiCopyController>();
	if(type == team_abyss)
		return the<PlainRoom<team_abyss>>();
	return the<PlainRoom<team_3v3>>();
}

// Names follow the ids: 1 is A, 2 is B and 4 is D, since 'A' + 4 - 1 is 'D'. The id 0 has no name
// and stands for an empty place.
DATA_TEAM_MEMBER makeMember(int id)
{
	return {.player_id = ObjId(id), .name = id ? std::string(1, 'A' + id - 1) : ""};
}

const Shown besideTheHero([] {
	the<Theatre>().stage()->addNew<TeamBars>(DATA_TEAM_INFO_DETAIL{.team_members = {makeMember(1), makeMember(2)}});
});

class TeamRoomTest : public GameTest {
protected:
	TeamRoomTest()
	{
		enterGame();
		the<PlainRoom<team_abyss>>().subscribeToMessages();
		the<PlainRoom<team_3v3>>().subscribeToMessages();
	}
	template <ServerMessage M> void receive(const M &message)
	{
		server().onlinePlayers()[0]->push(message);
		tick(0.1);
	}
	// Connects to the events before the message is sent, so that the events of entering are
	// recorded as well.
	void enterRoom(TeamRoom &room, TeamSysType::Value type, std::vector<DATA_TEAM_MEMBER> members)
	{
		newsSubscription = room.roomEvents.connect([this](const RoomEvent &roomNews) { latestNews = roomNews; });
		receive(TeamRoomCreated{uint8_t(type), 0,
								DATA_TEAM_INFO_DETAIL{.id = 1, .leader_id = ObjId(1), .team_members = members}});
	}
	// Writes one character for each slot, starting from slot 1, with a dash for an empty one. A,
	// nobody and C give "A-C".
	static std::string namesInSlots(const TeamRoom &room)
	{
		std::string names;
		for(int slot = 1; slot <= room.countSlots(); slot++)
			names += room.getMember(slot) ? room.getMember(slot)->name : "-";
		return names;
	}
	void receiveInvitation(TeamSysType::Value type, int inviterId, InviteType::Value inviteType)
	{
		receive(TeamInvitation{uint8_t(type), uint8_t(inviteType), ObjId(inviterId), "阿九", 7, 41030101});
	}

	RoomEvent latestNews{};
	Subscription newsSubscription;
};
}

TEST_F(TeamRoomTest, EachTeamTypeArrangesItsMembersDifferently)
{
	// All types receive A, an empty place, B and C. The dungeon closes the gap and shows ABC,
	// while the others keep it and show A-BC. After B has left, D takes the first free slot, which
	// is slot 2 in all three.
	const struct {
		TeamSysType::Value type;
		const char *initially, *afterLeaving, *afterJoining;
	} cases[] = {
		{team_dungeon, "ABC", "A-C", "ADC"}, {team_abyss, "A-BC", "A--C", "AD-C"}, {team_3v3, "A-BC", "A--C", "AD-C"}};
	for(auto &testCase : cases) {
		TeamRoom &room = getRoom(testCase.type);
		const uint8_t type = testCase.type;
		enterRoom(room, testCase.type, {makeMember(1), makeMember(0), makeMember(2), makeMember(3)});
		EXPECT_EQ(namesInSlots(room), testCase.initially);

		// Another team type.
		receive(OwnTeamRoomChanged{.sys_type = uint8_t(type % 3 + 1), .flag = 3, .member_id = ObjId(2)});
		// The message above names a different type, as type % 3 + 1 turns 1 into 2, 2 into 3 and 3
		// into 1. The room must ignore it although the member id fits.
		EXPECT_EQ(namesInSlots(room), testCase.initially);

		receive(OwnTeamRoomChanged{.sys_type = type, .flag = 3, .member_id = ObjId(2)});
		EXPECT_EQ(namesInSlots(room), testCase.afterLeaving);

		receive(OwnTeamRoomChanged{.sys_type = type, .flag = 1, .member = makeMember(4)});
		EXPECT_EQ(namesInSlots(room), testCase.afterJoining);
		EXPECT_EQ(latestNews.what, RoomEvent::memberJoined);
		EXPECT_EQ(latestNews.slot, 2);

		// A repeated join must not take a second slot. The event then carries slot 1 instead of 2.
		receive(OwnTeamRoomChanged{.sys_type = type, .flag = 1, .member = makeMember(4)}); // the same member again
		EXPECT_EQ(namesInSlots(room), testCase.afterJoining);
		EXPECT_EQ(latestNews.slot, 1);

		// Nobody in the room has the id 9. The event is sent all the same, with slot 1.
		receive(OwnTeamRoomChanged{.sys_type = type, .flag = 2, .member_id = ObjId(9), .ready_state = 1});
		EXPECT_EQ(latestNews.what, RoomEvent::memberReady);
		EXPECT_EQ(latestNews.slot, 1);
	}
}

TEST_F(TeamRoomTest, KickedPlayerHasNoTeam)
{
	TeamRoom &room = getRoom(team_dungeon);
	enterRoom(room, team_dungeon, {makeMember(1), makeMember(2)});
	EXPECT_TRUE(room.getIsInRoom());

	// The second request must be held back while the first is unanswered, so the server receives
	// only one.
	for(int tap = 0; tap < 2; tap++) // before the answer
		room.kickPlayer(ObjId(2));
	receive(RemovedFromTeamRoom{team_dungeon, 1});
	EXPECT_EQ(server().countReceived<KickTeamMember>(), 1);
	EXPECT_FALSE(room.getTeamInfo() || room.getIsInRoom());
	EXPECT_EQ(latestNews.what, RoomEvent::left);

	// A late change for the old room must not bring the team back.
	receive(OwnTeamRoomChanged{.sys_type = team_dungeon, .flag = 1, .member = makeMember(4)});
	EXPECT_EQ(room.countSlots(), 0);
}

TEST_F(TeamRoomTest, PlayerInAFightDoesNotEnterARoom)
{
	enterBarrier(41000201);
	server().answer<LeaveTeamRoom>(
		[](Player &, const LeaveTeamRoom &request) { return TeamRoomLeft{request.sys_type}; });
	TeamRoom &room = getRoom(team_dungeon);
	// Three messages would each put the player into a room: one created, one joined by invitation
	// and one found by matching. Each has to be answered with a request to leave, hence the count
	// of 3.
	enterRoom(room, team_dungeon, {makeMember(1)});
	receive(TeamInvitationAccepted{team_dungeon, 0, DATA_TEAM_INFO_DETAIL{.id = 1}});
	receive(TeamDungeonMatched{team_dungeon, DATA_TEAM_INFO_DETAIL{.id = 1}});
	tick(1);
	EXPECT_FALSE(room.getTeamInfo() || room.getIsInRoom());
	EXPECT_EQ(server().countReceived<LeaveTeamRoom>(), 3);
	EXPECT_FALSE(the<Screens>().findScreen("MultiCopyUI"));
}

TEST_F(TeamRoomTest, InvitationsFromOnePlayerShowOnceAMinute)
{
	// Closes any earlier alert first, so the result tells only whether this invitation raised one.
	const auto isInvitationShown = [&](int inviterId) {
		hideAlert();
		receiveInvitation(team_dungeon, inviterId, InviteType::friends);
		return isAlertActive();
	};
	EXPECT_TRUE(isInvitationShown(1));
	EXPECT_EQ(alertText(), "阿九邀请你一同挑战百鬼夜市，是否加入？");

	// The time is counted for each inviter, so player 2 gets through while player 1 is still held
	// back.
	the<GameClock>().tick(58);
	EXPECT_FALSE(isInvitationShown(1));
	EXPECT_TRUE(isInvitationShown(2));

	// Makes 60 seconds since the first invitation. The one refused after 58 didn't start the
	// minute anew.
	the<GameClock>().tick(2);
	EXPECT_TRUE(isInvitationShown(1));

	tapAlertButton("btnOk");
	tick(0.1);
	EXPECT_EQ(server().lastReceived<AcceptTeamInvitation>()->team_id, 7);
}

TEST_F(TeamRoomTest, PublicInvitationWaitsInTownUntilTapped)
{
	const auto isIconShown = [] { return the<Functions>().isOpen(TownOffer::TeamDungeonInvite); };
	// An invitation to all only lights an icon in town, unlike one to friends, which raises an
	// alert at once.
	receiveInvitation(team_dungeon, 1, InviteType::all);
	EXPECT_TRUE(isIconShown());
	EXPECT_FALSE(isAlertActive());

	// Tapping the icon uses it up and raises the alert. Cancelling there sends nothing to the
	// server.
	getRoom(team_dungeon).onClickMainUiInvitation();
	EXPECT_FALSE(isIconShown());
	tapAlertButton("btnCancel");
	EXPECT_EQ(server().countReceived<AcceptTeamInvitation>(), 0);

	receiveInvitation(team_dungeon, 2, InviteType::all);
	EXPECT_TRUE(isIconShown());

	tick();
	// An icon that nobody taps has to disappear by itself within these 600 seconds.
	the<Timers>().tick(600);
	EXPECT_FALSE(isIconShown());
}

TEST_F(TeamRoomTest, OnlyAbyssInvitationsReachPlayersInATeam)
{
	// The rooms aren't left between the rounds, so the player is in a team whenever an invitation
	// arrives.
	for(const auto type : {team_dungeon, team_3v3, team_abyss}) {
		TeamRoom &room = getRoom(type);
		enterRoom(room, type, {makeMember(1)});
		receiveInvitation(type, 1, InviteType::all);
		EXPECT_EQ(room.lastInvitation().has_value(), type == team_abyss) << type;
	}
}

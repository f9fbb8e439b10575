/*
 * Plays the abyss, a dungeon for a team of two, against the test server: entry, choice of a
 * barrier, room, fight and result, and what happens when the player pauses, disconnects or is
 * defeated. The fixture's steps build on each other, as startRun opens a room and openRoom opens
 * the selection first. The fight exists twice, in the server's Battle and in the client's Scene.
 * Tests that change it therefore often have to tell both, and they wait for conditions instead of
 * fixed times where the length of a step varies.
 */
#include "AlertHand.h"
#include "Shown.h"
#include "TextsIn.h"
#include "app/GameMgr.h"
#include "config/tables/AbyssCfg.h"
#include "engine/Input.h"
#include "features/Books.h"
#include "features/GrownTest.h"
#include "features/abyss/AbyssAboutUI.h"
#include "features/abyss/AbyssBarrierSelectUI.h"
#include "features/abyss/AbyssController.h"
#include "features/abyss/AbyssEntryUI.h"
#include "features/abyss/AbyssInviteListUI.h"
#include "features/abyss/AbyssInviteTeammateUI.h"
#include "features/abyss/AbyssPauseUI.h"
#include "features/abyss/AbyssResultUI.h"
#include "features/chat/ChatUI.h"
#include "features/login/LoginEvents.h"
#include "gameserver/Battle.h"
#include "gameserver/Rooms.h"
#include "gameserver/Strength.h"
#include "gameserver/Town.h"
#include "net/messages/pt_30.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"
#include "scene/brains/Brain.h"
#include "ui/ActivityAboutUI.h"
#include "ui/Functions.h"
#include "ui/ScreenLock.h"
#include "ui/Screens.h"
#include "ui/UIMgr.h"

namespace {
constexpr int TICKET_ID = 91300001, FIRST_BARRIER = 101, SECOND_BARRIER = 102;

const Shown stairs([] { AbyssBarrierSelectUI::showDlg(*the<AbyssCfg>().getSerie(1)); });
const Shown raft([] { AbyssInviteTeammateUI::showDlg(); });
const Shown inviting([] { AbyssInviteListUI::showDlg(the<AbyssController>(), FIRST_BARRIER); });
const Shown pausing([] { AbyssPauseUI::showDlg(); });
const Shown spoils([] { AbyssResultUI::showDlg(); });
const Shown rules([] { AbyssAboutUI::showDlg(); });

class AbyssTest : public Grown<GameTest> {
protected:
	AbyssTest() : Grown(24) { updateAndSendAttributes(player()); }

	static AbyssController &abyss() { return the<AbyssController>(); }
	// Counts in the server's bag, so it doesn't depend on what the client shows.
	int tickets() { return player().data<Bag>().count(TICKET_ID); }

	void openBarrierSelection()
	{
		AbyssEntryUI::showDlg();
		tick(0.5);
		// Opens and closes the rules on the way, so each test that comes through here also checks
		// that the entry screen still works afterwards.
		tap("btnAbout");
		tick(0.5);
		ActivityAboutUI::closeDlg();
		tick(0.5);
		tap("btnOpen");
		ASSERT_TRUE(wait([] { return AbyssBarrierSelectUI::getBuiltInstance(); }));
		tick(1);
	}

	// Ends with the player in a room for the barrier in this row, with the fivefold reward
	// selected. The tickets are added on every call, so a second call in the same test can pay as
	// well.
	void openRoom(int row = 1)
	{
		putIntoBag(player(), TICKET_ID, 12);
		openBarrierSelection();
		tapRow("nodeBarrier", row);
		tap("btnFiveTimesSelect");
		tap("btnChallenge");
		ASSERT_TRUE(wait([] { return AbyssInviteTeammateUI::getBuiltInstance(); }));
	}

	void startRun(int row = 1)
	{
		openRoom(row);
		// The fight can't start before the teammate, member 2, has joined and is ready.
		ASSERT_TRUE(wait([] { return abyss().getMember(2) && abyss().getMember(2)->ready; }, 20));
		tap("btnStart");
		ASSERT_TRUE(wait([] { return !the<Game>().isTown() && the<Scene>().hero(); }));
		tick(0.1);
		EXPECT_FALSE(the<ScreenLock>().isLocked()) << "the screen is unlocked when the run starts";
		// Leaves time for the start of the run before a test acts in it.
		tick(6);
	}
	// Disconnects and reconnects. The server first puts the player into the town, then back into the run.
	void reconnect()
	{
		// Fetched before the line is removed, because player() searches among the players who are
		// online.
		Player &offlinePlayer = player();
		Line *line = offlinePlayer.line;
		offlinePlayer.line = nullptr;
		leaveScene(offlinePlayer);
		tick(3);
		offlinePlayer.line = line;
		enterScene(offlinePlayer, TOWN);
		// Waits for the town first. Otherwise the next condition could already be true for the old
		// scene, before the client has reacted at all.
		ASSERT_TRUE(wait([] { return the<Game>().isTown(); }));
		ASSERT_TRUE(wait([] { return !the<Game>().isTown() && the<Scene>().hero(); }));
	}
};
}

TEST_F(AbyssTest, FivefoldRewardCostsFiveTimesAsManyTickets)
{
	player().role.ba.total_attack *= 3;
	startRun(2);
	EXPECT_EQ(server().lastReceived<CreateTeamRoom>()->reward_multi, 5);
	// The second barrier costs two tickets, times five for the reward: 12 - 10 = 2.
	EXPECT_EQ(tickets(), 2);
	EXPECT_EQ(server().countReceived<DisbandTeamRoom>(), 0); // the room screen is closed, but the team still exists

	// Taken after the tickets were paid, so their cost doesn't appear in the difference.
	const Owned ownedBefore = ownedBy(player());

	the<Scene>().hero()->AIStart();
	ASSERT_TRUE(wait([] { return AbyssResultUI::getBuiltInstance(); }, 400));
	const RewardItems &displayedRewards = abyss().get_pass_rewards();
	ASSERT_GT(displayedRewards.size(), 1u);
	EXPECT_EQ(displayedRewards.back().num, 10) << "the last reward contains one item per ticket";

	Owned displayed = countRewards(displayedRewards);
	Owned received = ownedBy(player()) - ownedBefore;
	constexpr std::pair<int, int> COINS{RewardType::eCoin, 0};
	EXPECT_GE(received[COINS], displayed[COINS]); // includes coins picked up in the fight

	// The coins were compared above and are made equal here, so that the remaining rewards can be
	// compared exactly, including any that only one side has.
	received[COINS] = displayed[COINS];
	EXPECT_EQ(received, displayed);

	tap("btnClose");
	ASSERT_TRUE(wait([] { return AbyssInviteTeammateUI::getBuiltInstance(); }));
	EXPECT_TRUE(the<Game>().isTown());
	EXPECT_TRUE(abyss().getIsInRoom());

	tick(1);
	EXPECT_EQ(server().countReceived<LeaveDungeon>(), 1);

	ASSERT_TRUE(wait([] { return abyss().getMember(2)->ready; }));
	// Another run would cost ten tickets again, but two are left, so the player gets a message
	// about the missing tickets.
	tap("btnStart");
	EXPECT_TRUE(wait([] { return collectTexts(*the<Theatre>().stage()).find("缺少深渊引") != std::string::npos; }, 3));
}

TEST_F(AbyssTest, PickedUpBunHealsTheHero)
{
	startRun();
	MainRole &hero = *the<Scene>().hero();
	Battle &battle = *Battle::of(player());
	battle.pause(true);
	// The life is kept by the battle's host and by the client, so both are set to 9. The bun then
	// has to raise both of them to 9 + 50 = 59.
	battle.sendToHost(SetFighterLife{.instance_id = player().id, .hp = 9});
	player().push(FighterLifeChanged{.instance_type = ObjType::eRole, .instance_id = player().id, .hp = 9});
	tick(0.5);

	battle.pause(false);
	battle.dropReward({RewardType::eInBattleHpUp, 50, 0}, hero.position());
	ASSERT_TRUE(wait([&] { return hero.attr.hp != 9; }, 3)) << "the bun heals the hero";
	EXPECT_EQ(hero.attr.hp, 59);
	EXPECT_EQ(battle.currentLife(player().id), 59);
}

TEST_F(AbyssTest, ItemTakenByTheTeammateDoesNotAffectTheHero)
{
	constexpr ObjId BUN{77};
	startRun();
	const DATA_REWARD_ITEM force{RewardType::eInBattleForceUp, 60, 0};
	player().push(
		ItemDropped{.scene_id = player().scene, .instance_id = BUN, .reward_item = force, .x = 900, .y = 100});
	tick(0.5);
	// Without this check the test would also pass if the item had never appeared.
	ASSERT_TRUE(the<Scene>().findObj(BUN));

	// If the hero got the item, the force would rise by 60 from here and fail the comparison
	// below.
	the<Scene>().hero()->attr.force = 1;
	player().push(ItemPickedUp{BUN, abyss().get_teammate()->player_id});
	tick(2);
	EXPECT_LT(the<Scene>().hero()->attr.force, 60); // a little force regenerates by itself
}

TEST_F(AbyssTest, SecondTapWhileTheRoomOpensDoesNotStartTheFight)
{
	// The delay keeps the answers of the server on their way for a while, as on a real connection,
	// so the screens change between the two taps.
	setLatency(0.25);
	openRoom();
	tick(0.5);
	tap(the<Input>().lastTouch().at); // the room's start button is now at this position
	tick(1);
	EXPECT_EQ(server().countReceived<StartTeamFight>(), 0);
	// The guard against a second tap must not last: after a moment the same button starts the
	// fight.
	tap("btnStart");
	tick(1);
	EXPECT_EQ(server().countReceived<StartTeamFight>(), 1);
}

TEST_F(AbyssTest, FinishedTaskIsHandedInAfterThePlayerLeavesTheTeam)
{
	startRun();
	PlayerTasks tasks{.acceptable_tasks = {{43000120, TaskStatus::eAcceptable}}};
	// The client sees the task become deliverable during the fight, when it can't be handed in
	// yet.
	for(const uint8_t status : {TaskStatus::eAccepted, TaskStatus::eDeliverable}) {
		tasks.accepted_tasks = {{43010101, status}};
		player().push(tasks);
		tick();
	}

	the<GameMgr>().returnToMainScene();
	ASSERT_TRUE(wait([] { return AbyssInviteTeammateUI::getBuiltInstance(); }));
	player().push(tasks);
	// Plenty of time for the task to pull the player out of the room, which must not happen while
	// the team waits there.
	tick(10);
	EXPECT_TRUE(abyss().getIsInRoom());

	AbyssInviteTeammateUI::closeDlg();
	EXPECT_TRUE(wait([this] { return server().countReceived<DeliverTask>() == 1; }))
		<< "the finished task is handed in";
}

TEST_F(AbyssTest, ChallengeWithoutTicketsShowsAnAlert)
{
	EXPECT_FALSE(abyss().isAnySeriesCanPlay());
	EXPECT_FALSE(the<Functions>().anythingToDo(FunctionIDS::Abyss));

	openBarrierSelection();
	tap("btnChallenge");
	tick(0.5);
	// The client refuses by itself with an alert, and no team comes into being.
	EXPECT_FALSE(abyss().getTeamInfo());
	EXPECT_TRUE(isAlertActive());

	hideAlert();
	putIntoBag(player(), TICKET_ID, 1);
	tick(0.2);
	// One ticket is enough for the first barrier, so the checks now depend on the cost and the
	// level of each barrier.
	EXPECT_TRUE(abyss().isBarrierCanPlay(FIRST_BARRIER));
	EXPECT_FALSE(abyss().isBarrierCanPlay(SECOND_BARRIER)); // costs two tickets
	EXPECT_FALSE(abyss().isSerieCanPlay(2)); // needs a higher level
}

TEST_F(AbyssTest, PauseStopsTheFightAndShowsACountdown)
{
	startRun();
	the<Scene>().hero()->AIStart();
	// Replaces the server's answer with a fixed time, so the digits on the pause screen are known.
	server().answer<RequestAbyssPauseTime>(
		[](Player &, const RequestAbyssPauseTime &) { return AbyssPauseTime{1085}; });
	const auto somebodyWalks = [] {
		return std::ranges::count(the<Scene>().findObjsByType(ObjType::eMonster), ObjState::eWALK, &Obj::getState) > 0;
	};
	// Makes sure that monsters do walk before the pause. Otherwise their standing still later
	// would prove nothing.
	ASSERT_TRUE(wait(somebodyWalks, 20));

	// Stops the fight on the server. The message on the next line stops the client, which has a
	// fight of its own to halt.
	Battle::of(player())->pause(true);
	player().push(AbyssPauseChanged{1});
	ASSERT_TRUE(wait([] { return AbyssPauseUI::getBuiltInstance(); }));
	EXPECT_FALSE(the<Scene>().hero()->brain->isActive());
	// Child 1 is the last digit and child 3 the first. For "085", place 1 reads index 3 - 1 = 2,
	// which is the 5.
	const auto isCountdownShown = [](const std::string &digits) {
		for(int place : {1, 2, 3}) {
			const auto *digit =
				dynamic_cast<Sprite *>(AbyssPauseUI::getBuiltInstance()->node("nodeCountDown").findChild(place));
			if(digit->frame() != the<Frames>().find("common_zhandouli" + digits.substr(3 - place, 1) + ".png"))
				return false;
		}
		return true;
	};
	EXPECT_TRUE(isCountdownShown("085")); // 1085 seconds, but only three digits fit

	tick(1.1);
	EXPECT_TRUE(isCountdownShown("084"));
	EXPECT_FALSE(somebodyWalks());

	player().push(AbyssPauseChanged{0});
	tick(1);
	EXPECT_FALSE(AbyssPauseUI::getInstance());
}

// The client remembers the last pause message, so the server ends the pause at the start of each run.
TEST_F(AbyssTest, LeavingAPausedRunDoesNotPauseTheNextOne)
{
	startRun();
	// Only the client hears of this pause and nothing takes it back, so the player leaves the run
	// with the pause still remembered.
	player().push(AbyssPauseChanged{1});
	ASSERT_TRUE(wait([] { return AbyssPauseUI::getBuiltInstance(); }));
	the<GameMgr>().returnToMainScene();
	ASSERT_TRUE(wait([] { return AbyssInviteTeammateUI::getBuiltInstance(); }));
	tick(4);
	tap("btnStart");
	ASSERT_TRUE(wait([] { return !the<Game>().isTown() && the<Scene>().hero(); }));
	tick(1);
	EXPECT_FALSE(AbyssPauseUI::getInstance());
}

TEST_F(AbyssTest, PlayerReturnsToTheFightAfterReconnect)
{
	player().role.ba.total_attack = 1; // weak, so that the monsters live long enough to hit the hero
	startRun();
	// Kept for comparison: after the reconnect the player must be in this same battle, not in a
	// new one for the same barrier.
	const auto battle = Battle::of(player());
	const auto isHurt = [] { return the<Scene>().hero()->attr.hp < the<Scene>().hero()->attr.hpLim; };
	the<Scene>().hero()->AIStart();
	ASSERT_TRUE(wait(isHurt, 900));
	reconnect();
	EXPECT_EQ(Battle::of(player()), battle);
	EXPECT_TRUE(isHurt()); // the reconnect doesn't heal the hero

	// The pause screen may be open after the return, so the lock is only checked once it has gone.
	ASSERT_TRUE(wait([] { return !AbyssPauseUI::getInstance(); }));
	tick(0.5);
	EXPECT_FALSE(the<ScreenLock>().isLocked()); // the fight has already resumed

	// Sent by hand, so the test needn't wait for the weak hero to win. It shows that the client
	// still reacts to the end of the run.
	player().push(AbyssResult{0, {{RewardType::eCoin, 5, 0}}});
	EXPECT_TRUE(wait([] { return AbyssResultUI::getBuiltInstance(); }, 4));
}

TEST_F(AbyssTest, PlayerReturnsToTheTeamsCurrentAreaAfterReconnect)
{
	startRun();
	the<Scene>().hero()->AIStart();
	// The second area is the interesting one, because a client that simply started the scene anew
	// would be back in the first.
	ASSERT_TRUE(wait([] { return the<Scene>().areas.getCurrentNumber() == 2; }, 200));
	tick(1);
	reconnect();
	EXPECT_EQ(the<Scene>().areas.getCurrentNumber(), 2);
	tick(4);
	// Finishing the run shows that the areas still follow each other after the return, not merely
	// that the number is right.
	the<Scene>().hero()->AIStart();
	EXPECT_TRUE(wait([] { return AbyssResultUI::getBuiltInstance(); }, 200));
}

TEST_F(AbyssTest, DefeatedPlayerIsStillAGhostAfterReconnect)
{
	player().role.ba.total_attack = 1;
	startRun();
	// With one point of life left on the host and the client, the next hit defeats the hero.
	const FighterLifeChanged almostDefeated{.instance_id = player().id, .hp = 1};
	Battle::of(player())->sendToHost(
		SetFighterLife{.instance_id = almostDefeated.instance_id, .hp = almostDefeated.hp});
	player().push(almostDefeated);
	// A ghost has a changed body and no attack button. Both are checked, since the reconnect
	// builds the scene again and could restore just one of them.
	const auto isGhost = [this] { return the<Scene>().hero()->isBodyChanged() && !findVisibleNode("btnAttack"); };
	the<Scene>().hero()->AIStart();
	ASSERT_TRUE(wait(isGhost, 600)); // takes long, as the hero keeps knocking the monsters down
	reconnect();
	EXPECT_TRUE(wait(isGhost, 3));
}

TEST_F(AbyssTest, PlayerReturnsToTheRoomWhenTheWholeTeamIsDefeated)
{
	auto &attributes = player().role.ba; // the teammate has the same values
	attributes.total_attack = attributes.total_defence = 1;
	// Enough life that the hero's defeat is visible before the run ends, even on a slow connection.
	attributes.hp = attributes.hpLim = 1500;
	startRun();
	ASSERT_TRUE(wait([] { return the<Game>().getMainRole()->isBodyChanged(); }, 120));
	ASSERT_TRUE(wait([] { return the<Game>().isTown(); }, 120));
	EXPECT_TRUE(wait([] { return AbyssInviteTeammateUI::getBuiltInstance(); }));
	// The run was ended by the server, so the client has nothing to leave. This differs from
	// closing the result screen after a victory, which sends the request once.
	EXPECT_EQ(server().countReceived<LeaveDungeon>(), 0);
}

TEST_F(AbyssTest, UsedSacredWeaponsAreResetAfterTheRun)
{
	startRun();
	player().push(AbyssSkillsUsed{{7, 8}});
	tick(0.1);
	EXPECT_TRUE(abyss().is_skill_used(7) && abyss().is_skill_used(8));
	// Entering the town is what clears the list. The message is pushed alone, without ending the
	// battle on the server.
	player().push(SceneEntered{.scene = ObjId(40010001)});
	ASSERT_TRUE(wait([] { return the<Game>().isTown(); }));
	EXPECT_FALSE(abyss().is_skill_used(7));
}

TEST_F(AbyssTest, PlayerLeavesTheRoomOnDisconnect)
{
	openRoom();
	// Only the client's event is triggered and the line stays intact, so a request sent by mistake
	// would still arrive and be counted below.
	the<Event>().Trigger(ON_SOCKET_DISCONNECTED);
	leaveRoom(player()); // as the server does at the next login
	enterScene(player(), TOWN);
	ASSERT_TRUE(wait([] { return !AbyssInviteTeammateUI::getInstance(); }));
	tick(1);
	EXPECT_FALSE(abyss().getTeamInfo());
	EXPECT_EQ(server().countReceived<DisbandTeamRoom>(), 0); // the server would refuse to dissolve a room that is gone
}

TEST_F(AbyssTest, RoomOfADissolvedTeamCanBeClosed)
{
	openRoom();
	// The room disappears on the server while the client still believes that it is in one.
	Room::of(player())->removeAllMembers();
	abyss().leaveTeam(); // as the room's close button does
	tick(1);
	EXPECT_FALSE(AbyssInviteTeammateUI::getInstance());
	EXPECT_FALSE(the<Screens>().isInterruptionBlocked()) << "the closed room doesn't keep tasks waiting";
	EXPECT_EQ(server().countReceived<DisbandTeamRoom>(), 1) << "the server refuses, so there is no use in asking again";
}

TEST_F(AbyssTest, NewRoomCanBeOpenedAfterARefusalToLeave)
{
	openRoom();
	server().answer<DisbandTeamRoom>([this](Player &leader, const DisbandTeamRoom &request) {
		constexpr uint8_t TRY_LATER = 5;
		// The count already includes the request being answered, so 1 means the first one. It is
		// refused, and later ones succeed.
		if(server().countReceived<DisbandTeamRoom>() == 1)
			return TeamRoomDisbanded{request.sys_type, TRY_LATER};
		leaveRoom(leader);
		return TeamRoomDisbanded{request.sys_type};
	});
	abyss().leaveTeam(); // as the room's close button does
	ASSERT_TRUE(wait([] { return !AbyssInviteTeammateUI::getInstance(); }));
	// The server still has the old room after the refusal. Opening a new one only works if the
	// client asks again to leave first.
	openRoom();
}

TEST_F(AbyssTest, AcceptedInvitationOpensTheRoom)
{
	const auto mate = server().createRole("other", "燕小七", 2, 2);
	// The invitation names the first barrier, but the answer to its acceptance names the second
	// one, as if the leader had changed it meanwhile.
	player().push(TeamInvitation{TeamSysType::team_abyss, InviteType::all, mate->id, "燕小七", 7, FIRST_BARRIER});
	tick(0.1);
	ASSERT_TRUE(the<Functions>().isOpen(TownOffer::AbyssInvite));

	// The team in the answer contains the mate as leader and an empty second member.
	server().answer<AcceptTeamInvitation>([&](Player &, const AcceptTeamInvitation &request) {
		return TeamInvitationAccepted{
			request.sys_type, 0,
			DATA_TEAM_INFO_DETAIL{
				.id = 7,
				.leader_id = mate->id,
				.team_members = {{.player_id = mate->id, .name = "燕小七", .career = 2, .gender = 2}, {}},
				.barrier_id = SECOND_BARRIER}};
	});

	abyss().onClickMainUiInvitation();
	tapAlertButton("btnOk");
	ASSERT_TRUE(wait([] { return AbyssInviteTeammateUI::getBuiltInstance(); }));
	EXPECT_EQ(readLabel("ttfBarrierName"), "地宫深处"); // the team's barrier, not the one in the invitation
	EXPECT_TRUE(AbyssInviteTeammateUI::getBuiltInstance()->node("playerNode").visible());

	the<Screens>().show("AbyssEntryUI"); // as a chat link does
	EXPECT_FALSE(AbyssEntryUI::getInstance()) << "the entry screen doesn't cover the room";

	// The chat now lies above the room. Accepting another invitation has to bring the existing
	// room back to the front.
	ChatUI::showDlg();
	tick(0.5);
	player().push(TeamInvitation{TeamSysType::team_abyss, InviteType::friends, ObjId(78), "阿九", 8, FIRST_BARRIER});
	tick(0.1);
	tapAlertButton("btnOk");
	tick(0.1);
	EXPECT_EQ(the<UIMgr>().getShowingDlgs().back(), AbyssInviteTeammateUI::getBuiltInstance()->dialog());

	// Names team 7, the one that was joined, and not team 8 from the later invitation.
	player().push(RemovedFromTeamRoom{TeamSysType::team_abyss, 7});
	tick(1);
	EXPECT_FALSE(AbyssInviteTeammateUI::getInstance());
	// Data of the old team must not remain, or the player would still count as a member of it.
	EXPECT_FALSE(abyss().isLeader() || abyss().get_leader_id());
}

/*
 * Runs several complete clients against one server and plays dungeons and the abyss together,
 * including slow loading, lost connections and players who leave. The test's own player is the
 * host, and each Guest has a client of its own on which runAsGuest makes calls. Inside such a call
 * the<...>() and the helpers built on it mean the guest's objects, outside of it the host's. Time
 * passes only when a test runs frames: tickAll and waitUntil run all clients, whereas tick and
 * wait run only the host's, which is how a guest is made to load slowly.
 */
#include "AlertHand.h"
#include "Guest.h"
#include "TextsIn.h"
#include "config/tables/MonsterCfg.h"
#include "core/MultiLang.h"
#include "features/GrownTest.h"
#include "features/abyss/AbyssController.h"
#include "features/abyss/AbyssInviteTeammateUI.h"
#include "features/abyss/AbyssPauseUI.h"
#include "features/abyss/AbyssResultUI.h"
#include "features/chat/ChatController.h"
#include "features/multicopy/MultiCopyController.h"
#include "features/multicopy/MultiCopyInviteUI.h"
#include "features/multicopy/MultiCopyUI.h"
#include "gameserver/Battle.h"
#include "gameserver/Company.h"
#include "gameserver/Rooms.h"
#include "gameserver/Strength.h"
#include "gameserver/Town.h"
#include "net/GameSocket.h"
#include "scene/Scene.h"
#include "scene/SceneController.h"
#include "scene/SceneEvents.h"
#include "scene/actors/MainRole.h"
#include "ui/Functions.h"
#include "ui/ScreenLock.h"
#include "ui/Screens.h"

// Several players with a client each, from the room through the fight and back.
namespace {
constexpr int HERO_ROOM = 41030103, TICKET = 91300001, COURT = 101;

class TogetherTest : public Grown<GameTest> {
protected:
	TogetherTest() : Grown(42) { makeStrong(player()); }
	// Changes the level in the server's record and then sends the recalculated attributes, so that
	// server and client agree.
	static void makeStrong(Player &target)
	{
		target.role.ga.lv = 42;
		updateAndSendAttributes(target);
	}

	static MultiCopyController &dungeons() { return the<MultiCopyController>(); }
	static AbyssController &abyss() { return the<AbyssController>(); }

	// The guest has to arrive in town before his player is looked up on the server. Dialogs that
	// opened on arrival are closed so that they don't get in the way of the tests. The reference
	// stays valid when more guests are added, because the vector holds pointers and only these
	// move.
	Guest &addGuest(const std::string &name)
	{
		Guest &guest = *guests.emplace_back(std::make_unique<Guest>(server(), name, files.path(name)));
		EXPECT_TRUE(waitUntilInTown(guest));
		tickAll(1);
		makeStrong(*findPlayerById(server(), guest.id));
		guest.runAsGuest([] { the<UIMgr>().closeAllDlg(); });
		tickAll(1);
		return guest;
	}

	// Runs all clients for this long.
	void tickAll(double seconds)
	{
		// Goes on past the given time while replies are awaited. The argument is the time run
		// beyond the limit and is negative before it.
		for(double passed = 0; passed < seconds || isAwaitingReplies(passed - seconds); passed += FRAME)
			runFrameOnAll();
	}
	// Runs all clients until the condition is true, at most for this long. Returns whether it is.
	bool waitUntil(const std::function<bool()> &condition, double seconds = 20)
	{
		// The condition is checked before each frame and once more at the end, so one that is
		// already true costs no frame and one that becomes true in the last frame still counts. It
		// is called many times and must not change anything.
		for(double passed = 0; passed < seconds && !condition(); passed += FRAME)
			runFrameOnAll();
		return condition();
	}
	// The same, with a condition that is checked on the guest's client.
	template <class Condition> bool waitForGuest(Guest &guest, Condition condition)
	{
		// The condition runs as the guest, so the same expression that would ask the host's
		// controllers asks the guest's here.
		return waitUntil([&] { return guest.runAsGuest(condition); });
	}
	// The same, with a condition that must be true on every client at once.
	template <class Condition> bool waitForEveryone(Condition condition, double seconds = 20)
	{
		return waitUntil([&] { return callOnAll(condition); }, seconds);
	}
	bool waitUntilInTown(Guest &guest)
	{
		return waitUntil([&] { return guest.hasArrived(true); });
	}
	bool waitUntilInFight(Guest &guest)
	{
		return waitUntil([&] { return guest.hasArrived(false); });
	}
	void runFrameOnAll()
	{
		// The condition is never true, so this always runs the host for one frame. The guests then
		// run for the same time, which keeps all clients in step.
		wait([] { return false; }, FRAME);
		for(auto &guest : guests)
			guest->tick(FRAME);
	}

	// Makes the call on every client, the test's own first. True when all calls return true.
	template <class Call> bool callOnAll(Call call)
	{
		// Uses &= and not &&, which would skip the remaining guests after the first false. Some
		// calls are made for their effect and have to reach every client.
		bool allTrue = call();
		for(auto &guest : guests)
			allTrue &= guest->runAsGuest(call);
		return allTrue;
	}
	// Looks through the list of the client it runs on, so that client must have received the list
	// already. Does nothing if the host's room isn't in it.
	static void joinHostRoom()
	{
		for(auto &room : dungeons().getOpenRooms())
			if(room.leader_name == "灯影")
				dungeons().joinRoom(room.id);
	}

	// Creates a room for the test's own player, lets the mate join, and waits until the mate is ready.
	void formTeam(Guest &mate, int barrierId)
	{
		// A failed assertion ends only this helper and not the test that called it.
		dungeons().createRoom(barrierId);
		ASSERT_TRUE(waitUntil([] { return dungeons().getIsInRoom(); }));
		// The id is read while the capture is set up, still as the host. Inside the lambda
		// dungeons() is the guest's and has no team yet.
		mate.runAsGuest([room = dungeons().getTeamInfo()->id] { dungeons().joinRoom(room); });
		ASSERT_TRUE(waitForGuest(mate, [] { return dungeons().getIsInRoom(); }));
		mate.runAsGuest([] { dungeons().setReady(true); });
		// The host waits for the readiness on his own client, so the fight can be started right
		// after this call.
		ASSERT_TRUE(waitUntil([] { return dungeons().getMember(2) && dungeons().getMember(2)->ready; }));
	}

	// Takes both players into the abyss, for five tickets and five times the rewards.
	void enterAbyss(Guest &mate)
	{
		// Entering costs five of the nine tickets, so four are left over.
		putIntoBag(player(), TICKET, 9);
		abyss().createRoom(COURT, false, 5);
		ASSERT_TRUE(waitUntil([] { return abyss().isLeader(); }));

		// Possible only now that the room exists and the player leads it. The invitation goes to
		// all, and the guest accepts it through the icon in town.
		abyss().inviteAll(COURT);
		ASSERT_TRUE(waitForGuest(mate, [] { return abyss().lastInvitation().has_value(); }));
		EXPECT_FALSE(abyss().lastInvitation()) << "the leader doesn't receive his own invitation";
		mate.runAsGuest([] {
			abyss().onClickMainUiInvitation();
			tapAlertButton("btnOk");
		});
		ASSERT_TRUE(waitForGuest(mate, [] { return AbyssInviteTeammateUI::getBuiltInstance() != nullptr; }));

		mate.runAsGuest([] { abyss().setReady(true); });
		ASSERT_TRUE(waitUntil([] { return abyss().getMember(2) && abyss().getMember(2)->ready; }));

		abyss().startFight();
		ASSERT_TRUE(waitForEveryone(isFighting));
	}

	// The zero life goes both to the host of the battle, who keeps the fighters' state, and to all
	// clients, which show it.
	void defeat(Guest &guest)
	{
		Battle &battle = *Battle::of(player());
		battle.sendToHost(SetFighterLife{.instance_id = guest.id, .hp = 0});
		battle.pushAll(FighterLifeChanged{.instance_type = ObjType::eRole, .instance_id = guest.id, .hp = 0});
	}
	// The hero is checked as well, because the scene may not have one yet when the town has
	// already been left.
	static bool isFighting() { return !the<Game>().isTown() && the<Scene>().hero(); }

	// Destroyed before the base class, so the guests are gone by the time GameTest is taken down.
	std::vector<std::unique_ptr<Guest>> guests;
};
}

TEST_F(TogetherTest, ThreePlayersWinADungeonAndKeepTheirTeam)
{
	Guest &second = addGuest("阿二"), &third = addGuest("阿三");

	dungeons().createRoom(HERO_ROOM);
	MultiCopyUI::showDlg();
	second.runAsGuest([] { MultiCopyUI::showDlg(); });
	// Only one room was created here, so a list of more than three contains others too. That is
	// why joinHostRoom has to pick by the leader's name.
	ASSERT_TRUE(waitForGuest(second, [] { return dungeons().getOpenRooms().size() > 3; }));

	second.runAsGuest(joinHostRoom); // joins by the list of rooms
	ASSERT_TRUE(waitUntil([] { return dungeons().getMember(2); }));

	dungeons().inviteAll(HERO_ROOM);
	ASSERT_TRUE(waitForGuest(third, [] { return the<Functions>().isOpen(TownOffer::TeamDungeonInvite); }));
	third.runAsGuest([] { // accepts the invitation by its icon in town
		dungeons().onClickMainUiInvitation();
		tapAlertButton("btnOk");
	});
	ASSERT_TRUE(waitForEveryone([] { return dungeons().getMember(3) != nullptr; }));

	the<ChatController>().sendTeamChat("走吧");
	EXPECT_TRUE(waitForEveryone([] { return !the<ChatController>().getTeamChatContent().empty(); }));

	// The third player must keep slot 3 when slot 2 becomes free. The returning player then fills
	// the gap, as the next wait checks.
	second.runAsGuest([] { dungeons().leaveTeam(); });
	ASSERT_TRUE(waitUntil([] { return !dungeons().getMember(2); }));
	EXPECT_EQ(dungeons().getMember(3)->name, "阿三");

	second.runAsGuest(joinHostRoom);
	ASSERT_TRUE(waitForGuest(third, [] { return dungeons().getMember(2) != nullptr; }));

	for(Guest *guest : {&second, &third})
		guest->runAsGuest([] { dungeons().setReady(true); });
	// Gives the two messages time to arrive before the leader starts the fight.
	tickAll(0.5);
	dungeons().startFight();
	ASSERT_TRUE(waitForEveryone(isFighting));

	// Three players fight but each client finds two roles, as its own hero isn't among them.
	EXPECT_TRUE(callOnAll([] { return the<Scene>().findObjsByType(ObjType::eRole).size() == 2; }));
	// On heroic difficulty monsters have more than twice their usual life.
	for(const Obj *monster : the<Scene>().findObjsByType(ObjType::eMonster))
		EXPECT_GT(monster->attr.hpLim, 2 * the<MonsterCfg>().get(monster->mTpltID)->hpLim);

	tickAll(6);

	// The defeated player goes on in a changed body. Only the other two are set to fight
	// automatically below.
	defeat(third);
	ASSERT_TRUE(waitForGuest(third, [] { return the<Game>().getMainRole()->isBodyChanged(); }));

	the<Scene>().hero()->AIStart();
	second.runAsGuest([] { the<Scene>().hero()->AIStart(); });
	ASSERT_TRUE(waitForEveryone([] { return the<Screens>().findScreen("DungeonResultUI") != nullptr; }, 400));

	// The players return one after another. Whoever is back first may already be ready again, and
	// the later arrivals must not undo that.
	second.runAsGuest([] { the<GameMgr>().returnToMainScene(); });
	ASSERT_TRUE(waitForGuest(second, [] { return MultiCopyUI::getBuiltInstance() != nullptr; }));
	second.runAsGuest([] { dungeons().setReady(true); }); // while the others still look at the result
	tickAll(1);

	third.runAsGuest([] { the<GameMgr>().returnToMainScene(); });
	the<GameMgr>().returnToMainScene();
	ASSERT_TRUE(waitForEveryone([] { return MultiCopyUI::getBuiltInstance() != nullptr; }));
	tickAll(1);
	EXPECT_TRUE(
		callOnAll([] { return dungeons().getIsInRoom() && dungeons().getMember(2) && dungeons().getMember(3); }));

	// The fight itself uses up the readiness, so after it only the second player, who tapped
	// again, may be ready. For the third player both sides of the comparison are false.
	for(int slot : {2, 3})
		EXPECT_EQ(dungeons().getMember(slot)->ready, dungeons().getMember(slot)->player_id == second.id);
}

TEST_F(TogetherTest, TeamPlaceIsReservedForAnInvitedFriend)
{
	Guest &mate = addGuest("阿二");
	putIntoBag(player(), TICKET, 9);
	abyss().createRoom(COURT, false, 5);
	ASSERT_TRUE(waitUntil([] { return abyss().isLeader(); }));
	tickAll(18);

	abyss().inviteFriends(COURT, {mate.id});
	// Together with the 18 seconds before, the room has been open for 33 seconds, and still nobody
	// else may have taken slot 2.
	tickAll(15); // the friend may be busy for a while
	EXPECT_FALSE(abyss().getMember(2));

	mate.runAsGuest([] {
		abyss().onClickMainUiInvitation();
		tapAlertButton("btnOk");
	});
	EXPECT_TRUE(waitUntil([&] { return abyss().getMember(2) && abyss().getMember(2)->player_id == mate.id; }));
}

TEST_F(TogetherTest, InvitationThatAFriendWouldNotSeeIsRefused)
{
	Guest &mate = addGuest("阿二");
	dungeons().createRoom(HERO_ROOM);
	ASSERT_TRUE(waitUntil([] { return dungeons().getIsInRoom(); }));
	// Searches all texts on the host's stage. Only half a second passes in between, so that a
	// message that fades is still there.
	const auto inviteMateAndExpect = [&](const char *message) {
		dungeons().inviteFriends(HERO_ROOM, {mate.id});
		tickAll(0.5);
		EXPECT_NE(collectTexts(*the<Theatre>().stage()).find(text(message)), std::string::npos) << message;
	};

	inviteMateAndExpect("team_mgmt.invite_friends_success");
	ASSERT_TRUE(waitForGuest(mate, [] { return !alertText().empty(); }));
	// Declining doesn't shorten the waiting time, so the next invitation is still refused as too
	// soon.
	mate.runAsGuest([] { tapAlertButton("btnCancel"); });
	inviteMateAndExpect("team_mgmt.invite_fail_3"); // too soon after the last invitation

	// Moves the friend on the server, without his client asking for it. The refusal then has to
	// name the fight and not the waiting time.
	enterScene(*findPlayerById(server(), mate.id), FIRST_DUNGEON);
	inviteMateAndExpect("team_mgmt.invite_fail_7"); // the friend is fighting
}

TEST_F(TogetherTest, InvitationToTheAbyssReachesAFriendInARoom)
{
	Guest &mate = addGuest("阿二");
	// The guest leads a dungeon room of his own. An invitation from a friend to the abyss must
	// raise the alert even so.
	mate.runAsGuest([] { dungeons().createRoom(HERO_ROOM); });
	ASSERT_TRUE(waitForGuest(mate, [] { return dungeons().getIsInRoom(); }));

	putIntoBag(player(), TICKET, 9);
	abyss().createRoom(COURT, false, 5);
	ASSERT_TRUE(waitUntil([] { return abyss().isLeader(); }));
	abyss().inviteFriends(COURT, {mate.id});
	EXPECT_TRUE(waitForGuest(mate, [] { return !alertText().empty(); }));
}

TEST_F(TogetherTest, PlayersSeeEachOtherInTheTemple)
{
	constexpr int TEMPLE = 40010002;
	Guest &mate = addGuest("阿二");

	const auto enterTemple = [] { the<SceneController>().enterScene(TEMPLE); };
	enterTemple();
	mate.runAsGuest(enterTemple);

	// Both directions are checked, since each client builds its own scene and one could show the
	// other player while the other doesn't.
	EXPECT_TRUE(waitUntil([&] { return the<Scene>().findObj(mate.id) && the<Game>().getSceneID() == TEMPLE; }));
	EXPECT_TRUE(waitForGuest(mate, [&] { return the<Scene>().findObj(player().id) != nullptr; }));
}

TEST_F(TogetherTest, PlayerWhoLoadsSlowlyDoesNotInterruptTheFight)
{
	Guest &mate = addGuest("阿二");
	formTeam(mate, HERO_ROOM);

	dungeons().startFight();
	// Here wait and tick run only the host's client. The mate's stands still, so his loading
	// doesn't go on.
	ASSERT_TRUE(wait(isFighting));
	tick(1);
	// The host is locked while the other player is still expected. After 20 more seconds the lock
	// has to open without him.
	EXPECT_TRUE(the<ScreenLock>().isLocked());

	tick(20); // the other player's client isn't running meanwhile
	EXPECT_FALSE(the<ScreenLock>().isLocked());

	ASSERT_TRUE(waitForGuest(mate, isFighting));
	// The late arrival must not lock the screen again, so this wait has to run out.
	EXPECT_FALSE(waitUntil([] { return the<ScreenLock>().isLocked(); }, 2));
}

TEST_F(TogetherTest, FightStartsWhenALoadingPlayerLeaves)
{
	Guest &slow = addGuest("阿二");
	formTeam(slow, HERO_ROOM);
	bool hasBegun = false;
	// The subscription is declared after the flag it writes to and is therefore destroyed first,
	// so the callback can't outlive the flag.
	const auto subscription = the<Event>().Register(ON_ALL_ROLES_ENTER_SCENE, [&] { hasBegun = true; });

	dungeons().startFight();
	ASSERT_TRUE(wait(isFighting));
	tick(1);
	EXPECT_FALSE(hasBegun);

	// The server takes the slow player out of the fight although his client still isn't running.
	// Nobody is left to wait for, so the event has to follow within two seconds.
	enterScene(*findPlayerById(server(), slow.id), TOWN);
	EXPECT_TRUE(wait([&] { return hasBegun; }, 2));
}

TEST_F(TogetherTest, NobodyIsHurtBeforeAllPlayersHaveLoaded)
{
	Guest &slow = addGuest("阿二");
	formTeam(slow, HERO_ROOM);
	dungeons().startFight();
	ASSERT_TRUE(wait(isFighting));

	Battle &battle = *Battle::of(player());
	// Read from the battle on the server, as the slow player's own client isn't running.
	const int64_t life = battle.currentLife(slow.id);

	tick(10);
	EXPECT_EQ(battle.currentLife(slow.id), life);
	// All clients run from here on, so the slow player finishes loading. Losing life then proves
	// that the monsters did attack and were only held back before.
	EXPECT_TRUE(waitUntil([&] { return battle.currentLife(slow.id) < life; }, 60));
}

TEST_F(TogetherTest, DefeatedPlayerStaysAGhostInTheNextMap)
{
	setLatency(0); // otherwise the first map may take minutes
	constexpr int TWO_MAPS = 41030106, WRECK = 5005002;
	Guest &mate = addGuest("阿二");
	formTeam(mate, TWO_MAPS);

	dungeons().startFight();
	ASSERT_TRUE(waitForEveryone(isFighting));
	tickAll(6);

	defeat(mate);
	// Judged on the host's client. If the mate's figure isn't in the scene, findObj gives null,
	// the cast keeps it null and the result is false.
	const auto isGhost = [&] {
		const auto *mateFigure = dynamic_cast<Role *>(the<Scene>().findObj(mate.id));
		return mateFigure && mateFigure->mMonTplt;
	};
	ASSERT_TRUE(waitUntil(isGhost));

	the<Scene>().hero()->AIStart();
	// The scene id alone isn't enough, as entering must also be completed before figures are
	// looked up in the new map.
	ASSERT_TRUE(
		waitUntil([] { return the<Game>().getSceneID() == WRECK && the<SceneEntry>().isEnterSceneCompleted(); }, 120));
	EXPECT_TRUE(isGhost());

	// Checked again later, because a message that arrives after the start of the map could still
	// change the figure back.
	tickAll(3);
	EXPECT_TRUE(isGhost());
	EXPECT_EQ(the<Scene>().findObj(mate.id)->getState(), ObjState::eIDLE); // not defeated a second time
	EXPECT_TRUE(mate.runAsGuest([] { return the<Game>().getMainRole()->isBodyChanged(); }));
}

TEST_F(TogetherTest, RoomClosesWhenTheLeaderLeaves)
{
	Guest &second = addGuest("阿二");
	dungeons().createRoom(HERO_ROOM);
	ASSERT_TRUE(waitUntil([] { return dungeons().getIsInRoom(); }));

	dungeons().inviteAll(HERO_ROOM);
	ASSERT_TRUE(waitForGuest(second, [] { return dungeons().lastInvitation().has_value(); }));

	// The guest keeps the invitation, which now leads to a room that no longer exists. Accepting
	// it must leave him without a team and without the room's screen.
	dungeons().leaveTeam();
	ASSERT_TRUE(waitUntil([] { return !dungeons().getTeamInfo(); }));
	second.runAsGuest([] { // accepts the invitation to a room that is closed
		dungeons().onClickMainUiInvitation();
		tapAlertButton("btnOk");
	});
	tickAll(1);
	EXPECT_FALSE(second.runAsGuest([] { return dungeons().getTeamInfo() || MultiCopyUI::getInstance(); }));

	dungeons().createRoom(HERO_ROOM);
	ASSERT_TRUE(waitUntil([] { return dungeons().getIsInRoom(); }));

	second.runAsGuest([] { MultiCopyUI::showDlg(); });
	ASSERT_TRUE(waitForGuest(second, [] { return !dungeons().getOpenRooms().empty(); }));
	second.runAsGuest(joinHostRoom);
	ASSERT_TRUE(waitUntil([] { return dungeons().getMember(2); }));

	// Any member can open this dialog, not just the leader. It has to close together with the room
	// below.
	second.runAsGuest([] { MultiCopyInviteUI::showDlg(dungeons(), HERO_ROOM); });
	ASSERT_TRUE(waitForGuest(second, [] { return MultiCopyInviteUI::getBuiltInstance() != nullptr; }));

	dungeons().leaveTeam();
	ASSERT_TRUE(waitForGuest(second, [] { return !MultiCopyInviteUI::getInstance() && !dungeons().getTeamInfo(); }));
}

TEST_F(TogetherTest, MemberCannotLeaveOnceTheLeaderHasStarted)
{
	Guest &mate = addGuest("阿二");
	formTeam(mate, HERO_ROOM);
	dungeons().startFight();

	// No frame runs between the start and this call, so the guest's client can't know yet that the
	// fight has begun. The server has to refuse the request on its own.
	mate.runAsGuest([] { dungeons().leaveTeam(); });

	ASSERT_TRUE(waitForEveryone(isFighting));
	EXPECT_TRUE(callOnAll([] { return dungeons().getMember(2) != nullptr; })) << "the member stays in the team";
}

TEST_F(TogetherTest, LeaderCanOpenANewRoomAfterLeavingTheFight)
{
	Guest &mate = addGuest("阿二");
	formTeam(mate, HERO_ROOM);
	dungeons().startFight();
	ASSERT_TRUE(waitForEveryone(isFighting));

	// Only the host leaves, while the guest fights on in the old room and becomes its leader.
	the<GameMgr>().returnToMainScene();
	ASSERT_TRUE(waitUntil([] { return MultiCopyUI::getBuiltInstance(); }));

	dungeons().createRoom(HERO_ROOM);
	ASSERT_TRUE(waitUntil([] { return dungeons().isLeader(); }));
	EXPECT_TRUE(mate.runAsGuest([] { return dungeons().isLeader(); }));
	// Both now lead a team, so the ids must differ. Equal ids would mean that the host was still
	// in the old one.
	EXPECT_NE(mate.runAsGuest([] { return dungeons().getTeamInfo()->id; }), dungeons().getTeamInfo()->id);
}

TEST_F(TogetherTest, AbyssPausesForADisconnectedPlayer)
{
	Guest &mate = addGuest("阿二");
	enterAbyss(mate);
	EXPECT_EQ(player().data<Bag>().count(TICKET), 4);
	tickAll(6);

	mate.runAsGuest([] { the<GameSocket>().forceDisconnect(); });
	ASSERT_TRUE(waitUntil([] { return AbyssPauseUI::getBuiltInstance(); }));
	EXPECT_EQ(readLabel("ttfName"), "阿二");
	// A disconnected player has 120 seconds to return, and little of that has passed.
	EXPECT_GT(abyss().get_pause_left_time(), 100);

	mate.runAsGuest([] { the<GameSocket>().connect(); });
	// A player who reconnects goes through the town first. Waiting for it makes sure that the next
	// wait means his return and not the fight he was in before.
	ASSERT_TRUE(waitUntilInTown(mate));
	ASSERT_TRUE(waitUntilInFight(mate));
	ASSERT_TRUE(waitForEveryone([] { return !AbyssPauseUI::getInstance(); }));

	mate.runAsGuest([] { the<GameSocket>().forceDisconnect(); });
	ASSERT_TRUE(waitUntil([] { return AbyssPauseUI::getBuiltInstance(); }));
	tap("btnKick"); // removes the player after the second disconnect
	ASSERT_TRUE(waitUntil([] { return !AbyssPauseUI::getInstance() && !abyss().get_teammate(); }));

	// The host has to finish the fight alone after the kick, which may take minutes.
	the<Scene>().hero()->AIStart();
	ASSERT_TRUE(waitUntil([] { return AbyssResultUI::getBuiltInstance(); }, 400));
}

TEST_F(TogetherTest, AbyssContinuesAfterBothPlayersReconnect)
{
	Guest &mate = addGuest("阿二");
	enterAbyss(mate);
	tickAll(6);

	// callOnAll needs a bool, so the comma operator makes the call for its effect and then returns
	// true.
	callOnAll([] { return the<GameSocket>().forceDisconnect(), true; });
	tickAll(1);
	callOnAll([] { return the<GameSocket>().connect(), true; });

	// The guest is awaited in town first, since the fight from before the disconnect could
	// otherwise satisfy the next condition at once.
	ASSERT_TRUE(waitUntilInTown(mate));
	ASSERT_TRUE(waitForEveryone(isFighting));
	EXPECT_TRUE(waitForEveryone([] { return !AbyssPauseUI::getInstance(); }));
	EXPECT_TRUE(callOnAll([] { return abyss().get_teammate() != nullptr; }));
}

TEST_F(TogetherTest, MemberBecomesLeaderWhenTheLeaderStaysDisconnected)
{
	constexpr double SECONDS_UNTIL_REMOVAL = 120;
	Guest &mate = addGuest("阿二");
	enterAbyss(mate);

	the<GameSocket>().forceDisconnect();
	ASSERT_TRUE(waitForGuest(mate, [] { return AbyssPauseUI::getBuiltInstance() != nullptr; }));

	// Moves the clock on instead of running two minutes of frames. The host stays disconnected, so
	// his time is up, while the guest's client keeps running.
	the<WallClock>().advance(SECONDS_UNTIL_REMOVAL);
	ASSERT_TRUE(waitForGuest(mate, [] { return !AbyssPauseUI::getInstance(); }));

	EXPECT_TRUE(mate.runAsGuest([] { return abyss().isLeader() && !abyss().get_teammate(); }));
	// Asks the battle on the server, since the host who started it has been removed.
	EXPECT_EQ(Battle::of(*findPlayerById(server(), mate.id))->defaultDropReceiver, mate.id)
		<< "the remaining player gets the drops that nobody picks up";
}

TEST_F(TogetherTest, FightContinuesIfOnlyTheMemberReconnectsInTime)
{
	// A player is removed after being disconnected for 120 seconds.
	constexpr double BEFORE_REMOVAL = 110, UNTIL_AFTER_REMOVAL = 15;
	Guest &mate = addGuest("阿二");
	enterAbyss(mate);

	the<GameSocket>().forceDisconnect();
	ASSERT_TRUE(waitForGuest(mate, [] { return AbyssPauseUI::getBuiltInstance() != nullptr; }));

	// The host has now been away for 110 of his 120 seconds, and the guest drops out as well.
	the<WallClock>().advance(BEFORE_REMOVAL);
	mate.runAsGuest([] { the<GameSocket>().forceDisconnect(); });
	tickAll(1);

	// Makes about 125 seconds for the host, who is removed, but only some 15 for the guest, who is
	// still in time. The fight must not end in between, although nobody is connected.
	the<WallClock>().advance(UNTIL_AFTER_REMOVAL);
	mate.runAsGuest([] { the<GameSocket>().connect(); });
	ASSERT_TRUE(waitUntilInTown(mate));
	ASSERT_TRUE(waitUntilInFight(mate));

	EXPECT_TRUE(Room::of(*findPlayerById(server(), mate.id))->inFight);
}

TEST_F(TogetherTest, MemberCanPlayAloneAfterLeavingTheLeader)
{
	Guest &mate = addGuest("阿二");
	enterAbyss(mate);
	tickAll(6);

	the<GameSocket>().forceDisconnect();
	ASSERT_TRUE(waitForGuest(mate, [] { return AbyssPauseUI::getBuiltInstance() != nullptr; }));

	// The guest gives up during the pause, so for a while no connected player is left in the
	// fight.
	mate.runAsGuest([] { the<GameMgr>().returnToMainScene(); });
	ASSERT_TRUE(waitUntilInTown(mate));
	tickAll(1);

	EXPECT_FALSE(mate.runAsGuest([] { return abyss().getTeamInfo() || AbyssInviteTeammateUI::getInstance(); }));

	the<GameSocket>().connect();
	// The host comes back to a fight without a teammate, so there is nobody to wait for and the
	// pause must not appear again.
	EXPECT_TRUE(waitUntil([] { return isFighting() && !abyss().get_teammate() && !AbyssPauseUI::getInstance(); }));
}

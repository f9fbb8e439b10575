/*
 * Plays team dungeons against the game server of the tests: creating, joining and leaving rooms,
 * inviting, matching, sweeping, fighting and returning to the room. MultiCopyController holds the
 * client's view of the team, MultiCopyUI shows it, and the server's Room is the counterpart that
 * the tests read or change directly. Many tests concern overlapping events, such as a second tap
 * before the reply or a message while a screen is opening. Player::push() therefore injects single
 * messages, setLatency() sets the time gap, and counts of received requests show what the client
 * has really sent.
 */
#include "AlertHand.h"
#include "Shown.h"
#include "TextsIn.h"
#include "app/GameMgr.h"
#include "config/GameCfg.h"
#include "core/Format.h"
#include "engine/Gauge.h"
#include "engine/KeyValueStore.h"
#include "engine/Theatre.h"
#include "features/Books.h"
#include "features/GrownTest.h"
#include "features/chat/ChatUI.h"
#include "features/dungeon/DungeonController.h"
#include "features/guide/GuideManager.h"
#include "features/multicopy/MultiCopyController.h"
#include "features/multicopy/MultiCopyInviteUI.h"
#include "features/multicopy/MultiCopyMatchingUI.h"
#include "features/multicopy/MultiCopySweepUI.h"
#include "features/multicopy/MultiCopyUI.h"
#include "gameserver/Bag.h"
#include "gameserver/Battle.h"
#include "gameserver/Guilds.h"
#include "gameserver/Modes.h"
#include "gameserver/Rooms.h"
#include "gameserver/Strength.h"
#include "hud/OpenFunction.h"
#include "net/messages/pt_13.h"
#include "net/messages/pt_30.h"
#include "net/messages/pt_40.h"
#include "scene/BattleOutcome.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneEntry.h"
#include "scene/Victory.h"
#include "scene/actors/MainRole.h"
#include "ui/Screens.h"
#include "ui/UIMgr.h"

namespace {
const Shown inviting([] { MultiCopyInviteUI::showDlg(the<MultiCopyController>(), 41030101); });
const Shown matching([] { MultiCopyMatchingUI::showDlg(the<MultiCopyCfg>().getAllGroup().front(), 1); });
const Shown sweeping([] { MultiCopySweepUI::showDlg(*the<MultiCopyCfg>().getAllBarrier().front()); });

class MultiCopyTest : public Grown<GameTest> {
protected:
	// The server recalculates and sends the attributes, so that client and server start with the
	// same values for the grown player.
	MultiCopyTest() : Grown(42) { updateAndSendAttributes(player()); }
	static MultiCopyController &dungeons() { return the<MultiCopyController>(); }
	// The screen must be open, since its instance is used without a check. Searching in this
	// screen also avoids buttons of the same name in others.
	static Node &screenNode(const char *name) { return MultiCopyUI::getBuiltInstance()->node(name); }

	void openTeamDungeons()
	{
		MultiCopyUI::showDlg();
		ASSERT_TRUE(wait([] { return MultiCopyUI::getBuiltInstance(); }));
		tick(0.5);
	}

	void createRoom()
	{
		openTeamDungeons();
		tap(screenNode("btnCreate"));
		ASSERT_TRUE(wait([] { return dungeons().isLeader(); }));
	}

	// Creates a room, waits for two teammates and starts the fight. The double request must reach
	// the server once. The teammates are complete when seat 3 is taken and ready, since the leader
	// has the first seat. At the end the hero exists in the dungeon's scene, so callers can use
	// him at once.
	void startFightWithTwoTeammates(int barrierId = 41030101)
	{
		const int requestsBefore = server().countReceived<CreateTeamRoom>();
		for(int tap = 0; tap < 2; tap++) // the second tap comes before the reply
			dungeons().createRoom(barrierId);
		// Nobody has opened the screen here. It has to appear by itself once the room exists.
		ASSERT_TRUE(wait([] { return MultiCopyUI::getBuiltInstance(); }));
		EXPECT_EQ(server().countReceived<CreateTeamRoom>(), requestsBefore + 1);
		ASSERT_TRUE(wait([] { return dungeons().getMember(3) && dungeons().getMember(3)->ready; }, 20));
		tap(screenNode("btnStart"));
		ASSERT_TRUE(wait([] { return !the<Game>().isTown() && the<Scene>().hero(); }));
	}

	// Leaves the player in town with the team's screen open after a defeat. His room still exists,
	// which is the starting point of the tests that follow a defeat.
	void loseFightWithTwoTeammates()
	{
		startFightWithTwoTeammates();
		player().push(TeamDungeonLost{});
		tick(3);
		the<GameMgr>().returnToMainScene();
		ASSERT_TRUE(wait([] { return MultiCopyUI::getBuiltInstance(); }));
		tick(2);
	}

	// Tells both the host of the battle and the client that the hero has no life left, so that
	// neither goes on with the old value. Returns when the hero has changed his body, that is,
	// when he has become a ghost.
	void defeatHero()
	{
		const FighterLifeChanged life{.instance_id = player().id, .hp = 0};
		Battle::of(player())->sendToHost(SetFighterLife{.instance_id = life.instance_id, .hp = life.hp});
		player().push(life);
		EXPECT_TRUE(wait([] { return the<Game>().getMainRole()->isBodyChanged(); }));
	}
};
}

TEST_F(MultiCopyTest, TeamStaysTogetherAfterVictory)
{
	startFightWithTwoTeammates();
	// The screen has closed, but the player is still in the room.
	EXPECT_EQ(server().countReceived<DisbandTeamRoom>(), 0);
	EXPECT_EQ(the<Scene>().findObjsByType(ObjType::eRole).size(), 2u);

	// Both values are read during the fight or before its rewards, so that the result can be
	// compared with them.
	const auto coinsBefore = player().role.ga.coin;
	const int powerBefore = dungeons().getMember(3)->power;
	// As if the player had used up his runs by sweeping.
	player().dailyData<ModeTimes>().remaining[FunctionIDS::TeamDungeon] = 0;
	tick(6);
	// From here the hero fights by himself, so the test only has to wait for the result.
	the<Scene>().hero()->AIStart();
	ASSERT_TRUE(wait([] { return the<Screens>().findScreen("DungeonResultUI"); }, 400));
	EXPECT_TRUE(the<BattleOutcome>().isPassed()); // otherwise the hero could attack during his victory pose
	EXPECT_GT(dungeons().getHurtInfo().hurt, 0);
	EXPECT_GT(player().role.ga.coin, coinsBefore);

	ASSERT_TRUE(wait([this] { return findVisibleNode("btnContinue"); }, 20));
	tap("btnContinue");
	ASSERT_TRUE(wait([] { return MultiCopyUI::getBuiltInstance(); }));
	EXPECT_TRUE(dungeons().getIsInRoom());
	EXPECT_TRUE(screenNode("nodeTeamDetail").visible());
	EXPECT_EQ(dungeons().getMember(3)->power, powerBefore)
		<< "the teammate had the hero's strength only during the fight";
	// Still no runs left, and yet the player is in the room: using up the runs must not remove him
	// from the team.
	EXPECT_EQ(dungeons().get_remain_times(41030101), 0);

	// Closing the screen without a fight ahead does leave the room, with exactly one request.
	MultiCopyUI::closeDlg();
	tick(0.5);
	EXPECT_EQ(server().countReceived<DisbandTeamRoom>(), 1);
}

TEST_F(MultiCopyTest, DisplayedRewardsMatchReceivedRewards)
{
	// Adds up the goods of all kinds into one number, so the comparison covers how many there are
	// but not which ones.
	const auto countOwned = [this] {
		std::map<int, int> amounts{{RewardType::eCoin, player().role.ga.coin},
								   {RewardType::eGold, player().role.ga.gold}};
		for(auto &[id, goods] : player().data<Bag>().goods)
			amounts[RewardType::eGoods] += goods.num;
		return amounts;
	};

	startFightWithTwoTeammates();
	// The second fight is started from the room after the first, so rewards left over from the
	// first would show up as a difference.
	for(const bool isFirstFight : {true, false}) {
		auto expected = countOwned();
		tick(6);
		the<Scene>().hero()->AIStart();
		ASSERT_TRUE(wait([] { return the<Screens>().findScreen("DungeonResultUI"); }, 400));
		ASSERT_TRUE(wait([this] { return findVisibleNode("btnContinue"); }, 20));

		// The displayed rewards have two sources, the reward for the victory and the things
		// collected during the fight. Both must be credited by the server.
		const auto displayedRewards =
			merge_rewards({the<SceneFeatures>().getCurrentFeature().getVictoryRewards().rewards,
						   the<DungeonController>().getDungeonCollections()});
		for(auto &item : displayedRewards)
			if(item.type <= RewardType::eGoods)
				expected[item.type] += item.num;

		auto received = countOwned();
		// The server may have credited a last coin that the result does not list yet.
		EXPECT_GE(received[RewardType::eCoin], expected[RewardType::eCoin]);

		// Extra coins were accepted above. Setting them equal lets the comparison of the whole
		// maps decide about gold and goods: with 100 expected and 105 received coins, the test
		// still passes.
		received[RewardType::eCoin] = expected[RewardType::eCoin];
		EXPECT_EQ(received, expected) << "first fight: " << isFirstFight;

		if(!isFirstFight)
			break;
		tap("btnContinue");
		ASSERT_TRUE(wait([] { return MultiCopyUI::getBuiltInstance(); }));
		tick(5);
		tapAlertButton("btnCancel"); // declines to befriend the teammates
		tap(screenNode("btnStart"));
		ASSERT_TRUE(wait([] { return !the<Game>().isTown() && the<Scene>().hero(); }));
	}
}

TEST_F(MultiCopyTest, FightStartsOnceAllMembersOfAJoinedRoomAreReady)
{
	openTeamDungeons();
	tapRow("nodeRoomBg", 1);
	ASSERT_TRUE(wait([] { return dungeons().getIsInRoom(); }));
	tick(0.5);
	// In a room of another player the button for starting is hidden and the one for getting ready
	// takes its place.
	EXPECT_FALSE(dungeons().isLeader());
	EXPECT_FALSE(screenNode("btnStart").parent()->visible());
	EXPECT_EQ(readLabel("ttfPlayerState"), "准备");

	ASSERT_TRUE(wait([] { return dungeons().getMember(3); }));
	// The room is full now, but the fight must wait for the player, who isn't ready yet.
	tick(5);
	EXPECT_TRUE(the<Game>().isTown());

	tap(screenNode("btnReady"));
	EXPECT_TRUE(wait([] { return !the<Game>().isTown(); }));
}

TEST_F(MultiCopyTest, BotsAreFreeForOtherRoomsOnceThePlayerHasLeft)
{
	openTeamDungeons();
	tapRow("nodeRoomBg", 1);
	ASSERT_TRUE(wait([] { return dungeons().getMember(3); }, 20));
	// A copy, because closing the screen makes the player leave and changes the room. The copied
	// seats still name everybody who was in it.
	const Room room = *Room::of(player());
	MultiCopyUI::closeDlg();
	tick(0.5);
	for(auto &seat : room.seats)
		EXPECT_FALSE(Room::of(*seat.player)) << seat.player->role.ga.name;
}

TEST_F(MultiCopyTest, FightStartsWithoutATemporaryFolder)
{
	const char *oldValue = std::getenv("TMPDIR");
	// Copied before setenv(), which may invalidate the pointer from getenv(). If the variable
	// wasn't set, it is "/tmp" after the test.
	const std::string oldFolder = oldValue ? oldValue : "/tmp";
	setenv("TMPDIR", "/missing", true);
	// A failed assertion in there returns only from the helper, so the old folder is set again in
	// that case, too.
	startFightWithTwoTeammates();
	setenv("TMPDIR", oldFolder.c_str(), true);
}

TEST_F(MultiCopyTest, LatePlayerLearnsThatTheTeamIsAlreadyFighting)
{
	openTeamDungeons();
	const auto leader = server().findPlayerByName(dungeons().getOpenRooms().at(0).leader_name);
	// Changes only the server's room. The client's list still offers it, as it would for a player
	// who taps a moment too late.
	Room::of(*leader)->inFight = true;
	tapRow("nodeRoomBg", 1);
	EXPECT_TRUE(wait([] { return collectTexts(*the<Theatre>().stage()).find("队伍已经出发") != std::string::npos; }));
	EXPECT_FALSE(dungeons().getIsInRoom());
}

TEST_F(MultiCopyTest, PlayerHasNoTeamIfItDisbandsWhileTheRoomOpens)
{
	// Without a delay, the screen could be complete before the message about the removal arrives.
	// The point is the time in which the client is already in the room but the screen isn't built.
	setLatency(0.2);
	dungeons().createRoom(41030101);
	ASSERT_TRUE(wait([] { return dungeons().getIsInRoom(); }));
	player().push(RemovedFromTeamRoom{TeamSysType::team_dungeon}); // the screen is still waiting for the server
	ASSERT_TRUE(wait([] { return MultiCopyUI::getBuiltInstance(); }));
	EXPECT_FALSE(dungeons().getIsInRoom());
	EXPECT_FALSE(screenNode("nodeTeamDetail").visible());
}

TEST_F(MultiCopyTest, PlayerWithoutATeamReceivesAnInvitationInTown)
{
	the<GameSocket>().send(UnsubscribeFromTeamRooms{99});
	tick(11); // nobody sends an invitation for an unknown mode
	openTeamDungeons();
	MultiCopyUI::closeDlg();
	ASSERT_TRUE(wait([] { return dungeons().lastInvitation().has_value(); }, 12));
	// In town the invitation is kept until the player taps on it. Only then does the question
	// appear that is accepted below.
	dungeons().onClickMainUiInvitation();
	tapAlertButton("btnOk");
	ASSERT_TRUE(wait([] { return MultiCopyUI::getBuiltInstance(); }));
	EXPECT_TRUE(dungeons().getIsInRoom());
	EXPECT_TRUE(screenNode("playerNode").visible());
}

TEST_F(MultiCopyTest, AcceptedInvitationOpensTheRoomInFrontOfTheChat)
{
	openTeamDungeons();
	ChatUI::showDlg();
	tick(0.5);
	const auto &room = dungeons().getOpenRooms().at(0);
	// Names a room that really exists on the server, so that accepting it leads into the room. The
	// name of the sender doesn't matter for that.
	player().push(
		TeamInvitation{TeamSysType::team_dungeon, InviteType::friends, ObjId(77), "阿九", room.id, room.barrier_id});
	ASSERT_TRUE(wait([] { return isAlertActive(); }));
	tapAlertButton("btnOk");
	ASSERT_TRUE(wait([] { return dungeons().getIsInRoom(); }));
	// The last dialog in the list is the frontmost one, so the room must have moved in front of
	// the chat that was opened earlier.
	EXPECT_EQ(the<UIMgr>().getShowingDlgs().back(), MultiCopyUI::getBuiltInstance()->dialog());

	tick(0.5);
	tap("nodeChat");
	tick(0.5);
	EXPECT_EQ(the<UIMgr>().getShowingDlgs().back(), ChatUI::getBuiltInstance()->dialog())
		<< "the chat moves in front of the room";
}

TEST_F(MultiCopyTest, DefeatedHeroContinuesAsAGhost)
{
	startFightWithTwoTeammates();
	tick(6);
	defeatHero();
	const MainRole &ghost = *the<Game>().getMainRole();
	player().push(FighterLifeChanged{.instance_id = ghost.getInstID()}); // the server may report the defeat twice
	tick(0.2);
	// The ghost stands idle. A second defeat that was handled like the first would put it into
	// another state.
	EXPECT_EQ(ghost.getState(), ObjState::eIDLE);
	// The team can win without the hero, and his result must open although he has been defeated.
	player().push(TeamDungeonWon{});
	EXPECT_TRUE(wait([] { return the<Screens>().findScreen("DungeonResultUI"); }, 20));
}

TEST_F(MultiCopyTest, DefeatedHeroIsStillAGhostInTheNextMap)
{
	constexpr int64_t MARKET = 5005001, WRECK = 5005002;
	startFightWithTwoTeammates(41030106);
	EXPECT_EQ(the<Game>().getSceneID(), MARKET);

	tick(6);
	defeatHero();
	player().push(RemovedFromTeamRoom{TeamSysType::team_dungeon, 1}); // the leader has left, which disbands the team
	// The room's end must not stop the fight: the hero has to reach the second map with the
	// others.
	the<Game>().getMainRole()->AIStart(); // the ghost follows its teammates
	ASSERT_TRUE(
		wait([] { return the<Game>().getSceneID() == WRECK && the<SceneEntry>().isEnterSceneCompleted(); }, 90));
	EXPECT_TRUE(the<Game>().getMainRole()->isBodyChanged());
	// The hero's life, not the ghost's.
	EXPECT_EQ(dynamic_cast<Label *>(findVisibleNode("ttfRoleHpVal"))->text().substr(0, 2), "0/");
	// The teammates start the next map with full life.
	EXPECT_EQ(dynamic_cast<Gauge *>(findVisibleNode("sprLife"))->percent(), 100);
	// Still counts the damage for a hero who is a ghost and has no team any more.
	EXPECT_TRUE(wait([this] {
		// Repeated, because the server's own messages overwrite the number.
		player().push(TeamDungeonDamageRanking{.hurt = 4711});
		return dynamic_cast<Label *>(findVisibleNode("ttfMyHurt"))->text() == "4711";
	}));
	EXPECT_FALSE(findVisibleNode("btnAttack"));
	// No result yet in the second map. This check comes before the long wait, which would also
	// accept a screen that opened too early.
	EXPECT_FALSE(the<Screens>().findScreen("DungeonResultUI"));
	EXPECT_TRUE(wait([] { return the<Screens>().findScreen("DungeonResultUI"); }, 120));
}

// For example on a phone, when the game was in the background for a while.
TEST_F(MultiCopyTest, ResultOpensForPlayerWhoMissedTheVictory)
{
	constexpr int64_t MARKET = 5005001, WRECK = 5005002;
	startFightWithTwoTeammates();
	// Both maps are announced without a tick in between, followed by the victory, so the client
	// gets the three messages at once and has to end up in the second map with the result.
	for(const int64_t map : {MARKET, WRECK})
		player().push(SceneEntered{.scene = ObjId(map)});
	player().push(TeamDungeonWon{});
	ASSERT_TRUE(
		wait([] { return the<Game>().getSceneID() == WRECK && the<SceneEntry>().isEnterSceneCompleted(); }, 20));
	tick(1);
	EXPECT_TRUE(the<Screens>().findScreen("DungeonResultUI"));
	EXPECT_FALSE(findVisibleNode("btnAttack")) << "the attack button is hidden during the result";
	errors.clear(); // errors about the skipped map are expected
}

TEST_F(MultiCopyTest, UnlockedFeatureDoesNotDisbandTheTeam)
{
	startFightWithTwoTeammates();
	// Sent during the fight, so that the announcement is pending when the team returns to its
	// room.
	player().push(FunctionsOpened{2, {FunctionIDS::Arena}}); // unlocked by a new level
	player().push(TeamDungeonWon{});
	ASSERT_TRUE(wait([this] { return findVisibleNode("btnContinue"); }, 20));
	tap("btnContinue");
	ASSERT_TRUE(wait([] { return MultiCopyUI::getBuiltInstance(); }));
	// Time in which the announcement could wrongly close the team's screen, which would leave the
	// room.
	tick(3);
	EXPECT_TRUE(dungeons().getIsInRoom());

	// Once the player has left the team, the announcement that was held back must appear.
	MultiCopyUI::closeDlg();
	EXPECT_TRUE(wait([] { return the<OpenFunction>().getNewlyOpenFunctionsNum() == 1; }));
}

// The dialog that announces new spirits waits while the player is with the team.
TEST_F(MultiCopyTest, AnnouncementOfSpiritsDoesNotOpenInTheNextFight)
{
	setLatency(0); // with latency the dialog would open in town, before the team's screen
	constexpr int SPIRIT = 87010001;
	startFightWithTwoTeammates();
	// Enough spirits to make the announcement due while the fight is still running.
	putIntoBag(player(), SPIRIT, 99);
	player().push(TeamDungeonLost{});
	tick(3);
	the<GameMgr>().returnToMainScene();
	ASSERT_TRUE(wait([] { return MultiCopyUI::getBuiltInstance(); }));
	tick(1);
	// Goes from the team's screen straight into another fight, the moment at which the waiting
	// dialog could slip in.
	enterBarrier(41000201);
	EXPECT_FALSE(the<Screens>().findScreen("GetSpecialShowUI"));

	the<GameMgr>().returnToMainScene();
	EXPECT_TRUE(wait([] { return the<Screens>().findScreen("GetSpecialShowUI"); }));
}

TEST_F(MultiCopyTest, GuidesAndTasksDoNotDisbandTheTeam)
{
	startFightWithTwoTeammates();
	// The task can now be delivered, but the hero must not leave the team to do so.
	for(const uint8_t status : {TaskStatus::eAccepted, TaskStatus::eDeliverable}) {
		// The step from accepted to deliverable is what makes the client want to act. The tick
		// lets it handle the first state before the second arrives.
		player().push(PlayerTasks{.accepted_tasks = {{43010101, status}}});
		tick();
	}

	// These guides are done, so the following ones become due. They must wait, too.
	for(const int done : {GuideId::GUIDE_EXP_DUNGEON, GuideId::GUIDE_GENERAL})
		the<KeyValueStore>().setBool(fillPlaceholders("PlayerGuide_%s_%d", {std::to_string(player().id.value()), done}),
									 false);
	// Switched on only now, when the finished guides have been recorded, so that the client moves
	// on to the following ones.
	the<GameCfg>().tutorial = true;
	the<GuideManager>().showGuide(GuideId::GUIDE_UNION);
	player().push(TeamDungeonWon{});
	ASSERT_TRUE(wait([this] { return findVisibleNode("btnContinue"); }, 20));
	tap("btnContinue");
	ASSERT_TRUE(wait([] { return MultiCopyUI::getBuiltInstance(); }));
	tick(3);
	// A further temptation to walk away, this time in town with the team's screen open. Ten
	// seconds are enough for the hero to set out.
	player().push(PlayerTasks{.acceptable_tasks = {{43000120, TaskStatus::eAcceptable}}});
	tick(10);
	EXPECT_TRUE(dungeons().getIsInRoom());
}

TEST_F(MultiCopyTest, AutomaticWalkingDoesNotTakeThePlayerOutOfANewTeam)
{
	player().push(PlayerTasks{.acceptable_tasks = {{43000120, TaskStatus::eAcceptable}}});
	// The hero must already be on his way when the room is created. Otherwise the test would say
	// nothing about a walk that has to be broken off.
	ASSERT_TRUE(wait([] { return the<Scene>().hero()->path.isFindingPath(); }));
	createRoom();
	tick(10);
	EXPECT_TRUE(dungeons().getIsInRoom());
}

// After a defeat the screen shows the list of teams, though the player still belongs to one.
TEST_F(MultiCopyTest, AnotherRoomCanBeCreatedRightAfterADefeat)
{
	// Assertions in the helper end only the helper. This macro also ends the test, which would
	// otherwise use a screen that may not exist.
	ASSERT_NO_FATAL_FAILURE(loseFightWithTwoTeammates());
	// The state that this test is about: the list is shown while the client still knows the old
	// team.
	EXPECT_TRUE(screenNode("nodeTeamList").visible() && dungeons().getTeamInfo());
	tap(screenNode("menuItemHardLv"));
	tap(screenNode("btnCreate"));
	ASSERT_TRUE(wait([] { return dungeons().getIsInRoom(); }));
	// The hard level belongs to 41030102, so the new room isn't the old one with 41030101.
	EXPECT_EQ(dungeons().getCurBarrier(), 41030102);
	EXPECT_TRUE(screenNode("nodeTeamDetail").visible());
}

TEST_F(MultiCopyTest, PlayerCanCreateARoomAfterLeavingWasRefusedOnce)
{
	ASSERT_NO_FATAL_FAILURE(loseFightWithTwoTeammates());
	// Answers in place of the server: the first request is refused and the player stays in the
	// room, later ones succeed. The lambda is mutable because it remembers the refusal. It has to
	// call leaveRoom() itself, so that the server's room agrees with the reply.
	server().answer<DisbandTeamRoom>([hasRefused = false](Player &player, const DisbandTeamRoom &request) mutable {
		constexpr uint8_t FIGHT_HAS_BEGUN = 2;
		if(!hasRefused) {
			hasRefused = true;
			return TeamRoomDisbanded{request.sys_type, FIGHT_HAS_BEGUN};
		}
		leaveRoom(player);
		return TeamRoomDisbanded{request.sys_type};
	});
	tap(screenNode("btnCreate"));
	tick(1);
	// After the refusal there is neither the old team nor a new room on the client, and the second
	// tap must start from there.
	EXPECT_FALSE(dungeons().getIsInRoom());

	tap(screenNode("btnCreate"));
	EXPECT_TRUE(wait([] { return dungeons().getIsInRoom(); }));
}

TEST_F(MultiCopyTest, PlayerCanReturnToHisTeamAfterADefeat)
{
	ASSERT_NO_FATAL_FAILURE(loseFightWithTwoTeammates());
	const auto &rooms = dungeons().getOpenRooms();
	// The player's own room is in the list like the others and is recognised by its id.
	const auto ownRoom = std::ranges::find(rooms, dungeons().getTeamInfo()->id, &DATA_TEAM_INFO_BRIEF::id);
	ASSERT_NE(ownRoom, rooms.end());
	// Rows count from 1 and the iterator from 0: the first room, at distance 0, is row 1.
	tapRow("nodeRoomBg", ownRoom - rooms.begin() + 1);
	EXPECT_TRUE(dungeons().getIsInRoom() && dungeons().getMember(3));
	EXPECT_TRUE(screenNode("nodeTeamDetail").visible());
	// Going back must not be a matter of leaving and joining again, as leaving would break up the
	// team.
	EXPECT_EQ(server().countReceived<DisbandTeamRoom>(), 0);
}

TEST_F(MultiCopyTest, SecondTapDoesNotLeaveTheTeamTwice)
{
	dungeons().createRoom(41030101);
	ASSERT_TRUE(wait([] { return dungeons().getIsInRoom(); }));
	// The second round runs while the first is unanswered. The old team may be left once and the
	// new room created once, or the player would end up without a room or in the wrong one.
	for(int tap = 0; tap < 2; tap++) { // two taps on the button for another room, before the reply
		dungeons().leaveOldTeam();
		dungeons().createRoom(41030102);
	}

	tick(1);
	EXPECT_TRUE(dungeons().getIsInRoom());
	EXPECT_EQ(dungeons().getCurBarrier(), 41030102);

	// The server has nothing left to disband for a second request and would refuse it.
	for(int tap = 0; tap < 2; tap++)
		dungeons().leaveTeam();
	tick(1);
	EXPECT_FALSE(dungeons().getTeamInfo());
	EXPECT_TRUE(MultiCopyUI::getBuiltInstance()); // a refusal would close it
}

TEST_F(MultiCopyTest, ListShowsRoomsOfTheChosenLevel)
{
	openTeamDungeons();
	ASSERT_GT(dungeons().getOpenRooms().size(), 0u);

	// The list also has rows without a room, whose content is hidden. Counting the rows themselves
	// would therefore give the same number whatever the server sends.
	const auto countShownRooms = [this] {
		int rooms = 0;
		for(int i = 1; i <= 9; i++)
			if(findList("nodeRoomBg").get_item(i)->layout().node("nodeContent").visible())
				rooms++;
		return rooms;
	};

	const int roomsBefore = countShownRooms();
	const DATA_TEAM_INFO_BRIEF room{.id = 77, .leader_name = "阿九", .num = 2, .barrier_id = 41030103};
	DATA_TEAM_INFO_BRIEF roomOfOtherLevel = room;
	roomOfOtherLevel.barrier_id = 41030104;
	// The second room is a copy with the same id 77 and another level. The cases build on each
	// other: the first room is shown (1), the second is added but hidden (1), the change brings it
	// to the shown level (2), and each removal takes away one of them (1, then 0).
	const struct {
		uint8_t flag; // 1: added, 2: changed, 3: removed
		const DATA_TEAM_INFO_BRIEF &room;
		int moreRooms;
	} cases[] = {{1, room, 1}, {1, roomOfOtherLevel, 1}, {2, room, 2}, {3, room, 1}, {3, room, 0}};
	for(auto &testCase : cases) {
		player().push(TeamRoomListChanged{TeamSysType::team_dungeon, testCase.flag, testCase.room});
		tick(0.1);
		EXPECT_EQ(countShownRooms(), roomsBefore + testCase.moreRooms) << int(testCase.flag);
	}
}

TEST_F(MultiCopyTest, LeaderCanInviteAndKickFriends)
{
	setLatency(0); // with latency, strangers would join before the friends are invited
	createRoom();
	tick(1);
	tap(screenNode("btnInvite"));
	ASSERT_TRUE(wait([] { return MultiCopyInviteUI::getBuiltInstance(); }));
	tick(0.5);
	for(int taps = 0; taps < 2; taps++) // selects all friends, then none
		tap(MultiCopyInviteUI::getBuiltInstance()->node("menuItemSelectAll"));
	tap(MultiCopyInviteUI::getBuiltInstance()->node("btnInvite"));
	EXPECT_EQ(server().countReceived<InviteTeammates>(), 0); // nobody is chosen

	// Chooses the first friend, and only now may the button send a request.
	tapRow("nodeListBG", 1);
	tap(MultiCopyInviteUI::getBuiltInstance()->node("btnInvite"));
	ASSERT_TRUE(wait([] { return dungeons().getMember(2); }, 2));
	// Seat 2 must hold the invited friend and not a stranger who joined by chance.
	EXPECT_EQ(dungeons().getMember(2)->player_id, server().lastReceived<InviteTeammates>()->player_id_list.at(0));

	tick(1.5);
	EXPECT_FALSE(MultiCopyInviteUI::getBuiltInstance());

	// The button for kicking belongs to the selected teammate, so the seat is tapped first.
	tap(screenNode("btnTeammate2"));
	tap(screenNode("btnKick"));
	tick(0.2);
	EXPECT_FALSE(dungeons().getMember(2));
}

TEST_F(MultiCopyTest, MatchingFindsATeam)
{
	setLatency(0); // no latency, so that the second tap counts as a quick one
	openTeamDungeons();
	tap(screenNode("menuItemHardLv"));
	tap(screenNode("btnQuick"));
	ASSERT_TRUE(wait([] { return MultiCopyMatchingUI::getBuiltInstance(); }));
	tick(0.5);
	// The level chosen in the list is already marked here. The first tap on it therefore removes
	// the mark, and the search must not start with nothing chosen; the second tap sets it again.
	const auto &difficulty = MultiCopyMatchingUI::getBuiltInstance()->node("menuItemEliteLv");
	tap(difficulty);
	tap("btnMatch");
	EXPECT_EQ(server().countReceived<StartTeamDungeonMatching>(), 0); // nothing is chosen

	tap(difficulty);
	tap("btnMatch");
	tick(0.2);
	EXPECT_EQ(server().lastReceived<StartTeamDungeonMatching>()->barrier_id_list, std::vector<int>{41030102});

	tap("btnMatch"); // a quick second tap must not cancel it
	tick(0.1);
	EXPECT_EQ(readLabel("ttfMatchingStatus"), "取消匹配");

	tick(2);
	EXPECT_EQ(readLabel("ttfSeconds"), "29秒");

	// Late enough to count as a real tap, so it cancels the search and the countdown goes back to
	// 30.
	tap("btnMatch");
	ASSERT_TRUE(wait([this] { return readLabel("ttfSeconds") == "30秒"; }));
	tick(0.5); // late enough not to count as a quick second tap
	tap("btnMatch");
	ASSERT_TRUE(wait([] { return dungeons().getIsInRoom(); }, 10));
	tick(1);
	EXPECT_FALSE(MultiCopyMatchingUI::getInstance());
	EXPECT_TRUE(screenNode("nodeTeamDetail").visible());
	EXPECT_EQ(dungeons().getCurBarrier(), 41030102);
}

TEST_F(MultiCopyTest, SweepCollectsRewardsRunByRun)
{
	setLatency(0); // no latency, so that the second tap counts as a quick one
	openTeamDungeons();
	tap(screenNode("btnSweep"));
	ASSERT_TRUE(wait([] { return MultiCopySweepUI::getBuiltInstance(); }));
	tick(0.5);
	const int coinsBefore = player().role.ga.coin, runsBefore = dungeons().get_remain_times(41030101);
	// With a single run the sweep would be over after the first one, and the check that it is
	// still going on couldn't hold.
	ASSERT_GT(runsBefore, 1);

	tap("btn3Times");
	tap("btnStart");
	tick(0.2);
	tap("btnStart"); // a quick second tap must not cancel it
	// The number drops by one with the reward of each run, so this is the moment between the first
	// run and the next.
	ASSERT_TRUE(wait([&] { return dungeons().get_remain_times(41030101) == runsBefore - 1; }, 5));
	EXPECT_EQ(readLabel("ttfState"), "停止扫荡");
	EXPECT_TRUE(dungeons().getIsSweeping()); // now the button stops the sweep instead of starting another

	ASSERT_TRUE(wait([&] { return !dungeons().getIsSweeping(); }, 10));
	tick(0.2);
	EXPECT_EQ(readLabel("ttfState"), "开始扫荡");
	// The sum on display covers all runs of this sweep and must equal the coins that the server
	// has credited since its start.
	EXPECT_EQ(dungeons().getSweepRewardInfo().at(RewardType::eCoin).num, player().role.ga.coin - coinsBefore);
	EXPECT_EQ(server().countReceived<StopTeamDungeonSweep>(), 1);
	EXPECT_EQ(screenNode("ttfRemainTime").visible(), true);

	tap("btnStart");
	tick(0.5);
	EXPECT_FALSE(dungeons().getIsSweeping()); // no runs are left today
}

// The first sweep also brings the reward for passing the barrier for the first time.
TEST_F(MultiCopyTest, SweepRewardsMatchDisplayPlusGuildBonus)
{
	// The player needs a guild and enough donations to learn the technology that raises the coins.
	const auto &guild = guilds(server())[4];
	joinGuild(guild, player(), 0);
	giveRewards(player(), {{RewardType::eGuildDonate, 10000}});
	the<GameSocket>().send(LearnGuildTechnology{UnionTechAddType::eCoin});
	tick(0.5);
	const int guildBonusPercent = guildSkillBonusPercent(player(), RewardType::eCoin);
	// With a bonus of 0 the sum below would be right even if the bonus were ignored.
	ASSERT_GT(guildBonusPercent, 0);

	openTeamDungeons();
	tap(screenNode("btnSweep"));
	ASSERT_TRUE(wait([] { return MultiCopySweepUI::getBuiltInstance(); }));
	tick(0.5);
	const TeamBarrierRow &barrier = *the<MultiCopyCfg>().get_barrier(41030101);
	// Four kinds of goods in the first sweep, three in the second, when the reward for the first
	// pass no longer applies.
	for(const size_t goods : {4, 3}) {
		const Owned ownedBefore = ownedBy(player());
		tap("btnStart");
		ASSERT_TRUE(wait([] { return dungeons().getIsSweeping(); }));
		ASSERT_TRUE(wait([] { return !dungeons().getIsSweeping(); }));
		tick(0.5);
		// Adds up the list by type and kind, because the same goods can come up more than once.
		// Entries with the number 0 are left out, as they would add kinds that the player didn't
		// get.
		Owned displayedGoods;
		for(const RewardItem &item : static_cast<List<RewardItem> &>(findList("nodeRewardShow")).get_data())
			if(item.num)
				displayedGoods[{item.type, item.goods_id}] += item.num;
		EXPECT_EQ(displayedGoods.size(), goods);
		Owned change = ownedBy(player()) - ownedBefore;
		// The guild's bonus is added to the coins of the table: 1000 coins and 5 percent give 1000
		// * 105 / 100 = 1050. Multiplying first matters, since the division drops the fraction.
		EXPECT_EQ((change[{RewardType::eCoin, 0}]), barrier.reward[0].num * (100 + guildBonusPercent) / 100);
		// Only goods are compared with the display; the coins have just been checked with their
		// bonus.
		std::erase_if(change, [](auto &entry) { return entry.first.first != RewardType::eGoods; });
		EXPECT_EQ(change, displayedGoods);
	}
}

TEST_F(MultiCopyTest, ScreenReopensIfClosedBeforeTheRoomIsCreated)
{
	openTeamDungeons();
	tap(screenNode("btnCreate"));
	MultiCopyUI::closeDlg(); // before the server has answered
	ASSERT_TRUE(wait([] { return dungeons().getIsInRoom(); }));
	// Nobody opens the screen again here. The reply has to do it, or the player would be in a room
	// without seeing it.
	ASSERT_TRUE(wait([] { return MultiCopyUI::getBuiltInstance(); }));
	EXPECT_TRUE(screenNode("nodeTeamDetail").visible());
}

TEST_F(MultiCopyTest, InvitationScreenOpensAgainAfterInvitingAll)
{
	createRoom();
	tick(1);
	tap(screenNode("btnInvite"));
	ASSERT_TRUE(wait([] { return MultiCopyInviteUI::getBuiltInstance(); }));
	tick(0.5);
	// Long enough that the reply to the invitations is still outstanding after the 0.8 seconds
	// below. The reopened screen must not be affected by what the closed one was waiting for.
	setLatency(1);
	tap(MultiCopyInviteUI::getBuiltInstance()->node("menuItemInviteAll"));
	MultiCopyInviteUI::closeDlg();
	tick(0.8);
	tap(screenNode("btnInvite"));
	EXPECT_TRUE(wait([] { return MultiCopyInviteUI::getBuiltInstance(); }));
}

// A player who was removed from the team can't invite friends to it.
TEST_F(MultiCopyTest, InvitationScreenClosesWhenPlayerIsRemovedFromTeam)
{
	// Gives the second case a moment in which the friends have been requested but haven't arrived.
	setLatency(0.2);
	for(const bool isOpen : {true, false}) { // already open, or still waiting for the list of friends
		createRoom();
		tick(1);
		tap(screenNode("btnInvite"));
		// If isOpen is false, the wait is skipped and the removal comes while the screen is still
		// being prepared.
		ASSERT_TRUE(!isOpen || wait([] { return MultiCopyInviteUI::getBuiltInstance(); }));
		player().push(RemovedFromTeamRoom{TeamSysType::team_dungeon, 1});
		tick(1);
		EXPECT_FALSE(MultiCopyInviteUI::getInstance()) << isOpen;
		EXPECT_TRUE(screenNode("nodeTeamList").visible());

		// For the server the player is still in the room.
		the<GameSocket>().send(DisbandTeamRoom{TeamSysType::team_dungeon});
	}
}

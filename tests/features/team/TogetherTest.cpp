#include "AlertHand.h"
#include "Guest.h"
#include "config/tables/MonsterCfg.h"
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
	TogetherTest() : Grown(42) { strong(player()); }
	static void strong(Player &who)
	{
		who.role.ga.lv = 42;
		updateAndSendAttributes(who);
	}
	static MultiCopyController &dungeons() { return the<MultiCopyController>(); }
	static AbyssController &abyss() { return the<AbyssController>(); }

	Guest &invite(const std::string &name)
	{
		Guest &guest = *guests.emplace_back(std::make_unique<Guest>(server(), name, files.path(name)));
		EXPECT_TRUE(until([&] { return guest.isIn(true); }));
		pass(1);
		strong(*findPlayerById(server(), guest.id));
		guest.as([] { the<UIMgr>().closeAllDlg(); });
		pass(1);
		return guest;
	}
	void pass(double seconds)
	{
		for(double passed = 0; passed < seconds || isLate(passed - seconds); passed += FRAME)
			frameForAll();
	}
	bool until(const std::function<bool()> &what, double seconds = 20)
	{
		for(double passed = 0; passed < seconds && !what(); passed += FRAME)
			frameForAll();
		return what();
	}
	void frameForAll()
	{
		wait([] { return false; }, FRAME);
		for(auto &guest : guests)
			guest->tick(FRAME);
	}
	// Makes the call on every client, the test's own first. True when all calls return true.
	template <class Call> bool all(Call call)
	{
		bool holds = call();
		for(auto &guest : guests)
			holds &= guest->as(call);
		return holds;
	}
	static void joinHost()
	{
		for(auto &room : dungeons().getOpenRooms())
			if(room.leader_name == "灯影")
				dungeons().joinRoom(room.id);
	}

	// Creates a room for the test's own player, lets the mate join, and waits until the mate is ready.
	void gather(Guest &mate, int barrier)
	{
		dungeons().createRoom(barrier);
		ASSERT_TRUE(until([] { return dungeons().getIsInRoom(); }));
		mate.as([room = dungeons().getTeamInfo()->id] { dungeons().joinRoom(room); });
		ASSERT_TRUE(until([&] { return mate.as([] { return dungeons().getIsInRoom(); }); }));
		mate.as([] { dungeons().setReady(true); });
		ASSERT_TRUE(until([] { return dungeons().getMember(2) && dungeons().getMember(2)->ready; }));
	}

	// Takes both players into the abyss, for five tickets and five times the rewards.
	void goDown(Guest &mate)
	{
		putIntoBag(player(), TICKET, 9);
		abyss().createRoom(COURT, false, 5);
		ASSERT_TRUE(until([] { return abyss().isLeader(); }));
		abyss().inviteAll(COURT);
		ASSERT_TRUE(until([&] { return mate.as([] { return abyss().lastInvitation().has_value(); }); }));
		EXPECT_FALSE(abyss().lastInvitation()) << "the leader doesn't receive his own invitation";
		mate.as([] {
			abyss().onClickMainUiInvitation();
			answerAlert("btnOk");
		});
		ASSERT_TRUE(
			until([&] { return mate.as([] { return AbyssInviteTeammateUI::getBuiltInstance() != nullptr; }); }));
		mate.as([] { abyss().setReady(true); });
		ASSERT_TRUE(until([] { return abyss().getMember(2) && abyss().getMember(2)->ready; }));
		abyss().startFight();
		ASSERT_TRUE(until([&] { return all(fights); }));
	}
	static bool fights() { return !the<Game>().isTown() && the<Scene>().hero(); }

	std::vector<std::unique_ptr<Guest>> guests;
};
}

TEST_F(TogetherTest, ThreePlayersWinADungeonAndKeepTheirTeam)
{
	Guest &second = invite("阿二"), &third = invite("阿三");
	dungeons().createRoom(HERO_ROOM);
	MultiCopyUI::showDlg();
	second.as([] { MultiCopyUI::showDlg(); });
	ASSERT_TRUE(until([&] { return second.as([] { return dungeons().getOpenRooms().size() > 3; }); }));
	second.as(joinHost); // joins by the list of rooms
	ASSERT_TRUE(until([] { return dungeons().getMember(2); }));
	dungeons().inviteAll(HERO_ROOM);
	ASSERT_TRUE(until([&] { return third.as([] { return the<Functions>().isOpen(TownOffer::TeamDungeonInvite); }); }));
	third.as([] { // accepts the invitation by its icon in town
		dungeons().onClickMainUiInvitation();
		answerAlert("btnOk");
	});
	ASSERT_TRUE(until([&] { return all([] { return dungeons().getMember(3) != nullptr; }); }));
	the<ChatController>().sendTeamChat("走吧");
	EXPECT_TRUE(until([&] { return all([] { return !the<ChatController>().getTeamChatContent().empty(); }); }));

	second.as([] { dungeons().leaveTeam(); });
	ASSERT_TRUE(until([] { return !dungeons().getMember(2); }));
	EXPECT_EQ(dungeons().getMember(3)->name, "阿三");
	second.as(joinHost);
	ASSERT_TRUE(until([&] { return third.as([] { return dungeons().getMember(2) != nullptr; }); }));
	for(Guest *guest : {&second, &third})
		guest->as([] { dungeons().setReady(true); });
	pass(0.5);
	dungeons().startFight();
	ASSERT_TRUE(until([&] { return all([] { return !the<Game>().isTown() && the<Scene>().hero(); }); }));
	EXPECT_TRUE(all([] { return the<Scene>().findObjsByType(ObjType::eRole).size() == 2; }));
	// On heroic difficulty monsters have more than twice their usual life.
	for(const Obj *monster : the<Scene>().findObjsByType(ObjType::eMonster))
		EXPECT_GT(monster->attr.hpLim, 2 * the<MonsterCfg>().get(monster->mTpltID)->hpLim);

	pass(6);
	const auto fallen = findPlayerById(server(), third.id);
	Battle::of(player())->sendToHost(CCMD12012{.instance_id = third.id, .hp = 0});
	Battle::of(player())->pushAll(SCMD12012{.instance_type = ObjType::eRole, .instance_id = third.id, .hp = 0});
	ASSERT_TRUE(until([&] { return third.as([] { return the<Game>().getMainRole()->isBodyChanged(); }); }));
	the<Scene>().hero()->AIStart();
	second.as([] { the<Scene>().hero()->AIStart(); });
	ASSERT_TRUE(
		until([&] { return all([] { return the<Screens>().findScreen("DungeonResultUI") != nullptr; }); }, 400));
	second.as([] { the<GameMgr>().returnToMainScene(); });
	ASSERT_TRUE(until([&] { return second.as([] { return MultiCopyUI::getBuiltInstance() != nullptr; }); }));
	second.as([] { dungeons().setReady(true); }); // while the others still look at the result
	pass(1);
	third.as([] { the<GameMgr>().returnToMainScene(); });
	the<GameMgr>().returnToMainScene();
	ASSERT_TRUE(until([&] { return all([] { return MultiCopyUI::getBuiltInstance() != nullptr; }); }));
	pass(1);
	EXPECT_TRUE(all([] { return dungeons().getIsInRoom() && dungeons().getMember(2) && dungeons().getMember(3); }));
	for(int slot : {2, 3})
		EXPECT_EQ(dungeons().getMember(slot)->ready, dungeons().getMember(slot)->player_id == second.id);
}

TEST_F(TogetherTest, PlaceIsKeptForAnInvitedFriend)
{
	Guest &mate = invite("阿二");
	putIntoBag(player(), TICKET, 9);
	abyss().createRoom(COURT, false, 5);
	ASSERT_TRUE(until([] { return abyss().isLeader(); }));
	pass(18);
	abyss().inviteFriends(COURT, {mate.id});
	pass(15); // the friend may be busy for a while
	EXPECT_FALSE(abyss().getMember(2));
	mate.as([] {
		abyss().onClickMainUiInvitation();
		answerAlert("btnOk");
	});
	EXPECT_TRUE(until([&] { return abyss().getMember(2) && abyss().getMember(2)->player_id == mate.id; }));
}

TEST_F(TogetherTest, PlayersMeetInTheTemple)
{
	constexpr int TEMPLE = 40010002;
	Guest &mate = invite("阿二");
	const auto go = [] { the<SceneController>().enterScene(TEMPLE); };
	go();
	mate.as(go);
	EXPECT_TRUE(until([&] { return the<Scene>().findObj(mate.id) && the<Game>().getSceneID() == TEMPLE; }));
	EXPECT_TRUE(until([&] { return mate.as([&] { return the<Scene>().findObj(player().id) != nullptr; }); }));
}

TEST_F(TogetherTest, LatecomerDoesNotInterruptTheFight)
{
	const auto isThere = [] { return !the<Game>().isTown() && the<Scene>().hero(); };
	Guest &mate = invite("阿二");
	gather(mate, HERO_ROOM);
	dungeons().startFight();
	ASSERT_TRUE(wait(isThere));
	tick(1);
	EXPECT_TRUE(the<ScreenLock>().isLocked());
	tick(20); // the other player's client isn't running meanwhile
	EXPECT_FALSE(the<ScreenLock>().isLocked());
	ASSERT_TRUE(until([&] { return mate.as(isThere); }));
	EXPECT_FALSE(until([] { return the<ScreenLock>().isLocked(); }, 2));
}

TEST_F(TogetherTest, FightStartsWhenALoadingPlayerLeaves)
{
	Guest &slow = invite("阿二");
	gather(slow, HERO_ROOM);
	bool begins = false;
	const auto together = the<Event>().Register(ON_ALL_ROLES_ENTER_SCENE, [&] { begins = true; });
	dungeons().startFight();
	ASSERT_TRUE(wait([] { return !the<Game>().isTown() && the<Scene>().hero(); }));
	tick(1);
	EXPECT_FALSE(begins);
	enterScene(*findPlayerById(server(), slow.id), TOWN);
	EXPECT_TRUE(wait([&] { return begins; }, 2));
}

TEST_F(TogetherTest, NobodyIsHurtBeforeAllPlayersHaveLoaded)
{
	Guest &slow = invite("阿二");
	gather(slow, HERO_ROOM);
	dungeons().startFight();
	ASSERT_TRUE(wait([] { return !the<Game>().isTown() && the<Scene>().hero(); }));
	Battle &battle = *Battle::of(player());
	const int64_t life = battle.currentLife(slow.id);
	tick(10);
	EXPECT_EQ(battle.currentLife(slow.id), life);
	EXPECT_TRUE(until([&] { return battle.currentLife(slow.id) < life; }, 60));
}

TEST_F(TogetherTest, DefeatedPlayerStaysAGhostInTheNextMap)
{
	slowLine(0); // otherwise the first map may take minutes
	constexpr int TWO_MAPS = 41030106, WRECK = 5005002;
	Guest &mate = invite("阿二");
	gather(mate, TWO_MAPS);
	dungeons().startFight();
	ASSERT_TRUE(until([&] { return all([] { return !the<Game>().isTown() && the<Scene>().hero(); }); }));
	pass(6);
	Battle::of(player())->sendToHost(CCMD12012{.instance_id = mate.id, .hp = 0});
	Battle::of(player())->pushAll(SCMD12012{.instance_type = ObjType::eRole, .instance_id = mate.id, .hp = 0});
	const auto isGhost = [&] {
		const auto *seen = dynamic_cast<Role *>(the<Scene>().findObj(mate.id));
		return seen && seen->mMonTplt;
	};
	ASSERT_TRUE(until(isGhost));
	the<Scene>().hero()->AIStart();
	ASSERT_TRUE(
		until([] { return the<Game>().getSceneID() == WRECK && the<SceneEntry>().isEnterSceneCompleted(); }, 120));
	EXPECT_TRUE(isGhost());
	pass(3);
	EXPECT_TRUE(isGhost());
	EXPECT_EQ(the<Scene>().findObj(mate.id)->getState(), ObjState::eIDLE); // not defeated a second time
	EXPECT_TRUE(mate.as([] { return the<Game>().getMainRole()->isBodyChanged(); }));
}

TEST_F(TogetherTest, RoomClosesWhenTheLeaderLeaves)
{
	Guest &second = invite("阿二");
	dungeons().createRoom(HERO_ROOM);
	ASSERT_TRUE(until([] { return dungeons().getIsInRoom(); }));
	dungeons().inviteAll(HERO_ROOM);
	ASSERT_TRUE(until([&] { return second.as([] { return dungeons().lastInvitation().has_value(); }); }));
	dungeons().leaveTeam();
	ASSERT_TRUE(until([] { return !dungeons().getTeamInfo(); }));
	second.as([] { // accepts the invitation to a room that is closed
		dungeons().onClickMainUiInvitation();
		answerAlert("btnOk");
	});
	pass(1);
	EXPECT_FALSE(second.as([] { return dungeons().getTeamInfo() || MultiCopyUI::getInstance(); }));

	dungeons().createRoom(HERO_ROOM);
	ASSERT_TRUE(until([] { return dungeons().getIsInRoom(); }));
	second.as([] { MultiCopyUI::showDlg(); });
	ASSERT_TRUE(until([&] { return second.as([] { return !dungeons().getOpenRooms().empty(); }); }));
	second.as(joinHost);
	ASSERT_TRUE(until([] { return dungeons().getMember(2); }));
	second.as([] { MultiCopyInviteUI::showDlg(dungeons(), HERO_ROOM); });
	ASSERT_TRUE(until([&] { return second.as([] { return MultiCopyInviteUI::getBuiltInstance() != nullptr; }); }));
	dungeons().leaveTeam();
	ASSERT_TRUE(until(
		[&] { return second.as([] { return !MultiCopyInviteUI::getInstance() && !dungeons().getTeamInfo(); }); }));
}

TEST_F(TogetherTest, MemberCannotLeaveOnceTheLeaderHasStarted)
{
	Guest &mate = invite("阿二");
	gather(mate, HERO_ROOM);
	dungeons().startFight();
	mate.as([] { dungeons().leaveTeam(); });
	ASSERT_TRUE(until([&] { return all(fights); }));
	EXPECT_TRUE(all([] { return dungeons().getMember(2) != nullptr; })) << "the member stays in the team";
}

TEST_F(TogetherTest, LeaderCanOpenANewRoomAfterLeavingTheFight)
{
	Guest &mate = invite("阿二");
	gather(mate, HERO_ROOM);
	dungeons().startFight();
	ASSERT_TRUE(until([&] { return all(fights); }));
	the<GameMgr>().returnToMainScene();
	ASSERT_TRUE(until([] { return MultiCopyUI::getBuiltInstance(); }));
	dungeons().createRoom(HERO_ROOM);
	ASSERT_TRUE(until([] { return dungeons().isLeader(); }));
	EXPECT_TRUE(mate.as([] { return dungeons().isLeader(); }));
	EXPECT_NE(mate.as([] { return dungeons().getTeamInfo()->id; }), dungeons().getTeamInfo()->id);
}

TEST_F(TogetherTest, AbyssPausesForADisconnectedPlayer)
{
	Guest &mate = invite("阿二");
	goDown(mate);
	EXPECT_EQ(player().data<Bag>().count(TICKET), 4);
	pass(6);

	mate.as([] { the<GameSocket>().forceDisconnect(); });
	ASSERT_TRUE(until([] { return AbyssPauseUI::getBuiltInstance(); }));
	EXPECT_EQ(label("ttfName"), "阿二");
	EXPECT_GT(abyss().get_pause_left_time(), 100);
	mate.as([] { the<GameSocket>().connect(); });
	ASSERT_TRUE(until([&] { return mate.isIn(true); }));
	ASSERT_TRUE(until([&] { return mate.isIn(false); }));
	ASSERT_TRUE(until([&] { return all([] { return !AbyssPauseUI::getInstance(); }); }));

	mate.as([] { the<GameSocket>().forceDisconnect(); });
	ASSERT_TRUE(until([] { return AbyssPauseUI::getBuiltInstance(); }));
	tap("btnKick"); // removes the player after the second disconnect
	ASSERT_TRUE(until([] { return !AbyssPauseUI::getInstance() && !abyss().get_teammate(); }));
	the<Scene>().hero()->AIStart();
	ASSERT_TRUE(until([] { return AbyssResultUI::getBuiltInstance(); }, 400));
}

TEST_F(TogetherTest, AbyssContinuesAfterBothPlayersReconnect)
{
	Guest &mate = invite("阿二");
	goDown(mate);
	pass(6);
	all([] { return the<GameSocket>().forceDisconnect(), true; });
	pass(1);
	all([] { return the<GameSocket>().connect(), true; });
	ASSERT_TRUE(until([&] { return mate.isIn(true); }));
	ASSERT_TRUE(until([&] { return all(fights); }));
	EXPECT_TRUE(until([&] { return all([] { return !AbyssPauseUI::getInstance(); }); }));
	EXPECT_TRUE(all([] { return abyss().get_teammate() != nullptr; }));
}

TEST_F(TogetherTest, MemberBecomesLeaderWhenTheLeaderStaysAway)
{
	constexpr double PATIENCE = 120;
	Guest &mate = invite("阿二");
	goDown(mate);
	the<GameSocket>().forceDisconnect();
	ASSERT_TRUE(until([&] { return mate.as([] { return AbyssPauseUI::getBuiltInstance() != nullptr; }); }));
	the<WallClock>().advance(PATIENCE);
	ASSERT_TRUE(until([&] { return mate.as([] { return !AbyssPauseUI::getInstance(); }); }));
	EXPECT_TRUE(mate.as([] { return abyss().isLeader() && !abyss().get_teammate(); }));
	EXPECT_EQ(Battle::of(*findPlayerById(server(), mate.id))->defaultDropReceiver, mate.id)
		<< "the remaining player gets the drops that nobody picks up";
}

TEST_F(TogetherTest, RoomStaysInTheFightWhenOnlyTheMemberReturns)
{
	constexpr double NEARLY = 110, THE_REST = 15;
	Guest &mate = invite("阿二");
	goDown(mate);
	the<GameSocket>().forceDisconnect();
	ASSERT_TRUE(until([&] { return mate.as([] { return AbyssPauseUI::getBuiltInstance() != nullptr; }); }));
	the<WallClock>().advance(NEARLY);
	mate.as([] { the<GameSocket>().forceDisconnect(); });
	pass(1);
	the<WallClock>().advance(THE_REST);
	mate.as([] { the<GameSocket>().connect(); });
	ASSERT_TRUE(until([&] { return mate.isIn(true); }));
	ASSERT_TRUE(until([&] { return mate.isIn(false); }));
	EXPECT_TRUE(Room::of(*findPlayerById(server(), mate.id))->inFight);
}

TEST_F(TogetherTest, MemberCanPlayAloneAfterLeavingTheLeader)
{
	Guest &mate = invite("阿二");
	goDown(mate);
	pass(6);
	the<GameSocket>().forceDisconnect();
	ASSERT_TRUE(until([&] { return mate.as([] { return AbyssPauseUI::getBuiltInstance() != nullptr; }); }));
	mate.as([] { the<GameMgr>().returnToMainScene(); });
	ASSERT_TRUE(until([&] { return mate.isIn(true); }));
	pass(1);
	EXPECT_FALSE(mate.as([] { return abyss().getTeamInfo() || AbyssInviteTeammateUI::getInstance(); }));
	the<GameSocket>().connect();
	EXPECT_TRUE(until([] { return fights() && !abyss().get_teammate() && !AbyssPauseUI::getInstance(); }));
}

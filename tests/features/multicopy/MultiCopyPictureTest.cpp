/*
 * Takes pictures of the screens around team dungeons, from the list of rooms through search, sweep
 * and invitation to the fight and its result. The fixture brings a grown player to the list of
 * rooms, and the tests go on from there by tapping buttons. They wait for a visible sign of
 * progress before saving, since teammates, rewards and fights arrive in their own time.
 */
#include "PictureSteps.h"
#include "features/GrownTest.h"
#include "features/dungeon/DungeonResultUI.h"
#include "features/multicopy/MultiCopyController.h"
#include "features/multicopy/MultiCopyInviteUI.h"
#include "features/multicopy/MultiCopyMatchingUI.h"
#include "features/multicopy/MultiCopySweepUI.h"
#include "features/multicopy/MultiCopyUI.h"
#include "gameserver/Strength.h"
#include "scene/Game.h"

namespace {
class MultiCopyPictureTest : public Grown<PictureSteps<GamePictureTest>> {
protected:
	MultiCopyPictureTest() : Grown(42)
	{
		updateAndSendAttributes(player());
		// The new attributes should have arrived before the screen opens.
		waitForMessages();
		openScreen<MultiCopyUI>();
	}

	// Looks for the button in this screen only, because other screens use the same names, such as
	// "btnStart" for the sweep. The screen must be open.
	void tapInDungeons(const char *button) { tap(MultiCopyUI::getBuiltInstance()->node(button)); }

	void createRoom()
	{
		tapInDungeons("btnCreate");
		ASSERT_TRUE(wait([] { return teamDungeons().isLeader(); }));
		tick(0.5); // a quick second tap wouldn't count
	}
};
}

TEST_F(MultiCopyPictureTest, OpenRooms)
{
	savePicture("team_dungeons");
	EXPECT_EQ(readLabel("ttfRemainTime"), "2");
	EXPECT_EQ(readRow("nodeRoomBg", 1, "ttfName"), "铁衣");
}

TEST_F(MultiCopyPictureTest, SearchForATeam)
{
	tapInDungeons("btnQuick");
	waitForScreen<MultiCopyMatchingUI>();
	tap("btnMatch");
	// Waiting for one fixed number of the countdown gives the same picture each time.
	ASSERT_TRUE(wait([this] { return readLabel("ttfSeconds") == "27秒"; }));
	savePicture("team_matching");
	EXPECT_TRUE(findVisibleNode("nodeShadows")) << "heroes run past during the search";
}

TEST_F(MultiCopyPictureTest, RewardsOfASweep)
{
	tapInDungeons("btnSweep");
	waitForScreen<MultiCopySweepUI>();
	// Remembered before the start, so that the picture is taken only after a first reward has been
	// added.
	const std::string noCoins = readLabel("ttfCoin");
	tap("btnStart");
	ASSERT_TRUE(wait([&] { return readLabel("ttfCoin") != noCoins; }));
	savePicture("team_sweep");
}

TEST_F(MultiCopyPictureTest, FriendsWhoCanBeInvited)
{
	createRoom();
	tapInDungeons("btnInvite");
	waitForScreen<MultiCopyInviteUI>();
	savePicture("team_invite");
	EXPECT_EQ(findList("nodeListBG").get_total_cell(), 3);
}

TEST_F(MultiCopyPictureTest, RoomWithATeam)
{
	createRoom();
	waitForTeammates(teamDungeons());
	savePicture("team_room");
	EXPECT_TRUE(findVisibleNode("nodeTeamDetail"));
}

TEST_F(MultiCopyPictureTest, FightAndVictoryOfTheTeam)
{
	createRoom();
	waitForTeammates(teamDungeons());
	tapInDungeons("btnStart");
	ASSERT_TRUE(wait([] { return !the<Game>().isTown(); }));
	fightUntilFirstHit();
	savePicture("team_fight");
	// The hero isn't part of this count, so two objects are the whole rest of the team.
	EXPECT_EQ(the<Scene>().findObjsByType(ObjType::eRole).size(), 2u) << "the teammates";

	// The team has to win the fight by itself, which takes far longer than a reply from the
	// server.
	constexpr double MAX_SECONDS = 400;
	ASSERT_TRUE(wait([] { return DungeonResultUI::getBuiltInstance(); }, MAX_SECONDS));
	ASSERT_TRUE(wait([this] { return findVisibleNode("nodeGoOn"); })) << "the animation with the rewards never ended";
	savePicture("team_result");
	EXPECT_GT(teamDungeons().getHurtInfo().hurt, 0);
}

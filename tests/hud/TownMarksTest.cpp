/*
 * Checks the marks on menu icons, on the menu button and on the button of the function grid. Each
 * test registers callbacks for the functions it needs, opens functions by a server message and
 * reads the marks at once. Later changes go through an event, which updates the marks immediately,
 * or through a server reply, which has to be awaited.
 */
#include "features/main/PlayingMethodController.h"
#include "gameserver/Modes.h"
#include "hud/NoticeEvents.h"
#include "hud/TownHudTest.h"
#include "ui/Functions.h"

// The marks that show where the player can do something. Only functions that a test registers have marks.
class TownMarksTest : public TownHudTest {
protected:
	TownMarksTest()
	{
		// Empty callbacks replace those of the game, so that no other function can mark the shared
		// buttons.
		for(int function = FunctionIDS::Pack; function <= FunctionIDS::DrawGolden2; function++)
			the<Functions>().registerCallbacks(function, {});
	}
	// The player has used up the attempts at the tower.
	void useUpTowerAttempts()
	{
		// Replaces the whole map, so the reply mentions the tower and no other mode. It arrives
		// some ticks later, and callers have to wait for it.
		player->dailyData<ModeTimes>().remaining = {{FunctionIDS::Tower, 0}};
		the<PlayingMethodController>().requestTimes();
	}
};

TEST_F(TownMarksTest, MenuButtonIsMarkedEvenIfTheFunctionHasNoIconYet)
{
	bool canLearnSkill = true;
	the<Functions>().registerCallbacks(FunctionIDS::Skill, {.anythingToDo = [&] { return canLearnSkill; }});
	openFunctions({FunctionIDS::Pack});
	// Skill isn't among the open functions, yet its callback alone must mark the button.
	ASSERT_FALSE(menuIcon(Module_skill));
	EXPECT_TRUE(hasMark(&markedMenuButton(), NOTICE));

	canLearnSkill = false;
	the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);
	EXPECT_FALSE(hasMark(&markedMenuButton(), NOTICE));
}

TEST_F(TownMarksTest, GuildMarksItsIconButNotTheMenuButton)
{
	the<Functions>().registerCallbacks(FunctionIDS::Union, {.anythingToDo = [] { return true; }});
	openFunctions({FunctionIDS::Union});
	EXPECT_TRUE(hasMark(menuIcon(Module_union), NOTICE));
	EXPECT_FALSE(hasMark(menuIcon(Module_union), GLOW));
	EXPECT_FALSE(hasMark(&markedMenuButton(), NOTICE));
}

TEST_F(TownMarksTest, GuildIconGlowsAndMenuButtonIsMarkedDuringAGuildBattle)
{
	bool isGuildFighting = false;
	the<Functions>().registerCallbacks(FunctionIDS::Union, {.hasLiveEvent = [&] { return isGuildFighting; }});
	openFunctions({FunctionIDS::Union});
	ASSERT_TRUE(menuIcon(Module_union));
	ASSERT_FALSE(hasMark(menuIcon(Module_union), GLOW));

	isGuildFighting = true;
	the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);
	EXPECT_TRUE(hasMark(menuIcon(Module_union), GLOW));
	EXPECT_TRUE(hasMark(&markedMenuButton(), NOTICE));

	isGuildFighting = false;
	// Either event has to refresh the glow as well as the mark of the button.
	the<Event>().Trigger(ON_CHECK_FUNCTION_NOTICE_UPDATE); // tasks send this event instead
	EXPECT_FALSE(hasMark(menuIcon(Module_union), GLOW));
	EXPECT_FALSE(hasMark(&markedMenuButton(), NOTICE));
}

TEST_F(TownMarksTest, FunctionGridIsMarkedWhileAttemptsAtTheTowerAreLeft)
{
	openFunctions({FunctionIDS::Tower});
	EXPECT_TRUE(hasMark(&markedGridButton(), NOTICE));

	useUpTowerAttempts();
	EXPECT_TRUE(wait([] { return !hasMark(&markedGridButton(), NOTICE); }));
}

TEST_F(TownMarksTest, ModeThatTheServersReplyOmitsKeepsItsAttempts)
{
	const auto &functions = the<Functions>();
	const int arenaAttempts = functions.timesLeft(FunctionIDS::Arena);
	// With no attempts at the start, an unchanged number would prove nothing.
	ASSERT_GT(arenaAttempts, 0);
	ASSERT_GT(functions.timesLeft(FunctionIDS::Tower), 0);

	useUpTowerAttempts();
	// The tower's 0 shows that the reply has arrived; only then does the arena's number mean
	// something.
	ASSERT_TRUE(wait([&] { return functions.timesLeft(FunctionIDS::Tower) == 0; }));
	EXPECT_EQ(functions.timesLeft(FunctionIDS::Arena), arenaAttempts);
}

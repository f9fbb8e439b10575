/*
 * Runs the town HUD against the test's server: where the menu places its icons, when menu, corner
 * and bottom bar hide or return, what a tap does if icons are redrawn under the finger, and what
 * the function grid and the duel menu offer. The tests open functions with a server message or
 * register callbacks with Functions, then act by taps, events or further messages. Some callbacks
 * read local variables by reference, so a test changes the variable and then triggers something
 * that makes the HUD look again.
 */
#include "engine/Input.h"
#include "engine/Theatre.h"
#include "features/chat/ChatUI.h"
#include "features/main/CombatEntry.h"
#include "features/main/MainUIEntry.h"
#include "features/role/RoleController.h"
#include "gameserver/Town.h"
#include "hud/NoticeEvents.h"
#include "hud/TownHudTest.h"
#include "scene/SceneEntry.h"
#include "ui/Functions.h"
#include "ui/UIMgr.h"
#include <numeric>

// ---------------------------------------------------------------- the menu that folds out of its button

TEST(TownMenuPlacesTest, AllIconsFormThreeRowsAndAColumnAboveTheButton)
{
	// The vector has Module_union elements that count up from Module_pack, so it ends with
	// Module_union if Module_pack is 1.
	std::vector<int> allModules(Module_union);
	std::iota(allModules.begin(), allModules.end(), int(Module_pack));
	auto places = moduleIconPositions(allModules);

	// Neighbours in a row are 90 apart, counted to the left from x = -100: the wing has the sixth
	// place, since -100 - 5 * 90 = -550. The rows are 90 apart too, at y = 10, 100 and 190, and
	// the column stands at x = 0.
	EXPECT_EQ(places[Module_pack], (Vec2{-100, 10}));
	EXPECT_EQ(places[Module_wing], (Vec2{-550, 10}));
	EXPECT_EQ(places[Module_general], (Vec2{-100, 100}));
	EXPECT_EQ(places[Module_handbook], (Vec2{-100, 190}));
	EXPECT_EQ(places[Module_mall], (Vec2{-190, 190}));
	EXPECT_EQ(places[Module_task], (Vec2{0, 100}));
	EXPECT_EQ(places[Module_union], (Vec2{0, 190}));
}

TEST(TownMenuPlacesTest, ColumnAboveTheButtonStaysInPlaceIfFewFunctionsAreOpen)
{
	// Five modules for the rows and two for the column. The mount is fifth, at -100 - 4 * 90 =
	// -460, and the union keeps the place that it has when every module is open.
	const int openModules[] = {Module_pack,	 Module_weapon, Module_strengthen, Module_skill,
							   Module_mount, Module_task,	Module_union};
	auto places = moduleIconPositions(openModules);

	EXPECT_EQ(places[Module_mount], (Vec2{-460, 10}));
	EXPECT_EQ(places[Module_union], (Vec2{0, 190}));
}

// The helpers dereference the icon of the pack without a check, so Pack must stay among the open
// functions.
class TownMenuTest : public TownHudTest {
protected:
	TownMenuTest() { openFunctions({FunctionIDS::Pack, FunctionIDS::Task, FunctionIDS::Mall}); }

	void unfoldMenu()
	{
		tap("expanseBtn");
		// The buttons become enabled some time after the tap. Returning earlier would let a test
		// tap an icon that doesn't react yet.
		ASSERT_TRUE(wait([] { return menuIcon(Module_pack)->button().isEnabled(); }));
	}
	static bool isMenuVisible() { return menuIcon(Module_pack)->visibleInTree(); }
};

TEST_F(TownMenuTest, FoldedMenuShowsOnlyTheMall)
{
	// A locked function has no icon at all, while the folded pack has one that is invisible.
	EXPECT_FALSE(menuIcon(Module_skill)) << "this function is still locked";
	EXPECT_FALSE(menuIcon(Module_pack)->visible());
	EXPECT_TRUE(menuIcon(Module_mall)->visible());
}

TEST_F(TownMenuTest, UnfoldedMenuReplacesTheBottomBar)
{
	constexpr Vec2 PACK_POSITION{-100, 10}, TASK_POSITION{0, 100};
	const Vec2 barPosition = bottomBar().position();

	tap("expanseBtn");
	EXPECT_TRUE(wait([=] {
		return menuIcon(Module_pack)->position() == PACK_POSITION && menuIcon(Module_task)->position() == TASK_POSITION;
	}));
	// y grows upwards, so a smaller y means that the bar has moved down.
	EXPECT_LT(bottomBar().position().y, barPosition.y);

	tap("expanseBtn");
	EXPECT_TRUE(wait([] { return !isMenuVisible(); }));
	// Compared without waiting: the bar must be back by the time the icons are hidden.
	EXPECT_EQ(bottomBar().position(), barPosition);
}

TEST_F(TownMenuTest, MenuIsHiddenWhileADialogIsOpenButStaysUnfolded)
{
	const Vec2 cornerPosition = cornerBlock().position(), barPosition = bottomBar().position();
	unfoldMenu();

	tap(menuIcon(Module_task)->button());
	ASSERT_TRUE(waitForScreen("TaskUI"));
	EXPECT_TRUE(wait([] { return !isMenuVisible(); }));

	the<UIMgr>().closeAllDlg();
	// Once the corner is back, the menu and the bar must already look unfolded, without another
	// tap on the button.
	EXPECT_TRUE(wait([=] { return cornerBlock().position() == cornerPosition; }));
	EXPECT_TRUE(isMenuVisible());
	EXPECT_LT(bottomBar().position().y, barPosition.y);
}

TEST_F(TownMenuTest, HudReturnsWhenTheChatClosesAlthoughAnotherDialogIsOpen)
{
	unfoldMenu();
	the<Screens>().show("TaskUI");
	ASSERT_TRUE(waitForScreen("TaskUI"));
	ChatUI::showDlg();
	// Without waiting for the hidden menu, the check after closing the chat could pass before
	// anything had been hidden.
	ASSERT_TRUE(wait([] { return the<UIMgr>().getShowingDlgs().size() == 2 && !isMenuVisible(); }));

	ChatUI::closeDlg();
	EXPECT_TRUE(wait([] { return isMenuVisible(); }));
	EXPECT_TRUE(the<Screens>().findScreen("TaskUI"));
}

TEST_F(TownHudTest, HudIsHiddenIfADialogIsStillOpenAfterAFight)
{
	ChatUI::showDlg();
	ASSERT_TRUE(wait([] { return the<UIMgr>().isTownCovered(); }));

	// Leaving and entering the town mode builds a new HUD. It starts visible, so it has to notice
	// a dialog that was opened before it existed.
	the<Huds>().nullMode();
	the<Huds>().townMode();
	ASSERT_TRUE(cornerBlock().visible()) << "the HUD is new";
	EXPECT_TRUE(wait([] { return !cornerBlock().visible(); }));
}

// ---------------------------------------------------------------- taps while the screen changes

// The finger stays down while a message of the server redraws the icons.
class TownIconTapTest : public TownHudTest {
protected:
	void press(const MenuItem &button)
	{
		// Kept in world coordinates, so that the finger can be lifted at the same place even if
		// the button is gone by then. A button of 80 x 60 is pressed at its local point (40, 30).
		fingerPosition = button.localToWorld({button.size().width / 2, button.size().height / 2});
		the<Input>().touchBegan(1, fingerPosition);
		tick();
		ASSERT_TRUE(button.isPressed());
	}
	void pressIcon(Misc icon)
	{
		ASSERT_TRUE(cornerIcon(icon));
		press(cornerIcon(icon)->button());
	}
	void liftFinger()
	{
		the<Input>().touchEnded(1, fingerPosition);
		tick();
	}
	// A missing icon gives Vec2{}, so that a comparison fails instead of dereferencing null.
	static Vec2 iconPosition(Misc icon) { return cornerIcon(icon) ? cornerIcon(icon)->localToWorld({}) : Vec2{}; }

	Vec2 fingerPosition;
};

TEST_F(TownIconTapTest, TapIsNotLostIfItsIconIsRedrawn)
{
	openFunctions({FunctionIDS::Reward});
	pressIcon(Misc_reward);
	// Holding the old icon keeps its address in use. Otherwise a new icon could be allocated
	// there, and the comparison of the pointers would prove nothing.
	const auto pressedIcon = cornerIcon(Misc_reward)->shared_from_this();
	sendToClient(UnreadMailCount{7});
	ASSERT_NE(cornerIcon(Misc_reward), pressedIcon.get());

	liftFinger();
	EXPECT_TRUE(waitForScreen("WelfareUI"));
}

TEST_F(TownIconTapTest, TapDoesNotHitAnIconThatMovesUnderTheFinger)
{
	int redPacketCount = 0;
	bool hasOpenedWheel = false;
	const auto always = [] { return true; };
	auto &functions = the<Functions>();
	// With 0 times left the red packet has no icon yet, so the other two offers start in its
	// place.
	functions.registerCallbacks(TownOffer::RedPacket, {.timesLeft = [&] { return redPacketCount; }});
	functions.registerCallbacks(TownOffer::DrawRoulette,
								{.isOpen = always, .openScreen = [&] { hasOpenedWheel = true; }});
	functions.registerCallbacks(TownOffer::DoubleSeven, {.isOpen = always});
	openFunctions({FunctionIDS::Reward});

	pressIcon(Misc_DoubleSeven);
	const Vec2 pressedPosition = iconPosition(Misc_DoubleSeven);
	redPacketCount = 1; // its icon pushes the two others aside
	sendToClient(UnreadMailCount{7});
	// Makes sure that the wheel is now under the finger; otherwise the test would pass without
	// testing anything.
	ASSERT_EQ(iconPosition(Misc_DrawRoulette), pressedPosition);

	liftFinger();
	EXPECT_FALSE(hasOpenedWheel);
}

// Both icons are envelopes with a number.
TEST_F(TownIconTapTest, TapOnARedPacketDoesNotOpenTheMailThatReplacesIt)
{
	the<Functions>().registerCallbacks(TownOffer::RedPacket, {.timesLeft = [] { return 1; }});
	// Redraws the icons after the offer was registered, and without mail, so that the red packet
	// takes the place that the mail gets later.
	sendToClient(UnreadMailCount{0});
	pressIcon(Misc_RedPacket);
	const Vec2 pressedPosition = iconPosition(Misc_RedPacket);
	sendToClient(UnreadMailCount{1});
	ASSERT_EQ(iconPosition(Misc_mail), pressedPosition);

	liftFinger();
	// This waits the whole second if all is well, hence the short limit.
	EXPECT_FALSE(waitForScreen("MailUI", 1));
}

TEST_F(TownIconTapTest, TapInterruptedByASceneChangeOpensNothing)
{
	const auto isSceneReady = [] { return the<SceneEntry>().isEnterSceneCompleted(); };
	press(townHud().node<MenuItem>("btnChat"));
	enterScene(*player, ObjId(CHALLENGE_BASIN_SCENE_ID));
	// The finger must be lifted during the change, so the test waits until it has begun.
	ASSERT_TRUE(wait([=] { return !isSceneReady(); }));

	liftFinger();
	// A dialog could still open late, so the check has to wait for the end of the change.
	ASSERT_TRUE(wait(isSceneReady));
	EXPECT_TRUE(the<UIMgr>().getShowingDlgs().empty());
}

// ---------------------------------------------------------------- the grid of functions

TEST_F(TownHudTest, FunctionGridShowsSeasonalEventsOnlyInSeason)
{
	bool isFlagSeason = false;
	the<Functions>().registerCallbacks(FunctionIDS::Team3v3, {.isInSeason = [&] { return isFlagSeason; }});
	openFunctions({FunctionIDS::Team3v3, FunctionIDS::Arena, FunctionIDS::Email});
	MainUIEntry::showDlg();
	ASSERT_TRUE(wait([] { return MainUIEntry::getBuiltInstance(); }));
	EXPECT_EQ(findList("nodeList_1").get_total_cell(), 2) << "the first list contains the mail and the settings";
	EXPECT_EQ(findList("nodeList_2").get_total_cell(), 1) << "the second list contains the arena";

	isFlagSeason = true;
	// The callback is asked again on this event. The list is read right afterwards, so it must be
	// refilled within the trigger.
	the<Event>().Trigger(ON_CHECK_FUNCTION_NOTICE_UPDATE);
	EXPECT_EQ(findList("nodeList_2").get_total_cell(), 2);
}

TEST_F(TownHudTest, DuelMenuDisablesLockedDuels)
{
	openFunctions({FunctionIDS::Arena});
	CombatEntry::showDlg();
	ASSERT_TRUE(wait([] { return CombatEntry::getBuiltInstance(); }));
	// Only the arena is open, so the first duel can be entered, while the second has a disabled
	// button and another caption.
	EXPECT_TRUE(isDialogButtonEnabled("btnEnter1"));
	EXPECT_EQ(readLabel("ttfEnter1"), "进入");
	EXPECT_FALSE(isDialogButtonEnabled("btnEnter2"));
	EXPECT_NE(readLabel("ttfEnter2"), "进入");
}

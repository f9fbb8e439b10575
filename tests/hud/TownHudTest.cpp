/*
 * Checks how the town's HUD behaves over time: which icons exist, where they lie and which marks
 * they carry, what taps and gamepad buttons do, and in which order announcements appear. A typical
 * test enters the game, changes something through a server message, a callback or an event, lets
 * time pass with tick or wait, and then examines nodes found by tag or name. Waiting matters,
 * since replies, animations and scene changes take several frames. Further fixtures press a
 * gamepad's buttons, enlarge the window or save pictures.
 */
#include "GameTest.h"
#include "PhoneRecorder.h"
#include "Shown.h"
#include "battle/fighter/Obj.h"
#include "config/GameCfg.h"
#include "core/Enums.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "engine/Input.h"
#include "engine/Painter.h"
#include "engine/ScrollView.h"
#include "engine/Theatre.h"
#include "features/chat/ChatUI.h"
#include "features/dungeon/DungeonController.h"
#include "features/guide/GuideManager.h"
#include "features/mail/MailUI.h"
#include "features/main/CombatEntry.h"
#include "features/main/MainUIEntry.h"
#include "features/main/PlayingMethodController.h"
#include "features/pack/PackController.h"
#include "features/role/RoleController.h"
#include "features/story/StoryMgr.h"
#include "gameserver/Bag.h"
#include "gameserver/Friends.h"
#include "gameserver/Modes.h"
#include "gameserver/Progress.h"
#include "gameserver/SacredWeapons.h"
#include "gameserver/Town.h"
#include "hud/FunctionNotice.h"
#include "hud/Huds.h"
#include "hud/IconMarks.h"
#include "hud/MainUI.h"
#include "hud/NoticeEvents.h"
#include "hud/ObjTouch.h"
#include "net/messages/pt_13.h"
#include "net/messages/pt_30.h"
#include "net/messages/pt_45.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneEntry.h"
#include "scene/actors/MainRole.h"
#include "ui/AlertManager.h"
#include "ui/Functions.h"
#include "ui/TipsManager.h"
#include "ui/Turns.h"
#include "ui/UIMgr.h"
#include <numeric>
#include <random>

namespace {
// Looked up on each call instead of being kept, since tests switch the HUD's mode. It must only be
// called while the town's HUD exists.
MainUI &townHud()
{
	return *the<Huds>().get<MainUI>();
}

// Blocks of the town's HUD, by their tags in the layout.
constexpr int CORNER_BLOCK = 1000, GRID_BLOCK = 2000, RING_BLOCK = 3000, BOTTOM_BLOCK = 4000;

// Goes from the block to the group and its child 1, where the icons have their module as tag. The
// result is null for a module without an icon.
Node *moduleIcon(int module)
{
	return townHud().blockWithTag(RING_BLOCK).findChild(3300)->findChild(1)->findChild(module);
}

// Follows the same path through the corner's group. Call it again after a server message instead
// of keeping the pointer, as the icons may have been rebuilt.
Node *cornerIcon(Misc icon)
{
	return townHud().blockWithTag(CORNER_BLOCK).findChild(1100)->findChild(1)->findChild(icon);
}

// A mark is a child of the icon, with the kind of mark as its tag. A missing icon counts as
// unmarked, so a false result doesn't prove that the icon exists.
bool hasMark(const Node *icon, int mark)
{
	return icon && icon->findChild(mark);
}

class TownHudTest : public GameTest {};
class TownHudPictureTest : public GamePictureTest {};
}

TEST(ModulePlacesTest, MenuIconsFormThreeRowsBesideTheMenuButton)
{
	std::vector<int> allModules(14);
	std::iota(allModules.begin(), allModules.end(), 1);
	auto places = moduleIconPositions(allModules);

	// Neighbours are 90 apart. The first row runs to the left from x = -100, so the wing, five
	// steps further, is at -100 - 5 * 90 = -550. The rows lie at y = 10, 100 and 190, and the task
	// and the union have a column of their own at x = 0.
	EXPECT_EQ(places[Module_pack], (Vec2{-100, 10}));
	EXPECT_EQ(places[Module_wing], (Vec2{-550, 10}));
	EXPECT_EQ(places[Module_general], (Vec2{-100, 100}));
	EXPECT_EQ(places[Module_handbook], (Vec2{-100, 190}));
	EXPECT_EQ(places[Module_mall], (Vec2{-190, 190}));
	EXPECT_EQ(places[Module_task], (Vec2{0, 100}));
	EXPECT_EQ(places[Module_union], (Vec2{0, 190}));

	// With modules 6 to 12 absent, the mount is still four steps from the pack, at -100 - 4 * 90 =
	// -460, and the union keeps its place in the column at x = 0.
	const int someModules[] = {1, 2, 3, 4, 5, 13, 14};
	places = moduleIconPositions(someModules);
	EXPECT_EQ(places[Module_mount], (Vec2{-460, 10}));
	EXPECT_EQ(places[Module_union], (Vec2{0, 190}));
}

TEST_F(TownHudTest, TownIconIsMarkedWhenItsFeatureNeedsAttention)
{
	enterGame();
	auto &functions = the<Functions>();
	// This must come before the registrations below, which give Skill and Union callbacks with
	// something to report.
	for(int id = FunctionIDS::Strengthen; id < FunctionIDS::Strengthen + 200; id++)
		functions.registerCallbacks(id, {}); // no other function shows a mark

	// The callbacks capture these flags by reference. Changing a flag isn't enough, though: the
	// marks are only checked again after an event.
	bool isGuildFighting = false, canLearnSkill = true;
	functions.registerCallbacks(FunctionIDS::Skill, {.anythingToDo = [&] { return canLearnSkill; }});
	functions.registerCallbacks(FunctionIDS::Union,
								{.anythingToDo = [] { return true; }, .hasLiveEvent = [&] { return isGuildFighting; }});
	server().findPlayerByName("灯影")->push(
		FunctionsOpened{1, {FunctionIDS::Pack, FunctionIDS::Union, FunctionIDS::Mall, FunctionIDS::Tower}});
	tick(0.2);

	// Skill wasn't among the opened functions, so it has no icon, but its callback still counts
	// for the menu button.
	EXPECT_TRUE(moduleIcon(Module_pack) && moduleIcon(Module_union) && !moduleIcon(Module_skill));
	// While the ring is folded, the mall's icon shows and the pack's icon exists but is hidden.
	EXPECT_TRUE(moduleIcon(Module_mall)->visible() && !moduleIcon(Module_pack)->visible());

	Node &menuButton = *townHud().node("expanseBtn").parent();
	EXPECT_TRUE(hasMark(&menuButton, NOTICE)) << "the ring's button also shows marks of functions without an icon";
	EXPECT_TRUE(hasMark(moduleIcon(Module_union), NOTICE) && !hasMark(moduleIcon(Module_union), GLOW));

	canLearnSkill = false;
	the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);
	EXPECT_FALSE(hasMark(&menuButton, NOTICE)) << "the guild's mark only shows on its own icon";

	// A live event is stronger than something to do: it makes the icon glow and also marks the
	// menu button.
	isGuildFighting = true;
	the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);
	EXPECT_TRUE(hasMark(&menuButton, NOTICE) && hasMark(moduleIcon(Module_union), GLOW));

	isGuildFighting = false;
	the<Event>().Trigger(ON_CHECK_FUNCTION_NOTICE_UPDATE); // the event that tasks send
	EXPECT_FALSE(hasMark(&menuButton, NOTICE));

	Node &grid = *townHud().blockWithTag(GRID_BLOCK).findChild(2200)->findChild(1);
	EXPECT_TRUE(hasMark(&grid, NOTICE)) << "the grid is marked while attempts at the tower are left";
	// This changes only the server's data, so the client has to ask for it. The grid's mark
	// disappears when the reply says that no attempts at the tower are left.
	server().findPlayerByName("灯影")->dailyData<ModeTimes>().remaining = {{FunctionIDS::Tower, 0}};
	the<PlayingMethodController>().requestTimes();
	ASSERT_TRUE(wait([&] { return !hasMark(&grid, NOTICE); }));

	EXPECT_EQ(functions.timesLeft(FunctionIDS::Arena), 5)
		<< "functions that the server's reply doesn't mention keep their attempts";
}

TEST_F(TownHudTest, FeatureUnlockedWhileTheTownLoadsIsAnnouncedThere)
{
	enterGame();
	const auto player = server().findPlayerByName("灯影");
	const ObjId townScene(the<Game>().getSceneID()), barrier(41000201);
	const auto isSceneComplete = [] { return the<SceneEntry>().isEnterSceneCompleted(); };

	// Leaving the town and coming back leads to the moment that this test needs: the scene is the
	// town again, but it hasn't finished loading.
	enterScene(*player, barrier);
	ASSERT_TRUE(wait([&] { return !the<Game>().isTown() && isSceneComplete(); }));
	enterScene(*player, townScene);
	ASSERT_TRUE(wait([] { return the<Game>().isTown(); }));
	// Both messages below must arrive during loading. If it were already complete, the test would
	// pass without proving anything.
	ASSERT_FALSE(isSceneComplete());

	player->push(FunctionsOpened{2, {FunctionIDS::General}});
	suggestBotsAsFriends(*player);

	EXPECT_TRUE(wait([] { return the<OpenFunction>().getNewlyOpenFunctionsNum() == 1; }));
	EXPECT_TRUE(findVisibleNode("menuItemRecommendFriends"));
}

TEST_F(TownHudTest, TapInterruptedByASceneChangeOpensNothing)
{
	enterGame();
	const Node &icon = *findVisibleNode("btnChat");
	// Calculated before the scene changes, because the finger must be lifted at the same point
	// later, when the icon may be gone.
	const Vec2 iconMiddle = icon.localToWorld({icon.size().width / 2, icon.size().height / 2});

	the<Input>().touchBegan(1, iconMiddle);
	tick();
	enterScene(*server().onlinePlayers()[0], ObjId(CHALLENGE_BASIN_SCENE_ID));

	const auto isSceneReady = [] { return the<SceneEntry>().isEnterSceneCompleted(); };
	// Waits until loading has begun, so that the touch ends in the middle of it.
	ASSERT_TRUE(wait([&] { return !isSceneReady(); }));

	the<Input>().touchEnded(1, iconMiddle);
	ASSERT_TRUE(wait(isSceneReady));

	EXPECT_TRUE(the<UIMgr>().getShowingDlgs().empty());
}

TEST_F(TownHudTest, MenuUnfoldsAndItsIconsOpenScreens)
{
	enterGame();
	server().findPlayerByName("灯影")->push(
		FunctionsOpened{1, {FunctionIDS::Pack, FunctionIDS::Task, FunctionIDS::Camp}});
	tick(0.2);
	// Kept for comparison: unfolding the ring must lower the bar's y, and folding it must restore
	// exactly this position.
	const Vec2 foldedBarPosition = townHud().blockWithTag(BOTTOM_BLOCK).position();

	tap("expanseBtn");
	tick(0.5);
	EXPECT_EQ(moduleIcon(Module_pack)->position(), (Vec2{-100, 10}));
	EXPECT_EQ(moduleIcon(Module_task)->position(), (Vec2{0, 100}));
	EXPECT_LT(townHud().blockWithTag(BOTTOM_BLOCK).position().y, foldedBarPosition.y);

	tap(*moduleIcon(Module_task)->children()[0]);
	EXPECT_TRUE(wait([] { return the<Screens>().findScreen("TaskUI"); }));
	EXPECT_TRUE(wait([] { return !moduleIcon(Module_pack)->visibleInTree(); }))
		<< "the ring is hidden while a dialog is open";

	// The chat opens on top of the tasks, so closing it leaves one dialog open.
	ChatUI::showDlg();
	ASSERT_TRUE(wait([] { return the<UIMgr>().getShowingDlgs().size() == 2; }));
	ChatUI::closeDlg();
	tick(0.5);
	EXPECT_TRUE(moduleIcon(Module_pack)->visibleInTree())
		<< "the ring shows again when the chat closes, although a dialog is still open";

	the<UIMgr>().closeAllDlg();
	tick(0.5);
	// The corner block is back at its resting place, at the left edge and the full height of the
	// visible area.
	EXPECT_EQ(townHud().blockWithTag(CORNER_BLOCK).position(), (Vec2{0, the<Theatre>().visibleSize().height}));
	EXPECT_TRUE(moduleIcon(Module_pack)->visibleInTree());
	EXPECT_LT(townHud().blockWithTag(BOTTOM_BLOCK).position().y, foldedBarPosition.y)
		<< "the ring stays unfolded after the dialogs have closed";

	tap("expanseBtn");
	tick(0.5);
	EXPECT_FALSE(moduleIcon(Module_pack)->visible());
	EXPECT_EQ(townHud().blockWithTag(BOTTOM_BLOCK).position(), foldedBarPosition);

	// The HUD enters town mode while the chat is open, so it must start hidden instead of waiting
	// for the next dialog to hide it.
	ChatUI::showDlg();
	the<Huds>().nullMode();
	the<Huds>().townMode(); // as after a fight that was started from this screen
	tick(0.5);
	EXPECT_FALSE(townHud().blockWithTag(CORNER_BLOCK).visible());
}

// A server message may rebuild the icons in the corner and move them.
TEST_F(TownHudTest, TapHitsTheIntendedIconEvenIfIconsMoveMeanwhile)
{
	enterGame();
	closeTownDialogs();
	// The red packet's icon depends on this number: it is absent at 0 and appears with the next
	// rebuild after the number has risen.
	int redPacketCount = 0;
	bool hasOpenedWheel = false;
	const auto always = [] { return true; };

	auto &functions = the<Functions>();
	functions.registerCallbacks(TownOffer::RedPacket, {.timesLeft = [&] { return redPacketCount; }});
	// Opening the wheel only sets a flag, so a wrong hit is noticed without a screen getting in
	// the way.
	functions.registerCallbacks(TownOffer::DrawRoulette,
								{.isOpen = always, .openScreen = [&] { hasOpenedWheel = true; }});
	functions.registerCallbacks(TownOffer::DoubleSeven, {.isOpen = always});

	const auto player = server().findPlayerByName("灯影");
	player->push(FunctionsOpened{1, {FunctionIDS::Reward}});
	tick(0.2);

	// Presses an icon, lets a mail message arrive and lifts the finger at the old position,
	// wherever the icon is by then.
	const auto tapWhileIconsMove = [&](Misc icon) {
		const Vec2 iconPosition = cornerIcon(icon)->localToWorld({});
		the<Input>().touchBegan(1, iconPosition);
		tick();
		player->push(UnreadMailCount{7});
		tick(0.1);
		the<Input>().touchEnded(1, iconPosition);
		tick();
	};

	// Nothing moves yet. The message sent during the tap rebuilds the icons, the red packet joins
	// them, and the wheel's icon ends up where DoubleSeven was pressed.
	redPacketCount = 1;
	const Vec2 pressedPosition = cornerIcon(Misc_DoubleSeven)->localToWorld({});
	tapWhileIconsMove(Misc_DoubleSeven);
	EXPECT_EQ(cornerIcon(Misc_DrawRoulette)->localToWorld({}), pressedPosition);
	EXPECT_FALSE(hasOpenedWheel) << "the tap doesn't hit the icon that has taken the place of the pressed one";

	// The opposite case: the same message arrives during the tap, but the intended icon must still
	// react.
	tapWhileIconsMove(Misc_reward);
	EXPECT_TRUE(wait([] { return the<Screens>().findScreen("WelfareUI"); }));
}

// Both icons are envelopes with a number, and the mail icon appears where the red packet was.
TEST_F(TownHudTest, TapOnAnIconDoesNotOpenTheOneThatReplacesIt)
{
	enterGame();
	closeTownDialogs();
	the<Functions>().registerCallbacks(TownOffer::RedPacket, {.timesLeft = [] { return 1; }});
	const auto player = server().findPlayerByName("灯影");
	// Without unread mail there is no mail icon, so the red packet has the place that the mail
	// icon takes later.
	player->push(UnreadMailCount{0});
	tick(0.2);

	const Vec2 iconPosition = cornerIcon(Misc_RedPacket)->localToWorld({});
	the<Input>().touchBegan(1, iconPosition);
	tick();
	player->push(UnreadMailCount{1});
	tick(0.1);
	// Makes sure that the icons really changed places, since the final check would otherwise prove
	// nothing.
	EXPECT_EQ(cornerIcon(Misc_mail)->localToWorld({}), iconPosition);
	the<Input>().touchEnded(1, iconPosition);
	// The wait is expected to fail: during a whole second, the mail screen must not open.
	EXPECT_FALSE(wait([] { return the<Screens>().findScreen("MailUI"); }, 1));
}

// Two functions open at once. The one with the higher id is shown first. Both icons fly to their places, and then each
// guide begins.
TEST_F(TownHudTest, IconsOfUnlockedFeaturesFlyToTheirPlaces)
{
	enterGame();
	std::vector<int> guidedFunctions;
	int glowingIcons = 0; // icons that glow when their guide begins
	// The glow is checked inside the handler, at the moment when a guide begins, because it may
	// have ended when the waits below return.
	const auto subscription = the<Event>().Register(SHOW_OPEN_FUNCTION_GUIDE, [&](int id) {
		guidedFunctions.push_back(id);
		// Every id but General is treated as the weapon. That also happens for Arena at the end of
		// the test, but glowingIcons has been checked by then.
		const Node *icon = moduleIcon(id == FunctionIDS::General ? Module_general : Module_weapon);
		if(hasMark(icon, GLOW))
			glowingIcons++;
	});

	auto &opened = the<OpenFunction>();
	server().findPlayerByName("灯影")->push(FunctionsOpened{2, {FunctionIDS::General, FunctionIDS::SacredWeapon}});
	ASSERT_TRUE(wait([&] { return opened.isShowingOpenFunction(); }));

	// The number rises from 1 to 2, so the first function is still counted while the second is
	// announced. It returns to 0 only after both guides have begun.
	for(int announcedCount : {1, 2})
		ASSERT_TRUE(wait([&] { return opened.getNewlyOpenFunctionsNum() == announcedCount; }));

	ASSERT_TRUE(wait([&] { return guidedFunctions.size() == 2; }));
	EXPECT_EQ(guidedFunctions, (std::vector<int>{FunctionIDS::SacredWeapon, FunctionIDS::General}));
	EXPECT_EQ(glowingIcons, 2);
	EXPECT_FALSE(opened.isShowingOpenFunction() || opened.getNewlyOpenFunctionsNum());

	opened.showOpenFunctionEffect(FunctionIDS::Arena); // its icon is in the grid, whose button doesn't glow
	ASSERT_TRUE(wait([&] { return guidedFunctions.size() == 3; }));
	EXPECT_FALSE(hasMark(findVisibleNode("btnFunctions"), GLOW));
}

TEST_F(TownHudTest, TaskMarkAboveAnNpcCanBeTapped)
{
	enterGame();
	const Obj *npc = the<Scene>().findObj(ObjId(44000003));
	ASSERT_TRUE(npc);
	// The mark floats 210 above the NPC's position. This point belongs to the NPC only while the
	// mark is there.
	const Vec2 markPosition = npc->position() + Vec2{0, 210};
	const auto player = server().findPlayerByName("灯影");

	// An empty message removes the tasks that the player has had since entering.
	player->push(PlayerTasks{});
	tick(0.2);
	EXPECT_FALSE(npc->IsContainPoint(markPosition)) << "an NPC without a task has no mark to tap";

	player->push(PlayerTasks{.acceptable_tasks = {{43000101, TaskStatus::eAcceptable}}});
	tick(0.2);
	EXPECT_TRUE(npc->IsContainPoint(markPosition));
}

// The dialog opens by itself only if a task has sent the hero to this NPC.
TEST_F(TownHudTest, TappedNpcOffersAConversationButton)
{
	enterGame();
	closeTownDialogs();
	auto *npc = the<Scene>().findObj(ObjId(44000003));
	ASSERT_TRUE(npc);
	// Sends the touch event directly, so the test doesn't depend on where the NPC is on the
	// screen.
	the<Event>().Trigger(ON_OBJ_TOUCH, *npc, Vec2{});

	Node &buttonParent = *townHud().find("nodeConversation");
	// The node stays empty until the conversation is offered, which may take the hero up to 20
	// seconds.
	ASSERT_TRUE(wait([&] { return !buttonParent.children().empty(); }, 20));
	// Gives the dialog time to open by mistake before the next line checks that it hasn't.
	tick(2);
	EXPECT_FALSE(the<Screens>().findScreen("NpcDialog"));
	tap(*buttonParent.children().front());
	EXPECT_TRUE(wait([] { return the<Screens>().findScreen("NpcDialog"); }));
}

TEST_F(TownHudTest, TownMessagesAppearOneAfterAnother)
{
	enterGame();
	std::string shownMessages;
	// Makes a message that notes its letter when it is shown, not when it is queued, so
	// shownMessages records the order of appearance. The returned node stays for a second, which
	// lets Turns see how long the message lasts.
	const auto message = [&](char letter) {
		return [&shownMessages, letter] {
			auto &node = the<Theatre>().stage()->addNew<Node>();
			shownMessages += letter;
			// The leading colons select the action. Plain wait would be the fixture's function
			// that polls a condition.
			node.run(sequence(::wait(1), removeSelf()));
			return node.shared_from_this();
		};
	};

	auto &turns = the<Turns>();
	auto &opened = the<OpenFunction>();
	// Queued first but shown last: the level message and the gains in power all go ahead of it.
	opened.showOpenFunctionEffect(FunctionIDS::Arena);
	for(char letter : {'1', '2', '3'})
		turns.enqueueAnnouncement(Turns::power, message(letter));
	turns.enqueueAnnouncement(Turns::level, message('l'));
	tick(0.5);

	turns.enqueueAnnouncement(Turns::success, message('s')); // feedback for the player's own action doesn't wait
	tick(0.1);
	EXPECT_EQ(shownMessages, "ls");

	// About 1.3 seconds have passed after the tap and the tick, so the level message is gone. The
	// message s, which came half a second later, is still there, and the tap must not bring the
	// next one forward.
	tap(Vec2{500, 300});
	tick(0.7);
	EXPECT_EQ(shownMessages, "ls");

	tick(1);
	// Three messages of one second each have appeared within a single second, so they overlap
	// instead of waiting for each other to end.
	EXPECT_EQ(shownMessages, "ls123") << "messages about gains follow each other quickly";
	EXPECT_EQ(opened.getNewlyOpenFunctionsNum(), 0);

	// The announcement of the feature begins only when the last of the gains has disappeared.
	tick(1);
	EXPECT_EQ(opened.getNewlyOpenFunctionsNum(), 1);
}

TEST_F(TownHudTest, FeatureAnnouncementClosesDialogsButWaitsForLaterOnes)
{
	enterGame();
	auto &opened = the<OpenFunction>();
	MailUI::showDlg();
	ASSERT_TRUE(wait([] { return MailUI::getBuiltInstance(); }));

	// This message goes first, so the announcement below has to wait in the queue.
	the<Turns>().enqueueAnnouncement(Turns::level, [] { // a message that stays for a second
		auto &node = the<Theatre>().stage()->addNew<Node>();
		node.run(sequence(::wait(1), removeSelf()));
		return node.shared_from_this();
	});

	opened.showOpenFunctionEffect(FunctionIDS::Arena);
	tick(0.1);
	// The mail closes as soon as the announcement is queued, although the level message is still
	// showing.
	EXPECT_FALSE(MailUI::getBuiltInstance());

	MailUI::showDlg();
	// Four seconds are far more than the level message needs, so only the reopened mail can be
	// holding the announcement back.
	tick(4);
	EXPECT_TRUE(MailUI::getBuiltInstance());
	EXPECT_EQ(opened.getNewlyOpenFunctionsNum(), 0);
	MailUI::closeDlg();
	EXPECT_TRUE(wait([&] { return opened.getNewlyOpenFunctionsNum() == 1; }));
}

TEST_F(TownHudTest, InterruptedFeatureAnnouncementRestartsInTheNextTown)
{
	enterGame();
	auto &opened = the<OpenFunction>();
	opened.showOpenFunctionEffect(FunctionIDS::Camp);
	tick(0.5);
	EXPECT_EQ(opened.getNewlyOpenFunctionsNum(), 1);
	// Leaving town mode stops the announcement and resets the number, but the function must be
	// remembered, because townMode has to announce it again without a new call.
	the<Huds>().nullMode();
	tick();
	EXPECT_FALSE(opened.isShowingOpenFunction() || opened.getNewlyOpenFunctionsNum());
	the<Huds>().townMode();
	EXPECT_TRUE(wait([&] { return opened.getNewlyOpenFunctionsNum() == 1; }));
}

namespace {
class PadTest : public GameTest {
protected:
	PadTest() { setLatency(0); } // replies must arrive at once, since the highlight only moves on complete screens
	// The tick between pressing and releasing lets a frame see the button held down, and the
	// second tick lets the release take effect.
	void pressPadButton(const char *button)
	{
		the<Input>().padDown(button);
		tick();
		the<Input>().padUp(button);
		tick();
	}
	// Presses the direction buttons until this button is highlighted.
	void moveHighlightTo(const Node &button)
	{
		// The highlight is recognized as an additional child of the button. The button must not be
		// highlighted yet, or the highlight would already be included in this number.
		const size_t childCount = button.children().size();
		// Up to 12 steps are tried in each direction, and the loops stop at the first change in
		// the number of children. An unreachable button therefore fails the check below after 60
		// presses instead of hanging the test.
		for(const char *direction : {"right", "up", "left", "down", "right"})
			for(int i = 0; i < 12 && button.children().size() == childCount; i++)
				pressPadButton(direction);
		ASSERT_GT(button.children().size(), childCount);
	}
};
}

// On a phone, the native layer reports the gamepad's buttons, not the window.
TEST_F(PadTest, GamepadMovesTheHeroOnAPhone)
{
	enterGame();
	const auto phone = std::make_shared<PhoneRecorder>(TargetPlatform::android);
	Runtime::current()->provide<NativeLayer>(phone);

	const auto walkedDistance = [&](const char *pressedButtons) {
		// The native layer returns the held buttons as a quoted string with a semicolon after each
		// name. An empty pair of quotes means that none is held.
		phone->returnValues["get_gamepad_state"] = pressedButtons;
		// The new state needs a moment to take effect. Without this pause, the second measurement
		// could include the last steps of the first.
		tick(0.2);
		const float startX = the<Game>().getMainRole()->position().x;
		tick(0.3);
		return the<Game>().getMainRole()->position().x - startX;
	};
	EXPECT_GT(walkedDistance("'right;'"), 0);
	EXPECT_EQ(walkedDistance("''"), 0);
}

TEST_F(PadTest, GamepadOpensTheSettingsAndMovesASlider)
{
	enterGame();
	// The direction buttons make the hero walk in the town. After buttonX, they move a highlight
	// over the HUD instead.
	pressPadButton("buttonX");
	moveHighlightTo(townHud().node("btnFunctions"));
	pressPadButton("buttonA");
	ASSERT_TRUE(wait([] { return MainUIEntry::getBuiltInstance(); }));
	tick(1);

	auto &entries = findList("nodeList_1");
	// Cells are counted from 1, so the total number is also the index of the last cell, which
	// holds the settings.
	moveHighlightTo(*entries.get_item(entries.get_total_cell())->children()[0]->children()[0]);
	pressPadButton("buttonA");
	ASSERT_TRUE(wait([] { return the<Screens>().findScreen("SettingUI"); }));
	tick(1);

	auto &music = static_cast<Slider &>(*findVisibleNode("nodeMusic"));
	moveHighlightTo(music);
	const float oldVolume = music.value();
	// While a slider is highlighted, this direction changes its value instead of moving the
	// highlight away.
	pressPadButton("right");
	EXPECT_GT(music.value(), oldVolume);
}

TEST_F(PadTest, BackButtonClosesTheScreenInFront)
{
	enterGame();
	the<Screens>().show("MailUI");
	tick(1);
	showAlert(AlertOKCancel{.content = "?"});
	tick(1);
	// Each press closes only what is in front: first the alert, and then the mail below it.
	pressPadButton("buttonBack");
	tick(1);
	EXPECT_FALSE(currentAlert());
	ASSERT_TRUE(the<Screens>().findScreen("MailUI"));

	pressPadButton("buttonBack");
	tick();
	EXPECT_FALSE(the<Screens>().findScreen("MailUI"));
}

TEST_F(PadTest, GamepadTurnsThePagesOfAList)
{
	enterGame();
	the<Screens>().show("MailUI");
	tick(1);
	ListView &mails = findList("nodeList");
	// With a single page there would be nothing to turn to, and the presses below would stay on
	// the first page.
	ASSERT_GT(mails.get_total_page(), 1);

	moveHighlightTo(*mails.get_item(1));
	// As many steps as a page has rows lead to the next page. With 5 rows, for example, 5 presses
	// go from item 1 to item 6, which is greater than 5.
	for(int i = 0; i < mails.m_parameters().repeat_y; i++)
		pressPadButton("down");
	tick(0.5);
	pressPadButton("buttonA");
	EXPECT_GT(mails.get_selectedIndex(), mails.m_parameters().repeat_y);
}

TEST_F(PadTest, GamepadSelectsAnEliteLevel)
{
	enterGame();
	the<Screens>().show("EliteDungeonUI");
	tick(1);
	ListView &barriers = findList("nodeBarrierList");
	moveHighlightTo(*barriers.get_item(3));
	pressPadButton("buttonA");
	// Items and the selected index are both counted from 1, so the numbers must be equal.
	EXPECT_EQ(barriers.get_selectedIndex(), 3);
}

// The weapon's card and its materials can be tapped, but they aren't menu items.
TEST_F(PadTest, GamepadSelectsASacredWeaponAndItsMaterials)
{
	constexpr int BELL = 30901;
	enterGame();
	// The weapon is activated before its screen opens, so that the card is there to be chosen.
	activateSacredWeapon(*server().onlinePlayers()[0], BELL);
	the<Screens>().show("SacredWeaponUI");
	tick(1);

	// The cards lie in a plain scroll view with the weapon's id as their tag, so they are found by
	// id and not by a position in a list.
	auto &weapons = dynamic_cast<ScrollView &>(*findVisibleNode("nodeWeapons")->children()[0]);
	moveHighlightTo(*weapons.container().findChild(BELL));
	pressPadButton("buttonA");
	ASSERT_TRUE(wait([] { return the<Screens>().findScreen("SacredWeaponUpgradeUI"); }));
	tick(1);

	moveHighlightTo(*findVisibleNode("missing"));
	pressPadButton("buttonA");
	EXPECT_TRUE(wait([] { return the<Screens>().findScreen("SacredWeaponComposeUI"); }));
}

// The yard is wider than the screen.
TEST_F(PadTest, GamepadReachesEveryFarmFieldInTheBarracks)
{
	enterGame();
	the<Screens>().show("CampUI");
	tick(1);
	std::set<const Node *> reachedFields;
	// Without a seed, the generator yields the same sequence in every run, so a failure can be
	// repeated.
	std::mt19937 random;

	for(int i = 0; i < 300; i++) {
		pressPadButton(std::array{"up", "down", "left", "right"}[random() % 4]);
		// Searched again after each press, since the screen may change its nodes as the highlight
		// moves and the yard scrolls.
		const Node &fields = *findVisibleNode("nodeFacilities")->findChild(FacilityType::FACILITY_TYPE_FIELD);
		for(Node *field : fields.children())
			for(Node *child : field->children()) {
				// As in moveHighlightTo, the highlight is a child of the button. A field counts as
				// reached when one of its menu items has such a child.
				const bool isHighlighted = dynamic_cast<MenuItem *>(child) && !child->children().empty();
				if(isHighlighted)
					reachedFields.insert(field);
			}
	}
	// The set ignores repeated visits, so this means six different fields.
	EXPECT_EQ(reachedFields.size(), 6);
}

// On the first visit, a guide covers the bun-eating game.
TEST_F(PadTest, GamepadSkipsTheTutorialOfTheEatingGame)
{
	enterGame();
	the<Screens>().show("EatingGameUI");
	ASSERT_TRUE(wait([this] { return findVisibleNode("btnSkip"); }));
	tick(1);

	moveHighlightTo(*findVisibleNode("btnSkip"));
	pressPadButton("buttonA");
	// There is no wait here: the guide must be gone after the two ticks of the button press.
	EXPECT_FALSE(findVisibleNode("btnSkip"));
}

// The buttons of an item's tip lie over the screen with the bag.
TEST_F(PadTest, GamepadUsesAnItemInTheBag)
{
	constexpr int CAKES = 85100402;
	enterGame();
	Player &player = *server().onlinePlayers()[0];
	// The bag is changed on the server, so the client must request it before the screen opens. The
	// cakes are then the only goods and lie in the first cell.
	player.data<Bag>().goods.clear();
	putIntoBag(player, CAKES, 2);
	the<PackController>().requestPackData();
	the<Screens>().show("CharacterUI");
	tick(1);

	const auto tip = [] { return the<TipsManager>().currentPanel(); };
	const auto openTip = [&] {
		auto &bag = dynamic_cast<ListView &>(*findVisibleNode("nodePackCell")->children()[0]);
		moveHighlightTo(*bag.get_item(1));
		pressPadButton("buttonA");
		tick(0.5);
		ASSERT_TRUE(tip());
	};

	openTip();
	// This button must close only the tip. The screen with the bag stays open, because openTip
	// uses it again.
	pressPadButton("buttonB");
	EXPECT_FALSE(tip());
	tick(0.5);

	openTip();
	// The highlight has to move among the tip's own buttons, although the cells of the bag lie
	// behind them.
	moveHighlightTo(*tip()->find("goodsTips.use"));
	pressPadButton("buttonA");
	tick(0.2);
	// One of the two cakes has been used. The number is read from the server's data, so the
	// request must have arrived there.
	EXPECT_EQ(player.data<Bag>().count(CAKES), 1);
}

TEST_F(PadTest, NewAlertIgnoresTheGamepadForAMoment)
{
	enterGame();
	int answers = 0;
	showAlert(AlertOK{.content = "?", .okCallback = [&] { answers++; }});
	// Both directions are tried before confirming, so the alert would be answered wherever its
	// highlight started.
	const auto pressManyButtons = [&] {
		for(const char *button : {"left", "buttonA", "right", "buttonA"})
			pressPadButton(button);
	};

	pressManyButtons();
	EXPECT_EQ(answers, 0);

	tick(0.5);
	pressManyButtons();
	// The first buttonA closes the alert, so the second one in the same round must not count as
	// another answer.
	EXPECT_EQ(answers, 1);

	the<Game>().pause(); // as the parkour game does when it asks something
	showAlert(AlertOK{.content = "?", .okCallback = [&] { answers++; }});
	// The moment in which the alert ignores buttons must also pass while the game is paused.
	tick(0.5);
	pressManyButtons();
	EXPECT_EQ(answers, 2);
}

TEST_F(PadTest, GamepadContinuesTutorialsAndStories)
{
	enterGame();
	the<GameCfg>().tutorial = true;
	const auto &guides = the<GuideManager>();
	the<GuideManager>().showGuide(GuideId::GUIDE_GUARD_BARRIER);
	// A guide may be current before its highlighted area is known, and buttonA needs that area as
	// its target.
	ASSERT_TRUE(wait([&] { return guides.isCurGuideForce() && guides.getHighlightedArea().width > 0; }));
	tick(0.5);

	// The button acts like a tap on the highlighted area, which opens the grid of features.
	pressPadButton("buttonA");
	EXPECT_TRUE(wait([] { return MainUIEntry::getBuiltInstance(); }));

	the<GuideManager>().close_cur_guide();
	// Guides are turned off again, so that none covers the story in the dungeon.
	the<GameCfg>().tutorial = false;

	the<DungeonController>().enterDungeon(41000201, 1);
	const auto &stories = the<StoryMgr>();
	for(int i = 0; i < 600 && !stories.isPlayingStory(); i++)
		tick();
	ASSERT_TRUE(stories.isPlayingStory());

	// Each press continues the story by a step. The limit of 60 makes a story that doesn't advance
	// fail instead of running forever.
	for(int lines = 0; lines < 60 && stories.isPlayingStory(); lines++) {
		tick(0.5);
		pressPadButton("buttonA");
	}
	EXPECT_FALSE(stories.isPlayingStory());
}

TEST_F(TownHudTest, FeatureGridShowsSeasonalEventsOnlyInSeason)
{
	enterGame();
	bool isFlagBattleOpen = false;
	// One flag controls both the season and the live event, so they begin together.
	the<Functions>().registerCallbacks(FunctionIDS::Team3v3, {.hasLiveEvent = [&] { return isFlagBattleOpen; },
															  .isInSeason = [&] { return isFlagBattleOpen; }});
	// Set directly on the client, so the number of cells depends on just these three functions.
	the<RoleController>().setOpenFunctions({FunctionIDS::Team3v3, FunctionIDS::Arena, FunctionIDS::Email});

	MainUIEntry::showDlg();
	tick(0.5);
	EXPECT_EQ(findList("nodeList_1").get_total_cell(), 2) << "the first list contains the mail and the settings";
	// Only the arena is listed, since Team3v3 is open but out of season.
	EXPECT_EQ(findList("nodeList_2").get_total_cell(), 1);

	isFlagBattleOpen = true;
	// The grid is already open, so the event must add the new cell without showing the dialog
	// again.
	the<Event>().Trigger(ON_CHECK_FUNCTION_NOTICE_UPDATE);
	EXPECT_EQ(findList("nodeList_2").get_total_cell(), 2);

	CombatEntry::showDlg();
	tick(0.5);
	// The first button belongs to the arena, which is open. The second leads to the ring, which
	// isn't among the functions set above.
	EXPECT_TRUE(isDialogButtonEnabled("btnEnter1") && !isDialogButtonEnabled("btnEnter2"));
	EXPECT_EQ(readLabel("ttfEnter1"), "进入");
}

namespace {
// Draws the stage once into a painter of its own, so the batches counted are those of a single
// frame.
size_t drawCalls()
{
	Painter painter;
	painter.beginFrame(the<Theatre>().visibleSize());
	the<Theatre>().draw(painter);
	return painter.batches().size();
}
}

// The joystick's touch area is larger than its ring, and it grows with the window.
class LargeWindowTest : public GameTest {
protected:
	LargeWindowTest() : GameTest(nullptr, {}, {1920, 1080}) { enterGame(); }
	// Goes through the whole tree and presses the middle of each menu item that is enabled and
	// visible. If the joystick took the touch, the button wouldn't become pressed.
	void pressEachButton(const Node &parent)
	{
		for(Node *child : parent.children()) {
			const auto *button = dynamic_cast<MenuItem *>(child);
			if(button && button->isEnabled() && button->visibleInTree()) {
				the<Input>().touchBegan(1, button->localToWorld({button->size().width / 2, button->size().height / 2}));
				tick();
				EXPECT_TRUE(button->isPressed()) << button->name;
				the<Input>().touchMoved(1, {-100, -100}); // moves away, so that nothing is tapped
				the<Input>().touchEnded(1, {-100, -100});
				tick(0.3); // wait until everything that the press has shown is gone
			}
			pressEachButton(*child);
		}
	}
};

TEST_F(LargeWindowTest, NoButtonLiesUnderTheJoystick)
{
	// An open dialog would lie over the HUD's buttons and take their touches.
	closeTownDialogs();
	pressEachButton(*the<Theatre>().stage());
	// The controls differ during a fight, so the same check is repeated in a barrier.
	enterBarrier(41000201);
	pressEachButton(*the<Theatre>().stage());
}

TEST_F(TownHudPictureTest, TownNeedsFewDrawCalls)
{
	enterGame();
	tick(2);
	EXPECT_LT(drawCalls(), 40u);

	for(int i = 0; i < 50; i++) {
		const auto passerby = server().createRole("crowd", "路人" + std::to_string(i), 1 + i % 3, 1 + i % 2);
		// Spreads the players from x = 200 to 200 + 49 * 25 = 1425, in eight rows from y = 90 to
		// 160, so they overlap as in a real crowd.
		enterScene(*passerby, TOWN, 200 + i * 25, 90 + i % 8 * 10);
	}
	tick(3);
	savePicture("town_crowd");
	// Only recorded for comparison. The limit above applies to the town without the crowd.
	RecordProperty("calls with 50 players", std::to_string(drawCalls()));

	the<Screens>().show("SettingUI");
	tick(0.5);
	tap("btnShowHide");
	tick(0.5);
	EXPECT_TRUE(the<Scene>().findObjsByType(ObjType::eRole).empty()) << "the setting hides other players";
}

TEST_F(TownHudPictureTest, Town)
{
	enterGame();
	auto &player = *server().findPlayerByName("灯影");
	player.role.ga.lv = 42;
	std::vector<int16_t> functions;
	for(int16_t function = 2001; function <= 2076; function++)
		functions.push_back(function);

	// Only these offers are forced open, so that the picture shows their icons whatever the day.
	for(int offer : {TownOffer::SmallRecharge, TownOffer::LimitedTime, TownOffer::OneYuan, TownOffer::TeamDungeonInvite,
					 TownOffer::FirstRecharge})
		the<Functions>().registerCallbacks(offer, {.isOpen = [] { return true; }});
	player.push(FunctionsOpened{1, functions});
	the<Event>().Trigger(ON_ONE_YUAN_ACTIVITY_STATUS);

	tick(1);
	savePicture("town_hud");

	tap("expanseBtn");
	tick(0.6);
	savePicture("town_ring");

	// The ring is still unfolded here, and each picture from now on builds on the state that the
	// previous steps have left.
	tap("btnFunctions");
	tick(1);
	savePicture("town_functions");

	the<Screens>().show("CombatEntry");
	tick(1);
	savePicture("town_duels");

	the<Screens>().show("SettingUI");
	tick(1);
	savePicture("settings");
	tap("btnPush");
	tick(0.3);
	savePicture("settings_push");
	tap("btnCustomerService");
	tick(0.3);
	savePicture("settings_service");

	the<Screens>().show("SystemUI");
	tick(1);
	savePicture("system_info");

	// An announcement waits while a dialog is open, so the screens must be closed before it is
	// started.
	the<UIMgr>().closeAllDlg();
	tick(0.5);
	the<OpenFunction>().showOpenFunctionEffect(FunctionIDS::General);
	// Short enough to catch the announcement while it is still on the screen.
	tick(0.4);
	savePicture("town_new_function");
}

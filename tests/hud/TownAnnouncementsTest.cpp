/*
 * Checks the order in which messages and newly opened functions appear in town, and what
 * interrupts or delays them. Test messages go through Turns, and each adds its letter when it
 * appears, so a string such as "l1" records the order. New functions come from the server or are
 * announced directly, and their progress is read from OpenFunction. They wait behind messages and
 * dialogs opened later, and start again if the town's HUD is replaced.
 */
#include "engine/Action.h"
#include "engine/Theatre.h"
#include "features/mail/MailUI.h"
#include "gameserver/Friends.h"
#include "gameserver/Town.h"
#include "hud/TownHudTest.h"
#include "scene/Game.h"
#include "scene/SceneEntry.h"
#include "ui/Turns.h"

// New functions and other news that appear in the middle of the screen.
class TownAnnouncementsTest : public TownHudTest {
protected:
	static constexpr double MESSAGE_SECONDS = 1;

	// Queues a message that is shown for MESSAGE_SECONDS. Its letter is added to `shownMessages` when it appears.
	void queueMessage(Turns::Kind kind, char letter)
	{
		the<Turns>().enqueueAnnouncement(kind, [this, letter] {
			shownMessages += letter;
			auto &node = the<Theatre>().stage()->addNew<Node>();
			// The leading colons select the action; inside this class, plain `wait` would name the
			// fixture's own function. The node removes itself after its second, which ends the
			// message.
			node.run(sequence(::wait(MESSAGE_SECONDS), removeSelf()));
			return node.shared_from_this();
		});
	}
	// The strings must be equal, so a message that appears too early makes this fail as well.
	bool waitForMessages(const std::string &messages, double seconds = 10)
	{
		return wait([&] { return shownMessages == messages; }, seconds);
	}
	static void announceFunction(int function) { the<OpenFunction>().showOpenFunctionEffect(function); }
	static int announcedFunctionCount() { return the<OpenFunction>().getNewlyOpenFunctionsNum(); }

	std::string shownMessages;
};

// The function with the higher id is presented first. Then both icons fly to their places, where the guides begin.
TEST_F(TownAnnouncementsTest, IconsOfNewFunctionsFlyToTheirPlacesAndGlow)
{
	std::vector<int> guidedFunctions, glowingFunctions;
	// The glow is checked inside the listener, at the very moment the guide begins, and not at
	// some later time.
	const auto subscription = the<Event>().Register(SHOW_OPEN_FUNCTION_GUIDE, [&](int function) {
		guidedFunctions.push_back(function);
		if(hasMark(menuIcon(function == FunctionIDS::General ? Module_general : Module_weapon), GLOW))
			glowingFunctions.push_back(function);
	});

	constexpr uint8_t NEW_FUNCTIONS = 2;
	player->push(FunctionsOpened{NEW_FUNCTIONS, {FunctionIDS::General, FunctionIDS::SacredWeapon}});
	ASSERT_TRUE(wait([] { return the<OpenFunction>().isShowingOpenFunction(); }));
	for(const int count : {1, 2})
		ASSERT_TRUE(wait([=] { return announcedFunctionCount() == count; })) << count;

	ASSERT_TRUE(wait([&] { return guidedFunctions.size() == 2; }));
	EXPECT_EQ(guidedFunctions, (std::vector<int>{FunctionIDS::SacredWeapon, FunctionIDS::General}));
	EXPECT_EQ(glowingFunctions, guidedFunctions);
	EXPECT_FALSE(the<OpenFunction>().isShowingOpenFunction());
	EXPECT_EQ(announcedFunctionCount(), 0);
}

TEST_F(TownAnnouncementsTest, FunctionGridDoesNotGlowForANewFunction)
{
	bool hasGuideBegun = false;
	const auto subscription = the<Event>().Register(SHOW_OPEN_FUNCTION_GUIDE, [&](int) { hasGuideBegun = true; });
	announceFunction(FunctionIDS::Arena);
	ASSERT_TRUE(wait([&] { return hasGuideBegun; }));
	EXPECT_FALSE(hasMark(&townHud().node("btnFunctions"), GLOW));
	EXPECT_FALSE(hasMark(&markedGridButton(), GLOW)) << "this glow is for events that are on now";
}

TEST_F(TownAnnouncementsTest, NewsReceivedWhileTheTownLoadsAppearsThere)
{
	constexpr ObjId BARRIER{41000201};
	const auto isSceneComplete = [] { return the<SceneEntry>().isEnterSceneCompleted(); };
	// The player leaves for a barrier first, so that the town has to be loaded again on the way
	// back.
	enterScene(*player, BARRIER);
	ASSERT_TRUE(wait([=] { return !the<Game>().isTown() && isSceneComplete(); }));
	enterScene(*player, TOWN);
	ASSERT_TRUE(wait([] { return the<Game>().isTown(); }));
	// Makes sure that the news below really arrives during loading.
	ASSERT_FALSE(isSceneComplete());

	constexpr uint8_t NEW_FUNCTIONS = 2;
	player->push(FunctionsOpened{NEW_FUNCTIONS, {FunctionIDS::General}});
	suggestBotsAsFriends(*player);
	EXPECT_TRUE(wait([] { return announcedFunctionCount() == 1; }));
	EXPECT_TRUE(findVisibleNode("menuItemRecommendFriends"));
}

TEST_F(TownAnnouncementsTest, InterruptedAnnouncementRestartsInTheNextTown)
{
	announceFunction(FunctionIDS::Camp);
	ASSERT_TRUE(wait([] { return announcedFunctionCount() == 1; }));

	the<Huds>().nullMode();
	tick();
	EXPECT_FALSE(the<OpenFunction>().isShowingOpenFunction());
	EXPECT_EQ(announcedFunctionCount(), 0);

	the<Huds>().townMode();
	EXPECT_TRUE(wait([] { return announcedFunctionCount() == 1; }));
}

// ---------------------------------------------------------------- several announcements at once

TEST_F(TownAnnouncementsTest, FeedbackForThePlayersOwnActionDoesNotWait)
{
	queueMessage(Turns::level, 'l');
	ASSERT_TRUE(waitForMessages("l"));
	queueMessage(Turns::success, 's');
	// Half a message's length is too short for 'l' to end, so 's' must have appeared beside it.
	EXPECT_TRUE(waitForMessages("ls", MESSAGE_SECONDS / 2));
}

TEST_F(TownAnnouncementsTest, GainsOfPowerWaitForAnotherMessageButNotForEachOther)
{
	queueMessage(Turns::level, 'l');
	for(const char letter : {'1', '2', '3'})
		queueMessage(Turns::power, letter);
	ASSERT_TRUE(waitForMessages("l"));

	tap(Vec2{500, 300}); // a tap doesn't end the message
	// The first message lasts a full second, so '1' must not appear within half of that, in spite
	// of the tap.
	EXPECT_FALSE(waitForMessages("l1", MESSAGE_SECONDS / 2));
	ASSERT_TRUE(waitForMessages("l1"));
	// One after another, '2' and '3' would need about two more seconds; they have only one, so
	// they must overlap.
	EXPECT_TRUE(waitForMessages("l123", MESSAGE_SECONDS));
}

TEST_F(TownAnnouncementsTest, NewFunctionIsAnnouncedAfterAllMessages)
{
	announceFunction(FunctionIDS::Arena);
	queueMessage(Turns::level, 'l');
	queueMessage(Turns::power, '1');
	ASSERT_TRUE(waitForMessages("l1"));
	// The function was announced first, yet it hasn't begun although both messages have appeared.
	EXPECT_EQ(announcedFunctionCount(), 0);
	EXPECT_TRUE(wait([] { return announcedFunctionCount() == 1; }));
}

TEST_F(TownAnnouncementsTest, NewFunctionClosesOpenDialogsAtOnce)
{
	MailUI::showDlg();
	ASSERT_TRUE(wait([] { return MailUI::getBuiltInstance(); }));
	announceFunction(FunctionIDS::Arena);
	// There is no wait here: the dialog must be closed by the time announceFunction() returns.
	EXPECT_FALSE(MailUI::getBuiltInstance());
}

TEST_F(TownAnnouncementsTest, NewFunctionWaitsForADialogThatThePlayerOpensLater)
{
	queueMessage(Turns::level, 'l'); // gives the player time to open the dialog
	announceFunction(FunctionIDS::Arena);
	MailUI::showDlg();
	ASSERT_TRUE(wait([] { return MailUI::getBuiltInstance(); }));
	// The message is over after one second, so during the rest of these three only the dialog can
	// hold the function back.
	EXPECT_FALSE(wait([] { return announcedFunctionCount() > 0; }, 3 * MESSAGE_SECONDS));
	EXPECT_TRUE(MailUI::getBuiltInstance());

	MailUI::closeDlg();
	EXPECT_TRUE(wait([] { return announcedFunctionCount() == 1; }));
}

/*
 * Follows screens through their life: asking for data, locking the game until the replies arrive,
 * building, animating, refreshing and closing. The test screens append a word to the shared
 * Recorded object in each callback, and the tests compare the resulting sequence. Replies are
 * delivered by hand with finishPullCmd and time passes only through tick, so every state in
 * between can be examined. Further tests cover touches around opening and closing, the screen
 * lock, and the table that says which dialogs may be open together.
 */
#include "ui/Screen.h"
#include "core/Event.h"
#include "core/Log.h"
#include "engine/Audio.h"
#include "engine/Controls.h"
#include "engine/EngineTest.h"
#include "engine/FileSystem.h"
#include "engine/Theatre.h"
#include "ui/Dialog.h"
#include "ui/Redraw.h"
#include "ui/Replies.h"
#include "ui/ScreenLock.h"
#include "ui/UIMgr.h"

namespace {
constexpr int REPLY = 13041, OTHER_REPLY = 13302;

// Screens are created by showDlg, so they and the tests meet in this shared object. Each event is
// a word with a trailing space, in the order of the calls.
struct Recorded {
	std::string events;
	int refreshCount = 0;
	std::vector<int> requestedReplies;
};

// A typical screen. Its name selects a row in the table of dialogs: BuyPsUI sends its requests again when it is shown
// again.
class TypicalScreen : public Screen<TypicalScreen> {
public:
	static constexpr const char *NAME = "BuyPsUI";
	// showDlg passes its arguments on to the constructor. The suffix ends up in the "init" event
	// and so tells which of several instances was built.
	explicit TypicalScreen(std::string nameSuffix = "") : nameSuffix(std::move(nameSuffix)) {}

	std::vector<int> onPullData() override
	{
		the<Recorded>().events += "ask ";
		return the<Recorded>().requestedReplies;
	}
	void initUI() override
	{
		the<Recorded>().events += "init" + nameSuffix + " ";
		on("onBuy", [](int tag) { the<Recorded>().events += "buy" + std::to_string(tag) + " "; });
		on("onLeave", [] { closeDlg(); });
		// Registered before the dialog is announced, so the screen hears its own opening: "heard"
		// follows "init".
		keepSubscription(the<Event>().Register(DIALOG_SHOW, [](Dialog &) { the<Recorded>().events += "heard "; }));
	}
	void refresh() override { the<Recorded>().refreshCount++; }
	void finishAnimation() override { the<Recorded>().events += "stands "; }
	void destroy(bool) override { the<Recorded>().events += "destroy "; }
	// Reads the layout to prove that it still exists at this late point; otherwise the event would
	// be "lost".
	void hideCompletely() override { the<Recorded>().events += node("bg").size().width == 400 ? "gone " : "lost "; }
	bool blocksInterruptions() const override { return true; }

private:
	const std::string nameSuffix;
};

// Screens whose rows in the table define other reactions to being shown again.
struct LockingScreen : Screen<LockingScreen> {
	static constexpr const char *NAME = "ChangeNameUI";
	void initUI() override { the<Recorded>().events += "init "; }
};
struct IgnoringScreen : Screen<IgnoringScreen> {
	static constexpr const char *NAME = "ComposeUI";
	void initUI() override { the<Recorded>().events += "init "; }
};
struct RebuildingScreen : Screen<RebuildingScreen> {
	static constexpr const char *NAME = "RechargeUI";
	void initUI() override { the<Recorded>().events += "init "; }
};

// A screen that opens and closes without an animation.
struct Sudden : Screen<Sudden> {
	static constexpr const char *NAME = "BuyPsUI";
	std::vector<int> onPullData() override
	{
		// The animation is chosen here because this callback runs before the dialog opens.
		overrideAnimation(DialogInfo::Show::none);
		return {};
	}
	void finishAnimation() override { the<Recorded>().events += "stands "; }
};

// A screen that has nothing to show.
struct Empty : Screen<Empty> {
	static constexpr const char *NAME = "BuyPsUI";
	// Closes the screen in the middle of its own construction. The two callbacks below must then
	// never run.
	void initUI() override { hideDlg(); }
	void refresh() override { the<Recorded>().events += "refresh "; }
	void finishAnimation() override { the<Recorded>().events += "stands "; }
};

struct ScreenTest : EngineTest {
	ScreenTest()
	{
		files.write("ui/buy_ps.xml", R"(<layout><block tag="1000" x="50%" y="50%"><node name="bg" w="400" h="300"/>
			<button handler="onBuy" tag="3" x="100" y="100" w="50" h="50"/>
			<button handler="onCloseClick" x="200" y="100" w="50" h="50"/></block></layout>)");
	}
	// One tick is 0.1 seconds, so tick(4) lets 0.4 seconds pass.
	void tick(int times = 1) { EngineTest::tick(0.1, times); }
	// Also empties the record, so each comparison covers only what happened since the previous
	// one.
	std::string takeEvents() { return std::exchange(the<Recorded>().events, {}); }
	bool isScreenLocked() { return the<ScreenLock>().isLocked(); }
	// Shows a screen while it is already open. Adds "locks" to its events if that locks the game for a moment.
	template <class AnyScreen> std::string showTwice()
	{
		files.write(std::string(getDialogInfo(AnyScreen::NAME).layout) + ".xml", "<layout/>");
		AnyScreen::showDlg();
		tick(4);
		AnyScreen::showDlg();
		// Must be read before the next tick, because a lock without a pending request is gone by
		// then.
		const bool locks = isScreenLocked();
		tick();
		EXPECT_FALSE(isScreenLocked());
		return takeEvents() + (locks ? "locks" : "");
	}

	TestFiles files;
};
}

TEST_F(ScreenTest, ScreenIsBuiltOnceAllRepliesHaveArrived)
{
	// REPLY is listed twice, yet its single arrival below satisfies both entries.
	the<Recorded>().requestedReplies = {REPLY, OTHER_REPLY, REPLY};
	TypicalScreen::showDlg("!");
	EXPECT_TRUE(isScreenLocked());
	// The instance exists while it still waits for data, before initUI has run.
	EXPECT_TRUE(TypicalScreen::getInstance());

	the<Screens>().finishPullCmd(REPLY);
	EXPECT_EQ(takeEvents(), "ask ");
	the<Screens>().finishPullCmd(OTHER_REPLY);
	EXPECT_FALSE(isScreenLocked());
	tick(3);
	EXPECT_EQ(takeEvents(), "init! heard stands ");

	TypicalScreen::closeDlg();
	// The instance is given up at once, but its dialog counts as showing until the closing
	// animation ends. Hence "gone" comes later.
	EXPECT_FALSE(TypicalScreen::getInstance());
	EXPECT_EQ(the<UIMgr>().getShowingDlgs().size(), 1u);
	tick(3);
	EXPECT_EQ(takeEvents(), "destroy gone ");
	EXPECT_TRUE(the<UIMgr>().getShowingDlgs().empty());
}

TEST_F(ScreenTest, FinishAnimationIsNotCalledIfTheScreenClosesAtOnce)
{
	Sudden::showDlg();
	Sudden::closeDlg();
	tick(3);
	// Even without an animation, finishAnimation does not run inside showDlg, so closing right
	// away can still prevent it.
	EXPECT_EQ(takeEvents(), "");
}

TEST_F(ScreenTest, ScreenThatClosesItselfWhileBuildingDoesNotAppear)
{
	Empty::showDlg();
	tick(4);
	EXPECT_EQ(takeEvents(), "");
	EXPECT_FALSE(Empty::getInstance());
	EXPECT_TRUE(the<UIMgr>().getShowingDlgs().empty());
	EXPECT_FALSE(isScreenLocked());
}

TEST_F(ScreenTest, ReplyDoesNotOpenAScreenThatWasClosed)
{
	the<Recorded>().requestedReplies = {REPLY};
	const std::function<void()> waysToClose[] = {TypicalScreen::closeDlg, [] { the<UIMgr>().closeAllDlg(); }};
	for(const std::function<void()> &close : waysToClose) {
		TypicalScreen::showDlg();
		close();
		EXPECT_FALSE(isScreenLocked());
		// The late reply must neither build the closed screen nor bring its instance back.
		the<Screens>().finishPullCmd(REPLY);
		EXPECT_EQ(takeEvents(), "ask ");
		EXPECT_FALSE(TypicalScreen::getInstance());
	}
}

TEST_F(ScreenTest, ButtonsCallHandlersAndOtherTouchesAreBlocked)
{
	bool isStageTouched = false;
	// Notices touches that no screen above has swallowed.
	the<Theatre>().stage()->addTouchListener({.began = [&](const Touch &) {
		isStageTouched = true;
		return true;
	}});
	TypicalScreen::showDlg();
	tick(4);
	takeEvents();

	tap({100, 100});
	// Hits no button, but the open screen must still keep the touch from the stage.
	tap({600, 500});
	EXPECT_EQ(takeEvents(), "buy3 ");
	EXPECT_FALSE(isStageTouched);

	tap({200, 100}); // closes the screen; while it fades out nothing can be tapped
	tap({200, 100});
	tap({100, 100});
	tick(4);
	EXPECT_EQ(takeEvents(), "destroy gone ");

	tap({100, 100});
	EXPECT_TRUE(isStageTouched);
}

TEST_F(ScreenTest, ClosingTheScreenCancelsATouch)
{
	TypicalScreen::showDlg();
	tick(4);
	takeEvents();
	the<Input>().touchBegan(1, {100, 100});
	tick();
	TypicalScreen::closeDlg(); // for example because a new scene begins
	the<Input>().touchEnded(1, {100, 100});
	tick();
	// Neither "buy3" nor "gone": the press is dropped, and 0.1 seconds are too short for the
	// screen to disappear.
	EXPECT_EQ(takeEvents(), "destroy ");
}

TEST_F(ScreenTest, TapStillCountsIfItsButtonIsRedrawnMeanwhile)
{
	std::string tapped;
	const auto addButton = [&](Node &parent, const char *name) {
		auto &button = parent.addNew<MenuItem>();
		button.setSize({50, 50});
		button.setPosition(100, 100);
		button.onTap = [&tapped, name](int, MenuItem &) { tapped += name; };
	};
	Node &panel = stage().addNew<Node>();
	const auto drawPanel = [&] {
		// Destroys the button that is being pressed, which would lose the tap without the help of
		// redraw.
		panel.removeChildren();
		addButton(panel, "drawn ");
	};

	drawPanel();
	touchDown({100, 100});
	tick();
	redraw(panel, drawPanel);
	touchUp({100, 100});
	// Waits two seconds to show that the tap counts exactly once.
	tick(20);
	EXPECT_EQ(tapped, "drawn ");

	touchDown({100, 100});
	tick();
	// The new button now covers the one that was pressed, so releasing the finger must trigger
	// neither of them.
	addButton(stage(), "over"); // for example an alert
	redraw(panel, drawPanel);
	touchUp({100, 100});
	tick();
	EXPECT_EQ(tapped, "drawn ");
}

TEST_F(ScreenTest, DoubleTapOnTheCloseButtonHitsNothingBelow)
{
	int stageTouches = 0;
	the<Theatre>().stage()->addTouchListener({.began = [&](const Touch &) {
		stageTouches++;
		return true;
	}});
	TypicalScreen::showDlg();
	tick(5);

	tap({200, 100});
	// Small steps stop right after the dialog has vanished, when the second tap of a double tap
	// would reach the stage.
	while(!the<UIMgr>().getShowingDlgs().empty())
		EngineTest::tick(0.01);
	// Five units off, as a finger rarely hits the same point twice. It still belongs to the double
	// tap, while the same spot counts again 0.2 seconds later.
	tap({205, 100});
	EXPECT_EQ(stageTouches, 0);

	tick(2);
	tap({200, 100});
	EXPECT_EQ(stageTouches, 1);
}

TEST_F(ScreenTest, DoubleTapDoesNotHitAScreenThatComesToTheFront)
{
	files.write("ui/compose.xml", "<layout/>");
	TypicalScreen::showDlg();
	tick(4);
	IgnoringScreen::showDlg();
	tick(5);
	takeEvents();

	tap({100, 100}); // as on a link to the other screen
	// Puts the buy button under the finger between two quick taps. The second tap was meant for
	// the other screen, so it must not buy anything.
	TypicalScreen::getBuiltInstance()->bringToFront();
	tap({100, 100});
	EXPECT_EQ(takeEvents(), "");

	tick(5);
	tap({100, 100});
	EXPECT_EQ(takeEvents(), "buy3 ");
}

TEST_F(ScreenTest, SlowSecondTapReachesANewScreen)
{
	tap({100, 100});
	// Together with the opening, 0.6 seconds pass between the taps, too long for a double tap, so
	// the second one counts although the screen is new.
	tick(3);
	TypicalScreen::showDlg();
	tick(3);
	takeEvents();
	tap({100, 100});
	EXPECT_EQ(takeEvents(), "buy3 ");
}

TEST_F(ScreenTest, ShowingAnOpenScreenAgainLocksItUntilTheReply)
{
	the<Recorded>().requestedReplies = {REPLY};
	TypicalScreen::showDlg();
	the<Screens>().finishPullCmd(REPLY);
	tick(4);

	TypicalScreen::showDlg();
	EXPECT_TRUE(isScreenLocked());
	the<Screens>().finishPullCmd(REPLY);
	EXPECT_FALSE(isScreenLocked());
	// The second showing adds only an "ask": the open screen is kept and not built again.
	EXPECT_EQ(takeEvents(), "ask init heard stands ask ");
}

TEST_F(ScreenTest, RepeatedReplyRefreshesTheOpenScreen)
{
	// Resets the counter as it reads it, so each result belongs to one reply.
	const auto refreshesAfter = [](int reply) {
		the<Screens>().finishPullCmd(reply);
		return std::exchange(the<Recorded>().refreshCount, 0);
	};
	the<Recorded>().requestedReplies = {REPLY, OTHER_REPLY};
	TypicalScreen::showDlg();
	// The screen still waits for the other reply, so there is nothing to refresh. The second reply
	// builds it, which includes one refresh.
	EXPECT_EQ(refreshesAfter(REPLY), 0);
	EXPECT_EQ(refreshesAfter(OTHER_REPLY), 1);
	EXPECT_EQ(refreshesAfter(REPLY), 1) << "a repeated reply refreshes the open screen";
	EXPECT_EQ(refreshesAfter(1), 0);

	the<Recorded>().requestedReplies = {OTHER_REPLY};
	TypicalScreen::showDlg();
	EXPECT_EQ(refreshesAfter(OTHER_REPLY), 1);
	// Showing the screen again asked only for OTHER_REPLY, but the reply of the first showing
	// still refreshes it.
	EXPECT_EQ(refreshesAfter(REPLY), 1);

	TypicalScreen::closeDlg();
	EXPECT_EQ(refreshesAfter(REPLY), 0);
}

TEST_F(ScreenTest, ScreenWithoutRequestsIsUnlockedAtOnceWhenShownAgain)
{
	// The three rows differ: the first locks for a moment, the second does nothing, the third
	// builds its screen anew.
	EXPECT_EQ(showTwice<LockingScreen>(), "init locks");
	EXPECT_EQ(showTwice<IgnoringScreen>(), "init ");
	EXPECT_EQ(showTwice<RebuildingScreen>(), "init init ");
}

TEST_F(ScreenTest, ScreenCanBeOpenedAgainAfterALostReply)
{
	the<Recorded>().requestedReplies = {REPLY};
	TypicalScreen::showDlg("1");
	EXPECT_TRUE(the<Screens>().isInterruptionBlocked());
	// After 5.1 seconds the wait has been given up, which ends both the lock and the block on
	// interruptions.
	tick(51);
	EXPECT_FALSE(isScreenLocked());
	EXPECT_FALSE(the<Screens>().isInterruptionBlocked());

	TypicalScreen::showDlg("2");
	the<Screens>().finishPullCmd(REPLY);
	// There is no "init1": the reply builds only the second instance, as the first was dropped.
	EXPECT_EQ(takeEvents(), "ask ask init2 ");
}

TEST_F(ScreenTest, ScreenCanBeOpenedAgainAfterARefusal)
{
	constexpr int TOWER = 12541;
	the<Recorded>().requestedReplies = {TOWER, REPLY};
	TypicalScreen::showDlg("1");
	// The refusal of a command that the screen did not ask for leaves it waiting.
	EXPECT_FALSE(reportCommandResult(OTHER_REPLY, 1));
	EXPECT_TRUE(isScreenLocked());

	EXPECT_FALSE(reportCommandResult(TOWER, 1));
	// After the refusal of TOWER the remaining replies must not build the first instance, so
	// "init1" is missing from the events below.
	the<Screens>().finishPullCmd(TOWER); // called after every message, also after a refusal
	the<Screens>().finishPullCmd(REPLY);
	EXPECT_FALSE(isScreenLocked());

	TypicalScreen::showDlg("2");
	the<Screens>().finishPullCmd(TOWER);
	the<Screens>().finishPullCmd(REPLY);
	EXPECT_EQ(takeEvents(), "ask ask init2 ");

	tick(4);
	TypicalScreen::showDlg();
	// The screen is already built this time, so a refusal only ends the lock and does not close
	// it.
	reportCommandResult(TOWER, 1);
	EXPECT_FALSE(isScreenLocked());
	EXPECT_TRUE(TypicalScreen::getBuiltInstance());
}

TEST_F(ScreenTest, ScreenWithoutALayoutDoesNotOpenOrLockTheGame)
{
	std::string errors;
	the<Log>().notifyException = [&](const std::string &line) { errors += line; };
	removeFile(files.path("ui/buy_ps.xml"));
	the<Recorded>().requestedReplies = {REPLY};

	TypicalScreen::showDlg();
	the<Screens>().finishPullCmd(REPLY);
	EXPECT_FALSE(isScreenLocked());
	EXPECT_FALSE(TypicalScreen::getInstance());
	// The error has to name the layout, or nobody could tell why the screen stays away.
	EXPECT_NE(errors.find("ui/buy_ps"), errors.npos);
}

TEST_F(ScreenTest, ClosingAScreenShowsTheTownHudAndFreesTextures)
{
	the<UIMgr>().fadeTownHud = [](bool out) { the<Recorded>().events += out ? "out " : "in "; };
	the<UIMgr>().mayPurgeTextures = [] {
		the<Recorded>().events += "frees ";
		return true;
	};

	const auto eventsOfClosing = [&](const std::function<void()> &close) {
		TypicalScreen::showDlg();
		tick(4);
		// The HUD fades out before the dialog is announced, so "out" precedes "heard".
		EXPECT_EQ(takeEvents(), "ask init out heard stands ");
		close();
		tick(4);
		return takeEvents();
	};
	EXPECT_EQ(eventsOfClosing(TypicalScreen::closeDlg), "destroy in gone frees ");
	// Closing everything at once does not purge textures, unlike closing the single screen above.
	EXPECT_EQ(eventsOfClosing([] { the<UIMgr>().closeAllDlg(); }), "destroy in gone ");

	// The second call meets a dialog that is already closing. It must neither repeat its events
	// nor cancel the purge.
	const auto closeTwice = [] {
		TypicalScreen::closeDlg();
		the<UIMgr>().closeAllDlg();
	};
	EXPECT_EQ(eventsOfClosing(closeTwice), "destroy in gone frees ");

	const auto closeAndKeepTextures = [] {
		// Has to be set before closeDlg, after which getInstance no longer returns the screen.
		TypicalScreen::getInstance()->dialog()->isRemoveTexture = false;
		TypicalScreen::closeDlg();
	};
	EXPECT_EQ(eventsOfClosing(closeAndKeepTextures), "destroy in gone ");
}

TEST_F(ScreenTest, OnlyOneLoadingScreenCoversASceneChange)
{
	int coveredCalls = 0;
	auto &lock = the<ScreenLock>();
	PreloadUI &loadingScreen = lock.showPreloadUI([&] { coveredCalls++; });
	// The second request shares the loading screen of the first, but both callbacks must run,
	// hence 2 calls.
	EXPECT_EQ(&lock.showPreloadUI([&] { coveredCalls++; }), &loadingScreen);
	tick(2);
	EXPECT_EQ(coveredCalls, 2);
	EXPECT_FALSE(isScreenLocked());

	lock.hidePreloadUI();
	lock.hidePreloadUI();
	EXPECT_TRUE(the<Theatre>().stage()->children().empty());
}

TEST_F(ScreenTest, TimeoutOfAnOldScreenLockDoesNotEndANewOne)
{
	the<ScreenLock>().showLoadingEffect(0.5);
	tick(3);
	the<ScreenLock>().lockScreen();
	// By now 0.8 seconds have passed since the first lock, more than its limit of 0.5, yet the
	// second lock must hold.
	tick(5);
	EXPECT_TRUE(isScreenLocked());
	the<ScreenLock>().unlockScreen();
	EXPECT_FALSE(isScreenLocked());
}

TEST_F(ScreenTest, ScreenOnlyDarkensIfTheReplyTakesAMoment)
{
	// The cover blocks from the start but stays transparent at 0.3 seconds and is opaque at 0.7,
	// so quick replies cause no flicker.
	const Node &cover = *the<ScreenLock>().showLoadingEffect().children().front();
	tick(3);
	EXPECT_EQ(cover.opacity(), 0);
	tick(4);
	EXPECT_EQ(cover.opacity(), 255);
}

TEST_F(ScreenTest, StageThatFadesOutStaysDark)
{
	// Keeps the old stage alive after fadeTo replaces it, so that its nodes can still be examined.
	const auto oldStage = the<Theatre>().stage()->shared_from_this();
	const Node &lock = the<ScreenLock>().showLoadingEffect();
	the<Theatre>().fadeTo(std::make_shared<Stage>(), 0.4);
	the<ScreenLock>().unlockScreen();
	EXPECT_FALSE(isScreenLocked());
	// The lock no longer counts, but its node stays on the old stage, so that stage does not light
	// up while it fades out.
	EXPECT_EQ(lock.parent(), oldStage.get());
}

TEST_F(ScreenTest, VeilFadesInsteadOfGrowingWithTheScreen)
{
	files.write("ui/buy_ps.xml", R"(<layout><fill name="veil" w="100%" h="100%" alpha="163"/>
		<node name="bg" w="400" h="300"/></layout>)");
	TypicalScreen::showDlg();
	tick();
	const Node &veil = *the<UIMgr>().getShowingDlgs().front()->layout()->find("veil");
	// One tick into the opening animation, the veil's right edge already lies at the edge of the
	// screen; only its opacity is still rising.
	EXPECT_EQ(veil.localToWorld({veil.size().width, 0}).x, the<Theatre>().visibleSize().width);
	EXPECT_LT(veil.opacity(), 163);
	tick();
	EXPECT_EQ(veil.opacity(), 163);

	TypicalScreen::closeDlg();
	tick(2);
	EXPECT_EQ(veil.opacity(), 0);
}

// Opens every dialog over every other one. The first stays open only if the table allows both together, and after
// closing nothing is left on the stage.
TEST_F(ScreenTest, OnlyCompatibleDialogsStayOpenTogether)
{
	std::vector<std::string> hiddenLayouts;
	const Subscription subscription = the<Event>().Register(
		DIALOG_HIDE, [&](Dialog &, const std::string &layout) { hiddenLayouts.push_back(layout); });
	for(auto &info : allDialogs())
		files.write(std::string(info.layout) + ".xml", "<layout/>");
	const auto finishAnimations = [] {
		the<Theatre>().tick(0.2);
		the<Theatre>().tick(0.2);
	};

	// Runs through ordered pairs, including each dialog over itself, because the table may answer
	// differently for the reverse order.
	for(auto &lower : allDialogs())
		for(auto &upper : allDialogs()) {
			const auto lowerDialog = std::make_shared<Dialog>(lower), upperDialog = std::make_shared<Dialog>(upper);
			lowerDialog->show();
			upperDialog->show();

			const bool bothStay = staysOpenBeside(lower, upper);
			// A lower dialog without an animation leaves the list immediately, so 1 remains. One
			// with an animation is counted until it has faded out, so there are 2 at first.
			const bool lowerClosesAtOnce = !bothStay && lower.show == DialogInfo::Show::none;
			ASSERT_EQ(the<UIMgr>().getShowingDlgs().size(), lowerClosesAtOnce ? 1u : 2u)
				<< lower.name << " under " << upper.name;
			finishAnimations();
			ASSERT_EQ(the<UIMgr>().getShowingDlgs().size(), bothStay ? 2u : 1u)
				<< lower.name << " under " << upper.name;
			ASSERT_TRUE(upperDialog->isShow());

			the<UIMgr>().closeAllDlg();
			ASSERT_TRUE(the<UIMgr>().getShowingDlgs().empty());
			finishAnimations();
			// Each dialog reports its hiding exactly once, whether the upper one displaced it or
			// closeAllDlg ended it.
			ASSERT_EQ(hiddenLayouts.size(), 2u);
			ASSERT_TRUE(the<Theatre>().stage()->children().empty());
			hiddenLayouts.clear();
		}
}

TEST(DialogTable, SaysWhichDialogsMayBeOpenTogether)
{
	// The first name is the dialog that is already open, the second the one opened over it.
	const auto staysOpen = [](const char *open, const char *opened) {
		return staysOpenBeside(getDialogInfo(open), getDialogInfo(opened));
	};

	EXPECT_TRUE(staysOpen("DungeonEntryUI", "DungeonSweepUI"));
	EXPECT_TRUE(staysOpen("DungeonSweepUI", "DungeonEntryUI"));
	EXPECT_TRUE(staysOpen("MailUI", "RechargeUI"));
	EXPECT_FALSE(staysOpen("RechargeUI", "DungeonSweepUI"));
	EXPECT_FALSE(staysOpen("MailUI", "BuyPsUI"));
	EXPECT_FALSE(staysOpen("SacredWeaponUI", "GetSpecialShowUI")); // an exception to the rule for GetSpecialShowUI
	// A dialog does not stay open beside a second one of its own kind.
	EXPECT_FALSE(staysOpen("BuyPsUI", "BuyPsUI"));
}

#include "ui/Screen.h"
#include "core/Event.h"
#include "core/Log.h"
#include "engine/Audio.h"
#include "engine/Controls.h"
#include "engine/EngineTest.h"
#include "engine/FileSystem.h"
#include "ui/Dialog.h"
#include "ui/Redraw.h"
#include "ui/Replies.h"
#include "ui/ScreenLock.h"
#include "ui/UIMgr.h"

namespace {
constexpr int REPLY = 13041, OTHER_REPLY = 13302;

struct Diary {
	std::string events;
	int refreshed = 0;
	std::vector<int> requestedReplies;
};

// A typical screen. Its name selects a row in the table of dialogs: BuyPsUI sends its requests again when it is shown
// again.
class TypicalScreen : public Screen<TypicalScreen> {
public:
	static constexpr const char *NAME = "BuyPsUI";
	explicit TypicalScreen(std::string word = "") : word(std::move(word)) {}

	std::vector<int> onPullData() override { return the<Diary>().events += "ask ", the<Diary>().requestedReplies; }
	void initUI() override
	{
		the<Diary>().events += "init" + word + " ";
		on("onBuy", [](int tag) { the<Diary>().events += "buy" + std::to_string(tag) + " "; });
		on("onLeave", [] { closeDlg(); });
		keepSubscription(the<Event>().Register(DIALOG_SHOW, [](Dialog &) { the<Diary>().events += "heard "; }));
	}
	void refresh() override { the<Diary>().refreshed++; }
	void finishAnimation() override { the<Diary>().events += "stands "; }
	void destroy(bool) override { the<Diary>().events += "destroy "; }
	void hideCompletely() override { the<Diary>().events += node("bg").size().width == 400 ? "gone " : "lost "; }
	bool blocksInterruptions() const override { return true; }

private:
	const std::string word;
};

// Screens whose rows in the table define other reactions to being shown again.
template <char letter> struct Other : Screen<Other<letter>> {
	static constexpr const char *NAME = letter == 'L' ? "ChangeNameUI" : letter == 'I' ? "ComposeUI" : "RechargeUI";
	void initUI() override { the<Diary>().events += letter; }
};

// A screen that opens and closes without an animation.
struct Sudden : Screen<Sudden> {
	static constexpr const char *NAME = "BuyPsUI";
	std::vector<int> onPullData() override { return overrideAnimation(DialogInfo::Show::none), std::vector<int>(); }
	void finishAnimation() override { the<Diary>().events += "stands "; }
};

// A screen that has nothing to show.
struct Empty : Screen<Empty> {
	static constexpr const char *NAME = "BuyPsUI";
	void initUI() override { hideDlg(); }
	void refresh() override { the<Diary>().events += "refresh "; }
	void finishAnimation() override { the<Diary>().events += "stands "; }
};

struct ScreenTest : EngineTest {
	ScreenTest()
	{
		files.write("ui/buy_ps.xml", R"(<layout><block tag="1000" x="50%" y="50%"><node name="bg" w="400" h="300"/>
			<button handler="onBuy" tag="3" x="100" y="100" w="50" h="50"/>
			<button handler="onCloseClick" x="200" y="100" w="50" h="50"/></block></layout>)");
	}
	void tick(int times = 1) { EngineTest::tick(0.1, times); }
	std::string takeEvents() { return std::exchange(the<Diary>().events, {}); }
	bool isScreenLocked() { return the<ScreenLock>().isLocked(); }

	TestFiles files;
};
}

TEST_F(ScreenTest, ScreenIsBuiltOnceAllRepliesHaveArrived)
{
	the<Diary>().requestedReplies = {REPLY, OTHER_REPLY, REPLY};
	TypicalScreen::showDlg("!");
	EXPECT_TRUE(isScreenLocked());
	EXPECT_TRUE(TypicalScreen::getInstance());
	the<Screens>().finishPullCmd(REPLY);
	EXPECT_EQ(takeEvents(), "ask ");
	the<Screens>().finishPullCmd(OTHER_REPLY);
	EXPECT_FALSE(isScreenLocked());
	tick(3);
	EXPECT_EQ(takeEvents(), "init! heard stands ");
	TypicalScreen::closeDlg();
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
	the<Diary>().requestedReplies = {REPLY};
	for(auto &close :
		std::initializer_list<std::function<void()>>{TypicalScreen::closeDlg, [] { the<UIMgr>().closeAllDlg(); }}) {
		TypicalScreen::showDlg();
		close();
		EXPECT_FALSE(isScreenLocked());
		the<Screens>().finishPullCmd(REPLY);
		EXPECT_EQ(takeEvents(), "ask ");
		EXPECT_FALSE(TypicalScreen::getInstance());
	}
}

TEST_F(ScreenTest, ButtonsCallHandlersAndOtherTouchesAreBlocked)
{
	bool below = false;
	the<Theatre>().stage()->addTouchListener({.began = [&](const Touch &) { return below = true; }});
	TypicalScreen::showDlg();
	tick(4);
	takeEvents();
	tap({100, 100});
	tap({600, 500});
	EXPECT_EQ(takeEvents(), "buy3 ");
	EXPECT_FALSE(below);
	tap({200, 100}); // closes the screen; while it fades out nothing can be tapped
	tap({200, 100});
	tap({100, 100});
	tick(4);
	EXPECT_EQ(takeEvents(), "destroy gone ");
	tap({100, 100});
	EXPECT_TRUE(below);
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
	EXPECT_EQ(takeEvents(), "destroy ");
}

TEST_F(ScreenTest, TapStillCountsIfItsButtonIsRedrawnMeanwhile)
{
	std::string tapped;
	const auto lay = [&](Node &on, const char *name) {
		auto &button = on.addNew<MenuItem>();
		button.setSize({50, 50});
		button.setPosition(100, 100);
		button.onTap = [&tapped, name](int, MenuItem &) { tapped += name; };
	};
	Node &place = stage().addNew<Node>();
	const auto draw = [&] {
		place.removeChildren();
		lay(place, "drawn ");
	};
	draw();
	touchDown({100, 100});
	tick();
	redraw(place, draw);
	touchUp({100, 100});
	tick(20);
	EXPECT_EQ(tapped, "drawn ");
	touchDown({100, 100});
	tick();
	lay(stage(), "over"); // for example an alert
	redraw(place, draw);
	touchUp({100, 100});
	tick();
	EXPECT_EQ(tapped, "drawn ");
}

TEST_F(ScreenTest, DoubleTapOnTheCloseButtonHitsNothingBelow)
{
	int below = 0;
	the<Theatre>().stage()->addTouchListener({.began = [&](const Touch &) { return ++below; }});
	TypicalScreen::showDlg();
	tick(5);
	tap({200, 100});
	while(!the<UIMgr>().getShowingDlgs().empty())
		EngineTest::tick(0.01);
	tap({205, 100});
	EXPECT_EQ(below, 0);
	tick(2);
	tap({200, 100});
	EXPECT_EQ(below, 1);
}

TEST_F(ScreenTest, DoubleTapDoesNotHitAScreenThatComesToTheFront)
{
	files.write("ui/compose.xml", "<layout/>");
	TypicalScreen::showDlg();
	tick(4);
	Other<'I'>::showDlg();
	tick(5);
	takeEvents();
	tap({100, 100}); // as on a link to the other screen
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
	tick(3);
	TypicalScreen::showDlg();
	tick(3);
	takeEvents();
	tap({100, 100});
	EXPECT_EQ(takeEvents(), "buy3 ");
}

TEST_F(ScreenTest, ShowingAnOpenScreenAgainLocksItUntilTheReply)
{
	the<Diary>().requestedReplies = {REPLY};
	TypicalScreen::showDlg();
	the<Screens>().finishPullCmd(REPLY);
	tick(4);
	TypicalScreen::showDlg();
	EXPECT_TRUE(isScreenLocked());
	the<Screens>().finishPullCmd(REPLY);
	EXPECT_FALSE(isScreenLocked());
	EXPECT_EQ(takeEvents(), "ask init heard stands ask ");
}

TEST_F(ScreenTest, RepeatedReplyRefreshesTheOpenScreen)
{
	const auto refreshed = [](int reply) {
		the<Screens>().finishPullCmd(reply);
		return std::exchange(the<Diary>().refreshed, 0);
	};
	the<Diary>().requestedReplies = {REPLY, OTHER_REPLY};
	TypicalScreen::showDlg();
	EXPECT_EQ(refreshed(REPLY), 0);
	EXPECT_EQ(refreshed(OTHER_REPLY), 1);
	EXPECT_EQ(refreshed(REPLY), 1) << "a repeated reply refreshes the open screen";
	EXPECT_EQ(refreshed(1), 0);
	the<Diary>().requestedReplies = {OTHER_REPLY};
	TypicalScreen::showDlg();
	EXPECT_EQ(refreshed(OTHER_REPLY), 1);
	EXPECT_EQ(refreshed(REPLY), 1);
	TypicalScreen::closeDlg();
	EXPECT_EQ(refreshed(REPLY), 0);
}

TEST_F(ScreenTest, ScreenWithoutRequestsIsUnlockedAtOnceWhenShownAgain)
{
	const auto twice = [&]<class T>(T *) {
		files.write(std::string(getDialogInfo(T::NAME).layout) + ".xml", "<layout/>");
		T::showDlg();
		tick(4);
		T::showDlg();
		const bool locks = isScreenLocked();
		tick();
		EXPECT_FALSE(isScreenLocked());
		return takeEvents() + (locks ? " locks" : "");
	};
	EXPECT_EQ(twice((Other<'L'> *)nullptr), "L locks");
	EXPECT_EQ(twice((Other<'I'> *)nullptr), "I");
	EXPECT_EQ(twice((Other<'N'> *)nullptr), "NN");
}

TEST_F(ScreenTest, ScreenCanBeOpenedAgainAfterALostReply)
{
	the<Diary>().requestedReplies = {REPLY};
	TypicalScreen::showDlg("1");
	EXPECT_TRUE(the<Screens>().isInterruptionBlocked());
	tick(51);
	EXPECT_FALSE(isScreenLocked());
	EXPECT_FALSE(the<Screens>().isInterruptionBlocked());
	TypicalScreen::showDlg("2");
	the<Screens>().finishPullCmd(REPLY);
	EXPECT_EQ(takeEvents(), "ask ask init2 ");
}

TEST_F(ScreenTest, ScreenCanBeOpenedAgainAfterARefusal)
{
	constexpr int TOWER = 12541;
	the<Diary>().requestedReplies = {TOWER, REPLY};
	TypicalScreen::showDlg("1");
	EXPECT_FALSE(reportCommandResult(OTHER_REPLY, 1));
	EXPECT_TRUE(isScreenLocked());
	EXPECT_FALSE(reportCommandResult(TOWER, 1));
	the<Screens>().finishPullCmd(TOWER); // called after every message, also after a refusal
	the<Screens>().finishPullCmd(REPLY);
	EXPECT_FALSE(isScreenLocked());
	TypicalScreen::showDlg("2");
	the<Screens>().finishPullCmd(TOWER);
	the<Screens>().finishPullCmd(REPLY);
	EXPECT_EQ(takeEvents(), "ask ask init2 ");
	tick(4);
	TypicalScreen::showDlg();
	reportCommandResult(TOWER, 1);
	EXPECT_FALSE(isScreenLocked());
	EXPECT_TRUE(TypicalScreen::getBuiltInstance());
}

TEST_F(ScreenTest, ScreenWithoutALayoutDoesNotOpenOrLockTheGame)
{
	std::string errors;
	the<Log>().notifyException = [&](const std::string &line) { errors += line; };
	removeFile(files.path("ui/buy_ps.xml"));
	the<Diary>().requestedReplies = {REPLY};
	TypicalScreen::showDlg();
	the<Screens>().finishPullCmd(REPLY);
	EXPECT_FALSE(isScreenLocked());
	EXPECT_FALSE(TypicalScreen::getInstance());
	EXPECT_NE(errors.find("ui/buy_ps"), errors.npos);
}

TEST_F(ScreenTest, ClosingAScreenShowsTheTownHudAndFreesTextures)
{
	the<UIMgr>().fadeTownHud = [](bool out) { the<Diary>().events += out ? "out " : "in "; };
	the<UIMgr>().mayPurgeTextures = [] {
		the<Diary>().events += "frees ";
		return true;
	};
	const auto closed = [&](const std::function<void()> &close) {
		TypicalScreen::showDlg();
		tick(4);
		EXPECT_EQ(takeEvents(), "ask init out heard stands ");
		close();
		tick(4);
		return takeEvents();
	};
	EXPECT_EQ(closed(TypicalScreen::closeDlg), "destroy in gone frees ");
	EXPECT_EQ(closed([] { the<UIMgr>().closeAllDlg(); }), "destroy in gone ");
	const auto twice = [] {
		TypicalScreen::closeDlg();
		the<UIMgr>().closeAllDlg();
	};
	EXPECT_EQ(closed(twice), "destroy in gone frees ");
	const auto keepIts = [] {
		TypicalScreen::getInstance()->dialog()->isRemoveTexture = false;
		TypicalScreen::closeDlg();
	};
	EXPECT_EQ(closed(keepIts), "destroy in gone ");
}

TEST_F(ScreenTest, OnlyOneLoadingScreenCoversASceneChange)
{
	int covered = 0;
	auto &lock = the<ScreenLock>();
	PreloadUI &curtain = lock.showPreloadUI([&] { covered++; });
	EXPECT_EQ(&lock.showPreloadUI([&] { covered++; }), &curtain);
	tick(2);
	EXPECT_EQ(covered, 2);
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
	tick(5);
	EXPECT_TRUE(isScreenLocked());
	the<ScreenLock>().unlockScreen();
	EXPECT_FALSE(isScreenLocked());
}

// Opens every dialog over every other one. The first stays open only if the table allows both together, and after
// closing nothing is left on the stage.
TEST_F(ScreenTest, OnlyCompatibleDialogsStayOpenTogether)
{
	std::vector<std::string> gone;
	const Subscription hidden =
		the<Event>().Register(DIALOG_HIDE, [&](Dialog &, const std::string &layout) { gone.push_back(layout); });
	for(auto &info : allDialogs())
		files.write(std::string(info.layout) + ".xml", "<layout/>");
	for(auto &first : allDialogs())
		for(auto &second : allDialogs()) {
			const auto a = std::make_shared<Dialog>(first), b = std::make_shared<Dialog>(second);
			a->show();
			b->show();
			const bool both = second.type == DialogType::Coexistent && staysOpenBeside(first.layout, second.layout);
			const bool atOnce = !both && first.show == DialogInfo::Show::none;
			ASSERT_EQ(the<UIMgr>().getShowingDlgs().size(), atOnce ? 1u : 2u) << first.name << " under " << second.name;
			the<Theatre>().tick(0.2);
			the<Theatre>().tick(0.2);
			ASSERT_EQ(the<UIMgr>().getShowingDlgs().size(), both ? 2u : 1u) << first.name << " under " << second.name;
			ASSERT_TRUE(b->isShow());
			the<UIMgr>().closeAllDlg();
			ASSERT_TRUE(the<UIMgr>().getShowingDlgs().empty());
			the<Theatre>().tick(0.2);
			the<Theatre>().tick(0.2);
			ASSERT_EQ(gone.size(), 2u);
			ASSERT_TRUE(the<Theatre>().stage()->children().empty());
			gone.clear();
		}
}

TEST(DialogTable, SaysWhichDialogsMayBeOpenTogether)
{
	Runtime run;
	const auto stays = [](const char *open, const char *newcomer) {
		return staysOpenBeside(getDialogInfo(open).layout, getDialogInfo(newcomer).layout);
	};
	EXPECT_TRUE(stays("DungeonEntryUI", "DungeonSweepUI"));
	EXPECT_TRUE(stays("DungeonSweepUI", "DungeonEntryUI"));
	EXPECT_TRUE(stays("MailUI", "RechargeUI"));
	EXPECT_FALSE(stays("RechargeUI", "DungeonSweepUI"));
	EXPECT_FALSE(stays("MailUI", "BuyPsUI"));
	EXPECT_FALSE(stays("SacredWeaponUI", "GetSpecialShowUI")); // an exception to the rule for GetSpecialShowUI
	EXPECT_FALSE(stays("BuyPsUI", "BuyPsUI"));
}

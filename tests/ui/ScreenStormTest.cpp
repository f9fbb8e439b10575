/*
 * Stresses the screen system with random actions that are nested inside its own callbacks. Seven
 * test screens, a click handler and two event subscriptions all call doSomethingRandom, which
 * shows or closes screens, delivers replies or closes everything, and so triggers further
 * callbacks. RandomState limits the nesting and finally stops the randomness. After that, no
 * screen and no node may be left.
 */
#include "TestFiles.h"
#include "core/Event.h"
#include "engine/Input.h"
#include "engine/Theatre.h"
#include "ui/Dialog.h"
#include "ui/Screen.h"
#include "ui/ScreenLock.h"
#include "ui/UIMgr.h"
#include <random>

namespace {
constexpr const char *NAMES[] = {"MailUI",	   "BuyPsUI",		 "CharacterUI",	 "DungeonSweepUI",
								 "RechargeUI", "DungeonEntryUI", "OtherPlayerUI"};
constexpr int REPLIES = 3;

struct RandomState {
	std::mt19937 engine;
	int depth = 0; // depth of nested callbacks
	bool hasEnded = false; // if set, nothing random happens any more
	// Gives 0 to end - 1, so end must be positive. Using the engine directly keeps a seed's
	// sequence the same with every standard library.
	int randomBelow(int end) { return static_cast<int>(engine() % end); }
};

// Does something random with the screens. All callbacks of the screens call it, too.
void doSomethingRandom();

template <int N> class TestScreen : public Screen<TestScreen<N>> {
public:
	static constexpr const char *NAME = NAMES[N];

	// Half of the screens open without a request; the others wait for one of the replies 0 to 2.
	std::vector<int> onPullData() override
	{
		auto &random = the<RandomState>();
		if(random.randomBelow(2) == 0)
			return {};
		return {random.randomBelow(REPLIES)};
	}
	void initUI() override
	{
		this->on("onGo", doSomethingRandom);
		use();
	}
	void refresh() override { use(); }
	void finishAnimation() override { use(); }
	void destroy(bool) override { use(); }
	void hideCompletely() override { use(); }

private:
	// Touches a node of the layout first, so that a callback that runs without its layout is
	// noticed, and then acts from within the callback.
	void use()
	{
		this->node("bg").setX(1);
		doSomethingRandom();
	}
};

// Turns a random number into a screen type: the fold tries every index and only the matching one
// acts. Action 0 shows, 1 closes, and 2 closes and shows again at once.
template <int... N> void showOrClose(std::integer_sequence<int, N...>)
{
	const int screen = the<RandomState>().randomBelow(sizeof...(N)), action = the<RandomState>().randomBelow(3);
	const auto act = [&]<int I>(std::integral_constant<int, I>) {
		if(I != screen)
			return;
		if(action != 0)
			TestScreen<I>::closeDlg();
		if(action != 1)
			TestScreen<I>::showDlg();
	};
	(act(std::integral_constant<int, N>()), ...);
}

void doSomethingRandom()
{
	auto &random = the<RandomState>();
	// Showing a screen can call this function again through its callbacks; the limit of 5 ends
	// that recursion.
	if(random.hasEnded || random.depth == 5)
		return;

	random.depth++;
	// Of 32 values, 12 show or close a screen, 4 deliver a reply, 1 closes everything and 15 do
	// nothing.
	const int action = random.randomBelow(32);
	if(action < 12)
		showOrClose(std::make_integer_sequence<int, std::size(NAMES)>());
	else if(action < 16)
		the<Screens>().finishPullCmd(random.randomBelow(REPLIES));
	else if(action == 16)
		the<UIMgr>().closeAllDlg();
	random.depth--;
}
}

TEST(ScreenStorm, RandomActionsInCallbacksLeaveNoScreenBehind)
{
	for(int seed = 1; seed <= 6; seed++) {
		// hasEnded is never set back, so each seed needs a RandomState of its own, which a new
		// Runtime has to bring.
		const Runtime run;
		const TestFiles files;
		for(const char *name : NAMES)
			files.write(std::string(getDialogInfo(name).layout) + ".xml", R"(<layout><node name="bg" w="400" h="300"/>
				<button handler="onGo" x="100" y="100" w="50" h="50"/>
				<button handler="onCloseClick" x="200" y="100" w="50" h="50"/></layout>)");
		the<Theatre>().showStage(std::make_shared<Stage>());
		the<RandomState>().engine.seed(seed);

		const auto showSubscription = the<Event>().Register(DIALOG_SHOW, [](Dialog &) { doSomethingRandom(); });
		const auto hideSubscription =
			the<Event>().Register(DIALOG_HIDE, [](Dialog &, const std::string &) { doSomethingRandom(); });

		for(int step = 0; step < 400; step++) {
			doSomethingRandom();
			// The two positions are those of the onGo and the onCloseClick button in the layout
			// above.
			const Vec2 button{the<RandomState>().randomBelow(2) ? 100.f : 200.f, 100};
			the<Input>().touchBegan(1, button);
			the<Theatre>().tick(0.03);
			the<Input>().touchEnded(1, button);
			the<Theatre>().tick(0.03);
		}

		// Must come first, or the callbacks of the following cleanup would open screens again. The
		// replies then release screens that still wait, and one second of ticks lets closing
		// animations end.
		the<RandomState>().hasEnded = true;
		for(int reply = 0; reply < REPLIES; reply++)
			the<Screens>().finishPullCmd(reply);
		the<UIMgr>().closeAllDlg();
		the<ScreenLock>().unlockScreen();
		for(int i = 0; i < 5; i++)
			the<Theatre>().tick(0.2);

		EXPECT_TRUE(the<Theatre>().stage()->children().empty()) << seed;
		for(const char *name : NAMES)
			EXPECT_FALSE(the<Screens>().findScreen(name)) << name << ", " << seed;
	}
}

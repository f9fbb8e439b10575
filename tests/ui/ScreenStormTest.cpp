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
	bool over = false;
	int randomBelow(int end) { return static_cast<int>(engine() % end); }
};

// Does something random with the screens. All callbacks of the screens call it, too.
void doSomethingRandom();

template <int N> class TestScreen : public Screen<TestScreen<N>> {
public:
	static constexpr const char *NAME = NAMES[N];

	std::vector<int> onPullData() override
	{
		return the<RandomState>().randomBelow(2) ? std::vector{the<RandomState>().randomBelow(REPLIES)}
												 : std::vector<int>();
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
	void use()
	{
		this->node("bg").setX(1);
		doSomethingRandom();
	}
};

template <int... N> void showOrClose(std::integer_sequence<int, N...>)
{
	const int which = the<RandomState>().randomBelow(sizeof...(N)), what = the<RandomState>().randomBelow(3);
	const auto act = [&]<int I>(std::integral_constant<int, I>) {
		if(what != 0)
			TestScreen<I>::closeDlg();
		if(what != 1)
			TestScreen<I>::showDlg();
	};
	((which == N ? act(std::integral_constant<int, N>()) : void()), ...);
}

void doSomethingRandom()
{
	auto &chance = the<RandomState>();
	if(chance.over || chance.depth == 5)
		return;
	chance.depth++;
	const int what = chance.randomBelow(32);
	if(what < 12)
		showOrClose(std::make_integer_sequence<int, std::size(NAMES)>());
	else if(what < 16)
		the<Screens>().finishPullCmd(chance.randomBelow(REPLIES));
	else if(what == 16)
		the<UIMgr>().closeAllDlg();
	chance.depth--;
}
}

TEST(ScreenStorm, RandomActionsInCallbacksLeaveNoScreenBehind)
{
	for(int seed = 1; seed <= 6; seed++) {
		const Runtime run;
		const TestFiles files;
		for(const char *name : NAMES)
			files.write(std::string(getDialogInfo(name).layout) + ".xml", R"(<layout><node name="bg" w="400" h="300"/>
				<button handler="onGo" x="100" y="100" w="50" h="50"/>
				<button handler="onCloseClick" x="200" y="100" w="50" h="50"/></layout>)");
		the<Theatre>().showStage(std::make_shared<Stage>());
		the<RandomState>().engine.seed(seed);
		const auto shown = the<Event>().Register(DIALOG_SHOW, [](Dialog &) { doSomethingRandom(); });
		const auto hidden =
			the<Event>().Register(DIALOG_HIDE, [](Dialog &, const std::string &) { doSomethingRandom(); });
		for(int step = 0; step < 400; step++) {
			doSomethingRandom();
			const Vec2 button{the<RandomState>().randomBelow(2) ? 100.f : 200.f, 100};
			the<Input>().touchBegan(1, button);
			the<Theatre>().tick(0.03);
			the<Input>().touchEnded(1, button);
			the<Theatre>().tick(0.03);
		}
		the<RandomState>().over = true;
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

#include "engine/Action.h"
#include "engine/Armature.h"
#include "engine/Controls.h"
#include "engine/EditBox.h"
#include "engine/EngineTest.h"
#include "engine/Particles.h"
#include "engine/ScrollView.h"
#include "engine/Timers.h"

namespace {
using Callback = std::function<void()>;

// Each entry prepares a stage on which something calls `go` within half a second, while the test taps, drags and types.
const std::pair<const char *, std::function<void(Node &stage, Callback go)>> CALLS[] = {
	{"frame call", [](Node &stage, Callback go) { stage.addNew<Node>().everyFrame([=](double) { go(); }); }},
	{"action", [](Node &stage, Callback go) { stage.addNew<Node>().run(parallel(call(go), wait(9))); }},
	{"timer", [](Node &, Callback go) { the<Timers>().after(0.1, go); }},
	{"entered", [](Node &stage, Callback go) { stage.addNew<Node>().onEntered = go; }},
	{"left",
	 [](Node &stage, Callback go) {
		 auto &node = stage.addNew<Node>();
		 node.onLeft = go;
		 node.run(removeSelf());
	 }},
	{"movement",
	 [](Node &stage, Callback go) {
		 auto &figure = stage.addNew<Armature>("none");
		 figure.onComplete = [=](const std::string &) { go(); };
		 figure.play("hit");
	 }},
	{"particles", [](Node &stage, Callback go) { stage.addNew<Particles>(ParticleStyle{.duration = 0}).onEnd = go; }},
	{"touch",
	 [](Node &stage, Callback go) { stage.addTouchListener({.began = [=](const Touch &) { return go(), true; }}); }},
	{"end of a touch",
	 [](Node &stage, Callback go) {
		 stage.addTouchListener({.began = [](const Touch &) { return true; },
								 .ended = [=](const Touch &touch) { touch.cancelled ? void() : go(); }});
	 }},
	{"button",
	 [](Node &stage, Callback go) {
		 auto &button = stage.addNew<PushButton>();
		 button.setSize({50, 50});
		 button.onTap = [=](int, MenuItem &) { go(); };
	 }},
	{"slider", [](Node &stage, Callback go) { stage.addNew<Slider>().onChange = [=](float) { go(); }; }},
	{"scroll view",
	 [](Node &stage, Callback go) {
		 stage.addNew<ScrollView>(Size{50, 50}).onScroll = go;
	 }},
	{"edit box", [](Node &stage, Callback go) {
		 stage.addNew<EditBox>().onEvent = [=](EditBox::Event what) {
			 what == EditBox::Event::changed ? go() : void();
		 };
	 }}};

// Adds nodes that count frames. The count shows whether any of them still runs after its removal.
void addFrameCounters(Node &stage, int &frameCount)
{
	for(int i = 0; i < 2; i++) {
		auto &node = stage.addNew<Node>();
		node.addNew<Particles>(ParticleStyle{});
		node.addNew<Node>().everyFrame([&](double) { frameCount++; });
	}
}

struct RemovalTest : EngineTest {
	// Shows the stage, then taps, drags and types on it.
	void touchAndType(const std::shared_ptr<Stage> &scene)
	{
		the<Theatre>().showStage(scene);
		tick();
		tap({0, 0});
		the<Input>().typeText("a");
		touchDown({0, 0});
		for(float y : {-20.f, -40.f})
			the<Input>().touchMoved(1, {0, y});
		touchUp({0, -40});
		tick(0.1, 6);
	}
	int calls = 0, frameCount = 0;
};
}

TEST_F(RemovalTest, EveryCallbackCanReplaceTheStage)
{
	for(auto &[name, prepare] : CALLS) {
		const auto scene = std::make_shared<Stage>(), next = std::make_shared<Stage>();
		calls = 0;
		addFrameCounters(*scene, frameCount);
		prepare(*scene, [&] {
			calls++;
			the<Theatre>().showStage(next);
			frameCount = 0;
		});
		addFrameCounters(*scene, frameCount);
		touchAndType(scene);
		EXPECT_EQ(calls, 1) << name;
		EXPECT_EQ(frameCount, 0) << name; // the nodes that were added after the callback's node have stopped, too
		EXPECT_EQ(the<Theatre>().stage(), next.get()) << name;
	}
}

TEST_F(RemovalTest, EveryCallbackCanEmptyAndRefillTheStage)
{
	for(auto &[name, prepare] : CALLS) {
		const auto scene = std::make_shared<Stage>();
		calls = 0;
		addFrameCounters(*scene, frameCount);
		prepare(*scene, [&, stage = scene.get()] {
			if(calls++)
				return;
			stage->removeChildren();
			frameCount = 0;
			addFrameCounters(*stage, frameCount);
		});
		addFrameCounters(*scene, frameCount);
		touchAndType(scene);
		EXPECT_GT(frameCount, 0) << name;
		frameCount = 0;
		the<Theatre>().showStage(std::make_shared<Stage>());
		tick();
		EXPECT_EQ(frameCount, 0) << name;
	}
}

// Callbacks that run while a scene ends must not start anything on it.
TEST_F(RemovalTest, NothingStartsOnASceneThatIsEnding)
{
	auto &box = stage().addNew<EditBox>();
	Node *old = &stage();
	box.onEvent = [&, old](EditBox::Event what) {
		if(what == EditBox::Event::ended)
			addFrameCounters(*old, frameCount);
	};
	box.focus();
	the<Theatre>().showStage(std::make_shared<Stage>());
	tick(0.1, 3);
	EXPECT_EQ(frameCount, 0);
	auto &last = stage().addNew<Node>();
	const auto wanted = std::make_shared<Stage>(), other = std::make_shared<Stage>();
	addFrameCounters(*other, frameCount);
	last.onLeft = [&] { the<Theatre>().showStage(other); };
	the<Theatre>().showStage(wanted);
	tick(0.1, 3);
	EXPECT_EQ(the<Theatre>().stage(), wanted.get());
	EXPECT_EQ(frameCount, 0);
}

// For example, a screen that is removed while it waits for an answer removes the screen lock in its destructor.
TEST_F(EngineTest, RemovingANodeCanRemoveAnother)
{
	auto &lock = stage().addNew<Node>();
	lock.run(wait(9));
	auto &screen = stage().addNew<Node>();
	screen.onLeft = [hold = std::shared_ptr<void>(nullptr, [&](auto) { lock.remove(); })] {};
	screen.remove();
	tick(0.1, 2);
	EXPECT_TRUE(stage().children().empty());
}

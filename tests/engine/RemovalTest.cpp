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

// Something that runs a callback. `prepare` adds it to a stage on which the test then taps, drags and types, and the
// callback runs within half a second.
struct Trigger {
	const char *name;
	void (*prepare)(Node &stage, Callback callback);
};
const Trigger TRIGGERS[] = {
	{"frame call",
	 [](Node &stage, Callback callback) { stage.addNew<Node>().everyFrame([=](double) { callback(); }); }},
	{"action", [](Node &stage, Callback callback) { stage.addNew<Node>().run(parallel(call(callback), wait(9))); }},
	{"timer", [](Node &, Callback callback) { the<Timers>().after(0.1, callback); }},
	{"entered", [](Node &stage, Callback callback) { stage.addNew<Node>().onEntered = callback; }},
	{"left",
	 [](Node &stage, Callback callback) {
		 auto &node = stage.addNew<Node>();
		 node.onLeft = callback;
		 node.run(removeSelf());
	 }},
	{"movement",
	 [](Node &stage, Callback callback) {
		 auto &figure = stage.addNew<Armature>("none");
		 figure.onComplete = [=](const std::string &) { callback(); };
		 figure.play("hit");
	 }},
	{"particles",
	 [](Node &stage, Callback callback) { stage.addNew<Particles>(ParticleStyle{.duration = 0}).onEnd = callback; }},
	{"touch",
	 [](Node &stage, Callback callback) {
		 stage.addTouchListener({.began = [=](const Touch &) {
			 callback();
			 return true;
		 }});
	 }},
	{"end of a touch",
	 [](Node &stage, Callback callback) {
		 stage.addTouchListener({.began = [](const Touch &) { return true; },
								 .ended =
									 [=](const Touch &touch) {
										 if(!touch.cancelled)
											 callback();
									 }});
	 }},
	{"button",
	 [](Node &stage, Callback callback) {
		 auto &button = stage.addNew<PushButton>();
		 button.setSize({50, 50});
		 button.onTap = [=](int, MenuItem &) { callback(); };
	 }},
	{"slider", [](Node &stage, Callback callback) { stage.addNew<Slider>().onChange = [=](float) { callback(); }; }},
	{"scroll view",
	 [](Node &stage, Callback callback) {
		 stage.addNew<ScrollView>(Size{50, 50}).onScroll = callback;
	 }},
	{"edit box", [](Node &stage, Callback callback) {
		 stage.addNew<EditBox>().onEvent = [=](EditBox::Event event) {
			 if(event == EditBox::Event::changed)
				 callback();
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
	void touchAndType(const std::shared_ptr<Stage> &newStage)
	{
		the<Theatre>().showStage(newStage);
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
	for(const Trigger &trigger : TRIGGERS) {
		const auto firstStage = std::make_shared<Stage>(), nextStage = std::make_shared<Stage>();
		calls = 0;
		addFrameCounters(*firstStage, frameCount);
		trigger.prepare(*firstStage, [&] {
			calls++;
			the<Theatre>().showStage(nextStage);
			frameCount = 0;
		});
		addFrameCounters(*firstStage, frameCount);

		touchAndType(firstStage);
		EXPECT_EQ(calls, 1) << trigger.name;
		EXPECT_EQ(frameCount, 0) << trigger.name; // the nodes added after the callback's node have stopped, too
		EXPECT_EQ(the<Theatre>().stage(), nextStage.get()) << trigger.name;
	}
}

TEST_F(RemovalTest, EveryCallbackCanEmptyAndRefillTheStage)
{
	for(const Trigger &trigger : TRIGGERS) {
		const auto refilledStage = std::make_shared<Stage>();
		calls = 0;
		addFrameCounters(*refilledStage, frameCount);
		trigger.prepare(*refilledStage, [&, stage = refilledStage.get()] {
			calls++;
			if(calls > 1)
				return;
			stage->removeChildren();
			frameCount = 0;
			addFrameCounters(*stage, frameCount);
		});
		addFrameCounters(*refilledStage, frameCount);

		touchAndType(refilledStage);
		EXPECT_GT(frameCount, 0) << trigger.name;

		frameCount = 0;
		the<Theatre>().showStage(std::make_shared<Stage>());
		tick();
		EXPECT_EQ(frameCount, 0) << trigger.name;
	}
}

// Callbacks that run while a scene ends must not start anything on it.
TEST_F(RemovalTest, NothingStartsOnASceneThatIsEnding)
{
	auto &box = stage().addNew<EditBox>();
	Node *endingStage = &stage();
	box.onEvent = [&, endingStage](EditBox::Event event) {
		if(event == EditBox::Event::ended)
			addFrameCounters(*endingStage, frameCount);
	};
	box.focus();
	the<Theatre>().showStage(std::make_shared<Stage>());
	tick(0.1, 3);
	EXPECT_EQ(frameCount, 0);

	const auto nextStage = std::make_shared<Stage>(), ignoredStage = std::make_shared<Stage>();
	addFrameCounters(*ignoredStage, frameCount);
	stage().addNew<Node>().onLeft = [&] { the<Theatre>().showStage(ignoredStage); };
	the<Theatre>().showStage(nextStage);
	tick(0.1, 3);
	EXPECT_EQ(the<Theatre>().stage(), nextStage.get());
	EXPECT_EQ(frameCount, 0);
}

// For example, a screen that is removed while it waits for an answer removes the screen lock in its destructor.
TEST_F(EngineTest, RemovingANodeCanRemoveAnother)
{
	auto &lock = stage().addNew<Node>();
	lock.run(wait(9));
	auto &screen = stage().addNew<Node>();
	// The lock is removed when the callback is destroyed.
	std::shared_ptr<void> removeLockAtEnd(nullptr, [&](auto) { lock.remove(); });
	screen.onLeft = [hold = std::move(removeLockAtEnd)] {};
	screen.remove();
	tick(0.1, 2);
	EXPECT_TRUE(stage().children().empty());
}

/*
 * Checks how nodes behave over time: actions, easing, timers, frame callbacks, touches, changes of
 * the stage and the cleanup when a runtime ends. Time moves in the steps that a test passes to
 * tick, 0.1 seconds by default, so results can be compared with exact numbers. Many tests let
 * callbacks append letters to a string, which then shows the order of the calls. Within a tick,
 * calls queued by callInNextTick come before actions, and frame callbacks before timers.
 */
#include "engine/Action.h"
#include "engine/EngineTest.h"
#include "engine/Errors.h"
#include "engine/Timers.h"

// 0.2 + 0.1 seconds take three ticks of 0.1. The call itself takes no time, and rounding must not
// push it into a fourth tick.
TEST_F(EngineTest, SequenceEndsAfterTheExactNumberOfTicks)
{
	int reported = 0;
	Node &dialog = stage().addNew<Node>();
	dialog.run(sequence(ease(Ease::backOut, scaleTo(0.2, 1)), wait(0.1), call([&] { reported++; })));
	tick(0.1, 2);
	EXPECT_EQ(reported, 0);
	tick();
	EXPECT_EQ(reported, 1);
}

TEST_F(EngineTest, MoveActionStartsAtTheNodesCurrentPosition)
{
	Node &node = stage().addNew<Node>();
	node.run(sequence(moveBy(0.25, {100, 0}), moveTo(0.25, {0, 0})));
	node.setPosition(50, 0); // before the first tick
	tick(0.375);
	EXPECT_NEAR(node.position().x, 75, 1e-3);
	tick(0.125);
	EXPECT_EQ(node.position(), (Vec2{0, 0}));
	EXPECT_FALSE(node.hasActions());
}

TEST_F(EngineTest, MoveActionsFollowCurvesJumpsAndEasing)
{
	// Halfway on a cubic curve is (start + 3 * first + 3 * second + end) / 8, here x = (10 + 30 +
	// 270 + 90) / 8 = 50. A single jump is then 40 above the straight line, while two jumps touch
	// it. Easing in with rate 3 has covered 0.5 * 0.5 * 0.5 * 80 = 10.
	struct {
		const char *name;
		TimedActionPtr action; // takes one second and starts at (10, 0)
		Vec2 halfway, end;
	} cases[] = {{"curve to", curveTo(1, {10, 80}, {90, 80}, {90, 0}), {50, 60}, {90, 0}},
				 {"curve by", curveBy(1, {0, 80}, {80, 80}, {80, 0}), {50, 60}, {90, 0}},
				 {"jump once", jumpTo(1, {30, 8}, 40, 1), {20, 44}, {30, 8}},
				 {"jump twice", jumpTo(1, {30, 8}, 40, 2), {20, 4}, {30, 8}},
				 {"eased", ease(Ease::in, moveBy(1, {80, 0}), 3), {20, 0}, {90, 0}}};
	for(auto &expected : cases) {
		Node &node = stage().addNew<Node>();
		node.setPosition(10, 0);
		node.run(std::move(expected.action));
		tick(0.5);
		EXPECT_LT(node.position().distance(expected.halfway), 1e-3f) << expected.name;
		tick(0.5);
		EXPECT_EQ(node.position(), expected.end) << expected.name;
	}

	Node &node = stage().addNew<Node>();
	node.setRotation(350);
	// The short way from 350 to 10 leads up through 360. The shake may move each axis by 5, which
	// is about 7.07 diagonally, and has to put the node back at its end.
	node.run(rotateTo(1, 10));
	node.run(shake(1, 5));

	tick(0.5);
	EXPECT_FLOAT_EQ(node.rotation(), 360);
	EXPECT_GT(node.position().length(), 0.1f);
	EXPECT_LT(node.position().length(), 7.1f);

	tick(0.5);
	EXPECT_EQ(node.position(), Vec2{});
}

TEST_F(EngineTest, TransformsOfANodeApplyToItsChildren)
{
	// Rotation is clockwise, so a child to the right of a node turned by 90 degrees appears below
	// it. An anchor of (0.5, 1) in a size of 4 x 6 shifts children by (-2, -6): (10, 0) becomes
	// (8, -6).
	const struct {
		const char *name;
		void (*transform)(Node &);
		Vec2 right, up; // where children at (10, 0) and (0, 10) appear, relative to the node
	} cases[] = {{"turn", [](Node &node) { node.setRotation(90); }, {0, -10}, {10, 0}},
				 {"mirror", [](Node &node) { node.setScale(-2, 1); }, {-20, 0}, {0, 10}},
				 {"slope", [](Node &node) { node.setSkewY(45); }, {7.0711f, -7.0711f}, {0, 10}},
				 {"anchor",
				  [](Node &node) {
					  node.setSize({4, 6});
					  node.setAnchor({0.5f, 1});
				  },
				  {8, -6},
				  {-2, 4}}};
	constexpr Vec2 POSITION{100, 50};
	for(auto &expected : cases) {
		Node &node = stage().addNew<Node>(), &child = node.addNew<Node>();
		node.setPosition(POSITION);
		expected.transform(node);

		child.setPosition(10, 0);
		EXPECT_LT(child.localToWorld({}).distance(POSITION + expected.right), 1e-3f) << expected.name;
		child.setPosition(0, 10);
		EXPECT_LT(child.localToWorld({}).distance(POSITION + expected.up), 1e-3f) << expected.name;
	}
}

TEST_F(EngineTest, EasingsReturnTheirExpectedValues)
{
	const struct {
		Ease ease;
		float rate, atQuarter, atHalf;
	} cases[] = {{Ease::in, 3, 0.015625f, 0.125f},
				 {Ease::out, 2, 0.5f, 0.70711f},
				 {Ease::inOut, 3, 0.0625f, 0.5f},
				 {Ease::sineInOut, 1, 0.14645f, 0.5f},
				 {Ease::backIn, 1, -0.06414f, -0.08770f},
				 {Ease::backOut, 1, 0.81741f, 1.08770f},
				 {Ease::exponentialIn, 1, 0.00552f, 0.03125f},
				 {Ease::bounceOut, 1, 0.47266f, 0.76563f},
				 {Ease::elasticOut, 1, 1.15309f, 0.98438f}};
	for(auto &expected : cases) {
		EXPECT_NEAR(easedProgress(expected.ease, 0.25f, expected.rate), expected.atQuarter, 1e-4) << int(expected.ease);
		EXPECT_NEAR(easedProgress(expected.ease, 0.5f, expected.rate), expected.atHalf, 1e-4) << int(expected.ease);
		// Compared without tolerance, since an eased move has to stop exactly on its target even
		// if its curve overshoots on the way.
		EXPECT_EQ(easedProgress(expected.ease, 1, expected.rate), 1) << int(expected.ease);
	}
}

// Windows with a height in the range keep their size, others are scaled as a whole: 480 x 320 by
// 2, 2048 x 1536 by 0.5. An empty window has no ratio and gets the width 0.
TEST(DesignSize, KeepsTheAspectRatioWithAHeightFrom640To768)
{
	const struct {
		Size window, design;
	} cases[] = {{{1136, 640}, {1136, 640}},
				 {{2048, 1536}, {1024, 768}},
				 {{480, 320}, {960, 640}},
				 {{1400, 700}, {1400, 700}},
				 {{0, 0}, {0, 640}}};
	for(auto &expected : cases)
		EXPECT_EQ(visibleSizeFor(expected.window), expected.design) << expected.window.width;
}

// 2.5 seconds would be enough for two rounds, but one tick finishes just one. The 1.5 seconds left
// over aren't lost, so 0.1 more completes the second round.
TEST_F(EngineTest, RepeatedActionRunsAtMostOncePerTick)
{
	int seconds = 3;
	stage().run(repeat(3, sequence(wait(1), call([&] { seconds--; }))));
	tick(2.5);
	EXPECT_EQ(seconds, 2);
	tick(0.1);
	EXPECT_EQ(seconds, 1);
}

TEST_F(EngineTest, DelayedCallsRunInTheOrderOfTheirTimes)
{
	std::string order;
	the<Timers>().after(0.5, [&] { order += 'a'; });
	the<Timers>().after(0.1, [&] { order += 'b'; });
	the<Timers>().after(0, [&] { order += 'c'; });
	tick(0.1, 6);
	EXPECT_EQ(order, "bca");
}

TEST_F(EngineTest, TimerFiresAtMostOncePerTick)
{
	std::vector<double> intervals;
	const Timer timer = the<Timers>().every(0.1, [&](double dt) { intervals.push_back(dt); });
	for(const double dt : {0.35, 0.05, 0.05})
		tick(dt);
	// Each interval is the time since the last call. After the long tick the timer neither catches
	// up on missed calls nor carries over the extra 0.05, so it takes both short ticks to reach
	// 0.1 again.
	EXPECT_EQ(intervals, (std::vector<double>{0.35, 0.1}));
}

TEST_F(EngineTest, FrameCallbacksRunInOrderOfPriority)
{
	std::string calls; // the node with the lower priority number is called first
	Node &secondNode = stage().addNew<Node>(), &firstNode = stage().addNew<Node>();
	secondNode.everyFrame([&](double) { calls += '2'; }, 1);
	firstNode.everyFrame(
		[&](double) {
			// Empty just in the very first call, as this node goes before the other. A move
			// started in a frame callback begins with the next tick, which brings x to 10 * 0.1 =
			// 1.
			if(calls.empty())
				firstNode.run(moveBy(1, {10, 0}));
			calls += '1';
		},
		-1);
	tick();
	EXPECT_EQ(firstNode.position().x, 0);
	tick();
	EXPECT_FLOAT_EQ(firstNode.position().x, 1);
	EXPECT_EQ(calls, "1212");
}

TEST_F(EngineTest, AccelerationIsReportedOnlyWhileItIsEnabled)
{
	float reportedSum = 0;
	auto &input = the<Input>();
	const auto subscription = input.onAcceleration.connect([&](float x, float, float z) { reportedSum += x + z; });
	for(const bool isEnabled : {false, true, false}) {
		input.accelerometer = isEnabled;
		input.shakeDevice(2, 0, 1);
		tick();
	}
	EXPECT_EQ(reportedSum, 3);
}

TEST_F(EngineTest, SlowMotionSlowsEngineTime)
{
	double passedSeconds = 0;
	stage().everyFrame([&](double dt) { passedSeconds += dt; });
	auto slowMotion = the<Theatre>().scaleTime(0.15);
	tick(0.1, 30);
	EXPECT_NEAR(the<Theatre>().engineTime(), 0.45, 1e-9);
	EXPECT_NEAR(passedSeconds, 0.45, 1e-9);
	slowMotion.reset();
	EXPECT_EQ(the<Theatre>().timeScale(), 1);
}

TEST_F(EngineTest, CallbacksCanRemoveThemselvesAndEachOther)
{
	std::string calls;
	Timer first, second, third;
	first = the<Timers>().every(0.1, [&](double) {
		calls += '1';
		first.stop();
		second.stop();
	});
	second = the<Timers>().every(0.1, [&](double) { calls += '2'; });
	third = the<Timers>().every(0.1, [&](double) { calls += '3'; });

	Node &a = stage().addNew<Node>(), &b = stage().addNew<Node>(), &c = stage().addNew<Node>();
	a.everyFrame([&](double) {
		calls += 'a';
		a.remove();
		b.remove();
	});
	b.everyFrame([&](double) { calls += 'b'; });
	c.everyFrame([&](double) { calls += 'c'; });

	tick(0.1, 2);
	// The first tick gives ac13, the second c3. What was stopped or removed earlier in a tick
	// isn't called any more, while the callbacks behind it still get their turn.
	EXPECT_EQ(calls, "ac13c3");
}

TEST_F(EngineTest, ErrorInACallbackDoesNotStopOtherCallbacks)
{
	std::vector<std::string> errors;
	the<Errors>().onError = [&](const std::string &message) { errors.push_back(message); };
	int calls = 0;

	// An error ends its own callback and no other, so the counting call behind each throwing one
	// still runs.
	stage().run(call([] { throw std::runtime_error("broken"); }));
	stage().run(call([&] { calls++; }));
	the<Theatre>().callInNextTick([] { throw std::runtime_error("late"); });
	the<Theatre>().callInNextTick([&] { calls++; });

	tick();
	EXPECT_EQ(calls, 2);
	EXPECT_EQ(errors, (std::vector<std::string>{"late", "broken"}));
}

TEST_F(EngineTest, ActionsContinueUnderANewParentButEndOnRemoval)
{
	int calls = 0;
	Node &oldParent = stage().addNew<Node>(), &newParent = stage().addNew<Node>(), &node = oldParent.addNew<Node>();
	node.run(forever(sequence(wait(0.1), call([&] { calls++; }))));
	tick();
	node.moveInto(newParent);
	tick();
	EXPECT_EQ(calls, 2);

	newParent.remove();
	tick();
	EXPECT_EQ(calls, 2);
}

TEST_F(EngineTest, StoppingOrRemovingANodeEndsItsRemainingActions)
{
	const struct {
		const char *name;
		void (*end)(Node &);
	} cases[] = {{"stop", [](Node &node) { node.stopActions(); }}, {"remove", [](Node &node) { node.remove(); }}};
	for(auto &testCase : cases) {
		std::string calls;
		Node &node = stage().addNew<Node>();
		const auto recordCall = [&](char letter) { return call([&calls, letter] { calls += letter; }); };
		const auto endActions = [&] { return call([&] { testCase.end(node); }); };
		// The end comes from inside a running action, nested in a repeat. Neither the rest of this
		// sequence nor the parallel action beside it may go on, which leaves a alone.
		node.run(sequence(recordCall('a'), repeat(2, sequence(endActions(), recordCall('b'))), recordCall('c')));
		node.run(parallel(endActions(), recordCall('d')));
		tick(0.1, 3);
		EXPECT_EQ(calls, "a") << testCase.name;
	}
}

TEST_F(EngineTest, RemovedNodeReceivesTouchesAgainWhenAddedBack)
{
	int touches = 0, frames = 0;
	const auto node = std::make_shared<Node>();
	stage().add(node);
	node->addTouchListener({.began = [&](const Touch &) {
		touches++;
		return true;
	}});
	node->everyFrame([&](double) { frames++; });

	node->remove();
	tap({});
	stage().add(node);
	tap({});
	EXPECT_EQ(touches, 1);
	EXPECT_EQ(frames, 0); // the node's frame calls ended with its removal
}

namespace {
// Writes down what it is notified of: e(nters the stage), s(tage ready), l(eaves the stage), c(leaned up after
// removal).
struct RecordingNode : Node {
	explicit RecordingNode(std::string &events) : events(events) {}
	void onEnterStage() override { events += 'e'; }
	void onStageReady() override { events += 's'; }
	void onLeaveStage() override { events += 'l'; }
	void onRemoved() override { events += 'c'; }
	// Belongs to the test and has to outlive the node, which still writes to it when it leaves the
	// stage.
	std::string &events;
};
}

TEST_F(EngineTest, NodesAreNotifiedWhenTheyEnterAndLeaveTheStage)
{
	std::string firstEvents, movedEvents, removedEvents;
	const auto nextStage = std::make_shared<Stage>();
	nextStage->addNew<RecordingNode>(firstEvents);
	the<Theatre>().fadeTo(nextStage, 0.4);
	auto &movedNode = nextStage->addNew<RecordingNode>(movedEvents);
	tick(0.1, 3);
	// Both nodes have entered, whether added before or after the fade began, but the stage is
	// ready only once the 0.4 seconds are over.
	EXPECT_EQ(firstEvents + movedEvents, "ee");
	tick();
	EXPECT_EQ(firstEvents + movedEvents, "eses");

	nextStage->addNew<Node>().addNew<RecordingNode>(removedEvents).parent()->remove();
	// Moving to another parent on the same stage sends no events, so the string stays es until the
	// stage is replaced.
	movedNode.moveInto(nextStage->addNew<Node>());
	EXPECT_EQ(removedEvents, "eslc");

	the<Theatre>().showStage(std::make_shared<Stage>());
	EXPECT_EQ(movedEvents, "eslc");
}

TEST_F(EngineTest, FadingToAnotherStageCancelsTouches)
{
	std::string events; // 'e' and 'x' for ended and cancelled touches, 'f' after the stage starts to fade
	const auto fadeOnEnd = [&](const Touch &touch) {
		events += touch.cancelled ? 'x' : 'e';
		the<Theatre>().fadeTo(std::make_shared<Stage>(), 0.4);
		the<Theatre>().fadeTo(std::make_shared<Stage>(), 0.4); // the first stage lives on until the end of the tick
		events += 'f';
	};

	// Finger 1 gets past the front node, which claims just finger 2. Lifting it starts the fade,
	// and that cancels finger 2 before fadeTo returns, hence the x between e and f. The second
	// fadeTo finds no touch left to cancel.
	stage().addNew<Node>().addTouchListener({.began = [](const Touch &) { return true; }, .ended = fadeOnEnd});
	stage().addNew<Node>().addTouchListener(
		{.began = [](const Touch &touch) { return touch.finger == 2; },
		 .ended = [&](const Touch &touch) { events += touch.cancelled ? 'x' : 'e'; }});

	touchDown({5, 5}, 1);
	touchDown({5, 5}, 2);
	touchUp({5, 5}, 1);
	tick();
	EXPECT_EQ(events, "exf");

	int touches = 0;
	stage().addTouchListener({.began = [&](const Touch &) {
		touches++;
		return true;
	}});
	tap({});
	EXPECT_EQ(touches, 0);
	tick(0.4);
	tap({});
	EXPECT_EQ(touches, 1);
}

TEST_F(EngineTest, TouchGoesFromFrontToBackUntilItIsSwallowed)
{
	std::string events;
	const auto addListener = [&](Node &node, char name, bool claims, bool swallows) {
		const auto addLetter = [&events, name](const Touch &) { events += name; };
		node.addTouchListener({.began =
								   [&events, name, claims](const Touch &) {
									   events += name;
									   return claims;
								   },
							   .moved = addLetter,
							   .ended = addLetter,
							   .swallows = swallows});
	};

	Node &back = stage().addNew<Node>(), &panel = stage().addNew<Node>(), &button = panel.addNew<Node>();
	Node &shade = panel.addNew<Node>();
	// Puts the shade behind its own parent, so the touch meets button, panel and shade, and would
	// reach the back node last.
	shade.setDepth(-1);
	addListener(back, 'k', true, true);
	addListener(panel, 'p', true, false); // claims the touch, but doesn't swallow it
	addListener(button, 'b', false, true);
	addListener(shade, 's', true, true);

	the<Input>().touchBegan(1, {10, 10});
	tick();
	EXPECT_EQ(events, "bps");
	events.clear();

	the<Input>().touchMoved(1, {20, 10});
	the<Input>().touchEnded(1, {20, 10});
	the<Input>().touchEnded(1, {20, 10});
	tick();
	// The button claimed nothing and hears no more. Panel and shade get one move and one end, as
	// the repeated end is ignored.
	EXPECT_EQ(events, "psps");
}

TEST_F(EngineTest, RestingFingerReportsNoMoveWhileAnotherMoves)
{
	float movedDistance = 0; // of all fingers
	stage().addTouchListener({.allFingers = [&](const std::vector<Touch> &touches, bool) {
		for(const Touch &touch : touches)
			movedDistance += touch.movement().x;
	}});

	for(int finger : {1, 2})
		touchDown({0, 0}, finger);
	// Two fingers move three times by 10, which makes 60. A finger that rests must report 0, or
	// its last step would be added again.
	for(int step = 1; step <= 3; step++)
		for(int finger : {1, 2})
			the<Input>().touchMoved(finger, {10.f * step, 0});
	touchUp({30, 0}, 1);
	tick();
	EXPECT_EQ(movedDistance, 60);
}

TEST_F(EngineTest, TouchListenerFollowsOnlyOneFinger)
{
	int begun = 0, ended = 0;
	Node &below = stage().addNew<Node>(), &top = stage().addNew<Node>();
	below.addTouchListener({.began =
								[&](const Touch &) {
									begun++;
									return true;
								},
							.ended = [&](const Touch &) { ended++; }});
	top.addTouchListener({.began =
							  [&](const Touch &) {
								  top.remove();
								  return true;
							  },
						  .ended = [&](const Touch &) { ended++; }});

	the<Input>().touchBegan(1, {}); // taken by the top node, which removes itself
	the<Input>().touchBegan(2, {});
	the<Input>().touchBegan(3, {}); // ignored, as the lower node already follows a finger
	for(int finger : {1, 2, 3})
		the<Input>().touchEnded(finger, {});
	tick();
	EXPECT_EQ(begun, 1);
	// The node that removed itself gets no end for the touch it claimed, otherwise this would be
	// 2.
	EXPECT_EQ(ended, 1);
}

TEST_F(EngineTest, RuntimeFreesEverythingAtItsEnd)
{
	std::weak_ptr<Node> weakNode;
	std::weak_ptr<int> weakCapture;
	{
		// Becomes the current runtime until the end of the block, then the fixture's one takes
		// over again.
		Runtime inner;
		the<Theatre>().showStage(std::make_shared<Stage>());
		auto capture = std::make_shared<int>(1);
		weakCapture = capture;
		weakNode = the<Theatre>().stage()->addNew<Node>().weak_from_this();
		the<Timers>().after(9, [capture] {});
		the<Theatre>().tick(0.1);
	}
	EXPECT_TRUE(weakNode.expired());
	EXPECT_TRUE(weakCapture.expired());
	EXPECT_EQ(Runtime::current(), &run);
}

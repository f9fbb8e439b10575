/*
 * Tests animated figures: when they report events, how they pose and blend, and what happens to
 * nodes attached to their bones. The fixture writes small figure files, and addFigure() loads one,
 * puts it on the stage and records its callbacks in a shared string, with completed movements in
 * parentheses. Tests then play a movement, advance time with tick() and compare the string, the
 * bone positions or what is drawn. A figure's file has to be loaded before the figure is created.
 */
#include "engine/Armature.h"
#include "engine/EngineTest.h"
#include "engine/Painter.h"
#include "engine/Shapes.h"

namespace {
struct ArmatureTest : EngineTest {
	ArmatureTest()
	{
		// The hand hangs on the hip, so it rests at (10 + 5, 20). In "hit" it moves 30 to the
		// right and fades out. The events of "hit" are listed in reverse order to show that time
		// decides, not the file.
		files.write("hero.ExportJson", R"({
			"bones": [{"name": "hip", "x": 10, "y": 20}, {"name": "hand", "parent": "hip", "x": 5}],
			"movements": [
				{"name": "stand", "length": 0.6, "loop": true,
				 "events": [{"name": "a", "t": 0}, {"name": "b", "t": 0.3}, {"name": "c", "t": 0.6}]},
				{"name": "hit", "length": 0.3, "bones": {"hand": [{"t": 0}, {"t": 0.3, "x": 30, "a": 0}]},
				 "events": [{"name": "z", "t": 0.3}, {"name": "y", "t": 0}]},
				{"name": "slow", "length": 1, "blend": 0.4, "bones": {"hand": [{"t": 0, "x": 10}]}}]})");
		files.write("broken.ExportJson", R"({"bones": [7]})");
		// This figure contains itself, so building it must not recurse without end.
		files.write("ring.ExportJson", R"({"bones": [{"name": "x", "displays": [{"armature": "ring"}]}]})");
	}
	Armature &addFigure(const std::string &name = "hero")
	{
		the<Armatures>().load(name);
		auto &figure = stage().addNew<Armature>(name);
		figure.onComplete = [&](const std::string &movement) { events += "(" + movement + ")"; };
		figure.onFrameEvent = [&](const std::string &event) { events += event; };
		return figure;
	}
	// Empties the record, so each check sees only what happened since the previous one.
	std::string takeEvents() { return std::exchange(events, {}); }

	TestFiles files;
	std::string events;
};
}

TEST_F(ArmatureTest, FrameEventsFireOnceEachTimeTheAnimationPlays)
{
	auto &hero = addFigure();

	hero.play("stand");
	tick(0.1, 5);
	EXPECT_EQ(takeEvents(), "ab");
	tick(0.1, 6); // the last of these ticks ends the pass and begins the next one
	EXPECT_EQ(takeEvents(), "cab");
	// Ticks of length 0 must not repeat an event. The tick of 0.7 is longer than the whole
	// movement and still has to report the events it passes, in order and across the start of a
	// new pass.
	tick(0, 3);
	tick(0.7);
	EXPECT_EQ(takeEvents(), "cab");

	hero.play("hit");
	tick(0.1, 5);
	// An event at the very end comes before the completion, and the ticks beyond 0.3 add nothing.
	EXPECT_EQ(takeEvents(), "yz(hit)");
	EXPECT_EQ(hero.bonePosition("hand"), (Vec2{45, 20})); // the last frame stays

	// Jumping makes a completed movement run again from that point: y at 0 is left behind, while z
	// and the completion come once more.
	hero.jumpToTime(0.2);
	tick();
	EXPECT_EQ(takeEvents(), "z(hit)");

	hero.setSpeed(2);
	// At double speed a tick of 0.1 covers 0.2, so the second one passes the end at 0.3.
	hero.play("hit");
	tick();
	EXPECT_EQ(takeEvents(), "y");
	tick();
	EXPECT_EQ(takeEvents(), "z(hit)");
}

TEST_F(ArmatureTest, HandlersCanStartAnAnimationOrRemoveTheFigure)
{
	auto &hero = addFigure();
	hero.onComplete = [&](const std::string &movement) {
		events += "(" + movement + ")";
		hero.play(movement == "hit" ? "slow" : "hit");
	};
	// After 0.3 the handler starts "slow", which ends at 1.3 and starts "hit" again. The last two
	// ticks reach its y but not its z.
	hero.play("hit");
	tick(0.1, 15);
	EXPECT_EQ(takeEvents(), "yz(hit)(slow)y");

	hero.onFrameEvent = [&](const std::string &event) {
		events += event;
		// z and the completion of "hit" are due in the same tick. Once the figure is removed, the
		// completion must not follow.
		hero.remove();
	};
	tick(0.1, 5);
	EXPECT_EQ(takeEvents(), "z");

	auto &secondHero = addFigure();
	secondHero.onFrameEvent = [&](const std::string &event) {
		events += event;
		// The handler clears itself while running, in a tick that passes a, b and c, so only a is
		// recorded.
		secondHero.onFrameEvent = nullptr;
	};
	secondHero.play("stand");
	tick(0.7);
	EXPECT_EQ(takeEvents(), "a");
}

TEST_F(ArmatureTest, MissingAnimationStillReportsItsEndOnce)
{
	for(const char *name : {"nobody", "broken", "hero"}) {
		auto &figure = addFigure(name);
		EXPECT_EQ(the<Armatures>().isLoaded(name), name == std::string("hero"));
		// "hero" is loaded but has no such movement. In all three cases the completion must still
		// come, or code waiting for it would hang, and it comes after a delay rather than at once.
		figure.play("fly");
		tick(0.1, 2);
		EXPECT_EQ(takeEvents(), "") << name;
		tick(0.1, 8);
		// The figures of earlier rounds are still on the stage, so a repeated report from one of
		// them would show up here.
		EXPECT_EQ(takeEvents(), "(fly)") << name;
		EXPECT_FALSE(figure.attachNode("wing", std::make_shared<Node>()));
	}

	// With no movement at index 0, the completion carries an empty name.
	addFigure("ring").play(0);
	tick(0.3);
	EXPECT_EQ(takeEvents(), "()");
}

TEST_F(ArmatureTest, AnimationsBlendFromTheCurrentPose)
{
	auto &hero = addFigure();
	hero.play("slow"); // the first movement has no pose to blend from
	EXPECT_EQ(hero.bonePosition("hand").x, 25);

	hero.play("stand");
	tick();
	EXPECT_EQ(hero.bonePosition("hand").x, 15);

	hero.play("slow");
	tick(0.1, 2);
	// The blend takes 0.4, so after 0.2 the hand is halfway between 15 and 25.
	EXPECT_NEAR(hero.bonePosition("hand").x, 20, 1e-3);
	hero.setSpeed(0.5f);
	tick(0.1, 2);
	// Blending follows the speed: these two ticks count as 0.1, which makes 0.3 of 0.4, or 15 +
	// 7.5.
	EXPECT_NEAR(hero.bonePosition("hand").x, 22.5f, 1e-3);

	hero.pause();
	tick(1);
	EXPECT_NEAR(hero.bonePosition("hand").x, 22.5f, 1e-3);

	// Without this pointer, remove() could destroy the figure before it is added again.
	const auto heldHero = hero.shared_from_this();
	hero.remove();
	stage().add(heldHero);
	hero.play("stand");
	EXPECT_EQ(hero.bonePosition("hand").x, 15); // no blending after the figure was removed and added again
	hero.play("slow");
	EXPECT_EQ(hero.bonePosition("hand").x, 25); // no blending before the next frame is drawn, either
}

// A figure holds another figure, which holds a node.
TEST_F(ArmatureTest, NodeOnANestedFigureMovesAndFadesWithItsBone)
{
	auto &hero = addFigure();
	const auto inner = std::make_shared<Armature>("hero");
	const auto flag = std::make_shared<Fill>(Size{4, 4}, Rgb{}, 255);
	EXPECT_TRUE(hero.attachNode("hand", inner));
	EXPECT_TRUE(inner->attachNode("hand", flag));

	const auto isAnythingDrawn = [&] {
		Painter painter;
		painter.beginFrame({960, 640}, 1);
		the<Theatre>().draw(painter);
		return !painter.batches().empty();
	};

	EXPECT_FALSE(isAnythingDrawn()); // nothing before the first movement

	hero.play("hit");
	inner->play("stand");
	tick();
	// The outer hand rests at 15 and has moved 10 after a third of "hit"; the inner hand adds 15.
	EXPECT_NEAR(flag->localToWorld({}).x, 15 + 10 + 15, 1e-3);
	EXPECT_TRUE(isAnythingDrawn());

	// The fading must pass through the inner figure to the flag, the only thing here that can be
	// drawn.
	tick(0.2); // the hand has faded
	EXPECT_FALSE(isAnythingDrawn());

	hero.play("stand");
	tick();
	EXPECT_TRUE(isAnythingDrawn());

	const auto heldHero = hero.shared_from_this();
	hero.remove();
	stage().add(heldHero);
	EXPECT_TRUE(isAnythingDrawn()); // the nodes on its bones are drawn at once, without a new movement

	inner->moveInto(stage()); // the inner figure no longer follows the hand
	tick();
	EXPECT_EQ(inner->localToWorld({}), Vec2{});

	hero.showDisplay("hand", -1);
	hero.attachNode("hand", inner); // shows at once
	EXPECT_TRUE(isAnythingDrawn());

	hero.removeFirstDisplay("hand");
	EXPECT_FALSE(isAnythingDrawn());
	EXPECT_EQ(inner->parent(), nullptr);
}

TEST_F(ArmatureTest, AnimationsChangeThePictureAndDepthOfBones)
{
	// The keyframes of a are out of order, and b stays hidden until 0.1.
	files.write("pair.ExportJson", R"({
		"bones": [{"name": "a", "displays": [{"armature": "hero"}, {"armature": "none"}]}, {"name": "b"}],
		"movements": [{"name": "stand", "length": 0.3},
					  {"name": "turn", "length": 0.3, "bones": {"a": [{"t": 0.2, "z": 5}, {"t": 0}], "b": [{"show": -1}, {"t": 0.1}]}}]})");
	auto &pair = addFigure("pair");
	const auto *inner = dynamic_cast<Armature *>(pair.attachedNode("a"));
	ASSERT_TRUE(inner);
	EXPECT_EQ(inner->currentMovement(), "stand"); // a figure on a bone starts by itself

	// The red value identifies a fill in the drawn vertices. A fill has four of them, hence the
	// steps of 4 below.
	const auto attachFill = [&](const char *bone, uint8_t red) {
		pair.attachNode(bone, std::make_shared<Fill>(Size{4, 4}, Rgb{red}));
	};
	attachFill("a", 1);
	attachFill("b", 2);

	const auto drawnReds = [&] {
		Painter painter;
		painter.beginFrame({960, 640}, 1);
		the<Theatre>().draw(painter);
		std::string reds;
		for(size_t i = 0; i < painter.vertices().size(); i += 4)
			reds += std::to_string(painter.vertices()[i].rgba[0]);
		return reds;
	};

	pair.play("stand");
	EXPECT_EQ(drawnReds(), "12");

	// At 0.2 the depth of 5 puts a in front of b, so it is drawn last. At 0.4 the loop is back at
	// 0.1, where a has its old depth and b is visible again.
	pair.play("turn", true);
	tick(0.1, 2);
	EXPECT_EQ(drawnReds(), "21");
	tick(0.1, 2);
	EXPECT_EQ(drawnReds(), "12");

	// Display 1 is the figure that has no file, so nothing is drawn for a.
	pair.showDisplay("a", 1);
	EXPECT_EQ(drawnReds(), "2");
	EXPECT_EQ(takeEvents(), ""); // a looped movement never completes
}

TEST_F(ArmatureTest, ReusedFigureIsReset)
{
	auto &hero = addFigure();
	const auto flag = std::make_shared<Fill>(Size{4, 4}, Rgb{});
	hero.attachNode("hand", flag);
	hero.addNew<Node>();
	hero.onLeft = [&] { events += 'l'; };
	hero.tag = 7;
	hero.setScale(2);
	hero.play("hit");

	// A reset has to clear the children, tag, pose and handlers, or the next user of the figure
	// would inherit them. The ticks and the removal below would otherwise record events or an l.
	hero.resetForReuse();
	EXPECT_TRUE(hero.children().empty());
	EXPECT_EQ(stage().findChild(7), nullptr);
	EXPECT_EQ(hero.bonePosition("hand"), (Vec2{15, 20}));

	tick(0.1, 5);
	const auto heldHero = hero.shared_from_this();
	hero.remove();
	EXPECT_EQ(takeEvents(), "");

	{
		// The flag outlives this figure and must forget the bone when the figure is destroyed.
		Armature temporaryHero("hero");
		temporaryHero.attachNode("hand", flag);
	}
	stage().add(flag);
	EXPECT_EQ(flag->localToWorld({}), Vec2{}); // no longer at the position of the hand
}

TEST_F(ArmatureTest, FiguresLoadingTogetherReportTheirCommonProgress)
{
	std::vector<float> progress;
	// Two of the three files cannot be loaded. They still count as finished, as the progress would
	// otherwise never reach 1.
	for(const char *name : {"hero", "nobody", "broken"})
		the<Armatures>().loadAsync(name, [&](float newProgress) { progress.push_back(newProgress); });

	// Nothing is reported during loadAsync() itself, only in later ticks.
	EXPECT_TRUE(progress.empty());
	tick(0.1, 4);
	ASSERT_EQ(progress.size(), 3u);
	EXPECT_LT(progress[0], progress[1]);
	EXPECT_LT(progress[1], 1);
	EXPECT_EQ(progress[2], 1);

	EXPECT_TRUE(the<Armatures>().isLoaded("hero"));
	the<Armatures>().unloadAll();
	EXPECT_FALSE(the<Armatures>().isLoaded("hero"));
}

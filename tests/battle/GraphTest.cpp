/*
 * Checks how a figure loads, plays movements, carries other figures and texts, and gets its
 * armature from a shared pool. The tests write small figure files, request figures and advance
 * time with tick, since an armature that isn't pooled becomes available only after some frames.
 * Until then requests are remembered and applied later. Figures of the scene wait behind the
 * others, and several tests empty the pool first to force a real load.
 */
#include "battle/FigureTest.h"
#include "battle/show/ArmCache.h"
#include "battle/show/Direction.h"
#include "config/tables/EquipPartCfg.h"
#include "engine/Label.h"

using enum ObjOrientation::Value;

namespace {
constexpr double LOAD_SECONDS = 1.0 / 30; // the scene loads one of its figures in this time

// Joins the slower queue for figures of the scene, while a plain Graph stands for a figure in a
// dialog.
struct Villager : Graph {
	using Graph::Graph;
	bool belongsToScene() const override { return true; }
};

class GraphTest : public FigureTest {
protected:
	GraphTest()
	{
		// The extra column names the movement of the body during which attached figures switch to
		// their second movement.
		addFigureResource(1, {{"stand", 0}, {"run", 0}, {"hurt", 0.5}}, "subBoneAltDefAni=hurt");
		// The order matters: an attached figure plays its first movement by default and its second
		// during "hurt". "run" has the same name as a movement of the body, so it is played
		// together with it.
		addFigureResource(2, {{"glow", 0}, {"flash", 0}, {"run", 0}});
		addFigureResource(4, {{"shine", 0}});
	}
	Graph &addVillager(int resId)
	{
		auto &villager = stage().addNew<Villager>(resId);
		villager.loadAnimate();
		return villager;
	}
	// Gives "-" for an empty bone and also for a node that isn't an armature. The graph itself
	// must have loaded, as its armature is used without a check.
	static std::string movementOnBone(Graph &graph, const std::string &bone)
	{
		const auto *attachedFigure = dynamic_cast<Armature *>(graph.getArmature()->attachedNode(bone));
		return attachedFigure ? attachedFigure->currentMovement() : "-";
	}
};
}

TEST_F(GraphTest, AnimationRequestedWhileLoadingPlaysAfterwards)
{
	struct Case {
		std::string requested, played, current;
	};
	for(const Case &expected : {Case{"hurt", "hurt", "hurt"}, Case{"dance", "stand", ""}, Case{"", "stand", ""}}) {
		the<ArmCache>().removeAllTemp(); // the figure has to load again
		auto &hero = stage().addNew<Graph>(1);
		// The movements aren't known before loading, so even "dance" counts as available here.
		EXPECT_TRUE(hero.checkAnimation(expected.requested));
		if(!expected.requested.empty())
			hero.runAnimation(expected.requested);
		hero.loadAnimate();
		EXPECT_FALSE(hero.isResLoaded());

		tick(0.2);
		EXPECT_EQ(currentMovement(hero), expected.played) << expected.requested;
		// Only a request that could be fulfilled is recorded. When "stand" plays as the default,
		// the name stays empty.
		EXPECT_EQ(hero.currentAnimation(), expected.current) << expected.requested;
	}
}

TEST_F(GraphTest, MissingAnimationStillReportsItsEnd)
{
	struct Fighter : Graph {
		using Graph::Graph;
		void initAfterResLoaded() override {} // no default movement
		// Names are appended, so an end reported twice would give "recoverrecover" and fail the
		// test.
		void animationHandler(const std::string &movement) override { endedMovements += movement; }
		std::string endedMovements;
	};
	auto &fighter = stage().addNew<Fighter>(1);

	// Figure 1 has no such movement, which can only be found out after loading. The end still has
	// to be reported, or code waiting for it would never go on.
	fighter.runAnimation("recover");
	fighter.loadAnimate();
	tick(1);
	EXPECT_EQ(fighter.endedMovements, "recover");
}

TEST_F(GraphTest, FiguresInASceneLoadOneAfterAnother)
{
	std::vector<Graph *> figures;
	for(int id : {1, 2, 1})
		figures.push_back(&addVillager(id));
	addVillager(1);
	stage().children().back()->remove(); // removed before it has loaded
	const auto countLoaded = [&] { return std::ranges::count_if(figures, &Graph::isResLoaded); };

	// Figures 1 and 2 need two files; the third figure shares the file of the first.
	for(int i = 0; i < 2; i++) // one file per tick, each read only once
		tick(1.0 / 60);
	// From here each 1/30 s completes a single figure, so the count rises by one instead of
	// jumping to 3.
	for(int expectedCount : {1, 2, 3}) {
		tick(LOAD_SECONDS);
		EXPECT_EQ(countLoaded(), expectedCount);
	}
}

TEST_F(GraphTest, FiguresInDialogsLoadBeforeThoseInTheScene)
{
	std::vector<Graph *> villagers;
	for(int id = 10; id < 20; id++)
		addFigureResource(id, {{"stand", 0}});
	for(int id = 10; id < 20; id++)
		villagers.push_back(&addVillager(id));
	tick();

	auto &hero = addFigure(1);
	hero.addSubResource(2, "hand");

	// Ten frames are about 0.17 s, but ten villagers at 1/30 s each need at least 0.33 s. The hero
	// can only be ready in time by overtaking them.
	for(int i = 0; i < 10 && !hero.isResLoaded(); i++) {
		// The body is held back until the figure for its hand is available too, so the hero never
		// appears without it.
		EXPECT_EQ(hero.getArmature(), nullptr);
		tick(1.0 / 60);
	}
	ASSERT_TRUE(hero.isResLoaded());
	EXPECT_EQ(movementOnBone(hero, "hand"), "glow");
	EXPECT_FALSE(villagers[0]->isResLoaded());

	tick(1);
	EXPECT_TRUE(villagers[9]->isResLoaded());
}

TEST_F(GraphTest, PooledFigureIsAvailableAtOnceAndReset)
{
	auto &first = addFigure(1);
	tick(0.2);
	const auto *armature = first.getArmature();
	first.getArmature()->attachNode("hand", std::make_shared<Node>());
	// The armature is the only owner of the node, so this pointer expires as soon as the armature
	// lets go of it.
	const auto attachedNode = armature->attachedNode("hand")->weak_from_this();

	// Opacity, visibility, speed and pause are all changed here, and none of it may carry over to
	// the next user of the armature.
	first.getArmature()->setOpacity(0);
	first.setAnimationVisible(false);
	first.setBoneAnimationSpeedScale(3);
	first.pauseAnimation();

	first.remove();
	tick();
	EXPECT_TRUE(attachedNode.expired()); // else it could later call back an object that no longer exists

	auto &second = addFigure(1);
	ASSERT_EQ(second.getArmature(), armature);
	EXPECT_EQ(currentMovement(second), "stand");
	EXPECT_TRUE(armature->visible());
	EXPECT_EQ(armature->opacity(), 255);
	EXPECT_EQ(armature->attachedNode("hand"), nullptr);

	int endCount = 0;
	second.onAnimationEnd = [&](auto &) { endCount++; };

	second.runAnimation("hurt");
	// A speed of 3 left over from the first user would end the 0.5 s of "hurt" after about 0.17 s,
	// and a leftover pause would prevent the end at 0.6 s.
	tick(0.4);
	EXPECT_EQ(endCount, 0);
	tick(0.2);
	EXPECT_EQ(endCount, 1);
	EXPECT_NE(addFigure(1).getArmature(), armature); // the pooled figure is still in use
}

TEST_F(GraphTest, AnimationsExceptStandAndRunRestartWhenRequestedAgain)
{
	auto &hero = addFigure(1);
	tick(0.2);
	int startCount = 0;
	// Each movement fires its event at time 0, so counting events counts starts.
	hero.getArmature()->onFrameEvent = [&](auto &) { startCount++; };

	struct Case {
		std::string movement;
		bool isRestart;
		int starts;
	};
	// The cases build on each other. A repeated "run" goes on undisturbed and counts 0 unless a
	// restart is forced, while "hurt" begins again after 0.1 s of its 0.5 s. The loop of "run"
	// lasts 1 s, so it can't come round and add a start.
	for(const Case &expected :
		{Case{"run", false, 1}, {"run", false, 0}, {"run", true, 1}, {"hurt", false, 1}, {"hurt", false, 1}}) {
		startCount = 0;
		if(expected.isRestart)
			hero.restartAnimation(expected.movement);
		else
			hero.runAnimation(expected.movement);
		tick(0.1);
		EXPECT_EQ(startCount, expected.starts) << expected.movement << expected.isRestart;
	}
}

TEST_F(GraphTest, FigureWithMissingFilesStillReportsTheEndOfAnimations)
{
	addResourceRow(50); // without a file
	addResourceRow(51, "type=3\nanimationName=no.png"); // with a missing picture
	files.write("armature/52.ExportJson", "{ broken");
	addResourceRow(52);

	for(int id : {50, 51, 52, 53}) { // 53 has no row either
		auto &figure = addFigure(id);
		tick(0.2);
		// Loaded means that loading is over, even if it failed, so that nobody waits for such a
		// figure forever.
		ASSERT_TRUE(figure.isResLoaded()) << id;
		EXPECT_FALSE(figure.checkAnimation("hurt")) << id;

		std::string endedMovements;
		figure.onAnimationEnd = [&](auto &movement) { endedMovements += movement; };
		figure.runAnimation("hurt");
		tick(1);
		EXPECT_EQ(endedMovements, "hurt") << id;
	}
}

TEST_F(GraphTest, FigureMadeOfASinglePictureShowsAtOnce)
{
	std::string png(24, 0); // the header of a picture with 64 by 64 pixels
	png.replace(0, 4, "\x89PNG");
	// A PNG stores its width in bytes 16 to 19 and its height in bytes 20 to 23, highest byte
	// first, so these are the lowest bytes of both.
	png[19] = png[23] = 64;
	files.write("tree.png", png);
	addResourceRow(54, "type=3\nanimationName=tree.png");

	auto &tree = addFigure(54);
	// There is no tick before this check: a single picture doesn't go through the loading queue.
	EXPECT_TRUE(tree.isResLoaded());
	ASSERT_EQ(tree.children().size(), 1u);
	EXPECT_EQ(tree.children()[0]->size(), (Size{64, 64}));
}

TEST_F(GraphTest, AttachedFigureChangesItsAnimationWithTheBody)
{
	addResourceRow(60);
	auto &hero = addFigure(1);
	hero.addSubResource(2, "hand"); // before the body has loaded
	tick(0.3);
	EXPECT_EQ(movementOnBone(hero, "hand"), "glow");

	hero.runAnimation("run");
	// Checked without a tick, since attached figures change within runAnimation itself.
	EXPECT_EQ(movementOnBone(hero, "hand"), "run");

	hero.runAnimation("hurt"); // during "hurt", figures on bones play their second movement
	EXPECT_EQ(movementOnBone(hero, "hand"), "flash");

	hero.addSubResource(4, "hand"); // ignored, as the bone is taken
	tick(0.2);
	EXPECT_EQ(movementOnBone(hero, "hand"), "flash");

	hero.removeSubResource("hand");
	EXPECT_EQ(movementOnBone(hero, "hand"), "-");

	hero.addSubResource(4, "hand");
	// The removal also has to cancel the pending request, or figure 4 would appear on the hand
	// once it has loaded.
	hero.removeSubResource("hand"); // while figure 4 is loading
	tick(0.2);
	EXPECT_EQ(movementOnBone(hero, "hand"), "-");

	const auto sword = std::make_shared<Node>();
	hero.getArmature()->attachNode("hand", sword);
	hero.addSubResource(60, "hand"); // its file is missing, so the sword stays
	tick(0.2);
	EXPECT_EQ(hero.getArmature()->attachedNode("hand"), sword.get());

	// The failed request for figure 60 doesn't keep the bone taken, so figure 4 can now replace
	// the sword.
	hero.addSubResource(4, "hand");
	hero.addSubResource(4, "tail"); // no such bone
	tick(0.2);
	EXPECT_EQ(movementOnBone(hero, "hand"), "shine");
}

TEST_F(GraphTest, TurningMirrorsTheFigureButNotItsTexts)
{
	addFigureResource(3, {{"stand", 0}}, "orient=0"); // figure 3 is drawn facing left
	for(int id : {1, 3}) {
		const bool isDrawnFacingRight = id == 1;
		auto &hero = stage().addNew<Graph>(id);
		hero.setScale(0.5f);
		hero.setName("关");
		EXPECT_EQ(hero.getOrient(), isDrawnFacingRight ? eRight : eLeft);

		struct Case {
			ObjOrientation::Value newOrient;
			bool facesLeft;
			ObjOrientation::Value storedOrient;
		};
		// Each case starts from the direction of the one before. eUp has no side of its own, so it
		// keeps the left side and is stored as eLeftUp; eSlop and eOrientNone are stored as they
		// are but leave the side unchanged.
		for(const Case &expected : {Case{eLeftUp, true, eLeftUp},
									{eUp, true, eLeftUp},
									{eSlop, true, eSlop},
									{eRightDown, false, eRightDown},
									{eRight, false, eRight},
									{eOrientNone, false, eOrientNone},
									{eLeft, true, eLeft}}) {
			hero.setOrient(expected.newOrient);
			EXPECT_EQ(hero.isFaceLeft(), expected.facesLeft) << expected.newOrient;
			EXPECT_EQ(hero.getOrient(), expected.storedOrient) << expected.newOrient;
			// Figure 3 is flipped when it faces right, figure 1 when it faces left.
			EXPECT_EQ(hero.isFlipx(), expected.facesLeft == isDrawnFacingRight) << expected.newOrient;

			// The texts are never mirrored, even if they are created while the figure is.
			EXPECT_GT(hero.scaleX() * hero.nameNode().scaleX(), 0) << expected.newOrient;
			// The scales of parent and child multiply, so a negative scaleX of the hero needs a
			// negative one of the text.
			EXPECT_GT(hero.scaleX() * hero.sayNode().scaleX(), 0) << expected.newOrient;
		}
	}
}

TEST_F(GraphTest, NameColourCanBeSetWithTheNameOrLater)
{
	auto &coloredAtOnce = stage().addNew<Graph>(1), &coloredLater = stage().addNew<Graph>(1);
	coloredAtOnce.setName("关", Color::RED);
	coloredLater.setName("关");
	coloredLater.setNameColor(Color::RED);
	EXPECT_EQ(coloredAtOnce.nameNode().mNameTtf.color(), coloredLater.nameNode().mNameTtf.color());
}

TEST_F(GraphTest, NameIsHiddenUntilTheFigureHasLoaded)
{
	// A pooled armature would be available at once, and the name would never be hidden.
	the<ArmCache>().removeAllTemp();
	auto &figure = addFigure(1);
	figure.setName("关");
	EXPECT_FALSE(figure.nameNode().isOnStage());
	tick(0.2);
	EXPECT_TRUE(figure.nameNode().isOnStage());
}

TEST_F(GraphTest, CalculatesDirectionsOfWalksAndOfTheJoystick)
{
	struct Case {
		Vec2 offset;
		ObjOrientation::Value direction, joystickDirection;
	};
	// The joystick gives the direction opposite to its offset and needs a steeper angle for a
	// diagonal. (10, -3) points about 17 degrees downwards: a walk counts this as eRightDown, the
	// joystick still as plain eLeft. Offsets as tiny as 0.005 give no direction.
	for(auto &expected : {Case{{10, 0}, eRight, eLeft},
						  {{-10, 0}, eLeft, eRight},
						  {{0, 10}, eUp, eDown},
						  {{0, -10}, eDown, eUp},
						  {{10, 10}, eRightUp, eLeftDown},
						  {{-10, 10}, eLeftUp, eRightDown},
						  {{10, -3}, eRightDown, eLeft},
						  {{-10, -3}, eLeftDown, eRight},
						  {{-10, -10}, eLeftDown, eRightUp},
						  {{10, -10}, eRightDown, eLeftUp},
						  {{0.005f, -0.005f}, eOrientNone, eOrientNone}}) {
		EXPECT_EQ(calcuDir({5, 5}, Vec2{5, 5} + expected.offset), expected.direction)
			<< expected.offset.x << ' ' << expected.offset.y;
		EXPECT_EQ(calcuJoyDir(expected.offset), expected.joystickDirection)
			<< expected.offset.x << ' ' << expected.offset.y;
	}
}

TEST_F(GraphTest, GlowDependsOnTheLevelOfTheJadeSet)
{
	for(int id : {2201, 2202})
		addFigureResource(id, {{"lv1", 0}, {"lv2", 0}});
	files.write("ini/base_jade_stone_suit.ini", "[1]\nid=1\nlevel=1\n[2]\nid=2\nlevel=2\n");
	the<EquipPartCfg>().load();

	auto &hero = addFigure(1);
	// The movements of all glows, which are attached to the hero and to his name.
	const auto glowMovements = [&] {
		std::string movements;
		for(const Node *parent : {static_cast<Node *>(&hero), static_cast<Node *>(&hero.nameNode())})
			for(Node *child : parent->children())
				if(const auto *glow = dynamic_cast<Graph *>(child))
					movements += currentMovement(*glow) + " ";
		return movements;
	};

	struct Case {
		int suite;
		const char *movements;
	};
	// Each set shows two glows, one on the hero and one on the name. Set 3 has no row and 0 means
	// none, so both remove the glows; returning to set 2 checks that they can be made again.
	for(const Case &expected : {Case{1, "lv1 lv1 "}, {2, "lv2 lv2 "}, {3, ""}, {2, "lv2 lv2 "}, {0, ""}}) {
		hero.updateJadeStoneSuite(expected.suite);
		tick(0.3);
		EXPECT_EQ(glowMovements(), expected.movements) << expected.suite;
	}
}

TEST_F(GraphTest, BoundingBoxIsCentredOnThePosition)
{
	auto &hero = stage().addNew<Graph>(1);
	hero.setPosition(200, 50);
	hero.setScale(-2, 2);

	// The box ignores the scale: it is 60 wide, so it begins at 200 - 30 = 170.
	EXPECT_EQ(hero.getBoundingBox(), (Rect{170, 50, 60, 90}));
	// Here the size of the scale counts, but not its sign. The width of 60 * 2 spans x from 140 to
	// 260, and the resHeight of 100 * 2 spans y from 50 to 250; with the bbHeight of 90 the point
	// at 245 would lie outside.
	EXPECT_TRUE(hero.IsContainPoint({255, 245}));
	EXPECT_FALSE(hero.IsContainPoint({265, 100}));
	EXPECT_FALSE(hero.IsContainPoint({200, 255}));
}

// ---------------------------------------------------------------- the pool

TEST_F(GraphTest, PoolCleanUpsKeepFiguresThatAreStillNeeded)
{
	addFigureResource(5, {{"throw1", 0}}); // the flying attack of figure 6
	addFigureResource(6, {{"stand", 0}}, "attackLightID=5");
	addFigureResource(7, {{"stand", 0}}, "needPreload=3");
	auto &pool = the<ArmCache>();
	// needPreload=3 asks for three copies of figure 7, and each step below makes one of them.
	ASSERT_EQ(pool.init(), 3);
	for(int step = 1; step <= 3; step++)
		pool.preload(step);
	// 99 has no row, which the pool has to tolerate.
	for(int id : {1, 2, 5, 99})
		pool.addResourceId(id);
	auto &hero = addFigure(1);
	ASSERT_TRUE(hero.isResLoaded());

	const auto cachedIds = [&] {
		std::string ids;
		for(int id : {1, 2, 5, 7})
			if(pool.isInCache("armature/" + std::to_string(id)))
				ids += std::to_string(id);
		return ids;
	};
	EXPECT_EQ(cachedIds(), "1257");

	pool.removeAllTemp(true);
	EXPECT_EQ(cachedIds(), "157"); // 1 is in use, 5 is a flying attack, 7 is preloaded for the whole run
	EXPECT_FALSE(the<Armatures>().isLoaded("armature/2"));

	// Without the argument even figures in use leave the pool. The hero keeps his armature, as he
	// holds it himself.
	pool.removeAllTemp();
	EXPECT_EQ(cachedIds(), "7");
	EXPECT_EQ(currentMovement(hero), "stand"); // the figure on the stage still works

	std::vector<std::shared_ptr<Armature>> armatures;
	// The vector keeps the armatures in use; otherwise the pool could hand out the same one again
	// and the loop might not end.
	while(auto armature = pool.requestArmature("armature/7"))
		armatures.push_back(armature);
	EXPECT_EQ(armatures.size(), 3u);
}

TEST_F(GraphTest, FigureStillLoadsAfterAPoolCleanUp)
{
	auto &hero = addVillager(1);
	// Long enough to read the file, but not to complete the figure.
	tick(2.0 / 60);
	ASSERT_FALSE(hero.isResLoaded());

	// The clean-up discards figure 1 while the hero is still waiting for it, so his load has to
	// recover.
	the<ArmCache>().addResourceId(1);
	the<ArmCache>().removeAllTemp();

	tick(0.2);
	EXPECT_EQ(currentMovement(hero), "stand");
}

TEST_F(GraphTest, FiguresLoadAlthoughMoreAreRequestedInEachFrame)
{
	std::vector<Graph *> figures;
	for(int frame = 0; frame < 30; frame++) {
		for(int resId : {1, 2})
			figures.push_back(&addFigure(resId));
		tick();
	}
	EXPECT_TRUE(figures[0]->isResLoaded());
	// Two figures per frame make this the first request of frame 15. Later requests must not keep
	// pushing back earlier ones.
	EXPECT_TRUE(figures[30]->isResLoaded());
}

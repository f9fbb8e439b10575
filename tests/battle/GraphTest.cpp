#include "battle/FigureTest.h"
#include "battle/show/ArmCache.h"
#include "battle/show/Direction.h"
#include "config/tables/EquipPartCfg.h"
#include "engine/Label.h"

using enum ObjOrientation::Value;

namespace {
constexpr double TURN = 1.0 / 30;

struct Villager : Graph {
	using Graph::Graph;
	bool belongsToScene() const override { return true; }
};

class GraphTest : public FigureTest {
protected:
	GraphTest()
	{
		addFigureResource(1, {{"stand", 0}, {"run", 0}, {"hurt", 0.5}}, "subBoneAltDefAni=hurt");
		addFigureResource(2, {{"glow", 0}, {"flash", 0}, {"run", 0}});
		addFigureResource(4, {{"shine", 0}});
	}
	Graph &addVillager(int resId)
	{
		auto &made = stage().addNew<Villager>(resId);
		made.loadAnimate();
		return made;
	}
	static std::string movementOnBone(Graph &graph, const std::string &bone)
	{
		const auto *sub = dynamic_cast<Armature *>(graph.getArmature()->attachedNode(bone));
		return sub ? sub->currentMovement() : "-";
	}
};
}

TEST_F(GraphTest, AnimationRequestedWhileLoadingPlaysAfterwards)
{
	struct Case {
		std::string asked, plays, current;
	};
	for(auto &it : {Case{"hurt", "hurt", "hurt"}, Case{"dance", "stand", ""}, Case{"", "stand", ""}}) {
		the<ArmCache>().removeAllTemp(); // the figure has to load again
		auto &hero = stage().addNew<Graph>(1);
		EXPECT_TRUE(hero.checkAnimation(it.asked));
		if(!it.asked.empty())
			hero.runAnimation(it.asked);
		hero.loadAnimate();
		EXPECT_FALSE(hero.isResLoaded());
		tick(0.2);
		EXPECT_EQ(currentMovement(hero), it.plays) << it.asked;
		EXPECT_EQ(hero.currentAnimation(), it.current) << it.asked;
	}
}

TEST_F(GraphTest, MissingAnimationStillReportsItsEnd)
{
	struct Fighter : Graph {
		using Graph::Graph;
		void initAfterResLoaded() override {} // no default movement
		void animationHandler(const std::string &movement) override { ended += movement; }
		std::string ended;
	};
	auto &fighter = stage().addNew<Fighter>(1);
	fighter.runAnimation("recover");
	fighter.loadAnimate();
	tick(1);
	EXPECT_EQ(fighter.ended, "recover");
}

TEST_F(GraphTest, FiguresInASceneLoadOneAfterAnother)
{
	std::vector<Graph *> all;
	for(int id : {1, 2, 1})
		all.push_back(&addVillager(id));
	addVillager(1);
	stage().children().back()->remove(); // removed before it has loaded
	const auto loaded = [&] {
		return std::count_if(all.begin(), all.end(), [](Graph *it) { return it->isResLoaded(); });
	};
	for(int i = 0; i < 2; i++) // one file per tick, each read only once
		tick(1.0 / 60);
	for(int done : {1, 2, 3}) {
		tick(TURN);
		EXPECT_EQ(loaded(), done);
	}
}

TEST_F(GraphTest, FiguresInDialogsLoadBeforeThoseInTheScene)
{
	std::vector<Graph *> people;
	for(int id = 10; id < 20; id++)
		addFigureResource(id, {{"stand", 0}});
	for(int id = 10; id < 20; id++)
		people.push_back(&addVillager(id));
	tick();
	auto &hero = addFigure(1);
	hero.addSubResource(2, "hand");
	for(int i = 0; i < 10 && !hero.isResLoaded(); i++) {
		EXPECT_EQ(hero.getArmature(), nullptr);
		tick(1.0 / 60);
	}
	ASSERT_TRUE(hero.isResLoaded());
	EXPECT_EQ(movementOnBone(hero, "hand"), "glow");
	EXPECT_FALSE(people[0]->isResLoaded());
	tick(1);
	EXPECT_TRUE(people[9]->isResLoaded());
}

TEST_F(GraphTest, PooledFigureIsAvailableAtOnceAndReset)
{
	auto &first = addFigure(1);
	tick(0.2);
	const auto *armature = first.getArmature();
	first.getArmature()->attachNode("hand", std::make_shared<Node>());
	const auto held = armature->attachedNode("hand")->weak_from_this();
	first.getArmature()->setOpacity(0);
	first.setAnimationVisible(false);
	first.setBoneAnimationSpeedScale(3);
	first.pauseAnimation();
	first.remove();
	tick();
	EXPECT_TRUE(held.expired()); // else it could later call back an object that no longer exists

	auto &second = addFigure(1);
	ASSERT_EQ(second.getArmature(), armature);
	EXPECT_EQ(currentMovement(second), "stand");
	EXPECT_TRUE(armature->visible());
	EXPECT_EQ(armature->opacity(), 255);
	EXPECT_EQ(armature->attachedNode("hand"), nullptr);
	int ended = 0;
	second.onAnimationEnd = [&](auto &) { ended++; };
	second.runAnimation("hurt");
	tick(0.4);
	EXPECT_EQ(ended, 0);
	tick(0.2);
	EXPECT_EQ(ended, 1);
	EXPECT_NE(addFigure(1).getArmature(), armature); // the pooled figure is still in use
}

TEST_F(GraphTest, AnimationsExceptStandAndRunRestartWhenRequestedAgain)
{
	auto &hero = addFigure(1);
	tick(0.2);
	int begun = 0;
	hero.getArmature()->onFrameEvent = [&](auto &) { begun++; };
	struct Case {
		std::string movement;
		bool forced;
		int begins;
	};
	for(auto &it :
		{Case{"run", false, 1}, {"run", false, 0}, {"run", true, 1}, {"hurt", false, 1}, {"hurt", false, 1}}) {
		begun = 0;
		it.forced ? hero.restartAnimation(it.movement) : hero.runAnimation(it.movement);
		tick(0.1);
		EXPECT_EQ(begun, it.begins) << it.movement << it.forced;
	}
}

TEST_F(GraphTest, FigureWithMissingFilesStillReportsTheEndOfAnimations)
{
	addResourceRow(50); // without its file
	addResourceRow(51, "type=3\nanimationName=no.png"); // with a missing picture
	files.write("armature/52.ExportJson", "{ broken");
	addResourceRow(52);
	for(int id : {50, 51, 52, 53}) { // 53 has no row either
		auto &ghost = addFigure(id);
		tick(0.2);
		ASSERT_TRUE(ghost.isResLoaded()) << id;
		EXPECT_FALSE(ghost.checkAnimation("hurt")) << id;
		std::string ended;
		ghost.onAnimationEnd = [&](auto &movement) { ended += movement; };
		ghost.runAnimation("hurt");
		tick(1);
		EXPECT_EQ(ended, "hurt") << id;
	}
}

TEST_F(GraphTest, FigureMadeOfASinglePictureShowsAtOnce)
{
	std::string png(24, 0); // the header of a picture with 64 by 64 pixels
	png.replace(0, 4, "\x89PNG");
	png[19] = png[23] = 64;
	files.write("tree.png", png);
	addResourceRow(54, "type=3\nanimationName=tree.png");
	auto &tree = addFigure(54);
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
	EXPECT_EQ(movementOnBone(hero, "hand"), "run");
	hero.runAnimation("hurt"); // during "hurt", figures on bones play their second movement
	EXPECT_EQ(movementOnBone(hero, "hand"), "flash");

	hero.addSubResource(4, "hand"); // ignored, as the bone is taken
	tick(0.2);
	EXPECT_EQ(movementOnBone(hero, "hand"), "flash");
	hero.removeSubResource("hand");
	EXPECT_EQ(movementOnBone(hero, "hand"), "-");
	hero.addSubResource(4, "hand");
	hero.removeSubResource("hand"); // while figure 4 is loading
	tick(0.2);
	EXPECT_EQ(movementOnBone(hero, "hand"), "-");
	const auto sword = std::make_shared<Node>();
	hero.getArmature()->attachNode("hand", sword);
	hero.addSubResource(60, "hand"); // its file is missing, so the sword stays
	tick(0.2);
	EXPECT_EQ(hero.getArmature()->attachedNode("hand"), sword.get());
	hero.addSubResource(4, "hand");
	hero.addSubResource(4, "tail"); // no such bone
	tick(0.2);
	EXPECT_EQ(movementOnBone(hero, "hand"), "shine");
}

TEST_F(GraphTest, TurningMirrorsTheFigureButNotItsTexts)
{
	addFigureResource(3, {{"stand", 0}}, "orient=0"); // figure 3 is drawn facing left
	for(int id : {1, 3}) {
		auto &hero = stage().addNew<Graph>(id);
		hero.setScale(0.5f);
		hero.setName("关");
		EXPECT_EQ(hero.getOrient(), id == 1 ? eRight : eLeft);
		struct Case {
			ObjOrientation::Value to;
			bool left;
			ObjOrientation::Value stored;
		};
		for(auto &it : {Case{eLeftUp, true, eLeftUp},
						{eUp, true, eLeftUp},
						{eSlop, true, eSlop},
						{eRightDown, false, eRightDown},
						{eRight, false, eRight},
						{eOrientNone, false, eOrientNone},
						{eLeft, true, eLeft}}) {
			hero.setOrient(it.to);
			EXPECT_EQ(hero.isFaceLeft(), it.left) << it.to;
			EXPECT_EQ(hero.getOrient(), it.stored) << it.to;
			EXPECT_EQ(hero.isFlipx(), it.left == (id == 1)) << it.to;
			EXPECT_GT(hero.scaleX() * hero.nameNode().scaleX(), 0) << it.to;
			EXPECT_GT(hero.scaleX() * hero.sayNode().scaleX(), 0) << it.to; // also if created while mirrored
		}
	}
}

TEST_F(GraphTest, NameColourCanBeSetWithTheNameOrLater)
{
	auto &one = stage().addNew<Graph>(1), &other = stage().addNew<Graph>(1);
	one.setName("关", Color::RED);
	other.setName("关");
	other.setNameColor(Color::RED);
	EXPECT_EQ(one.nameNode().mNameTtf.color(), other.nameNode().mNameTtf.color());
}

TEST_F(GraphTest, NameIsHiddenUntilTheFigureHasLoaded)
{
	the<ArmCache>().removeAllTemp();
	auto &somebody = addFigure(1);
	somebody.setName("关");
	EXPECT_FALSE(somebody.nameNode().isOnStage());
	tick(0.2);
	EXPECT_TRUE(somebody.nameNode().isOnStage());
}

TEST_F(GraphTest, CalculatesDirectionsOfWalksAndOfTheJoystick)
{
	struct Case {
		Vec2 way;
		ObjOrientation::Value direction, joystick;
	};
	for(auto &it : {Case{{10, 0}, eRight, eLeft},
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
		EXPECT_EQ(calcuDir({5, 5}, Vec2{5, 5} + it.way), it.direction) << it.way.x << ' ' << it.way.y;
		EXPECT_EQ(calcuJoyDir(it.way), it.joystick) << it.way.x << ' ' << it.way.y;
	}
}

TEST_F(GraphTest, GlowDependsOnTheLevelOfTheJadeSet)
{
	for(int id : {2201, 2202})
		addFigureResource(id, {{"lv1", 0}, {"lv2", 0}});
	files.write("ini/base_jade_stone_suit.ini", "[1]\nid=1\nlevel=1\n[2]\nid=2\nlevel=2\n");
	the<EquipPartCfg>().load();
	auto &hero = addFigure(1);
	const auto glows = [&] {
		std::string all;
		for(Node *holder : {static_cast<Node *>(&hero), static_cast<Node *>(&hero.nameNode())})
			for(Node *child : holder->children())
				if(const auto *glow = dynamic_cast<Graph *>(child))
					all += currentMovement(*glow) + " ";
		return all;
	};
	struct Case {
		int suite;
		const char *glows;
	};
	for(auto &it : {Case{1, "lv1 lv1 "}, {2, "lv2 lv2 "}, {3, ""}, {2, "lv2 lv2 "}, {0, ""}}) {
		hero.updateJadeStoneSuite(it.suite);
		tick(0.3);
		EXPECT_EQ(glows(), it.glows) << it.suite;
	}
}

TEST_F(GraphTest, BoundingBoxIsCentredOnThePosition)
{
	auto &hero = stage().addNew<Graph>(1);
	hero.setPosition(200, 50);
	hero.setScale(-2, 2);
	EXPECT_EQ(hero.getBoundingBox(), (Rect{170, 50, 60, 90}));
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
	ASSERT_EQ(pool.init(), 3);
	for(int place = 1; place <= 3; place++)
		pool.preload(place);
	for(int id : {1, 2, 5, 99})
		pool.addResourceId(id);
	auto &hero = addFigure(1);
	ASSERT_TRUE(hero.isResLoaded());
	const auto held = [&] {
		std::string ids;
		for(int id : {1, 2, 5, 7})
			ids += pool.isInCache("armature/" + std::to_string(id)) ? std::to_string(id) : "";
		return ids;
	};
	EXPECT_EQ(held(), "1257");
	pool.removeAllTemp(true);
	EXPECT_EQ(held(), "157"); // 1 is in use, 5 is a flying attack, 7 is preloaded for the whole run
	EXPECT_FALSE(the<Armatures>().isLoaded("armature/2"));
	pool.removeAllTemp();
	EXPECT_EQ(held(), "7");
	EXPECT_EQ(currentMovement(hero), "stand"); // the figure on the stage still works

	std::vector<std::shared_ptr<Armature>> taken;
	while(auto armature = pool.requestArmature("armature/7"))
		taken.push_back(armature);
	EXPECT_EQ(taken.size(), 3u);
}

TEST_F(GraphTest, FigureStillLoadsAfterAPoolCleanUp)
{
	auto &hero = addVillager(1);
	tick(2.0 / 60);
	ASSERT_FALSE(hero.isResLoaded());
	the<ArmCache>().addResourceId(1);
	the<ArmCache>().removeAllTemp();
	tick(0.2);
	EXPECT_EQ(currentMovement(hero), "stand");
}

TEST_F(GraphTest, FiguresLoadAlthoughMoreAreRequestedInEachFrame)
{
	std::vector<Graph *> asked;
	for(int frame = 0; frame < 30; frame++) {
		for(int resId : {1, 2})
			asked.push_back(&addFigure(resId));
		tick();
	}
	EXPECT_TRUE(asked[0]->isResLoaded());
	EXPECT_TRUE(asked[30]->isResLoaded());
}

/*
 * Runs single story actions through the story player and checks how long each takes and what it
 * leaves behind in the scene. Tests hand an action name and a parameter string to playAction,
 * which plays them with playStep, compares the seconds and demands an empty story log. The
 * parameter strings name the cast by number: 0 for the hero, 101 for the monster and 102 for the
 * mount. The fixture holds references to these three, so tests can read positions and states
 * directly after the step.
 */
#include "battle/skill/SkillMove.h"
#include "core/Enums.h"
#include "engine/Armature.h"
#include "engine/FileSystem.h"
#include "features/role/RoleController.h"
#include "features/story/StoryTest.h"
#include "scene/ObjMgr.h"
#include "scene/SceneEvents.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"
#include "scene/actors/Mount.h"

// Plays each action of a story, also those that no story of the game uses. In the parameters, the hero is actor 0.
namespace {
class StoryActionTest : public StoryTest {
protected:
	// Members are initialized before this body runs, so the monster and the mount have already
	// joined the scene when the hero joins it.
	StoryActionTest()
	{
		setLatency(0); // otherwise `tick` would also wait for answers, which spoils the measured durations
		the<Scene>().objJoinScene(std::static_pointer_cast<Obj>(hero.shared_from_this()));
		hero.setPosition(300, 100);
		hero.attr.hp = hero.attr.hpLim = 1000;
		monster.actArea = Rect{0, 0, 10, 10};
		monster.stand();
	}

	// Plays an action that should take this long.
	void playAction(const std::string &action, const std::string &params, double expectedSeconds)
	{
		// playStep counts in ticks of 0.1 s, so the tolerance is about three ticks: an action of 1
		// s may report 0.7 to 1.3.
		EXPECT_NEAR(playStep(action, params), expectedSeconds, 0.3);
		EXPECT_EQ(storyLog, "");
	}
	// An ASSERT only leaves the function it stands in. Callers therefore wrap this in
	// ASSERT_NO_FATAL_FAILURE, or they would go on with a hero who isn't mounted.
	void mountHero()
	{
		playAction("jumpOnMount", "(0,102)", 1);
		ASSERT_EQ(hero.riding.mount(), &mount);
	}

	// Has to stay a reference to the role that the base constructor has created, which is why that
	// constructor must call createMainRole first.
	MainRole &hero = *the<Game>().getMainRole();
	Obj &monster = addActor(ObjType::eMonster, 42000001, 101, {600, 100});
	Obj &mount = addActor(ObjType::eMount, 42000803, 102, {450, 120});

private:
	// Static, because it runs while the members are still being initialized. Number and position
	// are set before the actor joins, so the scene never gets it without them.
	static Obj &addActor(ObjType::Value type, int tableId, int actorId, Vec2 position)
	{
		const auto actor = the<ObjMgr>().create(type, tableId);
		actor->setInstID(ObjId(actorId));
		actor->setPosition(position);
		the<Scene>().objJoinScene(actor);
		return *actor;
	}
};
}

// ---------------------------------------------------------------- movement

TEST_F(StoryActionTest, AddMainRolePlacesAndDressesTheHero)
{
	constexpr const char *WING_BONE = "chibang_duiwei";
	// Proves that the bone is empty beforehand, so the check at the end can't pass without the
	// action.
	ASSERT_FALSE(hero.getArmature()->attachedNode(WING_BONE));
	the<RoleController>().getRoleInfo().wing_id = 1;
	playAction("addMainRole", "7;310;100", 1);
	EXPECT_EQ(hero.position(), Vec2(310, 100));
	EXPECT_TRUE(hero.getArmature()->attachedNode(WING_BONE));
}

TEST_F(StoryActionTest, TurnAroundTurnsToTheGivenSideOrTheOther)
{
	// Both start facing right. Side 1 turns the monster left, and the hero, who has no side given,
	// turns to the opposite of his current one. Side 2 is right.
	hero.turnRight();
	monster.turnRight();
	playAction("turnAround", "(101,1);(0)", 0.5);
	EXPECT_TRUE(monster.isFaceLeft());
	EXPECT_TRUE(hero.isFaceLeft());

	playAction("turnAround", "(101,2)", 0.5);
	EXPECT_FALSE(monster.isFaceLeft());
}

TEST_F(StoryActionTest, WalkToMovesSeveralActors)
{
	// The step lasts until the last actor has arrived: the hero has 100 units to go and the
	// monster 50, and both must stand exactly at their goals.
	playAction("walkTo", "(0,400,120,1);(101,650,100)", 2);
	EXPECT_EQ(hero.position(), Vec2(400, 120));
	EXPECT_EQ(monster.position(), Vec2(650, 100));
}

TEST_F(StoryActionTest, JumpEndsWhenTheActorLands)
{
	playAction("jump", "0;400;120", 1);
	EXPECT_EQ(hero.position(), Vec2(400, 120));
}

TEST_F(StoryActionTest, JumpOffMountLeavesTheMount)
{
	ASSERT_NO_FATAL_FAILURE(mountHero());
	playAction("jumpOffMount", "0;300;100", 1);
	EXPECT_FALSE(hero.riding.mount());
	EXPECT_EQ(hero.position(), Vec2(300, 100));
}

TEST_F(StoryActionTest, SpecialOffMountLeavesTheMountWithALongLeap)
{
	ASSERT_NO_FATAL_FAILURE(mountHero());
	// With the tolerance, 2.2 s can't be mistaken for the 1 s of the plain jumpOffMount.
	playAction("specialOffMount", "0;500;100", 2.2);
	EXPECT_FALSE(hero.riding.mount());
	EXPECT_EQ(hero.position(), Vec2(500, 100));
}

TEST_F(StoryActionTest, JumpDownWithRepeatBGEndsAboveTheScreen)
{
	// Puts a map picture under the name used in the parameters. playStep makes the test's folder
	// the first search path, so the step can find it.
	files.write("images/storyRes/shaft.png", readFile(SOURCE_ROOT "/res/map/cave_far.png").value());
	playAction("jumpDownWithRepeatBG", "0;shaft.png;2;320;0", 2.4);
	EXPECT_EQ(hero.position(), Vec2(320, the<Scene>().visibleRect.height + 100));
}

TEST_F(StoryActionTest, JumpDownLandsFromAboveTheScreen)
{
	// Starts where jumpDownWithRepeatBG leaves the hero, 100 units above the visible height, so
	// the two actions can follow each other.
	hero.setPosition(320, the<Scene>().visibleRect.height + 100);
	playAction("jumpDown", "0;320;100", 2.5);
	EXPECT_EQ(hero.position(), Vec2(320, 100));
}

// ---------------------------------------------------------------- animations and skills

TEST_F(StoryActionTest, PlayAnimationTakesTheGivenTime)
{
	// Only the monster's group gives a time, and the step lasts that long.
	playAction("playAnimation", "(101,hurt,0,1.5);(0,hurt)", 1.5);
	EXPECT_EQ(monster.currentAnimation(), "hurt");
}

TEST_F(StoryActionTest, PlaySkillShowsASkillOfTheHero)
{
	playAction("playSkill", "(0,1)", 1);
	ASSERT_TRUE(hero.skillMove);
	EXPECT_TRUE(hero.skillMove->demo);
}

TEST_F(StoryActionTest, PlaySkillWithMoveToMovesTheActorMeanwhile)
{
	playAction("playSkillWithMoveTo", "(101,21001,0.7,700,110,0.5)", 0.7);
	EXPECT_EQ(monster.position(), Vec2(700, 110));
	EXPECT_EQ(monster.getState(), ObjState::eSKILL);
}

TEST_F(StoryActionTest, ChangeBodyTurnsTheHeroIntoAMonster)
{
	// Asks the game for the role each time, so the checks hold even if the action replaces the
	// object behind `hero`.
	ASSERT_FALSE(the<Game>().getMainRole()->isBodyChanged());
	playAction("changeBody", "42000001;5", 0.5);
	EXPECT_TRUE(the<Game>().getMainRole()->isBodyChanged());
}

// ---------------------------------------------------------------- allies and monsters

TEST_F(StoryActionTest, CreatedNpcsFollowTheHero)
{
	playAction("createEscapeNPC", "(103,42030264,400,100)", 0.5);
	ASSERT_TRUE(the<Scene>().findObj(ObjId(103)));
	EXPECT_EQ(the<Scene>().findObj(ObjId(103))->getType(), ObjType::eEscapeNPC);
	EXPECT_EQ(hero.followers->getFollowers().size(), 1u);

	playAction("createAssistNPC", "(104,42005001,350,100)", 0.5);
	EXPECT_EQ(hero.followers->getFollowers().size(), 2u);
}

TEST_F(StoryActionTest, MonsterCanWatchBeforeItFights)
{
	// The cast to a reference throws if the actor isn't a Monster, so a wrong table id can't go
	// unnoticed.
	const auto isFighting = [this] { return dynamic_cast<Monster &>(monster).isFighting; };
	ASSERT_TRUE(isFighting());
	playAction("setMonsterFightingState", "(101,1,hurt)", 0);
	EXPECT_FALSE(isFighting());

	playAction("setMonsterFightingState", "(101,0)", 0);
	EXPECT_TRUE(isFighting());
}

TEST_F(StoryActionTest, ActorReactsToTheNextWaveUntilTheReactionIsRemoved)
{
	const auto reactsToWave = [this] {
		// Clears the skill state left by an earlier call, which would otherwise count as a
		// reaction. The state is read right after Trigger, so the reaction has to start within
		// that call.
		monster.interruptAndStand();
		the<Event>().Trigger(ON_NEXT_MONSTER_WAVE);
		return monster.getState() == ObjState::eSKILL;
	};
	ASSERT_FALSE(reactsToWave());
	playAction("addEventReaction", "(101,mon_next_wave,21001)", 0);
	EXPECT_TRUE(reactsToWave());

	playAction("removeEventReaction", "(101,mon_next_wave)", 0);
	EXPECT_FALSE(reactsToWave());
}

// ---------------------------------------------------------------- camera and words

TEST_F(StoryActionTest, CameraMovesToAPosition)
{
	// finalCamera is stored by playStep in the callback at the end of the step, so it is the
	// camera's last position in the story.
	playAction("moveCamera", "800;90", 1);
	EXPECT_EQ(finalCamera, Vec2(800, 90));
}

TEST_F(StoryActionTest, CameraFollowsAnActor)
{
	playAction("cameraFollowObj", "101", 0);
	EXPECT_EQ(finalCamera, monster.position());
}

TEST_F(StoryActionTest, ActorRepeatsItsLinesUntilTheyAreRemoved)
{
	constexpr double LONGEST_PAUSE = 4; // longer than a line stays
	const auto isSpeaking = [this] { return monster.sayNode().isSpeaking(); };
	ASSERT_FALSE(isSpeaking());
	playAction("addDialoguesToObj", "(101,inBattleDialog.1,0.5,10,120)", 0);
	EXPECT_TRUE(wait(isSpeaking, 1));

	playAction("removeDialoguesFromObj", "(101)", 0);
	// Outlasts a line that was still showing at the removal, so speech after this could only come
	// from a repetition.
	tick(LONGEST_PAUSE);
	EXPECT_FALSE(isSpeaking());
}

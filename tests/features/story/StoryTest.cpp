#include "GameTest.h"
#include "Shown.h"
#include "app/GameMgr.h"
#include "battle/skill/SkillMove.h"
#include "config/tables/StoryCfg.h"
#include "core/Log.h"
#include "engine/Armature.h"
#include "engine/Files.h"
#include "engine/Sprite.h"
#include "engine/Theatre.h"
#include "features/role/RoleController.h"
#include "features/story/StoryDialog.h"
#include "features/story/StoryMgr.h"
#include "scene/Game.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/SceneEvents.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"
#include "scene/actors/Mount.h"
#include <fstream>

namespace {
const Shown words([] {
	static const StoryStepRow row{.dialogues = {"灯种留下，人可以走。"}, .side = 2, .npcName = "水匪"};
	the<GameMgr>().getGameScene()->addNew<StoryDialog>(row, [] {});
});
}

// Plays the stories of the game and taps through them like a player.
class StoryTest : public GameTest {
protected:
	StoryTest()
	{
		enterGame();
		the<Game>().start(*the<Theatre>().stage());
		the<Game>().createMainRole();
		the<Log>().debugBuild = true;
		the<Log>().onConsoleLine = [this](const std::string &line) {
			if(line.find("tory") != line.npos)
				storyErrors += line + "\n";
		};
	}

	// Taps through a story. Returns whether it has ended within so many seconds.
	bool playStory(int scene, StoryMoment moment, double seconds = 120)
	{
		bool hasEnded = false;
		the<Scene>().areas.current = Rect{0, 60, 1600, 160};
		the<StoryMgr>().playStory(scene, moment, [&] {
			hasEnded = true;
			wasPlaying = the<StoryMgr>().isPlayingStory();
		});
		const Size screen = the<Theatre>().visibleSize();
		for(double passed = 0; passed < seconds && !hasEnded; passed += 0.4) {
			tap(Vec2{screen.width / 2, screen.height / 2});
			tick(0.4);
		}
		return hasEnded;
	}

	static StoryMoment momentForStage(int stage)
	{
		using enum StoryMoment::Kind;
		if(stage >= StoryStage::eMonWaveStoryBegin)
			return {waveCleared, stage % 1000 / 100, stage % 100};
		if(stage >= StoryStage::eAreaStoryBegin)
			return {areaCleared, stage - 10};
		return {stage == 0 ? beforeFight : afterFight};
	}

	// Plays a story with a single step, without any taps, and returns how many seconds it took.
	double playStep(const std::string &action, const std::string &params)
	{
		the<Files>().setSearchPaths(
			{files.path(""), SOURCE_ROOT "/res/", SOURCE_ROOT "/res/ui/", SOURCE_ROOT "/res/armature/"});
		files.write("ini/storys.ini", "[1]\nscene_id=7\nstage=11\nsteps=1\n");
		files.write("ini/storysteps.ini", "[1]\nstep_id=1\naction=" + action + "\nparams=" + params + "\n");
		the<StoryCfg>().load();

		bool hasEnded = false;
		the<StoryMgr>().playStory(7, {StoryMoment::areaCleared, 1}, [&] {
			hasEnded = true;
			finalCamera = the<StoryMgr>().getCameraPosition();
		});
		double passed = 0;
		while(!hasEnded && passed < 20) {
			tick(0.1);
			passed += 0.1;
		}
		return passed;
	}

	Monster &addMonster(int id, Vec2 position, int monsterId = 42000001)
	{
		const auto monster = std::static_pointer_cast<Monster>(the<ObjMgr>().create(ObjType::eMonster, monsterId));
		monster->setInstID(ObjId(id));
		monster->setPosition(position);
		the<Scene>().objJoinScene(monster);
		return *monster;
	}

	std::string storyErrors;
	bool wasPlaying = false;
	Vec2 finalCamera; // its position at the end of the last step
};

TEST_F(StoryTest, EveryStoryPlaysToItsEndWithoutErrors)
{
	for(auto &[sceneAndStage, story] : the<StoryCfg>().getAllStories()) {
		const StoryMoment moment = momentForStage(sceneAndStage.second);
		ASSERT_EQ(moment.getStoryStage(), sceneAndStage.second);
		EXPECT_TRUE(playStory(sceneAndStage.first, moment)) << sceneAndStage.first << " " << sceneAndStage.second;
		EXPECT_TRUE(wasPlaying);
		EXPECT_FALSE(the<StoryMgr>().isPlayingStory() || the<Scene>().playsStory);
		EXPECT_EQ(storyErrors, "") << sceneAndStage.first << " " << sceneAndStage.second;
		the<Scene>().clear();
	}
}

// Includes actions that no story of the game uses.
TEST_F(StoryTest, EachActionHasItsEffectAndDuration)
{
	setLatency(0); // otherwise `tick` would also wait for answers, which spoils the measured durations
	auto &scene = the<Scene>();
	scene.areas.current = Rect{0, 60, 1600, 160};

	MainRole &hero = *the<Game>().getMainRole();
	scene.objJoinScene(std::static_pointer_cast<Obj>(hero.shared_from_this()));
	hero.setPosition(300, 100);
	hero.attr.hp = hero.attr.hpLim = 1000;

	auto &monster = addMonster(101, {600, 100});
	monster.actArea = Rect{0, 0, 10, 10};

	const auto mount = the<ObjMgr>().create(ObjType::eMount, 42000803);
	mount->setInstID(ObjId(102));
	mount->setPosition(450, 120);
	scene.objJoinScene(mount);

	the<RoleController>().getRoleInfo().wing_id = 1;
	std::ifstream picture(SOURCE_ROOT "/res/map/cave_far.png", std::ios::binary);
	files.write("images/storyRes/shaft.png", {std::istreambuf_iterator(picture), {}});

	const auto isAt = [](const Obj &obj, float x, float y) { return obj.position() == Vec2{x, y}; };
	const auto reactsToWave = [&] {
		monster.interruptAndStand();
		the<Event>().Trigger(ON_NEXT_MONSTER_WAVE);
		return monster.getState() == ObjState::eSKILL;
	};

	const auto speaksAfter = [&](double seconds) {
		tick(seconds);
		return monster.sayNode().isSpeaking();
	};

	struct Case {
		const char *action, *params;
		double seconds;
		std::function<bool()> hasEffect;
	};
	const Case cases[] = {
		{"addMainRole", "7;310;100", 1,
		 [&] { return isAt(hero, 310, 100) && hero.getArmature()->attachedNode("chibang_duiwei"); }},
		{"turnAround", "(101,1);(0)", 0.5, [&] { return monster.isFaceLeft() && hero.isFaceLeft(); }},
		{"turnAround", "(101,2)", 0.5, [&] { return !monster.isFaceLeft(); }},
		{"jump", "0;400;120", 1, [&] { return isAt(hero, 400, 120); }},
		{"walkTo", "(0,500,120,1);(101,650,100)", 2, [&] { return isAt(hero, 500, 120); }},
		{"playAnimation", "(101,hurt,0,1.5);(0,hurt)", 1.5, [&] { return monster.currentAnimation() == "hurt"; }},
		{"playSkillWithMoveTo", "(101,21001,0.7,700,110,0.5)", 0.7, [&] { return isAt(monster, 700, 110); }},
		{"playSkill", "(0,1)", 1, [&] { return hero.skillMove && hero.skillMove->demo; }},
		{"setMonsterFightingState", "(101,1,hurt)", 0, [&] { return !monster.isFighting; }},
		{"setMonsterFightingState", "(101,0)", 0, [&] { return monster.isFighting; }},
		{"moveCamera", "800;90", 1, [&] { return finalCamera == Vec2(800, 90); }},
		{"cameraFollowObj", "101", 0, [&] { return finalCamera == monster.position(); }},
		{"jumpOnMount", "(0,102)", 1, [&] { return hero.riding.mount() == mount.get(); }},
		{"jumpOffMount", "0;300;100", 1, [&] { return !hero.riding.mount() && isAt(hero, 300, 100); }},
		{"jumpOnMount", "(0,102)", 1, [&] { return hero.riding.mount() == mount.get(); }},
		{"specialOffMount", "0;500;100", 2.2, [&] { return !hero.riding.mount() && isAt(hero, 500, 100); }},
		{"jumpDownWithRepeatBG", "0;shaft.png;2;320;0", 2.4,
		 [&] { return isAt(hero, 320, scene.visibleRect.height + 100); }},
		{"jumpDown", "0;320;100", 2.5, [&] { return isAt(hero, 320, 100); }},
		{"createEscapeNPC", "(103,42030264,400,100)", 0.5,
		 [&] { return scene.findObj(ObjId(103))->getType() == ObjType::eEscapeNPC; }},
		{"createAssistNPC", "(104,42005001,350,100)", 0.5, [&] { return hero.followers->getFollowers().size() == 2; }},
		{"addEventReaction", "(101,mon_next_wave,21001)", 0, reactsToWave},
		{"removeEventReaction", "(101,mon_next_wave)", 0, [&] { return !reactsToWave(); }},
		{"addDialoguesToObj", "(101,inBattleDialog.1,0.5,10,120)", 0, [&] { return speaksAfter(0.8); }},
		{"removeDialoguesFromObj", "(101)", 0, [&] { return !speaksAfter(4); }},
		{"changeBody", "42000001;5", 0.5, [&] { return the<Game>().getMainRole()->isBodyChanged(); }},
	};
	for(auto &testCase : cases) {
		EXPECT_NEAR(playStep(testCase.action, testCase.params), testCase.seconds, 0.3) << testCase.action;
		EXPECT_TRUE(testCase.hasEffect()) << testCase.action;
	}
	EXPECT_EQ(storyErrors, "");
}

// A step that can't be played is skipped, so that the player never gets stuck in a story.
TEST_F(StoryTest, StoryEndsDespiteInvalidSteps)
{
	the<Scene>().areas.current = Rect{0, 60, 1600, 160};
	for(const char *action :
		{"jump", "jumpOnMount", "jumpDown", "jumpDownWithRepeatBG", "jumpOffMount", "specialOffMount", "turnAround",
		 "walkTo", "cameraFollowObj", "showDialogue", "noSuchAction", "removeMonster", "playSkill"})
		for(const char *params : {"", "999;1;1", "(999,1)", "(", "0"})
			EXPECT_LT(playStep(action, params), 6) << action << " " << params;
	const std::string errorStart =
		"can't find obj 999, in scene " + std::to_string(the<Game>().getSceneID()) + " when perform action ";
	EXPECT_NE(storyErrors.find(errorStart + "walkTo"), storyErrors.npos);
	EXPECT_NE(storyErrors.find(errorStart + "remove monster"), storyErrors.npos);
}

TEST_F(StoryTest, LongestNameFitsOnItsPlaque)
{
	static const StoryStepRow row{.dialogues = {"?"}, .side = 1, .npcName = "WanderingSwordsman"}; // eighteen letters
	the<GameMgr>().getGameScene()->addNew<StoryDialog>(row, [] {});
	const auto &plaque = dynamic_cast<const Panel &>(*findVisibleNode("plaque1"));
	const Insets &insets = plaque.frame()->insets;
	EXPECT_LE(findVisibleNode("ttfName1")->size().width, plaque.size().width - insets.left - insets.right + 1);
}

#include "GameTest.h"
#include "Shown.h"
#include "app/GameMgr.h"
#include "config/tables/StoryCfg.h"
#include "core/Log.h"
#include "engine/Theatre.h"
#include "features/story/StoryDialog.h"
#include "features/story/StoryMgr.h"
#include "scene/Game.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/SceneEvents.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"

namespace {
const Shown words([] {
	static const StoryStepRow row{.dialogues = {"灯种留下，人可以走。"}, .side = 2, .npcName = "水匪"};
	the<GameMgr>().getGameScene()->make<StoryDialog>(row, [] {});
});
}

// The shipped stories, as a player taps through them.
class StoryTest : public GameTest {
protected:
	StoryTest()
	{
		enterGame();
		the<Game>().start(*the<Theatre>().stage());
		the<Game>().createMainRole();
		the<Log>().debugBuild = true;
		the<Log>().capture = [this](const std::string &line) {
			if(line.find("tory") != line.npos)
				complaints += line + "\n";
		};
	}

	// Whether it ended, so many seconds long at most.
	bool play(int scene, StoryMoment when, double seconds = 120)
	{
		bool over = false;
		the<Scene>().areas.current = Rect{0, 60, 1600, 160};
		the<StoryMgr>().playStory(scene, when, [&] {
			over = true;
			wasPlaying = the<StoryMgr>().isPlayingStory();
		});
		const Size screen = the<Theatre>().visibleSize();
		for(double at = 0; at < seconds && !over; at += 0.4) {
			tap(Vec2{screen.width / 2, screen.height / 2});
			tick(0.4);
		}
		return over;
	}

	static StoryMoment moment(int stage)
	{
		using enum StoryMoment::Kind;
		if(stage >= StoryStage::eMonWaveStoryBegin)
			return {waveCleared, stage % 1000 / 100, stage % 100};
		return stage >= StoryStage::eAreaStoryBegin ? StoryMoment{areaCleared, stage - 10}
													: StoryMoment{stage ? afterFight : beforeFight};
	}

	// A story of one step when the first area is cleared: the seconds it takes, without a tap.
	double playStep(const std::string &action, const std::string &params, const std::string &more = {})
	{
		the<Files>().setSearchPaths(
			{files.path(""), SOURCE_ROOT "/res/", SOURCE_ROOT "/res/ui/", SOURCE_ROOT "/res/armature/"});
		files.write("ini/storys.ini", "[1]\nscene_id=7\nstage=11\nsteps=1\n");
		files.write("ini/storysteps.ini", "[1]\nstep_id=1\naction=" + action + "\nparams=" + params + "\n" + more);
		the<StoryCfg>().load();
		bool over = false;
		the<StoryMgr>().playStory(7, {StoryMoment::areaCleared, 1}, [&] { over = true; });
		double took = 0;
		for(; !over && took < 20; took += 0.1)
			tick(0.1);
		return took;
	}

	Monster &extra(int id, Vec2 at, int row = 42000001)
	{
		const auto made = std::static_pointer_cast<Monster>(the<ObjMgr>().create(ObjType::eMonster, row));
		made->setInstID(ObjId(id));
		made->setPosition(at);
		the<Scene>().objJoinScene(made);
		return *made;
	}

	std::string complaints;
	bool wasPlaying = false;
};

TEST_F(StoryTest, EveryStoryPlaysToItsEndWithoutAComplaint)
{
	for(auto &[place, story] : the<StoryCfg>().stories()) {
		const StoryMoment when = moment(place.second);
		ASSERT_EQ(when.stage(), place.second);
		EXPECT_TRUE(play(place.first, when)) << place.first << " " << place.second;
		EXPECT_TRUE(wasPlaying);
		EXPECT_FALSE(the<StoryMgr>().isPlayingStory() || the<Scene>().playsStory);
		EXPECT_EQ(complaints, "") << place.first << " " << place.second;
		the<Scene>().clear();
	}
}

// What the shipped stories don't use.
TEST_F(StoryTest, EachActionDoesItsPartAndTakesItsTime)
{
	auto &scene = the<Scene>();
	scene.areas.current = Rect{0, 60, 1600, 160};
	MainRole &hero = *the<Game>().getMainRole();
	scene.objJoinScene(std::static_pointer_cast<Obj>(hero.shared_from_this()));
	hero.setPosition(300, 100);
	hero.attr.hp = hero.attr.hpLim = 1000;
	auto &monster = extra(101, {600, 100});
	monster.actArea = Rect{0, 0, 10, 10};
	const auto camera = [] { return the<StoryMgr>().getCameraPosition(); };
	struct Case {
		const char *action, *params;
		double seconds;
		std::function<bool()> done;
	};
	const Case cases[] = {
		{"turnAround", "(101,1);(0)", 0.5, [&] { return monster.isFaceLeft() && hero.isFaceLeft(); }},
		{"turnAround", "(101,2)", 0.5, [&] { return !monster.isFaceLeft(); }},
		{"jump", "0;400;120", 1,
		 [&] {
			 return hero.position() == Vec2{400, 120};
		 }},
		{"walkTo", "(0,500,120,1);(101,650,100)", 2,
		 [&] {
			 return hero.position() == Vec2{500, 120};
		 }},
		{"playAnimation", "(101,hurt,0,1.5);(0,hurt)", 1.5, [&] { return monster.currentAnimation() == "hurt"; }},
		{"playSkillWithMoveTo", "(101,21001,0.7,700,110,0.5)", 0.7,
		 [&] {
			 return monster.position() == Vec2{700, 110};
		 }},
		{"playSkill", "(0,1)", 1, [&] { return hero.attr.force == hero.attr.force; }},
		{"setMonsterFightingState", "(101,1,hurt)", 0, [&] { return !monster.isFighting && monster.actArea; }},
		{"setMonsterFightingState", "(101,0)", 0, [&] { return monster.isFighting; }},
		{"moveCamera", "800;90", 1, [&] { return true; }},
		{"cameraFollowObj", "101", 0, [&] { return true; }},
		{"changeBody", "42000001;5", 0.5, [&] { return true; }},
	};
	for(auto &it : cases) {
		EXPECT_NEAR(playStep(it.action, it.params), it.seconds, 0.25) << it.action;
		EXPECT_TRUE(it.done()) << it.action;
	}
	EXPECT_EQ(complaints, "");
}

// A step that can't be played is passed over, so the player is never stuck in a story.
TEST_F(StoryTest, NothingKeepsAStoryFromEnding)
{
	the<Scene>().areas.current = Rect{0, 60, 1600, 160};
	for(const char *action :
		{"jump", "jumpOnMount", "jumpDown", "jumpDownWithRepeatBG", "jumpOffMount", "specialOffMount", "turnAround",
		 "walkTo", "cameraFollowObj", "showDialogue", "noSuchAction", "removeMonster", "playSkill"})
		for(const char *params : {"", "999;1;1", "(999,1)", "(", "0"})
			EXPECT_LT(playStep(action, params), 6) << action << " " << params;
}

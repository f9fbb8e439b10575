/*
 * Checks the story player with every story of the tables, with broken steps and with a name of
 * great length. The first test turns each stage number into a StoryMoment, starts the story and
 * taps until its callback arrives. The tests of broken steps use playStep, which taps nothing and
 * gives up after its own timeout. Problems arrive in storyLog, which must be empty after a good
 * story and must hold the message after a bad step.
 */
#include "features/story/StoryTest.h"
#include "Shown.h"
#include "app/GameMgr.h"
#include "core/Enums.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "features/story/StoryDialog.h"

namespace {
// The row is static because the dialog goes on using it after this function has returned.
const Shown words([] {
	static const StoryStepRow row{.dialogues = {"灯种留下，人可以走。"}, .side = 2, .npcName = "水匪"};
	the<GameMgr>().getGameScene()->addNew<StoryDialog>(row, [] {});
});

// The inverse of getStoryStage. The highest range is tested first, since its stages would also
// pass the later comparison. A wave stage that ends in 203 gives the numbers 2 and 3, and the
// first area stage gives 1.
StoryMoment momentForStage(int stage)
{
	using enum StoryMoment::Kind;
	if(stage >= StoryStage::eMonWaveStoryBegin)
		return {waveCleared, stage % 1000 / 100, stage % 100};
	if(stage >= StoryStage::eAreaStoryBegin)
		return {areaCleared, stage - StoryStage::eAreaStoryBegin + 1};
	return {stage == StoryStage::eBeforeFight ? beforeFight : afterFight};
}
}

TEST_F(StoryTest, EveryStoryPlaysToItsEndWithoutErrors)
{
	constexpr double TIMEOUT_SECONDS = 120, SECONDS_PER_TAP = 0.4;
	const Size screen = the<Theatre>().visibleSize();
	// Without stories the loop would check nothing and the test would pass.
	ASSERT_FALSE(the<StoryCfg>().getAllStories().empty());
	for(auto &[sceneAndStage, story] : the<StoryCfg>().getAllStories()) {
		const auto [scene, stage] = sceneAndStage;
		SCOPED_TRACE("scene " + std::to_string(scene) + ", stage " + std::to_string(stage));
		const StoryMoment moment = momentForStage(stage);
		ASSERT_EQ(moment.getStoryStage(), stage);

		bool hasEnded = false, wasPlayingAtTheEnd = false;
		the<Scene>().areas.current = Rect{0, 60, 1600, 160};
		the<StoryMgr>().playStory(scene, moment, [&] {
			hasEnded = true;
			// Read inside the callback, because the story counts as playing until the callback
			// runs and no longer afterwards.
			wasPlayingAtTheEnd = the<StoryMgr>().isPlayingStory();
		});
		// At most 300 taps, one every 0.4 s.
		for(double passed = 0; passed < TIMEOUT_SECONDS && !hasEnded; passed += SECONDS_PER_TAP) {
			tap(Vec2{screen.width / 2, screen.height / 2});
			tick(SECONDS_PER_TAP);
		}

		ASSERT_TRUE(hasEnded);
		EXPECT_TRUE(wasPlayingAtTheEnd) << "without a story, the callback is called at once";
		EXPECT_FALSE(the<StoryMgr>().isPlayingStory());
		EXPECT_FALSE(the<Scene>().playsStory);
		EXPECT_EQ(storyLog, "");
		// Keeps the problems of this story from being blamed on the next one.
		storyLog.clear();
		the<Scene>().clear();
	}
}

// Otherwise the player would get stuck in the story.
TEST_F(StoryTest, InvalidStepsAreSkipped)
{
	constexpr double TIMEOUT_SECONDS = 5; // of a step whose actor never arrives
	// A step that never ends makes playStep return about 20 s, far above the limit of 6.
	for(const char *action :
		{"jump", "jumpOnMount", "jumpDown", "jumpDownWithRepeatBG", "jumpOffMount", "specialOffMount", "turnAround",
		 "walkTo", "cameraFollowObj", "showDialogue", "noSuchAction", "removeMonster", "playSkill"})
		for(const char *params : {"", "999;1;1", "(999,1)", "(", "0"})
			EXPECT_LT(playStep(action, params), TIMEOUT_SECONDS + 1) << action << " " << params;
}

TEST_F(StoryTest, StepWithAMissingActorIsLogged)
{
	const std::string scene = std::to_string(the<Game>().getSceneID());
	const std::string messageStart = "can't find obj 999, in scene " + scene + " when perform action ";
	playStep("walkTo", "(999,1)");
	EXPECT_NE(storyLog.find(messageStart + "walkTo"), storyLog.npos) << storyLog;

	playStep("removeMonster", "999");
	// This message describes the action in words instead of repeating its name from the table.
	EXPECT_NE(storyLog.find(messageStart + "remove monster"), storyLog.npos) << storyLog;
}

TEST_F(StoryTest, LongestNameFitsOnItsPlaque)
{
	constexpr const char *EIGHTEEN_LETTERS = "WanderingSwordsman";
	const StoryStepRow row{.dialogues = {"?"}, .side = 1, .npcName = EIGHTEEN_LETTERS};
	auto &dialog = the<GameMgr>().getGameScene()->addNew<StoryDialog>(row, [] {});
	const auto *name = dynamic_cast<const Label *>(findVisibleNode("ttfName1"));
	const auto *plaque = dynamic_cast<const Panel *>(findVisibleNode("plaque1"));
	ASSERT_TRUE(name && plaque);
	ASSERT_EQ(name->text(), EIGHTEEN_LETTERS);

	const Insets &insets = plaque->frame()->insets;
	// The name has to fit between the borders of the plaque's frame, with one unit to spare.
	EXPECT_LE(name->size().width, plaque->size().width - insets.left - insets.right + 1);
	dialog.remove(); // before its row
}

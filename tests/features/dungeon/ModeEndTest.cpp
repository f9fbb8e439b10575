/*
 * Checks what follows the end of a level: the result screens take their content from the scene's
 * mode, and screens suggested after a defeat open with loaded figures. `TeamMode` supplies fixed
 * rewards and records how the result screen calls it. The second test opens each suggested screen
 * at the moment the hero arrives in town, while loading is still going on.
 */
#include "battle/show/SceneEffect.h"
#include "features/GrownTest.h"
#include "features/dungeon/DungeonController.h"
#include "features/dungeon/DungeonFailUI.h"
#include "features/dungeon/DungeonResultUI.h"
#include "scene/SceneEvents.h"
#include "scene/SceneFeature.h"
#include "scene/Victory.h"
#include "ui/Dialog.h"
#include "ui/Navigation.h"
#include "ui/UIMgr.h"

namespace {
struct TeamMode : SceneFeature {
	Victory getVictoryRewards() override
	{
		return {.rewards = {{RewardType::eGold, 10}, {RewardType::eCoin, 900}, {RewardType::eGoods, 3, 91170001}},
				.leftText = "5230 (37%)",
				.rightText = "2",
				.isTeamResult = true};
	}
	void onVictoryScreenSeen() override { calls += "seen "; }
	void leaveAfterResult() override { calls += "on "; }
	bool showsAdviceAfterDefeat() override { return false; }
	// One string for all calls, so a comparison shows their order and that none came twice.
	std::string calls;
};

class DefeatAdviceTest : public Grown<GameTest> {
protected:
	static std::vector<Graph *> findFigures(const Node &parent) // without effects
	{
		std::vector<Graph *> figures;
		for(Node *part : parent.children()) {
			if(auto *figure = dynamic_cast<Graph *>(part); figure && !dynamic_cast<SceneEffect *>(part))
				figures.push_back(figure);
			// Effects aren't collected themselves, but their children are still searched.
			std::ranges::copy(findFigures(*part), std::back_inserter(figures));
		}
		return figures;
	}
};
}

// The result screens ask the scene's mode what to show.
TEST_F(GamePictureTest, GameModeDecidesWhatTheResultScreensShow)
{
	enterGame();
	enterBarrier(41000201);
	TeamMode mode;
	// The mode has to be registered before the result screen opens and asks for it.
	the<SceneFeatures>().registerMode({SceneType::stCopy}, mode);
	DungeonResultUI::showDlg();
	tick(5);
	savePicture("team_victory");
	tap("btnContinue");
	EXPECT_EQ(mode.calls, "seen on ");

	tick(1);
	DungeonFailUI::showDlg();
	tick(1);
	EXPECT_FALSE(findVisibleNode("nodeEvalution"));
}

// A suggested screen opens while the town's characters are still loading.
TEST_F(DefeatAdviceTest, ScreensSuggestedAfterADefeatShowLoadedFigures)
{
	for(const int function :
		{FunctionIDS::Skill, FunctionIDS::Mount, FunctionIDS::AttForm, FunctionIDS::ShiningWeapon}) {
		SCOPED_TRACE(function);
		enterBarrier(41000201);
		// Opens the screen from within the arrival event instead of after the wait. The handler is
		// registered anew in each round, for that round's function.
		const auto arrival = the<Event>().Register(ON_ENTER_SCENE, [=](int64_t) { goToFunction(function, {}, true); });
		the<DungeonController>().leaveDungeon();
		ASSERT_TRUE(wait([] { return !the<UIMgr>().getShowingDlgs().empty(); }));
		tick(0.4);
		const auto figures = findFigures(*the<UIMgr>().getShowingDlgs().back());
		EXPECT_FALSE(figures.empty());
		for(const Graph *figure : figures)
			EXPECT_TRUE(figure->isResLoaded());
		// The next round waits until any dialog is shown, so none may be left over from this one.
		the<UIMgr>().closeAllDlg();
	}
}

#include "GameTest.h"
#include "features/dungeon/DungeonFailUI.h"
#include "features/dungeon/DungeonResultUI.h"
#include "scene/SceneFeature.h"
#include "scene/Victory.h"

namespace {
struct TeamMode : SceneFeature {
	Victory victory() override
	{
		return {.rewards = {{RewardType::eGold, 10}, {RewardType::eCoin, 900}, {RewardType::eGoods, 3, 91170001}},
				.left = "5230 (37%)",
				.right = "2",
				.ofTeam = true};
	}
	void victorySeen() override { diary += "seen "; }
	void goOn() override { diary += "on "; }
	bool advises() override { return false; }
	std::string diary;
};
}

// The screens ask the mode of the scene, whichever it is.
TEST_F(GamePictureTest, AModeSaysHowItsFightsEnd)
{
	enterGame();
	enterBarrier(41000201);
	TeamMode mode;
	the<SceneFeatures>().enter({SceneType::stCopy}, mode);
	DungeonResultUI::showDlg();
	tick(5);
	picture("team_victory");
	tap("btnContinue");
	EXPECT_EQ(mode.diary, "seen on ");
	tick(1);
	DungeonFailUI::showDlg();
	tick(1);
	EXPECT_FALSE(seen("nodeEvalution"));
}

/*
 * Checks the tapping minigame, first as part of a skill and then as a game that the tests put on
 * the stage themselves. Taps on the button at the right edge either release the skill's bullets or
 * lead to the next level, which a callback reports. Ticks let animations and the time limit run,
 * after which the attack buttons of the fighting screen are compared with their state before the
 * game.
 */
#include "features/qte/QuickClick.h"
#include "battle/skill/SkillMove.h"
#include "hud/FightingUI.h"
#include "scene/BrawlHeroTest.h"

class QuickClickTest : public BrawlHeroTest {};

TEST_F(QuickClickTest, TapsAddBulletsToASkill)
{
	constexpr int MACE = 30902;
	hero().launchSkillMove(*the<SkillCfg>().getSkillMoveLevel(MACE, 1, 1));
	tick(0.2);
	const auto countBullets = [] { return the<Scene>().findObjsByType(ObjType::eFlyEffect).size(); };
	// The skill holds its bullets back, so none fly until the taps below release them.
	ASSERT_FALSE(hero().skillMove->heldBullets.empty());
	EXPECT_EQ(countBullets(), 0u);

	for(int i = 0; i < 3; i++)
		tap(Vec2{the<Theatre>().visibleSize().width - 100, the<Theatre>().visibleSize().height / 2});
	tick(0.1);
	EXPECT_GT(countBullets(), 0u);
}

TEST_F(QuickClickTest, EachLevelIsReachedAfterEnoughTaps)
{
	std::vector<int> reachedLevels;
	const auto game = std::make_shared<QuickClick>(
		TapGame{.seconds = 3, .levels = 2, .tapsPerLevel = {3, 5}, .onLevelReached = [&](int level) {
					reachedLevels.push_back(level);
				}});
	// Taken right after construction, while the praise is still the last child. The test's own
	// pointer keeps the node alive after the game leaves the stage.
	const Node &lastPraise = *game->children().back();
	the<Theatre>().stage()->add(game, LayerOrder::eMiniGameLayer);
	tick(0.1);
	EXPECT_FALSE(the<Huds>().at(HudKind::fighting)->blockWithTag(4000).visible());

	const Vec2 button{the<Theatre>().visibleSize().width - 100, the<Theatre>().visibleSize().height / 2};
	tap(button);
	tap(button);
	EXPECT_TRUE(reachedLevels.empty());

	// The pad's button counts as the third tap, which completes level 1.
	pressPadButton("buttonB");
	EXPECT_EQ(reachedLevels, std::vector{1});
	EXPECT_FALSE(hero().skillMove); // the button doesn't make the hero attack

	tap(button);
	tap(button);
	tick(0.15);
	EXPECT_TRUE(lastPraise.visible());
	EXPECT_FLOAT_EQ(lastPraise.scaleX(), 1) << "the tap's short animation replaces the longer one of the praise";

	tap(button);
	tap(button);
	// Thresholds count from the start of the game. Only four taps follow level 1, too few for a
	// fresh count of five, but the fifth tap overall already reached level 2. Further taps report
	// nothing more.
	EXPECT_EQ(reachedLevels, (std::vector{1, 2}));

	tick(3);
	EXPECT_TRUE(the<Huds>().at(HudKind::fighting)->blockWithTag(4000).visible());
}

TEST_F(QuickClickTest, ButtonsHiddenDuringTheMinigameStayHidden)
{
	auto &hud = *the<Huds>().get<FightingUI>();
	the<Theatre>().stage()->add(std::make_shared<QuickClick>(TapGame{.seconds = 0.5}), LayerOrder::eMiniGameLayer);
	// Hidden while the game runs. The end of the game after half a second must not bring the
	// buttons back.
	hud.setAttackBtnsVisible(false);
	tick(1);
	EXPECT_FALSE(hud.blockWithTag(4000).visible());
	hud.setAttackBtnsVisible(true);
	EXPECT_TRUE(hud.blockWithTag(4000).visible());
}

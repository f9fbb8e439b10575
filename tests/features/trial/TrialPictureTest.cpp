/*
 * Walks through the trials: the list of gates, the choice of difficulty, fights, payment and
 * completion with one tap. TrialPlayer supplies the steps that the tests share, such as openTrials
 * and startTrial. Records and attributes are changed on the server's side before the screen or the
 * fight that depends on them opens, and the results are read from labels, the scene or the
 * player's data.
 */
#include "AlertHand.h"
#include "ScreenState.h"
#include "Shown.h"
#include "TextsIn.h"
#include "config/tables/TrialBarrierCfg.h"
#include "features/trial/TrialBarrierInfoUI.h"
#include "features/trial/TrialBarrierOneKeyUI.h"
#include "features/trial/TrialDungeonUI.h"
#include "features/trial/TrialPlayer.h"
#include "gameserver/Strength.h"
#include "gameserver/Trials.h"
#include "scene/Scene.h"
#include "scene/SceneFeature.h"
#include "scene/actors/Monster.h"
#include "scene/brains/Brain.h"
#include "ui/TipsManager.h"

namespace {
const Shown rings([] { TrialDungeonUI::showDlg(*the<TrialBarrierCfg>().get_barrier(1)); });
const Shown lock([] { TrialBarrierOneKeyUI::showDlg(1); });
const Shown booklet([] { TrialBarrierInfoUI::showDlg(); });

class TrialPictureTest : public TrialPlayer<GamePictureTest> {
protected:
	TrialPictureTest() : TrialPlayer(30) {}
};
}

TEST_F(TrialPictureTest, GatesShowTheRemainingAttempts)
{
	openTrials();
	savePicture("trials");
	EXPECT_EQ(shownAttempts(TOAD), "2/2");
}

TEST_F(TrialPictureTest, ClosedTrialShowsItsOpeningDays)
{
	openTrials();
	tapRow("nodeBarrierList", CART);
	savePicture("trials_shut");
	// A closed trial answers the tap with a tip instead of its dialog, so the days are looked for
	// in the tip's panel.
	const Node *panel = the<TipsManager>().currentPanel();
	ASSERT_TRUE(panel);
	EXPECT_TRUE(isTextVisible(*panel, "周二、周五、周日"));
	EXPECT_FALSE(isScreenOpen("TrialDungeonUI"));
}

TEST_F(TrialPictureTest, OpenTrialOffersThreeDifficulties)
{
	openTrials();
	tapRow("nodeBarrierList", TOAD);
	ASSERT_TRUE(wait(hasOpened<TrialDungeonUI>));
	savePicture("trials_rings");
	EXPECT_EQ(readLabel("ttfBarrierName"), "天禄关");
	EXPECT_EQ(readLabel("ttfEnterTimes"), "2");
	EXPECT_EQ(findList("nodeDungeonList").get_total_cell(), 3);
}

TEST_F(TrialPictureTest, HurtToadChangesItsPosture)
{
	// A strong hero, so that a few hits suffice.
	setAttributesFrom(player(), "test", {{BattleAttribute::total_attack, 9000}, {BattleAttribute::hit, 9000}});
	tick(0.2);
	startTrial(TOAD, EASY);
	const Monster &toad = *the<Scene>().getAreaMonsters(true).at(0);
	hero().brain->start();
	// The toad changes its posture below nine tenths of its health, so the fight needs to go only
	// that far.
	ASSERT_TRUE(wait([&] { return toad.attr.hp < toad.attr.hpLim * 0.9; }, 60));
	savePicture("trials_toad");
	EXPECT_EQ(toad.ownIdleMovement, "stand90Hp");
}

TEST_F(TrialPictureTest, VictoryPaysCoinsAndStartsACooldown)
{
	startTrial(TOAD, EASY);
	const int coinsBefore = player().role.ga.coin;
	// Reports the last area as cleared, which brings the victory without a fight.
	the<SceneFeatures>().getCurrentFeature().onLastAreaCleared();
	ASSERT_TRUE(wait([this] { return findVisibleNode("btnContinue"); }));
	tick(2); // until the coins are counted
	savePicture("trials_won");
	// 450 * 16 = 7200, and with the added half 10800. Multiplying by 3 before dividing by 2 keeps
	// the integer result exact.
	EXPECT_EQ(player().role.ga.coin - coinsBefore, 450 * 16 * 3 / 2)
		<< "the easiest toad pays for 16 levels, and VIP adds half";

	tap("btnContinue");
	waitForTrials();
	savePicture("trials_rest");
	// The number before the slash counts the attempts left: one of two is used up.
	EXPECT_EQ(shownAttempts(TOAD), "1/2");

	tap("btnClearCD");
	EXPECT_NE(alertText().find("17元宝"), std::string::npos) << alertText();
	tapAlertButton("btnOk");
	tick(0.5);
	EXPECT_FALSE(findVisibleNode("nodeCD"));
}

TEST_F(TrialPictureTest, MonstersAttackTheCart)
{
	// The cart's trial opens on Tuesday, Friday and Sunday only, and the test starts on a day when
	// it is closed.
	advanceDays(1); // to Friday, when this trial is open
	startTrial(CART, EASY);
	tick(3); // until the attackers have reached the cart
	savePicture("trials_cart");
	const auto carts = the<Scene>().findObjsByType(ObjType::eAssistNPC);
	// Ends the test unless there is exactly one cart, since carts[0] is read below.
	ASSERT_EQ(carts.size(), 1u);
	const auto monsters = the<Scene>().getAreaMonsters();
	EXPECT_FALSE(monsters.empty());
	for(Monster *monster : monsters)
		EXPECT_EQ(monster->getTarget(), carts[0]);
}

TEST_F(TrialPictureTest, BladesAttackTheHero)
{
	startTrial(SURVIVAL, EASY);
	tick(3); // until the attackers have reached the hero
	savePicture("trials_blades");
	const auto monsters = the<Scene>().getAreaMonsters();
	EXPECT_FALSE(monsters.empty());
	for(const Monster *monster : monsters) // A monster has no target for a moment after it has attacked.
		EXPECT_TRUE(wait([&] { return monster->getTarget() == &hero(); }, 3));
}

TEST_F(TrialPictureTest, OneTapCompletesTheRemainingTrialsOfTheDay)
{
	constexpr int SWEEP_LEVEL = 52, COINS = 5000000;
	makeAdvanced(player(), SWEEP_LEVEL, COINS);
	tick(0.2);
	// The test opens the trials only after the announcements are over, so that they don't get in
	// the way of its taps.
	ASSERT_TRUE(wait(areAnnouncementsOver));
	// Must be set before the trials open. With the easy and the medium toad passed, the harder of
	// the two is offered, as the label below shows.
	player().data<TrialRecord>().passed = {101, 102}; // the easy and the medium toad
	openTrials();
	savePicture("trials_old");

	tap("btnOneKey");
	ASSERT_TRUE(wait(hasOpened<TrialBarrierOneKeyUI>));
	savePicture("trials_onekey");
	EXPECT_EQ(readLabel("ttfTargetBarrierInfo"), "天禄关银蟾(lv.17)");
	EXPECT_EQ(readLabel("ttfTimes"), "2");
	EXPECT_EQ(readLabel("ttfCost"), "20");

	tap("btnOneKeyTrial");
	// The dialog closes by itself when the trials are done; both attempts are then used up.
	ASSERT_TRUE(wait([] { return !isScreenOpen("TrialBarrierOneKeyUI"); }));
	tick(0.5);
	EXPECT_EQ(shownAttempts(TOAD), "0/2");
}

TEST_F(TrialPictureTest, BookletExplainsTheTrials)
{
	TrialBarrierInfoUI::showDlg();
	ASSERT_TRUE(wait(hasOpened<TrialBarrierInfoUI>));
	savePicture("trials_booklet");
	// Only the booklet's own dialog is searched, so the same words elsewhere on the stage wouldn't
	// count.
	EXPECT_TRUE(isTextVisible(*TrialBarrierInfoUI::getBuiltInstance()->dialog(), "时限之内打倒金蟾"));
}

#include "features/dungeon/CampaignSweep.h"
#include "features/dungeon/DungeonSweepUI.h"
#include "features/guide/GuideTest.h"
#include "features/sacredweapon/SacredWeaponController.h"
#include "gameserver/SacredWeapons.h"
#include "net/messages/pt_12.h"
#include "net/messages/pt_15.h"

// The guides to the first sacred weapon, the bell, and to its materials.
class GuideSacredWeaponTest : public GrownGuideTest {
protected:
	static constexpr int WICK = 89030101, STONE = 89030102; // materials
	static constexpr int FIRST_BARRIER = 41000201, BARRIER_WITH_WICKS = 41000204;

	void activateBell()
	{
		putIntoBag(player(), BELL_SOUL, 10);
		the<SacredWeaponController>().up_star(BELL);
		ASSERT_TRUE(wait([] { return bell(); }));
		tick(1);
	}
	// Wins the barrier without the guides that would follow.
	void winBarrier(int barrier)
	{
		the<GameCfg>().tutorial = false;
		guides().close_cur_guide();
		the<GameSocket>().send(ReportBarrierWon{.barrier_id = barrier, .evaluation = 3});
		tick(0.2);
		the<GameCfg>().tutorial = true;
	}
	static const DATA_SACRED_WEAPON *bell() { return the<SacredWeaponController>().get_sacred_weapon_info(BELL); }
};

TEST_F(GuideSacredWeaponTest, InterruptedGuideContinuesLater)
{
	constexpr int OPEN_SOURCE_OF_MATERIAL = 11;
	receiveGoods(BELL_SOUL, 10);
	followGuide(GUIDE_SACRED_WEAPON_1, 3);
	ASSERT_TRUE(bell()) << "the bell is activated";

	interruptGuide();
	followGuide(GUIDE_SACRED_WEAPON_1, 6);
	EXPECT_EQ(bell()->slot, 1) << "the hero uses the bell";

	interruptGuide();
	followGuide(GUIDE_SACRED_WEAPON_1, 2);
	EXPECT_EQ(runningStep(), OPEN_SOURCE_OF_MATERIAL);
}

TEST_F(GuideSacredWeaponTest, FingerLeadsToWhereSoulsAreFound)
{
	activateBell();
	followGuide(GUIDE_SACRED_WEAPON_7, 6);
	EXPECT_TRUE(the<Screens>().findScreen("EliteDungeonUI"));
}

// ---------------------------------------------------------------- materials

TEST_F(GuideSacredWeaponTest, FingerLeadsToAMissingMaterialAndBack)
{
	for(int barrier = FIRST_BARRIER; barrier <= BARRIER_WITH_WICKS; barrier++)
		winBarrier(barrier);
	activateBell();
	guides().close_cur_guide();
	the<UIMgr>().closeAllDlg();
	tick(1);
	followGuide(GUIDE_SACRED_WEAPON_6, 15);
	EXPECT_FALSE(bell()->materials.empty());
}

TEST_F(GuideSacredWeaponTest, FingerShowsHowToInsertAllMaterials)
{
	putIntoBag(player(), WICK, 2);
	putIntoBag(player(), STONE, 1);
	activateBell();
	followGuide(GUIDE_SACRED_WEAPON_6, 8);
	EXPECT_EQ(bell()->materials.size(), 3u);
}

// Otherwise the player could tap nothing but the button that is refused.
TEST_F(GuideSacredWeaponTest, GuideEndsIfTheServerRefusesTheMaterial)
{
	putIntoBag(player(), WICK, 2);
	activateBell();
	server().answer<InsertSacredMaterial>(
		[](Player &, const InsertSacredMaterial &) { return SacredMaterialInserted{.ret = 1}; });
	followGuide(GUIDE_SACRED_WEAPON_6, 3);
	EXPECT_TRUE(server().lastReceived<InsertSacredMaterial>());
	EXPECT_NE(runningGuide(), GUIDE_SACRED_WEAPON_6);
}

// The player was sent to sweep for a material, and can't continue the guide without it.
TEST_F(GuideSacredWeaponTest, FingerWaitsForAllRunsOfTheSweep)
{
	enum Step { CHOOSE_RUNS = 10, START_SWEEP, GO_BACK };
	const auto &sweep = the<CampaignSweep>();
	winBarrier(FIRST_BARRIER);
	the<GameCfg>().tutorial = false; // otherwise the guide of a task would start
	DungeonSweepUI::showDlg({.number = FIRST_BARRIER});
	tick(1);
	tap("btn3Times");
	the<GameCfg>().tutorial = true;
	guides().showGuide(GUIDE_SACRED_WEAPON_6);
	guides().finishStep(GUIDE_SACRED_WEAPON_6, CHOOSE_RUNS);
	tapWhereFingerPoints();
	ASSERT_TRUE(wait([&] { return sweep.isSweeping(); }));

	tick(1);
	EXPECT_FALSE(isPointing());
	tap("btnStartSweep"); // this would stop the sweep, but the guide blocks the button
	while(sweep.isSweeping()) {
		ASSERT_EQ(runningStep(), START_SWEEP);
		tick(0.1);
	}
	EXPECT_EQ(server().countReceived<StopBarrierSweep>(), 0);
	EXPECT_TRUE(waitForStep(GO_BACK));
}

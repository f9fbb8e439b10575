#include "app/GameMgr.h"
#include "config/tables/TrialBarrierCfg.h"
#include "features/GrownTest.h"
#include "features/expedition/ExpeditionController.h"
#include "features/guardbarrier/GuardBarrierController.h"
#include "features/tower/TowerController.h"
#include "features/trial/TrialBarrierController.h"
#include "gameserver/Generals.h"
#include "scene/Game.h"
#include "scene/SceneEntry.h"

using ModeEntryTest = Grown<GameTest>;

TEST_F(ModeEntryTest, ASecondTapLetsNobodyInTwice)
{
	win(player(), 1);
	const struct {
		std::function<void()> enter;
		std::function<int()> asked;
	} modes[] = {
		{[] { the<TowerController>().enterTowerBarrier(1); }, [this] { return server().count<CCMD12543>(); }},
		{[] { the<GuardBarrierController>().enter_dungeon(11); }, [this] { return server().count<CCMD12522>(); }},
		{[] { the<ExpeditionController>().challenge(1, {1}); }, [this] { return server().count<CCMD12582>(); }},
		{[] { the<TrialBarrierController>().enter_trial_dungeon(*the<TrialBarrierCfg>().get_dungeon_by_id(401)); },
		 [this] { return server().count<CCMD12571>(); }},
	};
	const auto stands = [](bool town) {
		return the<Game>().isTown() == town && the<SceneEntry>().isEnterSceneCompleted();
	};
	for(auto &mode : modes) {
		mode.enter();
		mode.enter();
		ASSERT_TRUE(wait([&] { return stands(false); })) << &mode - modes;
		EXPECT_EQ(mode.asked(), 1);
		the<GameMgr>().returnToMainScene();
		ASSERT_TRUE(wait([&] { return stands(true); }));
	}
}

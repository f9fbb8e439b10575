/*
 * Checks that each of three missing resources brings up an alert when trials are unlocked, hiding
 * each alert before the next.
 */
#include "GameTest.h"
#include "features/role/RoleController.h"
#include "ui/AlertManager.h"
#include "ui/LackOfRes.h"

TEST_F(GameTest, AlertAboutMissingResourcesOpensIfTrialsAreUnlocked)
{
	enterGame();
	the<RoleController>().setOpenFunctions({FunctionIDS::TrialBarrier});
	for(int kind : {LackOfResType::eCoin, LackOfResType::eStrategy, LackOfResType::eMountStone}) {
		showLackOfResAlert(kind);
		EXPECT_TRUE(wait(isAlertActive, 2)) << kind;
		hideAlert();
	}
}

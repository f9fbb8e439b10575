#include "hud/TownHudTest.h"

class OpenFunctionTest : public TownHudTest {};

TEST_F(OpenFunctionTest, IconsOfAllNewFunctionsGlowUntilTheyAreTapped)
{
	constexpr uint8_t NEW_FUNCTIONS = 2;
	const auto &newFunctions = the<OpenFunction>();
	player->push(FunctionsOpened{NEW_FUNCTIONS, {FunctionIDS::General, FunctionIDS::SacredWeapon}});
	ASSERT_TRUE(wait([&] { return newFunctions.getNewlyOpenFunctionsNum() == 2; }));
	ASSERT_TRUE(wait([&] { return newFunctions.getNewlyOpenFunctionsNum() == 0; }));

	EXPECT_TRUE(hasMark(menuIcon(Module_general), GLOW));
	EXPECT_TRUE(hasMark(menuIcon(Module_weapon), GLOW));
}

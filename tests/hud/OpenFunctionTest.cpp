/*
 * Checks when the menu icons of newly opened functions begin to glow, also if the town's HUD is
 * removed during the presentation. The server's message starts the presentation, and the number of
 * newly open functions shows its progress.
 */
#include "hud/TownHudTest.h"

class OpenFunctionTest : public TownHudTest {};

TEST_F(OpenFunctionTest, IconsOfAllNewFunctionsGlowUntilTheyAreTapped)
{
	constexpr uint8_t NEW_FUNCTIONS = 2;
	const auto &newFunctions = the<OpenFunction>();
	player->push(FunctionsOpened{NEW_FUNCTIONS, {FunctionIDS::General, FunctionIDS::SacredWeapon}});
	// The number rises as functions are presented and returns to 0 at the end. Waiting for 0 alone
	// would succeed before anything had begun.
	ASSERT_TRUE(wait([&] { return newFunctions.getNewlyOpenFunctionsNum() == 2; }));
	ASSERT_TRUE(wait([&] { return newFunctions.getNewlyOpenFunctionsNum() == 0; }));

	EXPECT_TRUE(hasMark(menuIcon(Module_general), GLOW));
	EXPECT_TRUE(hasMark(menuIcon(Module_weapon), GLOW));
}

TEST_F(OpenFunctionTest, IconGlowsOnlyAfterAnInterruptedPresentationHasBeenRepeated)
{
	constexpr uint8_t NEW_FUNCTIONS = 2;
	const auto &newFunctions = the<OpenFunction>();
	player->push(FunctionsOpened{NEW_FUNCTIONS, {FunctionIDS::General}});
	ASSERT_TRUE(wait([&] { return newFunctions.getNewlyOpenFunctionsNum() == 1; }));

	the<Huds>().nullMode();
	the<Huds>().townMode();
	ASSERT_TRUE(menuIcon(Module_general));
	EXPECT_FALSE(hasMark(menuIcon(Module_general), GLOW));

	// The presentation starts over in the new HUD, so the number has to rise again first.
	ASSERT_TRUE(wait([&] { return newFunctions.getNewlyOpenFunctionsNum() == 1; }));
	ASSERT_TRUE(wait([&] { return newFunctions.getNewlyOpenFunctionsNum() == 0; }));
	EXPECT_TRUE(hasMark(menuIcon(Module_general), GLOW));
}

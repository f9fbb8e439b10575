#include "hud/OpenFunction.h"
#include "GameTest.h"
#include "core/Enums.h"
#include "gameserver/Town.h"
#include "hud/Huds.h"
#include "hud/IconMarks.h"
#include "hud/MainUI.h"
#include "hud/TownIcon.h"
#include "net/messages/pt_13.h"

namespace {
class OpenFunctionTest : public GameTest {
protected:
	static bool doesIconGlow(Module module)
	{
		constexpr int RING_BLOCK = 3000, RING = 3300;
		const Node &ring = *the<Huds>().get<MainUI>()->blockWithTag(RING_BLOCK).findChild(RING);
		return ring.findChild(ICON_GROUP_TAG)->findChild(module)->findChild(GLOW);
	}
};
}

TEST_F(OpenFunctionTest, IconsOfAllNewFunctionsGlowUntilTheyAreTapped)
{
	enterGame();
	auto &newFunctions = the<OpenFunction>();
	server().findPlayerByName("灯影")->push(FunctionsOpened{2, {FunctionIDS::General, FunctionIDS::SacredWeapon}});
	ASSERT_TRUE(wait([&] { return newFunctions.getNewlyOpenFunctionsNum() == 2; }));
	ASSERT_TRUE(wait([&] { return newFunctions.getNewlyOpenFunctionsNum() == 0; }));

	EXPECT_TRUE(doesIconGlow(Module_general));
	EXPECT_TRUE(doesIconGlow(Module_weapon));
}

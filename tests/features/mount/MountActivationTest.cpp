/*
 * Tests how the client copes when the activation of a mount fails, either by a refusal or by a
 * lost connection. The fixture puts the summoning item into the bag and opens the mount screen;
 * activate then opens the dialog on top and taps its button.
 */
#include "config/tables/MountCfg.h"
#include "features/GrownTest.h"
#include "features/mount/MountActiveUI.h"
#include "features/mount/MountController.h"
#include "features/mount/MountRules.h"
#include "features/mount/ZuoqiUI.h"
#include "ui/ScreenLock.h"

namespace {
// The activation of a mount that is lent for some days. The player has the item for it.
class MountActivationTest : public NewcomerTest {
protected:
	MountActivationTest()
	{
		putIntoBag(*player, MOUNT_SUMMONS, 1);
		tick(0.5);
		ZuoqiUI::showDlg();
		tick(1);
	}
	void activate()
	{
		MountActiveUI::showDlg(lentMount);
		tick(1);
		tap("btnActivate");
	}

	const MountRow &lentMount = *listMounts().back();
};
}

TEST_F(MountActivationTest, RefusedActivationLeavesTheScreenUsable)
{
	const std::string selectedMount = readLabel("ttfName");
	// If the lent mount were selected already, the last check couldn't show that the selection was
	// kept.
	ASSERT_NE(selectedMount, lentMount.name);
	server().answer<UseItem>([](Player &, const UseItem &) { return ItemUsed{.ret = 5}; });
	activate();
	ASSERT_TRUE(wait([] { return !MountActiveUI::getInstance(); }));
	EXPECT_FALSE(the<ScreenLock>().isLocked());
	EXPECT_FALSE(the<MountController>().ownsMount(lentMount.id));
	EXPECT_EQ(readLabel("ttfName"), selectedMount);
}

TEST_F(MountActivationTest, LostConnectionDuringTheActivationUnlocksTheScreen)
{
	// The delay keeps the reply outstanding, so that the lock can be observed right after the tap.
	setLatency(0.5);
	server().answer<UseItem>([](Player &sender, const UseItem &) { sender.line->disconnect(); });
	activate();
	ASSERT_TRUE(the<ScreenLock>().isLocked()) << "the client waits for the reply";
	// Makes sure that the line was cut by the request before the wait for the unlocking begins.
	ASSERT_TRUE(wait([this] { return server().countReceived<UseItem>(); }));
	EXPECT_TRUE(wait([] { return !the<ScreenLock>().isLocked(); }, 12));
}

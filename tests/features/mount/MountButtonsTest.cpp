/*
 * Presses the buttons of the mount screens with and without materials and during a lost
 * connection, and checks that open screens follow changes in the bag. Gifts are made on the
 * server's side and reach the client in the ticks after them. Each test starts with a fresh
 * fixture, so the tests without materials aren't affected by the others.
 */
#include "features/EveryButton.h"
#include "features/mount/GoldTrainMountUI.h"
#include "features/mount/MountActiveUI.h"
#include "features/mount/MountEquipUI.h"
#include "features/mount/MountRules.h"
#include "features/mount/ZuoqiUI.h"
#include "gameserver/Bag.h"
#include "gameserver/MountGear.h"
#include "gameserver/Progress.h"

namespace {
constexpr int ICE_STONE = 91330001, IRON_STONE = 91330002; // strengthen the gear
constexpr int BRIDLE = 86100102, SADDLE = 86200102, STIRRUP = 86300102, ARMOUR = 86400102;

class MountButtonsTest : public EveryButton {
protected:
	static constexpr int MATERIALS = 90; // of each kind

	MountButtonsTest() { enterGame(); }

	void giveMoneyAndMaterials()
	{
		giveRewards(player(), {{RewardType::eExp, 900000}, {RewardType::eCoin, 3580000}, {RewardType::eGold, 12180}});
		closeTownDialogs();
		for(int goods : {MOUNT_FODDER, MOUNT_PILL, ICE_STONE, IRON_STONE, MOUNT_SUMMONS})
			putIntoBag(player(), goods, MATERIALS);
		for(int gear : {BRIDLE, SADDLE, STIRRUP, ARMOUR}) {
			putIntoBag(player(), gear, 1);
			// Equips each piece before the next is added, because the first entry of the gear bag
			// is taken as the new one.
			equipOnMount(player(), player().data<MountGear>().goods.begin()->second.id);
		}
		tick(0.5);
	}

	// Functions delay the look at the mount list until the game is running.
	static inline const TestedScreen SCREENS[] = {
		{"mounts", [] { ZuoqiUI::showDlg(); }},
		{"activation of the second mount", [] { MountActiveUI::showDlg(*listMounts()[1]); }},
		{"training for gold", [] { GoldTrainMountUI::showDlg(); }},
		{"gear", [] { MountEquipUI::showDlg(); }},
	};
};
}

// ---------------------------------------------------------------- every button

TEST_F(MountButtonsTest, ButtonsDoNotLockTheScreenWithoutMaterials)
{
	pressAll(SCREENS);
}

TEST_F(MountButtonsTest, ButtonsDoNotLockTheScreenWithMaterials)
{
	setLatency(0); // the buttons need the mounts' data
	giveMoneyAndMaterials();
	pressAll(SCREENS);
	// Fewer than the 90 given pieces prove that at least one button really did its work; otherwise
	// the test could pass with buttons that do nothing.
	EXPECT_LT(player().data<Bag>().count(MOUNT_FODDER), MATERIALS) << "no button has trained the mount";
}

TEST_F(MountButtonsTest, LostConnectionDoesNotLockTheScreen)
{
	giveMoneyAndMaterials();
	disconnectDuringRequests(SCREENS);
}

// ---------------------------------------------------------------- the number of materials on open screens

TEST_F(MountButtonsTest, OpenMountScreenShowsNewFodder)
{
	ZuoqiUI::showDlg();
	tick(1);
	const int fodderBefore = std::stoi(readLabel("ttfFodder"));
	putIntoBag(player(), MOUNT_FODDER, 7);
	// Waits up to one second for the label instead of a fixed time, and ends as soon as the new
	// count appears.
	EXPECT_TRUE(wait([&] { return readLabel("ttfFodder") == std::to_string(fodderBefore + 7); }, 1));
}

TEST_F(MountButtonsTest, OpenGearScreenShowsNewStones)
{
	MountEquipUI::showDlg();
	// The screen has to be open and filled before the count is read, as the check is about an
	// update of an open screen.
	tick(1);
	const int stonesBefore = std::stoi(readLabel("ttfIce"));
	putIntoBag(player(), ICE_STONE, 7);
	EXPECT_TRUE(wait([&] { return readLabel("ttfIce") == std::to_string(stonesBefore + 7); }, 1));
}

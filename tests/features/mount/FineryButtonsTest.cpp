/*
 * Tests the screens for mounts, glows, wings and titles in two ways. Some tests press buttons and
 * watch labels, with and without materials and with a lost connection; others let the controllers
 * send requests and check the code in the server's reply. Materials are put straight into the
 * server's bag, so an open screen has to learn of them by messages. Scripted answers to UseItem
 * stand in for a refusal and for a broken line.
 */
#include "AlertHand.h"
#include "config/tables/MountCfg.h"
#include "features/EveryButton.h"
#include "features/mount/GoldTrainMountUI.h"
#include "features/mount/MountActiveUI.h"
#include "features/mount/MountController.h"
#include "features/mount/MountEquipUI.h"
#include "features/mount/MountRules.h"
#include "features/mount/ZuoqiUI.h"
#include "features/role/RoleController.h"
#include "features/shiningweapon/ShiningWeaponController.h"
#include "features/shiningweapon/ShiningWeaponUI.h"
#include "features/title/TitleUI.h"
#include "features/wing/TriedWingUI.h"
#include "features/wing/WingUI.h"
#include "gameserver/Bag.h"
#include "gameserver/Finery.h"
#include "gameserver/MountGear.h"
#include "gameserver/Mounts.h"
#include "gameserver/Progress.h"
#include "net/GameSocket.h"

namespace {
class FineryButtonsTest : public EveryButton {
protected:
	FineryButtonsTest()
	{
		enterGame();
		player = server().findPlayerByName("灯影");
	}

	// Sends a request and returns the result in the server's reply: 0 for success, otherwise the reason of the refusal.
	template <class Reply> int getReplyCode(const std::function<void()> &sendRequest)
	{
		const auto code = std::make_shared<int>(-1); // shared, because the listener outlives this call
		the<GameSocket>().on<Reply>([code](const Reply &reply) { *code = reply.ret; });
		sendRequest();
		// If no reply arrives in this time, the result stays -1, which can't be mistaken for
		// success or for one of the expected reasons.
		tick(0.3);
		return *code;
	}

	// Shared ownership keeps the object alive for the test even when the player's line is
	// disconnected.
	std::shared_ptr<Player> player;
	// The entries hold functions, so calls such as listMounts run when a test opens the screen and
	// not during static initialisation.
	static inline const TestedScreen SCREENS[] = {
		{"mounts", [] { ZuoqiUI::showDlg(); }},
		{"activation", [] { MountActiveUI::showDlg(*findMountOfRankBelow(*listMounts()[2])); }},
		{"training for gold", [] { GoldTrainMountUI::showDlg(); }},
		{"gear", [] { MountEquipUI::showDlg(); }},
		{"glow", [] { ShiningWeaponUI::showDlg(); }},
		{"wings", [] { WingUI::showDlg(); }},
		{"a wing on trial", [] { TriedWingUI::showDlg(); }},
		{"titles", [] { TitleUI::showDlg(); }},
	};
};
}

TEST_F(FineryButtonsTest, NoButtonLocksTheScreenWithOrWithoutMaterials)
{
	// Has to run before the gifts below, as it covers the buttons of a player who lacks the
	// materials.
	pressAll(SCREENS);
	giveRewards(*player, {{RewardType::eExp, 900000}, {RewardType::eCoin, 3580000}, {RewardType::eGold, 12180}});

	closeTownDialogs();
	for(int goods : {88050001, 88061001, 91270001, 91290001, 91330001, 91330002, 90073101})
		putIntoBag(*player, goods, 90);
	for(int gear : {86100102, 86200102, 86300102, 86400102}) {
		putIntoBag(*player, gear, 1);
		// Takes the first piece in the gear bag. Each piece is put on before the next one is
		// added, so that the first is the new one.
		equipOnMount(*player, player->data<MountGear>().goods.begin()->second.id);
	}

	tick(0.5);

	for(auto &screen : SCREENS) {
		pressAll(screen);
		disconnectDuringRequests(screen);
	}
}

TEST_F(FineryButtonsTest, OpenScreensUpdateMaterialCounts)
{
	ZuoqiUI::showDlg();
	tick(1);
	const int fodder = std::stoi(readLabel("ttfFodder"));
	putIntoBag(*player, MOUNT_FODDER, 7);
	tick(0.5);
	// Compares with the count read before, so the test doesn't depend on what the player starts
	// with.
	EXPECT_EQ(readLabel("ttfFodder"), std::to_string(fodder + 7));

	MountEquipUI::showDlg();
	tick(1);
	const int stones = std::stoi(readLabel("ttfIce"));
	putIntoBag(*player, 91330001, 7);
	tick(0.5);
	EXPECT_EQ(readLabel("ttfIce"), std::to_string(stones + 7));
}

TEST_F(FineryButtonsTest, FailedMountActivationLeavesTheScreenUsable)
{
	const MountRow &lastMount = *listMounts().back();
	// Returns right after the tap, without a tick, so that the caller decides how long to wait for
	// the outcome.
	const auto requestActivation = [&] {
		MountActiveUI::showDlg(lastMount);
		tick(1);
		tap("btnActivate");
	};

	putIntoBag(*player, MOUNT_SUMMONS, 1);
	tick(0.5);

	ZuoqiUI::showDlg();
	tick(1);

	// Any code but 0 is a refusal. The dialog then has to close, and the mount must not count as
	// owned.
	server().answer<UseItem>([](Player &, const UseItem &) { return ItemUsed{.ret = 5}; });
	requestActivation();
	tick(1);
	EXPECT_FALSE(the<ScreenLock>().isLocked());
	EXPECT_FALSE(MountActiveUI::getInstance());
	EXPECT_FALSE(the<MountController>().ownsMount(lastMount.id));
	EXPECT_EQ(readLabel("ttfName"), "青骢马") << "the selected mount stays selected";

	server().answer<UseItem>([&](Player &, const UseItem &) { player->line->disconnect(); });
	requestActivation();
	tick(1);
	// One second after the loss the client may still be waiting or may already show an alert; both
	// are fine.
	EXPECT_TRUE(the<ScreenLock>().isLocked() || isAlertActive());

	// Gives the client time to stop waiting for the lost reply. After that the lock has to be
	// gone.
	tick(12);
	EXPECT_FALSE(the<ScreenLock>().isLocked());
}

TEST_F(FineryButtonsTest, ServerReportsReasonOfRefusal)
{
	auto &stable = the<MountController>();

	// Changes the server's amounts without a message to the client, so the refusals below come
	// from the server's own checks.
	player->role.ga.coin = player->role.ga.gold = 0;
	EXPECT_EQ(getReplyCode<MountTrained>([&] { stable.train(true); }), 1) << "training without fodder";
	EXPECT_EQ(getReplyCode<MountTrained>([&] { stable.train_mount_with_gold(10); }), 4) << "training without gold";
	EXPECT_EQ(getReplyCode<MountUpgraded>([&] { stable.upgrade(); }), 2) << "rank-up without training";

	// At level 5 the mount can't be trained further, but the rank-up now passes its check for
	// training and fails at the pills. Each step in this test supplies what the previous refusal
	// lacked, so the order matters.
	player->data<Stable>().trainLevel = 5;
	EXPECT_EQ(getReplyCode<MountTrained>([&] { stable.train(true); }), 2) << "training beyond the limit";
	EXPECT_EQ(getReplyCode<MountUpgraded>([&] { stable.upgrade(); }), 3) << "rank-up without pills";

	putIntoBag(*player, MOUNT_PILL, 10);
	EXPECT_EQ(getReplyCode<MountUpgraded>([&] { stable.upgrade(); }), 4) << "rank-up without coins";
	EXPECT_EQ(getReplyCode<MountRidden>([&] { stable.change_mount(42000804); }), 1)
		<< "riding a mount that the player doesn't own";
	EXPECT_EQ(getReplyCode<MountEquipmentStrengthened>([&] { stable.strengthenMountEquip(1); }), 4)
		<< "strengthening without gear";

	auto &glow = the<ShiningWeaponController>();
	EXPECT_EQ(getReplyCode<WeaponGlowUpgraded>([&] { glow.weapon_upstar(1, false, false); }), 2)
		<< "upgrade without sand";
	// The second argument asks to buy missing sand automatically, so the reason changes from 2 to
	// 4.
	EXPECT_EQ(getReplyCode<WeaponGlowUpgraded>([&] { glow.weapon_upstar(1, true, false); }), 4)
		<< "automatic purchase without gold";

	// With sand in the bag the request gets as far as the protection, which the third argument
	// asks for.
	putIntoBag(*player, 91270001, 5);
	EXPECT_EQ(getReplyCode<WeaponGlowUpgraded>([&] { glow.weapon_upstar(1, false, true); }), 5)
		<< "protection without a charm";
	EXPECT_EQ(getReplyCode<WeaponGlowChosen>([&] { glow.use_weapon(1); }), 1) << "using a glow that isn't reached yet";
}

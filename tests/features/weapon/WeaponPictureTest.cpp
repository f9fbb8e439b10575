#include "GameTest.h"
#include "features/equip/Furnished.h"
#include "features/weapon/WeaponController.h"
#include "features/weapon/WeaponStoneShopUI.h"
#include "features/weapon/WeaponStoneUI.h"
#include "features/weapon/WeaponUI.h"
#include "gameserver/Armory.h"

// A partly forged weapon with inserted stones, and more stones in the bag.
TEST_F(GamePictureTest, WeaponAndStoneScreens)
{
	enterGame();
	Player &player = *server().onlinePlayers()[0];
	prepareForWorkshop(player);
	player.role.ga.vip = the<RoleController>().getRoleInfo().vip = 4;
	putIntoBag(player, 91220001, 64);
	auto &armory = player.data<Armory>();
	armory.forgeLevel = 2;
	armory.strengthenStep = 4;
	armory.searchPlace = 3;
	for(int slot = 1; slot <= 4; slot++) {
		DATA_WEAPON_STONE stone = *addStoneToBag(player, 86010100 + slot, 5 - slot);
		armory.stonesInBag.erase(stone.id);
		stone.cell = slot;
		armory.insertedStones[stone.id] = stone;
	}

	for(int stone : {86010103, 86010101, 86010102, 86010104, 86010101, 86019001, 86019001, 86010201, 86010102})
		addStoneToBag(player, stone);
	armory.stonesInBag.begin()->second.is_locked = 1;
	for(int i = 1; i <= 11; i++)
		armory.foundStones[i] = i % 3 ? 86010100 + i % 4 + 1 : 86019001;
	updateWeaponAttributes(player);
	tick(4);
	WeaponUI::showDlg();
	ASSERT_TRUE(wait([] { return WeaponUI::getBuiltInstance(); }));
	tick(1);
	savePicture("weapon_strengthen");

	tap("btnTabForge");
	tick(0.3);
	savePicture("weapon_forge");

	tap("btnTabDraw");
	tick(0.3);
	savePicture("weapon_draw");

	WeaponStoneUI::showDlg(3);
	ASSERT_TRUE(wait([] { return WeaponStoneUI::getBuiltInstance(); }));
	tick(1);
	savePicture("weapon_stones");

	tap("btnUpgrade");
	tap("btnSwallow");
	tick(0.5);
	savePicture("weapon_stones_swallowing");

	WeaponStoneUI::closeDlg();
	tick(0.5);
	WeaponStoneShopUI::showDlg();
	tick(0.5);
	savePicture("weapon_stone_shop");

	for(auto &[career, name] : {std::pair(Career::eSword, "weapon_sword"), {Career::eFefan, "weapon_fan"}}) {
		WeaponStoneShopUI::closeDlg();
		WeaponUI::closeDlg();
		tick(0.5);
		the<RoleController>().getRoleInfo().career = career;
		WeaponUI::showDlg();
		tick(1.5);
		savePicture(name);
	}
}

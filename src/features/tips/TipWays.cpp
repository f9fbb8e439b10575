/*
 * Carries out what the buttons of tips promise, by opening a screen, showing a dialog or calling
 * the controller of another feature. Selling an item and deleting a friend first go through an
 * alert, and its callback does the work. Callbacks that run later hold copies of what they need,
 * because the item or player is only passed by reference.
 */
#include "features/tips/TipWays.h"
#include "features/equip/EquipController.h"
#include "features/equip/EquipRules.h"
#include "features/equip/EquipUI.h"
#include "features/friend/FriendController.h"
#include "features/friend/FriendPrivateChat.h"
#include "features/mount/MountEquipUI.h"
#include "features/pack/SellAlert.h"
#include "features/qiecuo/QiecuoController.h"
#include "features/role/RoleController.h"
#include "features/role/StrengthCompareUI.h"
#include "features/tips/TipData.h"
#include "scene/SceneEntry.h"
#include "ui/AlertManager.h"
#include "ui/FloatingMsg.h"
#include "ui/Navigation.h"

void askToSell(const TipItem &item)
{
	// Copies the id, since the player may confirm long after `item` is gone.
	showSellAlert(item.goods_id, item.num, [id = item.id] { the<EquipController>().sell_item(id); });
}

void openComposeScreen(const TipItem &item)
{
	the<Screens>().show("ComposeUI", {.number = item.goods_id});
}

void openDecomposeScreen(const TipItem &item)
{
	// Rebuilds the record that the decompose screen expects. The count needs the explicit cast
	// because braces don't allow narrowing from int.
	const DATA_GOODS_BRIEF goods{
		.id = item.id, .goods_id = item.goods_id, .num = int16_t(item.num), .equip_info = item.equip_info};
	// The selection waits for `onBuilt`, as there is nothing to select in before the screen is
	// built.
	goToFunction(FunctionIDS::StrengthenDecompose, {.onBuilt = [goods] { EquipUI::selectDecomposeEquip(goods); }});
}

void openEquipScreen(int tab, int equipCell)
{
	the<Screens>().show(EquipUI::NAME, {.number = tab, .onBuilt = [equipCell] {
											if(equipCell)
												EquipUI::select_strengthen_equip(equipCell);
										}});
}

void strengthenMountEquip(const TipItem &item)
{
	// Works only with a mount equipment screen that is already built; otherwise the button has no
	// effect.
	if(auto *screen = MountEquipUI::getBuiltInstance())
		screen->readyToStrengthenEquipPart(get_equip_cell_by_id(item.goods_id));
}

void addFriend(const PlayerCard &player)
{
	the<FriendController>().requestAddFriend(player.name);
}
void askToDeleteFriend(const PlayerCard &player)
{
	showAlert(AlertOKCancel{.content = text("chat.del_friend_confirm"), .okCallback = [id = player.player_id] {
								the<FriendController>().requestDeleteFriend(id);
							}});
}
void openChatWith(const PlayerCard &player)
{
	FriendPrivateChat::showDlg(player);
}
void requestPlayerProfile(const PlayerCard &player)
{
	the<RoleController>().query_other_player_info(player.player_id);
}
void openPowerComparison(const PlayerCard &player)
{
	StrengthCompareUI::showDlg(player.player_id);
}
void inviteToDuel(const PlayerCard &player)
{
	if(the<SceneEntry>().isInFight()) // The other player would accept, but no duel could start.
		return showFailMsg(text("chat.have_been_in_dungeon"));
	the<QiecuoController>().requestQiecuo(player.player_id);
}

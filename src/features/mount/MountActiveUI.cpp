/*
 * Shows what the player still needs for a mount and starts getting it. A lent mount needs a
 * summons item, while any other needs the mount of the rank below, goods, training and coins.
 * Changes in the bag redraw the conditions. Using the item takes two replies, one for the item and
 * one for the mounts' data, and replySubscription waits for them in turn. While it is active the
 * screen is locked, so each way out has to cancel it and unlock.
 */
#include "features/mount/MountActiveUI.h"
#include "config/tables/MountCfg.h"
#include "core/Event.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/mount/MountController.h"
#include "features/mount/MountEvents.h"
#include "features/mount/MountRules.h"
#include "features/mount/ZuoqiUI.h"
#include "features/pack/PackController.h"
#include "features/pack/PackEvents.h"
#include "features/pack/PackRules.h"
#include "features/role/RoleController.h"
#include "ui/FloatingMsg.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/ScreenLock.h"
#include "ui/TipsManager.h"
#include "ui/widgets/Button.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr double LONGEST_WAIT = 10; // seconds after which the screen is unlocked if the server doesn't reply

void showGoods(Node &place, int goodsId)
{
	// Each change in the bag leads here again, so the old picture is removed first.
	place.removeChildren();
	const auto picture = createGood(goodsId, {76, 76});
	place.add(picture);
	// The handler belongs to the picture, so it captures a plain pointer. A shared one would make
	// the picture keep itself alive.
	Button::addClickHandler(*picture,
							[goodsId, picture = picture.get()] { the<TipsManager>().showUITips(goodsId, *picture); });
}
}

void MountActiveUI::initUI()
{
	onButton("onActivate", [this] { activateMount(); });
	keepSubscription(the<Event>().Register(ON_PACK_UPDATE, [this] { refresh(); }));
	keepSubscription(the<Event>().Register(ON_PACK_CELL_UPDATE, [this](auto &) { refresh(); }));
}

void MountActiveUI::refresh()
{
	node("nodeLent").setVisible(isLentMount(mount));
	node("nodeRank").setVisible(!isLentMount(mount));
	if(isLentMount(mount))
		showLentMountConditions();
	else
		showNextRankConditions();
}

void MountActiveUI::showLentMountConditions()
{
	// One item is enough: with none the label reads "0/1" in red and the button is disabled, with
	// three it reads "3/1" in green.
	const int ownedCount = countInBag(MOUNT_SUMMONS);
	showGoods(node("nodeSummons"), MOUNT_SUMMONS);
	node<Label>("ttfSummonsName").setText(getGoodName(MOUNT_SUMMONS));
	showCondition("ttfSummons", fillPlaceholders("%d/%d", {ownedCount, 1}), ownedCount > 0);
	node<MenuItem>("btnActivate").setEnabled(ownedCount > 0);
}

void MountActiveUI::showCondition(const char *labelName, const std::string &labelText, bool isMet)
{
	auto &label = node<Label>(labelName);
	label.setText(labelText);
	label.setColor(colorOnLightBackground(isMet ? Color::GREEN : Color::RED));
}

// Shows which conditions are met. The button stays enabled: the server reports what is missing.
void MountActiveUI::showNextRankConditions()
{
	// Null means there is no mount of a lower rank to start from, so the whole block is hidden.
	const MountRow *requiredMount = findMountOfRankBelow(mount);
	node("nodeConditions").setVisible(requiredMount);
	if(!requiredMount)
		return;

	const auto &mounts = the<MountController>();
	const bool ownsRequiredMount = mounts.ownsMount(requiredMount->id);
	showGoods(node("nodeBefore"), requiredMount->goods_id);
	node<Label>("ttfBeforeName").setText(requiredMount->name);
	showCondition("ttfBefore", text(ownsRequiredMount ? "mount.active" : "mount.unactive"), ownsRequiredMount);

	// The costs are stored with the level that the player leaves, hence the level of the required
	// mount and not that of the new one.
	const MountUpgradeRow *upgrade = the<MountCfg>().getUpgradeInfoByLevel(requiredMount->level);
	if(!upgrade || upgrade->required_goods.empty())
		return;
	// Only the first of the required goods is shown. The check above guarantees that it exists.
	const auto &[goodsId, neededCount] = upgrade->required_goods[0];
	const int ownedCount = countInBag(goodsId);
	showGoods(node("nodeGoods"), goodsId);
	node<Label>("ttfGoodsName").setText(getGoodName(goodsId));
	showCondition("ttfGoods", fillPlaceholders("%d/%d", {ownedCount, neededCount}), ownedCount >= neededCount);

	const bool isTrained = mounts.getMountInfo().train_lv >= upgrade->train_lv_limit;
	showCondition("ttfTraining", std::to_string(upgrade->train_lv_limit) + text("common.level_1"), isTrained);
	const bool hasCoins = the<RoleController>().get_coin() >= upgrade->coin;
	showCondition("ttfCoin", format_currency_num(upgrade->coin), hasCoins);
}

// An ordinary upgrade closes the dialog at once and leaves the reply to MountController. With a
// lent mount the dialog stays open until the replies are in.
void MountActiveUI::activateMount()
{
	if(isLentMount(mount))
		return useSummonsItem();
	the<MountController>().upgrade();
	hideDlg();
}

void MountActiveUI::destroy(bool)
{
	// An active subscription means a reply is still awaited and the lock was set for it, so
	// closing early has to release it. After onMountsUpdated the subscription is inactive and
	// nothing is unlocked twice.
	if(replySubscription.isActive())
		the<ScreenLock>().unlockScreen();
	replySubscription.cancel();
}

// Uses the item, then requests the mounts' data again. Meanwhile the screen is locked, but at most for LONGEST_WAIT.
void MountActiveUI::useSummonsItem()
{
	// The item may have left the bag since the last redraw. Leaving here, before the lock, means
	// there is nothing to undo.
	const DATA_GOODS_BRIEF *item = the<PackController>().get_good_info_by_base_good_id(MOUNT_SUMMONS);
	if(!item)
		return showFailMsg(text("pack.use_goods_ret_2"));

	// Subscribes before the item is used, so the result can't be missed. The handler then replaces
	// this subscription with one for the mounts' data, carrying along whether the item worked.
	replySubscription = the<Event>().Register(ON_USE_GOOD_RESULT, [this](const ItemUsed &reply) {
		const bool hasSucceeded = reply.ret == 0;
		replySubscription = the<Event>().Register(ON_16000, [this, hasSucceeded] { onMountsUpdated(hasSucceeded); });
		if(!hasSucceeded) // after a success, MountController has already requested the data
			the<MountController>().query_info();
	});
	the<ScreenLock>().showLoadingEffect(LONGEST_WAIT);
	the<PackController>().use_goods(item->id, 1);
}

void MountActiveUI::onMountsUpdated(bool hasNewMount)
{
	constexpr bool IS_LENT = true;
	// Must come before hideDlg, so that destroy finds no pending reply.
	replySubscription.cancel();
	the<ScreenLock>().unlockScreen();
	// After a failure, or if the mounts' screen isn't built, there is nothing to animate and only
	// the dialog closes.
	ZuoqiUI *mountScreen = hasNewMount ? ZuoqiUI::getBuiltInstance() : nullptr;
	if(mountScreen) {
		mountScreen->playUpgradeAction();
		mountScreen->onRecJinjie(IS_LENT);
	}
	hideDlg();
}

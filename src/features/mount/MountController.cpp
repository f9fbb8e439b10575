/*
 * Holds the client's copy of the mount data and of the mount equipment bag, and keeps it in step
 * with the server. The methods at the end send requests; the handlers registered from start store
 * the replies, then trigger events or update screens that are built. So start has to run before
 * the first request. Replies that don't say what they answer are matched through pendingQueries
 * and pendingPurchases, which are filled just before sending. Where reportResult returns false,
 * the handler stops and the stored data stays as it was.
 */
#include "features/mount/MountController.h"
#include "config/tables/GoodsCfg.h"
#include "core/Enums.h"
#include "core/Scheduler.h"
#include "features/equip/DecomposeResult.h"
#include "features/equip/EquipController.h"
#include "features/equip/EquipEvents.h"
#include "features/mount/MountEquipRules.h"
#include "features/mount/MountEquipUI.h"
#include "features/mount/MountEvents.h"
#include "features/mount/MountRules.h"
#include "features/mount/ZuoqiUI.h"
#include "features/mount/ZuoqiXingxiang.h"
#include "features/mount/buy.h"
#include "features/pack/PackEvents.h"
#include "hud/NoticeEvents.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/Replies.h"
#include "ui/Screens.h"
#include "ui/UnwantedTaps.h"

namespace {
constexpr double PAUSE_AFTER_GAIN = 0.5; // seconds until the next message
}

void MountController::start()
{
	the<Functions>().registerCallbacks(FunctionIDS::Mount, {.anythingToDo = checkAnyCanDo});
	the<Functions>().registerCallbacks(FunctionIDS::MountEquip, {.anythingToDo = checkAnyEquipCanDo});

	auto &screens = the<Screens>();
	screens.registerScreen<ZuoqiUI>();
	screens.registerScreen<MountEquipUI>();
	screens.registerScreen<buy>();
	screens.registerScreen<ZuoqiXingxiang>();

	subscribeToMounts();
	subscribeToMountEquip();

	// MountActiveUI depends on this query: after a successful use it only waits for the new data
	// and doesn't request it itself.
	useItemSubscription = the<Event>().Register(ON_USE_GOOD_RESULT, [this](const ItemUsed &reply) {
		if(reply.ret == 0 && reply.base_goods_id == MOUNT_SUMMONS) // the item has lent the player a mount
			query_info();
	});
}

void MountController::subscribeToMounts()
{
	auto &socket = the<GameSocket>();
	socket.on<MountState>([this](const MountState &reply) { onMountInfo(reply); });
	socket.on<MountAttributesChanged>([this](const MountAttributesChanged &change) {
		mount.battle_attr = change.battle_attr;
		mount.power = change.power;
		the<Event>().Trigger(ON_MOUNT_ATTR_CHANGE);
	});

	socket.on<MountTrained>([this](const MountTrained &reply) { onTrained(reply); });
	socket.on<MountUpgraded>([this](const MountUpgraded &reply) { onUpgraded(reply); });
	socket.on<MountStrengthened>([this](const MountStrengthened &reply) {
		if(reportResult(reply))
			mount.strengthen_step = reply.new_step;
	});
	socket.on<MountRidden>([this](const MountRidden &reply) { onMounted(reply); });

	socket.on<MountGoodsDrawn>([](const MountGoodsDrawn &reply) {
		if(!reportResult(reply))
			return;
		std::string message = text("mount.xuncong_suc") + ", ";
		for(const RewardItem item : reply.reward_items)
			message += translateRewardItemToString(item) + "X" + std::to_string(item.num) + " ";
		showMsg(message);
	});

	socket.on<MountGoodsBought>([this](const MountGoodsBought &reply) {
		// The reply is matched with the goods ID noted in buy_mount_goods. The entry is taken
		// before the result is tested, because a failed purchase is answered too and would
		// otherwise shift all later matches.
		const auto goodsId = pendingPurchases.takeAnsweredRequest();
		if(reply.ret == 0 && goodsId && the<GoodsCfg>().get(*goodsId))
			showMsg(text("mount.buy_mount_suc") + the<GoodsCfg>().get_goods_name(*goodsId));
	});
}

void MountController::subscribeToMountEquip()
{
	auto &socket = the<GameSocket>();
	socket.on<MountBagContent>([this](const MountBagContent &newBag) {
		// Starts from an empty bag, so cells that the message doesn't mention become empty instead
		// of keeping old goods.
		bag = {.mount_cell_num = newBag.mount_cell_num};
		for(auto &item : newBag.goods)
			bag.goods.insert_or_assign(item.cell, item);
		the<Event>().Trigger(ON_PACK_UPDATE); // this message also arrives after the bag was tidied
	});

	socket.on<MountBagCellsUnlocked>([this](const MountBagCellsUnlocked &reply) {
		if(!reportResult(reply))
			return;
		// The reply holds the new total, so the gain must be computed before the old one is
		// overwritten: from 20 to 25 cells the message says 5.
		const int newCells = reply.num - bag.mount_cell_num;
		bag.mount_cell_num = reply.num;
		showMsg(text("pack.unlockcell_success", newCells));
		the<Event>().Trigger(ON_PACK_UPDATE);
	});

	// The event carries a function that shows the result, so its receiver can choose the moment.
	// The reply is copied into it because it may run after this handler has returned.
	const auto showResult = [](const auto &reply) {
		the<Event>().Trigger(ON_DECOMPOSE_SUCCESS, Decomposed{[reply] { showDecomposeInfo(DecomposeResult(reply)); }});
	};
	// Handled like a batch with one piece.
	socket.on<MountEquipmentDecomposed>([showResult](const MountEquipmentDecomposed &reply) {
		showResult(MountEquipmentBatchDecomposed{{{reply.ret, reply.mount_equip_id}}, reply.reward_items});
	});
	socket.on<MountEquipmentBatchDecomposed>(
		[showResult](const MountEquipmentBatchDecomposed &reply) { showResult(reply); });

	socket.on<MountEquipmentStrengthened>(
		[this](const MountEquipmentStrengthened &reply) { onMountEquipStrengthened(reply); });
}

// A mount counts as owned if it is unlocked for good or lent for a time. The two lists differ in
// form: plain IDs and records with an ID.
bool MountController::ownsMount(int mountId) const
{
	const auto &ownMounts = mount.unlocked_mounts;
	if(std::find(ownMounts.begin(), ownMounts.end(), mountId) != ownMounts.end())
		return true;
	const auto &lentMounts = mount.timing_mounts;
	return std::any_of(lentMounts.begin(), lentMounts.end(), [&](auto &it) { return it.id == mountId; });
}

void MountController::onMountInfo(const MountState &reply)
{
	// Dismounting changes the local state at once, so a reply to an older query could put the hero
	// back on the mount. If the query was sent at count 3 and the count is now 4, the local state
	// is kept. Data that arrives without a pending query is taken as it is.
	const auto dismountCountAtRequest = pendingQueries.takeAnsweredRequest();
	const bool hasDismountedSince = dismountCountAtRequest && *dismountCountAtRequest != dismountCount;
	const uint8_t mountState = hasDismountedSince ? mount.mount_state : reply.mount_state;
	// Overwrites everything, including mount_state, which is why the value to keep was picked
	// before.
	mount = reply;
	mount.mount_state = mountState;
	the<Event>().Trigger(ON_16000);
}

// Also handles the reply to training with gold.
void MountController::onTrained(const MountTrained &reply)
{
	if(!reportResult(reply))
		return;
	// The new values are stored before the event below, because its listeners read them from here.
	mount.train_lv = reply.new_train_lv;
	mount.train_exp = reply.new_train_exp;
	mount.battle_attr = reply.battle_attr;
	mount.next_train_lv_battle_attr = reply.next_train_lv_battle_attr;

	constexpr int GOLDEN = GoodQuality::GOLDEN;
	if(reply.exp_multi > 1)
		showMsg(colorByQuality(GOLDEN, markup("mount.add_multi_exp", reply.exp_multi, reply.add_exp)));
	else
		showMsg(text("mount.add_exp", reply.add_exp));
	// GoldTrainMountUI plays these steps back one by one.
	the<Event>().Trigger(ON_MOUNT_TRAIN_SUCCESS, reply.train_steps);

	// The notice marks were updated when the fodder was removed from the bag, but the new training level wasn't known
	// then. So update them again.
	the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);

	const int freeTimes = reply.add_free_times;
	if(freeTimes > 0) {
		const auto showFreeTimes = [freeTimes] {
			showMsg(colorByQuality(GOLDEN, markup("mount.add_free_times", freeTimes)));
		};
		// The message is delayed so that it doesn't coincide with the one about the experience.
		// The callback holds only the number, as the reply is gone by then.
		the<Scheduler>().delayCall(showFreeTimes, PAUSE_AFTER_GAIN);
	}
}

void MountController::onUpgraded(const MountUpgraded &reply)
{
	if(!reportResult(reply))
		return;
	mount.level = reply.new_level;
	mount.cur_mount = reply.cur_mount;
	mount.power = reply.power;
	mount.battle_attr = reply.battle_attr;
	mount.next_train_lv_battle_attr = reply.next_train_lv_battle_attr;
	auto &ownMounts = mount.unlocked_mounts;
	// Mounts already in the list are skipped, so each ID is added once.
	for(int id : reply.open_mount_list)
		if(std::find(ownMounts.begin(), ownMounts.end(), id) == ownMounts.end())
			ownMounts.push_back(id);

	the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);

	if(ZuoqiUI *screen = ZuoqiUI::getBuiltInstance()) {
		screen->playUpgradeAction();
		screen->onRecJinjie();
	}
}

void MountController::onMounted(const MountRidden &reply)
{
	if(!reportResult(reply))
		return;
	mount.cur_mount = reply.mount_id;
	// Riding is recorded only when the server confirms it, whereas unload_mount records the
	// opposite at once.
	mount.mount_state = 1;
	showMsg(text("mount.drive_suc"));
	ignoreImpatientTap(*the<Theatre>().stage()); // a late second tap would dismount the hero again
	if(ZuoqiUI *screen = ZuoqiUI::getBuiltInstance())
		screen->refresh();
}

// The reply arrives before the piece itself is updated. If the step in the reply isn't higher than that of the piece,
// strengthening has failed.
void MountController::onMountEquipStrengthened(const MountEquipmentStrengthened &reply)
{
	if(!reportResult(reply))
		return;
	const DATA_GOODS_BRIEF *piece = the<EquipController>().getMountEquipPartInfoByPart(reply.part);
	if(!piece || !piece->equip_info)
		return;

	// With the piece at step 4, a reply of 5 is a success and a reply of 4 a failure. The
	// comparison works only as long as the piece still has its old step.
	const bool hasFailed = piece->equip_info->strengthen_step >= reply.new_step;
	if(hasFailed)
		showFailMsg(text("mount.strengthenMountEquip5"));
	else if(MountEquipUI *screen = MountEquipUI::getBuiltInstance())
		screen->onStrengthenSuccess();
}

void MountController::query_info()
{
	// Notes how often the hero has dismounted so far; onMountInfo compares this with the count
	// when the reply arrives.
	pendingQueries.addRequest(dismountCount);
	send(RequestMountState{});
}
void MountController::train(bool allSteps)
{
	the<GameSocket>().sendUnlessReplyPending(TrainMount{allSteps});
}
void MountController::train_mount_with_gold(int times)
{
	// The server answers with the same message as for ordinary training, so that command is named
	// as the one to wait for. The number must fit in 8 bits.
	the<GameSocket>().sendUnlessReplyPending(TrainMountWithGold{static_cast<uint8_t>(times)}, MountTrained::command);
}
void MountController::upgrade()
{
	the<GameSocket>().sendUnlessRepeated(UpgradeMount{});
}
void MountController::strengthen(int luckyGoodsId, bool autoBuy)
{
	send(StrengthenMount{luckyGoodsId, autoBuy});
}
void MountController::change_mount(int mountId)
{
	the<GameSocket>().sendUnlessRepeated(RideMount{mountId});
}
void MountController::unload_mount()
{
	// A request to mount is still pending. Its reply would mark the hero as riding again.
	if(the<GameSocket>().isReplyPending(MountRidden::command))
		return;
	// Doesn't wait for an answer. Raising the count makes onMountInfo ignore the riding state in
	// replies to queries sent before this point.
	send(GetOffMount{});
	dismountCount++;
	mount.mount_state = 0;
	if(ZuoqiUI *screen = ZuoqiUI::getBuiltInstance())
		screen->refresh();
}
void MountController::draw_goods(int type)
{
	send(DrawMountGoods{static_cast<uint8_t>(type)});
}
void MountController::buy_mount_goods(int goodsId, int num)
{
	// Noted before sending, so the entry is there when the reply asks for it.
	pendingPurchases.addRequest(goodsId);
	send(BuyMountGoods{goodsId, static_cast<int16_t>(num)});
}
void MountController::requestMountEquipGoodsInfo()
{
	send(RequestMountBag{});
}
void MountController::unlockGrid(int additionalCells)
{
	// The request holds the number of extra cells, while the reply holds the new total.
	the<GameSocket>().sendUnlessReplyPending(UnlockMountBagCells{static_cast<uint8_t>(additionalCells)});
}
void MountController::packBag()
{
	// The tidied bag comes back as a complete MountBagContent, which replaces the stored one.
	send(SortMountBag{});
}
void MountController::decomposeMountEquip(ObjId id)
{
	send(DecomposeMountEquipment{id});
}
void MountController::decomposeMountEquipBatch(const std::vector<ObjId> &ids)
{
	send(DecomposeMountEquipmentBatch{ids});
}
void MountController::strengthenMountEquip(int part)
{
	the<GameSocket>().sendUnlessRepeated(StrengthenMountEquipment{static_cast<uint8_t>(part)});
}

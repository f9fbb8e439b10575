/*
 * Keeps the client's copy of the bag and turns server messages into changes of it, texts for the
 * player and events for other screens. start registers the screens and all message handlers.
 * BagContent fills the map of goods, keyed by cell, and StoredItemsChanged updates single cells.
 * The request methods only send; their results come back through the handlers, so the bag changes
 * only when the server says so. Queries scan the map and return pointers into it, which become
 * invalid when their entry is erased or the bag is replaced.
 */
#include "features/pack/PackController.h"
#include "battle/fighter/Obj.h"
#include "config/tables/ComposeCfg.h"
#include "config/tables/GoodsCfg.h"
#include "core/Log.h"
#include "features/equip/EquipController.h"
#include "features/equip/EquipEvents.h"
#include "features/mount/MountController.h"
#include "features/pack/ChangeNameUI.h"
#include "features/pack/ComposeUI.h"
#include "features/pack/GetSpecialShowUI.h"
#include "features/pack/PackEvents.h"
#include "features/pack/PackRules.h"
#include "features/pack/PreferentialGiftBagUI.h"
#include "features/role/RoleController.h"
#include "features/sacredweapon/SacredWeaponShowUI.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "scene/Scene.h"
#include "scene/SceneController.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/Replies.h"
#include "ui/Screens.h"
#include "ui/SuccessEffect.h"

namespace {
// Returns a pointer to the map's own entry, or null without a match. If several entries match, the
// first in the map's order wins.
template <class Predicate> const DATA_GOODS_BRIEF *findFirst(const PackController::Goods &goods, Predicate isWanted)
{
	const auto it = std::find_if(goods.begin(), goods.end(), [&](auto &entry) { return isWanted(entry.second); });
	return it == goods.end() ? nullptr : &it->second;
}

// A cell holds one stack at most, so a new item replaces the old one. A count of 0 means that the
// cell has become empty; erasing a cell that isn't in the map does no harm.
void updateCell(PackController::Goods &goods, const DATA_GOODS_BRIEF &item)
{
	if(item.num > 0)
		goods.insert_or_assign(item.cell, item);
	else
		goods.erase(item.cell);
}

// Logs a nonzero code, then leaves it to reportResult to tell the caller whether to go on.
template <class Reply> bool reportComposeResult(const Reply &reply)
{
	if(reply.ret)
		cclog("compose fail with return code %d", reply.ret);
	return reportResult(reply);
}

// The text needs both product and count. If either is missing, only the animation plays.
void showComposeSuccess(std::optional<int> goodsId, std::optional<int> num)
{
	playSuccessAnimation("compose_success");
	if(goodsId && num)
		showMsg(text("pack.compose_success", *num, the<GoodsCfg>().get_goods_name(*goodsId)));
}

void renameInScene(const PlayerNameChanged &message)
{
	const bool isSelf = message.player_id == the<RoleController>().getRoleID();
	the<SceneController>().onPlayerRenamed(message.player_id, message.name);
	// The renamed player may not be in the current scene, so there may be no object to update.
	if(Obj *player = the<Scene>().findObj(message.player_id))
		player->setName(message.name, isSelf ? Color::GOLDEN : Color::WHITE);
}
}

PackController::PackController() = default;
PackController::~PackController() = default;

void PackController::start()
{
	the<Functions>().registerCallbacks(FunctionIDS::Pack, {.anythingToDo = isAnythingCanUse});
	auto &screens = the<Screens>();
	screens.registerScreen<GetSpecialShowUI>();
	screens.registerScreen<GetMultiSpecialShowUI>();
	screens.registerScreen<PreferentialGiftBagUI>();
	// Registered with a function because the dialog needs a table row, not a ScreenArg. Without a
	// number, the material id is 0, and nothing opens unless the table has such a row.
	screens.registerScreen("ComposeUI",
						   [](const ScreenArg &arg) { ComposeUI::showForMaterial(arg.number.value_or(0)); });

	subscribeToBag();
	subscribeToComposeAndUse();
	subscribeToRenames();
	subscribeToPreferentialGifts();
}

void PackController::subscribeToBag()
{
	auto &socket = the<GameSocket>();

	socket.on<BagContent>([this](const BagContent &pack) {
		// The content is replaced before the event, so that listeners read the new bag.
		replaceContent(pack);
		the<Event>().Trigger(ON_PACK_UPDATE);
	});

	socket.on<BagCellsUnlocked>([this](const BagCellsUnlocked &reply) {
		if(!reportResult(reply))
			return;
		// The reply holds the new total, not the cells added. With 40 cells before and 45 in the
		// reply, the text says 5. So the difference must be taken before unlockedCells is
		// overwritten.
		const int newCells = reply.num - unlockedCells;
		unlockedCells = reply.num;
		showMsg(text("pack.unlockcell_success", newCells));
		the<Event>().Trigger(ON_PACK_UPDATE);
	});

	socket.on<StoredItemsChanged>([this](const StoredItemsChanged &change) { onItemsChanged(change); });

	socket.on<EquipmentReceived>([](const EquipmentReceived &message) {
		if(!message.goods_list.empty())
			the<Event>().Trigger(ON_GET_NEW_EQUIP, message.goods_list);
	});
}

void PackController::subscribeToComposeAndUse()
{
	auto &socket = the<GameSocket>();

	socket.on<ItemComposed>([](const ItemComposed &reply) {
		if(!reportComposeResult(reply))
			return;
		cclog("compose success");
		const auto &product = reply.compose_goods;
		if(product)
			showComposeSuccess(product->goods_id, product->num);
		else
			showComposeSuccess({}, {});
		// Null instead of a rule tells listeners only that a composition took place.
		// prepare_for_compose triggers the same event with a rule.
		the<Event>().Trigger(ON_COMPOSE_INFO_UPDATE, nullptr);
	});

	socket.on<ItemBatchComposed>([](const ItemBatchComposed &reply) {
		if(!reportComposeResult(reply))
			return;
		cclog("onekey compose success");
		showComposeSuccess(reply.goods_id, reply.num);
		// This event closes ComposeUI, whereas a single composition leaves it open for the next
		// one.
		the<Event>().Trigger(ON_ONEKEY_COMPOSE_SUCCESS);
	});

	socket.on<ItemUsed>([this](const ItemUsed &reply) {
		onItemUsed(reply);
		// Triggered after failures too, because onItemUsed doesn't report its outcome. Listeners
		// must check the reply themselves.
		the<Event>().Trigger(ON_USE_GOOD_RESULT, reply);
	});
}

void PackController::subscribeToRenames()
{
	auto &socket = the<GameSocket>();

	socket.on<OwnNameChanged>([](const OwnNameChanged &reply) {
		// On failure the dialog stays open, so the player can enter another name. The guild's
		// rename below works the same way.
		if(!reportResult(reply))
			return;
		the<RoleController>().handleRoleNameChange(reply.name);
		showMsg(text("pack.change_player_name_ret_0"));
		ChangeNameUI::closeDlg();
	});

	socket.on<GuildNameChanged>([](const GuildNameChanged &reply) {
		if(!reportResult(reply))
			return;
		showMsg(text("pack.change_guild_name_ret_0"));
		ChangeNameUI::closeDlg();
	});

	// Sent for all players, also for the player of this client.
	socket.on<PlayerNameChanged>([](const PlayerNameChanged &message) { renameInScene(message); });
}

void PackController::subscribeToPreferentialGifts()
{
	auto &socket = the<GameSocket>();

	// A failed reply leaves the gift stored earlier untouched.
	socket.on<RechargeGiftBag>([this](const RechargeGiftBag &reply) {
		if(reportResult(reply))
			preferentialGift = reply;
	});

	socket.on<RechargeGiftBagOpened>([](const RechargeGiftBagOpened &reply) {
		if(!reportResult(reply))
			return;
		showRewardMsg(reply.rewards);
		PreferentialGiftBagUI::closeDlg();
	});

	socket.on<OpenableRechargeGiftBags>([this](const OpenableRechargeGiftBags &message) {
		// The message carries the complete list, so it replaces the old one instead of being added
		// to it.
		receivableGifts = message.gift_base_id;
		the<Event>().Trigger(ON_PACK_UPDATE);
		the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);
	});
}

// Passes changed items to whoever stores that location: the bag here, worn equipment and worn
// mount equipment in EquipController, the mount's bag in MountController. The notice check at the
// end runs for every location, even for an unknown one, which is only logged.
void PackController::onItemsChanged(const StoredItemsChanged &change)
{
	switch(change.location) {
	case StorageLocation::eLocationPack: onBagItemsChanged(change.goods); break;

	case StorageLocation::eLocationEquip:
		for(auto &item : change.goods)
			the<EquipController>().updateEquipInfo(item);
		the<Event>().Trigger(ON_EQUIP_INFO_UPDATE);
		break;

	case StorageLocation::eMountBag:
		for(auto &item : change.goods)
			updateCell(the<MountController>().getMountEquipGoodsInfo().goods, item);
		the<Event>().Trigger(ON_PACK_UPDATE);
		break;

	case StorageLocation::eMountEquip:
		for(auto &item : change.goods)
			the<EquipController>().updateMountEquipInfo(item);
		the<Event>().Trigger(ON_EQUIP_INFO_UPDATE);
		break;

	default: ccerr("unknow storage location %d", change.location);
	}
	the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);
}

// A stack may only have moved to another cell. So new spirits are found by comparing the bag's totals.
void PackController::onBagItemsChanged(const std::vector<DATA_GOODS_BRIEF> &items)
{
	// Must be filled before the first updateCell, or the old totals would be lost. If goods occur
	// twice in the message, try_emplace keeps the first total, which is the same.
	std::map<int, int> oldSpiritCounts; // by goods id
	for(auto &item : items) {
		if(isSpirit(item.goods_id) && item.num > 0)
			oldSpiritCounts.try_emplace(item.goods_id, get_good_num_by_base_good_id(item.goods_id));
	}

	// Each event follows its own cell's update, so a listener that counts the bag may see a state
	// in between until the last item is done.
	for(auto &item : items) {
		updateCell(goods, item);
		the<Event>().Trigger(ON_PACK_CELL_UPDATE, item);
	}

	// If 30 spirits move from one cell to another, the total is 30 before and after, and the
	// arrival is 0. If the total rises from 30 to 50, the arrival is 20.
	for(auto &[goodsId, oldCount] : oldSpiritCounts)
		spirits.addArrival(goodsId, get_good_num_by_base_good_id(goodsId) - oldCount);
}

// Gives one kind of feedback for a successful use, and the first that fits ends the method: the
// rewards, then the weapon's screen, then a plain text.
void PackController::onItemUsed(const ItemUsed &reply)
{
	if(!reportResult(reply))
		return;
	if(!reply.reward_items.empty())
		return showRewardMsg(reply.reward_items);

	// Doesn't check whether the player owns the weapon: the server may have added it before this reply.
	const bool isWeapon = findWeaponByGoods(reply.base_goods_id);
	// If the weapon's screen doesn't open, the player still gets the text below.
	if(isWeapon && SacredWeaponShowUI::showDlg(ScreenArg{reply.base_goods_id}))
		return;

	constexpr int TITLE_CARD = 45; // goods subtype
	// Goods without a table row get the general text, since there is no name to show.
	const GoodsRow *goodsRow = the<GoodsCfg>().get(reply.base_goods_id);
	const bool isTitleCard = goodsRow && goodsRow->type == GoodType::eCardGoods && goodsRow->subtype == TITLE_CARD;
	showMsg(isTitleCard ? text("pack.use_goods_ret_01", goodsRow->goods_name) : text("pack.use_goods_ret_00"));
}

// Looks up the rule for a material and hands it to listeners by event; it neither opens a dialog
// nor sends anything. A null item is ignored.
void PackController::prepare_for_compose(const DATA_GOODS_BRIEF *item)
{
	if(!item)
		return;
	if(const ComposeRow *rule = the<ComposeCfg>().get(item->goods_id))
		the<Event>().Trigger(ON_COMPOSE_INFO_UPDATE, rule);
	else
		cclog("good %d is not suitable for compose", item->goods_id);
}

void PackController::prepare_for_upgrade_quality(const DATA_GOODS_BRIEF *item)
{
	if(!item)
		return;
	// The row is looked up only to see that an upgrade exists. Listeners get the item itself,
	// unlike in prepare_for_compose.
	if(the<GoodsCfg>().get_equip_upgrade_quality_cfg(item->goods_id))
		the<Event>().Trigger(ON_UPGRADE_QUALITY_INFO_UPDATE, item);
	else
		cclog("good %d is not suitable for upgrade quality", item->goods_id);
}

void PackController::requestPackData()
{
	the<GameSocket>().send(RequestBag{});
}
void PackController::unlockGrid(int additionalCells)
{
	// The message holds a 16-bit number, so additionalCells must not exceed 32767.
	the<GameSocket>().sendUnlessReplyPending(UnlockBagCells{static_cast<int16_t>(additionalCells)});
}
void PackController::packBag()
{
	the<GameSocket>().send(SortBag{});
}
void PackController::composeGoods(int productId)
{
	the<GameSocket>().send(ComposeItem{productId});
}
void PackController::onekeyCompose(int productId)
{
	the<GameSocket>().send(ComposeItemBatch{productId});
}
void PackController::requestPreferentialGiftBagInfo(int goodsId)
{
	the<GameSocket>().send(RequestRechargeGiftBag{goodsId});
}
void PackController::getPreferentialGiftBagReward(int goodsId)
{
	the<GameSocket>().sendUnlessRepeated(OpenRechargeGiftBag{goodsId});
}
// Takes the id of one stack in the bag, not a goods id. The count must fit into 16 bits.
void PackController::use_goods(ObjId itemId, int count)
{
	the<GameSocket>().send(UseItem{itemId, static_cast<int16_t>(count)});
}

// cardId is likewise the id of the card in the bag, which tells the server which item pays for the
// change.
void PackController::change_player_name(ObjId cardId, const std::string &name)
{
	the<GameSocket>().sendUnlessRepeated(ChangeOwnName{cardId, name});
}

void PackController::change_guild_name(ObjId cardId, const std::string &name)
{
	the<GameSocket>().sendUnlessRepeated(ChangeGuildName{cardId, name});
}

void PackController::replaceContent(const BagContent &pack)
{
	unlockedCells = pack.cell_num;
	cclog("from 15000, cell_num = %d", unlockedCells);
	// The message is a full picture of the bag. Without clearing, cells that have become empty
	// would keep their old items.
	goods.clear();
	for(auto &item : pack.goods)
		goods.insert_or_assign(item.cell, item);
}

// Adds up all stacks, as the same goods can lie in several cells. Returns 0 if there are none.
int PackController::get_good_num_by_base_good_id(int goodsId) const
{
	int sum = 0;
	for(auto &[cell, item] : goods) {
		if(item.goods_id == goodsId)
			sum += item.num;
	}
	return sum;
}

// Returns just one stack even if there are more, so its num may be less than the total from
// get_good_num_by_base_good_id.
const DATA_GOODS_BRIEF *PackController::get_good_info_by_base_good_id(int goodsId) const
{
	return findFirst(goods, [&](auto &item) { return item.goods_id == goodsId; });
}

const DATA_GOODS_BRIEF *PackController::get_good_info_by_id(ObjId id) const
{
	return findFirst(goods, [&](auto &item) { return item.id == id; });
}

std::vector<const DATA_GOODS_BRIEF *> PackController::getGoodsListByType(int type) const
{
	std::vector<const DATA_GOODS_BRIEF *> list;
	for(auto &[cell, item] : goods) {
		const GoodsRow *row = the<GoodsCfg>().get(item.goods_id);
		// Goods that the table doesn't know have no type to compare, so they are logged and left
		// out.
		if(!row)
			cclog("getGoodsListByType %d, unknown baseGoods %d", type, item.goods_id);
		else if(row->type == type)
			list.push_back(&item);
	}
	return list;
}

// Collects what is neither equipment nor a stone. Goods without a table row are left out here too,
// but without a log entry.
std::vector<const DATA_GOODS_BRIEF *> PackController::getOtherGoodsList() const
{
	std::vector<const DATA_GOODS_BRIEF *> list;
	for(auto &[cell, item] : goods) {
		const GoodsRow *row = the<GoodsCfg>().get(item.goods_id);
		if(row && row->type != GoodType::eEquip && row->type != GoodType::eStone)
			list.push_back(&item);
	}
	return list;
}

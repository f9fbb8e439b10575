/*
 * Keeps the worn equipment and mount gear as the server reports them, sends the player's requests,
 * and turns replies into messages, sounds and events. start registers the screens, checks and
 * reply handlers. Most request methods only send; the effect comes later in the handler for the
 * reply, which updates `worn` where needed and triggers an event for the screens. Washing spans
 * several replies: onWashed stores the new attributes, and they reach the item only when the reply
 * to save_wash arrives.
 */
#include "features/equip/EquipController.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "features/equip/DecomposeResult.h"
#include "features/equip/EquipEvents.h"
#include "features/equip/EquipInheritUI.h"
#include "features/equip/EquipRules.h"
#include "features/equip/EquipUI.h"
#include "features/equip/JadeStoneSuiteUI.h"
#include "features/role/RoleController.h"
#include "net/GameSocket.h"
#include "net/messages/pt_12.h"
#include "scene/Game.h"
#include "scene/LookChanges.h"
#include "scene/actors/MainRole.h"
#include "ui/AlertManager.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/Replies.h"
#include "ui/Screens.h"

namespace {
constexpr const char *INLAY_SOUND = "sound/ui/stone_inlay.mp3";

constexpr std::pair<int, const char *> STONE_FRAMES[] = {
	{8201, "xue"}, {8205, "fang"}, {8209, "bao"},  {8210, "ren"},
	{8211, "po"},  {8212, "qiao"}, {8214, "gong"}, {8215, "zhun"},
};
constexpr std::pair<int, const char *> CELL_FRAMES[] = {
	{EquipSubtype::eHat, "maozitb"},	   {EquipSubtype::ePants, "yifutb"},	 {EquipSubtype::eShoes, "xiezitb"},
	{EquipSubtype::eEarrings, "erhuantb"}, {EquipSubtype::eRings, "xianliantb"}, {EquipSubtype::eNecklace, "jiezhitb"},
	{EquipSubtype::eBelt, "yaodaitb"},
};

template <class Table> std::string getPictureName(const Table &table, int key)
{
	const auto it = std::find_if(std::begin(table), std::end(table), [&](auto &row) { return row.first == key; });
	// The key 8201 gives "beibaohecheng_xue.png". An unknown key gives an empty name.
	return it == std::end(table) ? "" : fillPlaceholders("beibaohecheng_%s.png", {it->second});
}

// The result points into the map, so it must not be kept after the cell is emptied or the list
// replaced. An empty cell gives null.
const DATA_GOODS_BRIEF *findInCell(const EquipController::Worn &items, int cell)
{
	const auto it = items.find(cell);
	return it == items.end() ? nullptr : &it->second;
}

// The maps are keyed by cell, so a search by id has to look at the entries one by one. The
// template serves const and changeable maps alike.
template <class Worn> auto findById(Worn &items, ObjId id)
{
	return std::find_if(items.begin(), items.end(), [&](auto &entry) { return entry.second.id == id; });
}

struct JadeGlows : LookChanges {}; // the jade stones' glows around other players

// Returns a text such as "甲 乙X2 300铜钱".
std::string describeRewards(const std::vector<DATA_REWARD_ITEM> &rewards)
{
	std::string description;
	for(const RewardItem item : rewards) {
		const std::string name = translateRewardItemToString(item), count = std::to_string(item.num);
		// The space also precedes the first reward. Goods put their count last, as in "甲X2", and
		// other rewards put it first, as in "300铜钱".
		description += " ";
		description += item.type == RewardType::eGoods ? name + "X" + count : count + name;
	}
	return description;
}

// Shows the result of replies that only contain a result code.
template <ServerMessage Reply> void showResultOfReply(const char *successText, std::function<void()> onSuccess = {})
{
	// The handler keeps only the pointer to the key and runs long after this call, so the key must
	// be a string literal or live as long.
	the<GameSocket>().on<Reply>([successText, onSuccess](const Reply &reply) {
		if(!reportResult(reply))
			return;
		showMsg(text(successText));
		if(onSuccess)
			onSuccess();
	});
}
}

void EquipController::start()
{
	the<Screens>().registerScreen<EquipUI>();
	the<Screens>().registerScreen<JadeStoneSuiteUI>();

	const auto registerToDoCheck = [](int function, std::function<bool()> check) {
		the<Functions>().registerCallbacks(function, {.anythingToDo = std::move(check)});
	};
	the<Functions>().registerCallbacks(
		FunctionIDS::Strengthen, {.anythingToDo = isAnyEquipCanbeStrened, .isIconMarked = check_if_weapon_any_can_do});
	registerToDoCheck(FunctionIDS::StrengthenInlay, isAnyEquipCanbeInlaid);
	registerToDoCheck(FunctionIDS::StrengthenWash, isAnyEquipCanbeWashed);

	subscribeToWornItems();
	subscribeToImprovements();
	subscribeToJadeStones();
	subscribeToWashes();
}

void EquipController::subscribeToWornItems()
{
	auto &socket = the<GameSocket>();
	socket.on<WornEquipment>([this](const WornEquipment &reply) {
		// The reply holds the complete lists. Without clearing, cells that have become empty would
		// keep their old items.
		worn.clear();
		mountWorn.clear();
		for(auto &item : reply.equips)
			updateWornItem(worn, item);
		for(auto &item : reply.mount_equips)
			updateWornItem(mountWorn, item);
	});

	// Only announces the change. The reply has no item data, so `worn` isn't touched here.
	showResultOfReply<ItemEquipped>("equip.loadequip_success", [] { the<Event>().Trigger(ON_EQUIP_INFO_UPDATE); });
	showResultOfReply<ItemUnequipped>("equip.unloadequip_success");

	socket.on<ItemSold>([](const ItemSold &reply) {
		if(reportResult(reply))
			showMsg(text("pack.sell_item_success", reply.coin));
	});

	socket.on<EquipmentDecomposed>([](const EquipmentDecomposed &reply) {
		if(!reportResult(reply))
			return;
		// The text is ready now but is shown only when the receiver of the event calls the
		// function, for example after an animation.
		const std::string gained = text("equiptips.decompose_success", describeRewards(reply.reward_items));
		the<Event>().Trigger(ON_DECOMPOSE_SUCCESS, Decomposed{[gained] { showMsg(gained); }});
	});

	// One generic handler serves both types of reply. It copies the reply, because the function
	// runs after the handler has returned. There is no check of a result code here:
	// DecomposeResult counts successes and failures item by item.
	const auto onManyDecomposed = [](const auto &reply) {
		the<Event>().Trigger(ON_DECOMPOSE_SUCCESS, Decomposed{[reply] { showDecomposeInfo(DecomposeResult(reply)); }});
	};
	socket.on<EquipmentBatchDecomposed>(onManyDecomposed);
	socket.on<EquipmentFragmentsDecomposed>(onManyDecomposed);
}

void EquipController::subscribeToImprovements()
{
	auto &socket = the<GameSocket>();
	socket.on<EquipmentStrengthened>([this](const EquipmentStrengthened &reply) { onStrengthened(reply); });

	socket.on<EquipmentQualityUpgraded>([](const EquipmentQualityUpgraded &reply) {
		if(!reportResult(reply))
			return;
		showMsg(text("equip.upgrade_quality_scmd_ret_0"));
		the<Event>().Trigger(ON_UPGRADE_QUALITY_INFO_UPDATE, nullptr);
	});

	socket.on<EquipmentUpgradesTransferred>([](const EquipmentUpgradesTransferred &reply) {
		// Errors are reported in any case, but the dialog opens only while the character screen
		// exists.
		if(reportResult(reply) && the<Screens>().findScreen("CharacterUI"))
			EquipInheritUI::showDlg(reply);
	});
}

void EquipController::subscribeToJadeStones()
{
	auto &socket = the<GameSocket>();
	socket.on<JadeStoneInserted>([](const JadeStoneInserted &reply) {
		if(reportResult(reply))
			the<SoundManager>().playEffect(INLAY_SOUND);
		// Sent after failures as well, with the result code, so that listeners learn how the
		// request ended. Only the sound depends on success.
		the<Event>().Trigger(ON_EQUIP_INLAY_STONE_RET, reply.ret);
	});

	socket.on<JadeStoneRemoved>([](const JadeStoneRemoved &reply) {
		if(reportResult(reply))
			the<SoundManager>().playEffect(INLAY_SOUND);
	});

	socket.on<JadeSuits>([this](const JadeSuits &reply) { suites = reply.suite_info; });
	// The event goes out even when there is no main role to update.
	socket.on<OwnJadeSuitChanged>([](const OwnJadeSuitChanged &change) {
		if(MainRole *hero = the<Game>().getMainRole())
			hero->updateJadeStoneSuite(change.max_suite_id);
		the<Event>().Trigger(ON_JADE_STONE_SUITE_INFO_CHANGE, change);
	});

	the<JadeGlows>().start(&DATA_SCENE_USER::jade_stone_suite_id,
						   [](Role &player, int suite) { player.updateJadeStoneSuite(suite); });

	socket.on<OthersJadeSuitChanged>([](const OthersJadeSuitChanged &change) {
		the<JadeGlows>().applyAtOnce(change.player_id, change.cur_suite_id);
	});

	socket.on<JadeComposingPrice>([this](const JadeComposingPrice &reply) {
		// The price is also the answer to whether there is anything to compose: zero or less means
		// no. Otherwise the player must agree to the price before the request to compose is sent.
		if(reply.need_money <= 0)
			return showFailMsg(text("equip.no_jade_can_be_compose"));
		showAlert(AlertOKCancel{.content = text("equip.one_key_compose_all_jade_need_money", reply.need_money),
								.okCallback = [this] { oneKeyComposeAllJade(); }});
	});

	showResultOfReply<AllJadeStonesComposed>("equip.one_key_compose_all_jade_success", EquipUI::updateInlayInfo);
	showResultOfReply<JadeStoneUpgraded>("equip.upgrade_inlaid_jade_success", EquipUI::updateInlayInfo);
	showResultOfReply<JadeStoneReplaced>("equip.upgrade_inlaid_jade_success", EquipUI::updateInlayInfo);
}

void EquipController::subscribeToWashes()
{
	auto &socket = the<GameSocket>();
	socket.on<EquipmentWashed>([this](const EquipmentWashed &reply) { onWashed(reply); });

	socket.on<WashedAttributesKept>([this](const WashedAttributesKept &reply) {
		if(!reportResult(reply))
			return;
		// The item is looked up by the id that save_wash stored, and gets the attributes that
		// onWashed stored.
		DATA_GOODS_BRIEF *item = findWashedItem();
		if(item)
			item->equip_info->wash_attr_info = newWash;
		showMsg(text("equip.save_suc"));
		// The item is null if it isn't worn any more, so listeners have to expect that.
		the<Event>().Trigger(ON_SAVE_EQUIP_WASH, item);
	});

	socket.on<WashedAttributesDiscarded>([this](const WashedAttributesDiscarded &reply) {
		// Nothing has to be undone, because the worn item never received the new attributes.
		if(reportResult(reply))
			the<Event>().Trigger(ON_UNSAVE_EQUIP_WASH, findWashedItem());
	});
}

void EquipController::updateWornItem(Worn &items, const DATA_GOODS_BRIEF &item)
{
	// A count of 0 means that the cell is empty now. Any other count adds the item or replaces the
	// one in its cell.
	if(item.num == 0)
		items.erase(item.cell);
	else
		items.insert_or_assign(item.cell, item);
}

const DATA_GOODS_BRIEF *EquipController::get_load_equip_by_cell(int cell) const
{
	return findInCell(worn, cell);
}

const DATA_GOODS_BRIEF *EquipController::getMountEquipPartInfoByPart(int part) const
{
	return findInCell(mountWorn, part);
}

const DATA_GOODS_BRIEF *EquipController::get_load_equip_by_id(ObjId id) const
{
	const auto it = findById(worn, id);
	return it == worn.end() ? nullptr : &it->second;
}

DATA_GOODS_BRIEF *EquipController::findWashedItem()
{
	const auto it = findById(worn, washTarget);
	// Callers may use equip_info of the result without a check of their own.
	if(it == worn.end() || !it->second.equip_info)
		return nullptr;
	return &it->second;
}

// Replies about the weapon are handled by WeaponController.
void EquipController::onStrengthened(const EquipmentStrengthened &reply)
{
	// The part is checked first, so that reportResult isn't called here for a weapon's reply.
	if(reply.part < MIN_EQUIP_PART_CELL || !reportResult(reply))
		return;

	const auto it = worn.find(reply.part);
	if(it == worn.end() || !it->second.equip_info)
		return;
	// A reference into the worn item, so the assignment below updates the stored step.
	uint8_t &step = it->second.equip_info->strengthen_step;
	// Must be compared before the step is overwritten. At step 5, a reply with 5 is a failure and
	// one with 6 a success. A lower step counts as a change, too.
	const bool hasFailed = step == reply.new_step;
	step = reply.new_step;
	the<Event>().Trigger(hasFailed ? ON_EQUIP_STRENGTHEN_FAILED : ON_EQUIP_STRENGTHEN_INFO_UPDATE);
}

// The item itself changes only when the player keeps the result.
void EquipController::onWashed(const EquipmentWashed &reply)
{
	const DATA_GOODS_BRIEF *item = get_load_equip_by_id(reply.equip_id);
	// The item may have been taken off while the request was on its way. Listeners get null in
	// this case and after an error, so they are told that there is no result to show.
	if(reply.ret != 0 || !item || !item->equip_info) {
		the<Event>().Trigger(ON_EQUIP_WASH, nullptr);
		reportResult(reply);
		return;
	}

	// Both states start as the worn item, and only the second receives the gains. Listeners can
	// compare them.
	Washed wash{*item, *item, reply.wash_results};
	auto &attributes = wash.after.equip_info->wash_attr_info;
	// Results and attributes are matched by position, not by type. A value of 10 with a result of
	// 3 becomes 13. If the item has no attributes yet, index 0 equals the size and adds the first
	// entry, then index 1 the second, so the access below always has an entry.
	for(size_t i = 0; i < reply.wash_results.size(); i++) {
		const bool isFirstWash = i == attributes.size();
		if(isFirstWash)
			attributes.push_back({reply.wash_results[i].attr_type});
		attributes[i].value += reply.wash_results[i].value;
	}

	// Kept for the reply to save_wash, which copies it to the item. Another wash before that
	// replaces it.
	newWash = attributes;
	// Points to a local variable, so listeners must copy what they need after the event.
	the<Event>().Trigger(ON_EQUIP_WASH, &wash);
}

void EquipController::setReturnUI(std::function<void()> onClosed)
{
	returnUI.showAfterClosing("EquipUI", std::move(onClosed));
}

void EquipController::queryInfo()
{
	// The reply replaces both lists of worn items.
	send(RequestWornEquipment{});
}
void EquipController::load_equip(ObjId id)
{
	sendUnlessRepeated(EquipItem{id});
}
void EquipController::unload_equip(ObjId id)
{
	send(UnequipItem{id});
}
void EquipController::sell_item(ObjId id)
{
	send(SellItem{id});
}
void EquipController::decompose_equip(ObjId id)
{
	// The reply triggers ON_DECOMPOSE_SUCCESS, as those to the batch requests do.
	send(DecomposeEquipment{id});
}
void EquipController::decomposeEquipBatch(const std::vector<ObjId> &ids)
{
	send(DecomposeEquipmentBatch{ids});
}
void EquipController::decomposeEquipFragmentBatch(const std::vector<ObjId> &ids)
{
	send(DecomposeEquipmentFragments{ids});
}
void EquipController::strengthen(int part, int count)
{
	// The message has one byte for each number, so both must be from 0 to 255. A count of 256
	// would be sent as 0.
	send(StrengthenEquipment{static_cast<uint8_t>(part), static_cast<uint8_t>(count)});
}
void EquipController::upgrade_quality(ObjId id)
{
	the<GameSocket>().sendUnlessRepeated(UpgradeEquipmentQuality{id});
}
// The parameter `worn` is an item's id and hides the member of the same name.
void EquipController::inhert_equip(ObjId worn, ObjId receiver)
{
	send(TransferEquipmentUpgrades{worn, receiver});
}
void EquipController::inlay_jade_stone(int part, int hole, ObjId stone)
{
	the<GameSocket>().sendUnlessRepeated(
		InsertJadeStone{static_cast<uint8_t>(part), static_cast<uint8_t>(hole), stone});
}
void EquipController::detach_jade_stone(int part, int hole)
{
	the<GameSocket>().sendUnlessRepeated(RemoveJadeStone{static_cast<uint8_t>(part), static_cast<uint8_t>(hole)});
}
void EquipController::upgradeInlaidJade(int part, int hole)
{
	the<GameSocket>().sendUnlessRepeated(UpgradeJadeStone{static_cast<uint8_t>(part), static_cast<uint8_t>(hole)});
}
void EquipController::replaceInlaidJade(int part, int hole)
{
	the<GameSocket>().sendUnlessRepeated(ReplaceJadeStone{static_cast<uint8_t>(part), static_cast<uint8_t>(hole)});
}
void EquipController::queryOneKeyComposeAllJadeNeedMoney()
{
	// The handler for the reply shows the price and calls oneKeyComposeAllJade if the player
	// agrees.
	the<GameSocket>().sendUnlessRepeated(RequestJadeComposingPrice{});
}
void EquipController::oneKeyComposeAllJade()
{
	send(ComposeAllJadeStones{});
}
void EquipController::requireJadeStoneSuiteInfo()
{
	// The reply fills `suites` and triggers no event.
	send(RequestJadeSuits{});
}
void EquipController::wash_equip(ObjId id, int consumeType, int times)
{
	// The number of times has 16 bits with a sign, so it must not exceed 32767.
	the<GameSocket>().sendUnlessReplyPending(
		WashEquipment{id, static_cast<uint8_t>(consumeType), static_cast<int16_t>(times)});
}
void EquipController::save_wash(ObjId id)
{
	// Remembered before sending, because the handler for the reply finds the item by this id.
	washTarget = id;
	the<GameSocket>().sendUnlessReplyPending(KeepWashedAttributes{id});
}
void EquipController::unsave_wash(ObjId id)
{
	// Shares the field with save_wash, so the later of the two calls decides which item a reply is
	// applied to.
	washTarget = id;
	send(DiscardWashedAttributes{id});
}

std::string getStoneBaseFrameName(int jadeType)
{
	return getPictureName(STONE_FRAMES, jadeType);
}

std::string getEquipBaseFrameName(int cell)
{
	// This cell has no entry in the table and must be handled first. Career 2 gives
	// "beibaohecheng_wuqitb2.png".
	if(cell == EquipSubtype::eCloth) // the picture of this cell shows the career's weapon
		return fillPlaceholders("beibaohecheng_wuqitb%d.png", {the<RoleController>().get_career()});
	return getPictureName(CELL_FRAMES, cell);
}

/*
 * Manages the equipment of a player's mount, in the bag and on the body. Pieces move between the
 * bag in MountGear and the worn pieces in the Wardrobe. In both maps the key must equal the `cell`
 * inside the piece, so a move writes both. Moves are sent to the client cell by cell, while
 * sorting sends the whole bag. Whenever worn pieces change, the player's attributes are computed
 * again from all of them.
 */
#include "gameserver/MountGear.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/StrengthenCfg.h"
#include "core/Enums.h"
#include "gameserver/Kept.h"
#include "gameserver/Mounts.h"
#include "gameserver/Progress.h"
#include "gameserver/Strength.h"
#include "gameserver/Wardrobe.h"

// Equipment for mounts: its bag, its attributes, strengthening and decomposing.
namespace {
int lastGearId = 700000; // id of the latest piece; no two players have pieces with the same id

// The maps are ordered by cell or body part, so an id takes a linear search. Callers compare the
// result with end(). As a template it accepts const and mutable maps and returns the matching kind
// of iterator.
template <class Goods> auto findById(Goods &goods, ObjId id)
{
	return std::find_if(goods.begin(), goods.end(), [&](auto &entry) { return entry.second.id == id; });
}

// The body part is the sixth digit of the id from the right: 12345678 gives 3.
int16_t partOf(int goodsId)
{
	return goodsId / 100000 % 10;
}

// Sends the new content of a cell of the bag, or of a part of the mount's body.
void sendItem(Player &player, StorageLocation::Value location, const DATA_GOODS_BRIEF &item)
{
	player.push(StoredItemsChanged{uint8_t(location), {item}});
}

// Everything but the cell number keeps its default. Sending this record clears the cell on the
// client.
DATA_GOODS_BRIEF emptyCell(int16_t cell)
{
	return {.cell = cell};
}

// ---------------------------------------------------------------- attributes

std::vector<AttrValue> gearAttributes(const DATA_GOODS_BRIEF &piece)
{
	// Base values and strengthening are separate entries, so one type can occur twice in the list.
	// A piece without a row in StrengthenCfg has only its base values.
	std::vector<AttrValue> attributes;
	for(auto &[type, value] : table<GoodsCfg>().get_goods_battle_attribute(piece.goods_id))
		attributes.push_back({type, value});
	if(const auto *row = table<StrengthenCfg>().get_base_strengthen(piece.goods_id))
		for(auto &[type, hundredthsPerStep] : row->attr_list) {
			// The table holds hundredths, and fractions are rounded up: 150 per step at step 3 is
			// 4.5 and becomes 5.
			const double value = hundredthsPerStep / 100.0 * piece.equip_info->strengthen_step;
			attributes.push_back({type, int(std::ceil(value))});
		}
	return attributes;
}

// The record is stored inside the piece and goes to the client with it, so it has to be renewed
// after each change of the step and before the piece is sent.
void updateGearAttributes(DATA_GOODS_BRIEF &piece)
{
	piece.equip_info->battle_attr = makeAttributeRecord(gearAttributes(piece));
}

// Uses the current steps of the worn pieces and not their stored records. Call it after putting
// on, taking off or strengthening a piece.
void updatePlayerAttributes(Player &player)
{
	std::vector<AttrValue> attributes;
	for(auto &[part, piece] : player.data<Wardrobe>().mountWorn)
		for(auto &attribute : gearAttributes(piece))
			attributes.push_back(attribute);
	setAttributesFrom(player, "mountgear", std::move(attributes));
}

// ---------------------------------------------------------------- strengthening

// Returns 0 after a success, otherwise the reason why the piece wasn't strengthened.
uint8_t tryToStrengthen(Player &player, DATA_EQUIP_INFO &info, int goodsId)
{
	// The value 4 is left out because strengthenGear uses it for NOTHING_WORN in the same field of
	// the reply.
	enum Refusal : uint8_t { NO_MATERIAL = 1, HIGHEST_STEP = 2, NO_COINS = 3, ATTEMPT_FAILED = 5 };
	constexpr int MAX_LUCK = 100, LUCK_PER_FAILURE = 10, LUCK_PER_PERCENT = 5;

	auto &rules = table<StrengthenCfg>();
	const auto *step = rules.getMountEquipStrengthenCfgByStep(info.strengthen_step);
	const auto *price = rules.getMountEquipStrengthenCostCfg(goodsId);
	// The same refusal covers goods without a price and a step without a row. The last step is
	// recognized by the missing row of the step after it.
	if(!step || !price || !rules.getMountEquipStrengthenCfgByStep(info.strengthen_step + 1))
		return HIGHEST_STEP;
	// The player needs the coins for a success before the outcome is known, even if the attempt
	// then fails.
	if(player.role.ga.coin < price->consume_coin)
		return NO_COINS;

	// A failed attempt has another price, so the result is needed before the player pays.
	const int chance = step->rate + info.strengthen_lucky_value / LUCK_PER_PERCENT;
	// A rate of 30 with 40 luck gives a chance of 30 + 40 / 5 = 38, so the rolls 0 to 37 succeed.
	// The roll precedes the check of the materials, so an attempt refused for lack of them also
	// uses up a random number.
	const bool succeeds = int(player.data<MountGear>().random() % 100) < chance;
	const auto &materials = succeeds ? price->consume_material : price->consume_material_if_fail;
	if(!hasMaterials(player, materials))
		return NO_MATERIAL;
	takeMaterials(player, materials);
	pay(player, RewardType::eCoin, succeeds ? price->consume_coin : price->consume_coin_if_fail);

	if(succeeds) {
		info.strengthen_lucky_value = 0;
		info.strengthen_step++;
		return 0;
	}
	// Each failure adds 10 luck, worth 2 percentage points. At the limit of 100 luck the bonus is
	// 20 points. A success sets it back to 0.
	info.strengthen_lucky_value = std::min(MAX_LUCK, info.strengthen_lucky_value + LUCK_PER_FAILURE);
	// Some steps fall back by one after a failure, but never below 0. The luck gained just before
	// is kept.
	if(step->down_if_fail && info.strengthen_step > 0)
		info.strengthen_step--;
	return ATTEMPT_FAILED;
}

// Sends the reply before the piece's new attributes: the client compares the new step with the old one to see whether
// the strengthening succeeded.
void strengthenGear(Player &player, uint8_t part)
{
	enum Refusal : uint8_t { NOTHING_WORN = 4 };

	auto &worn = player.data<Wardrobe>().mountWorn;
	const auto it = worn.find(part);
	if(it == worn.end())
		return player.push(MountEquipmentStrengthened{NOTHING_WORN, part});

	// A reference, so that tryToStrengthen changes the worn piece itself.
	DATA_GOODS_BRIEF &piece = it->second;
	DATA_EQUIP_INFO &info = *piece.equip_info;
	// A refusal takes the same path as an attempt: the reply then carries the unchanged step and
	// luck.
	const uint8_t result = tryToStrengthen(player, info, piece.goods_id);
	updateGearAttributes(piece);
	player.push(MountEquipmentStrengthened{result, part, info.strengthen_step, info.strengthen_lucky_value});
	sendItem(player, StorageLocation::eMountEquip, piece);
	updatePlayerAttributes(player);
}

// ---------------------------------------------------------------- decomposing

// Gives the player a part of the materials, and also adds them to `allRewards`. Returns 0, or the reason why the piece
// stays whole.
uint8_t decomposeGear(Player &player, ObjId itemId, std::vector<DATA_REWARD_ITEM> &allRewards)
{
	enum Refusal : uint8_t { NOT_IN_BAG = 1, CANNOT_DECOMPOSE = 2 };

	// Only the bag is searched, so a piece that the mount wears has to be taken off before it can
	// be decomposed.
	auto &goods = player.data<MountGear>().goods;
	const auto it = findById(goods, itemId);
	if(it == goods.end())
		return NOT_IN_BAG;
	// A copy, because the goods id and the cell are still needed after the entry is erased.
	const DATA_GOODS_BRIEF piece = it->second;
	const auto *price = table<StrengthenCfg>().getMountEquipStrengthenCostCfg(piece.goods_id);
	const auto *step = table<StrengthenCfg>().getMountEquipStrengthenCfgByStep(piece.equip_info->strengthen_step);
	if(!price || !step)
		return CANNOT_DECOMPOSE;

	std::vector<DATA_REWARD_ITEM> rewards;
	for(auto &material : price->base_return_material) {
		// The rate is a percentage that belongs to the step of the piece: 10 units at a rate of 80
		// return 8.
		const int num = std::ceil(material.num * step->decompose_return_rate / 100);
		rewards.push_back({uint8_t(material.type), num, material.goods_id});
	}

	// The piece is gone before the rewards are given. An id that occurs twice in a batch gets
	// NOT_IN_BAG the second time.
	goods.erase(it);
	sendItem(player, StorageLocation::eMountBag, emptyCell(piece.cell));
	giveRewards(player, rewards);
	// In a batch, `allRewards` collects the materials of all pieces, while giveRewards gets only
	// those of this piece.
	mergeRewards(allRewards, rewards);
	return 0;
}

MountEquipmentDecomposed decomposeOne(Player &player, const DecomposeMountEquipment &request)
{
	MountEquipmentDecomposed reply{.mount_equip_id = request.mount_equip_id};
	reply.ret = decomposeGear(player, request.mount_equip_id, reply.reward_items);
	return reply;
}

MountEquipmentBatchDecomposed decomposeBatch(Player &player, const DecomposeMountEquipmentBatch &request)
{
	MountEquipmentBatchDecomposed reply;
	// Each id gets its own result, and a refused piece doesn't stop the ones after it.
	for(const ObjId id : request.mount_equip_id) {
		const uint8_t result = decomposeGear(player, id, reply.reward_items);
		reply.ret_info.push_back({result, id});
	}
	return reply;
}

// ---------------------------------------------------------------- the bag

int16_t findFreeCell(const MountGear &gear) // 0 if the bag is full
{
	// Cells count from 1, which leaves 0 free to mean "full". With cells 1, 2 and 4 taken the
	// result is 3. With all 16 of 16 taken the loop ends at 17, which is beyond the bag.
	int16_t cell = 1;
	while(gear.goods.contains(cell))
		cell++;
	return cell <= gear.cells ? cell : 0;
}

MountBagCellsUnlocked unlockCells(Player &player, int count)
{
	enum Refusal : uint8_t { NO_GOLD = 1, TOO_MANY_CELLS = 2, INVALID_NUMBER = 4 };
	constexpr int GOLD_PER_CELL = 20, MAX_CELLS = 200;

	auto &gear = player.data<MountGear>();
	// A refusal also reports the current number of cells. MAX_CELLS keeps that number within the
	// byte of the message.
	const auto refuse = [&](Refusal reason) { return MountBagCellsUnlocked{reason, uint8_t(gear.cells)}; };
	if(count <= 0)
		return refuse(INVALID_NUMBER);
	if(gear.cells + count > MAX_CELLS)
		return refuse(TOO_MANY_CELLS);
	// Payment is the last check because it already takes the gold. From 16 cells a player can add
	// at most 184, for 3680 gold.
	if(!pay(player, RewardType::eGold, count * GOLD_PER_CELL))
		return refuse(NO_GOLD);

	gear.cells += count;
	return {0, uint8_t(gear.cells)};
}

MountBagContent makeBagContent(Player &player)
{
	const auto &gear = player.data<MountGear>();
	MountBagContent content{.mount_cell_num = gear.cells};
	for(auto &[cell, piece] : gear.goods)
		content.goods.push_back(piece);
	return content;
}

void sortBag(Player &player) // closes the gaps
{
	auto &gear = player.data<MountGear>();
	std::map<int, DATA_GOODS_BRIEF> sortedGoods;
	for(auto &[cell, piece] : gear.goods) {
		// The size is read before the insertion, so the first piece gets cell 1. The map is walked
		// by cell, which keeps the order: pieces in cells 2, 5 and 9 move to 1, 2 and 3.
		piece.cell = sortedGoods.size() + 1;
		sortedGoods[piece.cell] = piece;
	}
	gear.goods = std::move(sortedGoods);

	player.push(MountBagSorted{});
	player.push(makeBagContent(player));
}

const Kept keptGear("mountGear", [](Player &player, Archive &archive) {
	auto &gear = player.data<MountGear>();
	// The state of the generator is kept as well, so that the fixed sequence goes on instead of
	// starting again.
	archive(gear.cells, gear.goods, gear.random);
});

const Feature mountGear([](GameServer &server) {
	server.callOnPlayerEntered([](Player &player) { player.push(makeBagContent(player)); });
	server.answer<RequestMountBag>([](Player &player, const RequestMountBag &) { return makeBagContent(player); });
	server.answer<UnlockMountBagCells>(
		[](Player &player, const UnlockMountBagCells &request) { return unlockCells(player, request.num); });
	server.answer<SortMountBag>([](Player &player, const SortMountBag &) { sortBag(player); });
	server.answer<DecomposeMountEquipment>(decomposeOne);
	server.answer<DecomposeMountEquipmentBatch>(decomposeBatch);
	server.answer<StrengthenMountEquipment>(
		[](Player &player, const StrengthenMountEquipment &request) { strengthenGear(player, request.part); });
});

ObjId newGearId(Player &player)
{
	// If the player already owns 700001 and 700002, the first new piece gets 700003.
	do
		lastGearId++;
	while(ownsMountGear(player, ObjId(lastGearId))); // the player may have pieces from an earlier run of the server
	return ObjId(lastGearId);
}
}

int putIntoMountBag(Player &player, int goodsId, int num)
{
	auto &gear = player.data<MountGear>();
	// Pieces don't stack: each takes a cell of its own. With 3 pieces and one free cell, one is
	// stored and 2 is returned.
	while(num > 0) {
		const int16_t cell = findFreeCell(gear);
		if(!cell)
			break;

		const ObjId id = newGearId(player);
		DATA_GOODS_BRIEF &piece = gear.goods[cell];
		piece = {.id = id, .goods_id = goodsId, .cell = cell, .num = 1, .equip_info = DATA_EQUIP_INFO{}};
		updateGearAttributes(piece);
		sendItem(player, StorageLocation::eMountBag, piece);
		num--;
	}
	return num;
}

bool ownsMountGear(Player &player, ObjId itemId)
{
	const auto &bag = player.data<MountGear>().goods;
	const auto &worn = player.data<Wardrobe>().mountWorn;
	return findById(bag, itemId) != bag.end() || findById(worn, itemId) != worn.end();
}

// If the mount already wears a piece on this part of the body, the two pieces swap places.
ItemEquipped equipOnMount(Player &player, ObjId itemId)
{
	enum Refusal : uint8_t { TRAIN_LEVEL_TOO_LOW = 1, NOT_IN_BAG = 3 };

	auto &bag = player.data<MountGear>().goods;
	auto &worn = player.data<Wardrobe>().mountWorn;
	const auto it = findById(bag, itemId);
	// Stays null if the piece isn't in the bag or its goods have no row, and both cases get the
	// same refusal.
	const GoodsRow *goods = it == bag.end() ? nullptr : table<GoodsCfg>().get(it->second.goods_id);
	if(!goods)
		return {NOT_IN_BAG};
	// The required level is compared with the training level of the mounts, not with the player's
	// level.
	if(goods->level > player.data<Stable>().trainLevel)
		return {TRAIN_LEVEL_TOO_LOW};

	// Copied before the erase, which invalidates the iterator.
	DATA_GOODS_BRIEF piece = it->second;
	const int16_t cell = piece.cell, part = partOf(piece.goods_id);
	bag.erase(it);
	// The old piece goes into the cell that has just become free, so a swap works with a full bag
	// too.
	if(const auto replaced = worn.find(part); replaced != worn.end()) {
		bag[cell] = replaced->second;
		bag[cell].cell = cell;
	}
	piece.cell = part;
	worn[part] = piece;

	// The cell now holds either the replaced piece or nothing. The check with contains() matters
	// because operator[] alone would create an empty entry in the bag.
	sendItem(player, StorageLocation::eMountBag, bag.contains(cell) ? bag[cell] : emptyCell(cell));
	sendItem(player, StorageLocation::eMountEquip, piece);
	updatePlayerAttributes(player);
	return {0};
}

ItemUnequipped unequipFromMount(Player &player, ObjId itemId)
{
	enum Refusal : uint8_t { BAG_FULL = 1, NOT_WORN = 2 };

	auto &gear = player.data<MountGear>();
	auto &worn = player.data<Wardrobe>().mountWorn;
	const auto it = findById(worn, itemId);
	if(it == worn.end())
		return {NOT_WORN};
	// A free cell is found before anything changes, so a full bag leaves the piece on the mount.
	const int16_t cell = findFreeCell(gear);
	if(!cell)
		return {BAG_FULL};

	// Remembered because the iterator is invalid after the erase, but the client still has to
	// clear this part.
	const int16_t part = it->first;
	gear.goods[cell] = it->second;
	gear.goods[cell].cell = cell;
	worn.erase(it);

	sendItem(player, StorageLocation::eMountBag, gear.goods[cell]);
	sendItem(player, StorageLocation::eMountEquip, emptyCell(part));
	updatePlayerAttributes(player);
	return {0};
}

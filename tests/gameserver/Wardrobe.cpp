/*
 * Answers the client's requests to list, put on, take off and upgrade equipment, and works out the
 * attributes that worn items give. An item is either in the bag or in `worn`. Moving it copies the
 * whole record and changes its `cell`, which is a bag cell in the one place and a part in the
 * other. Requests for mount gear branch off to the functions for the mount. Every change of the
 * hero's worn items ends in updateWornAttributes(), which collects the attributes of all items and
 * active jade suites anew, so no differences have to be tracked.
 */
#include "gameserver/Wardrobe.h"
#include "config/tables/EquipPartCfg.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/StrengthenCfg.h"
#include "config/tables/WingCfg.h"
#include "core/Enums.h"
#include "gameserver/MountGear.h"
#include "gameserver/Progress.h"
#include "gameserver/Strength.h"
#include "net/messages/pt_13.h"

// The equipment that the hero wears: putting it on, taking it off, and its attributes.
namespace {
constexpr int JADE_HOLES = 4; // of each item

// The last digit of the subtype plays no role: subtypes 50 to 59 all go on part 5.
int partOf(const GoodsRow &goods)
{
	return goods.subtype / 10;
}

// ---------------------------------------------------------------- attributes

// The attributes of the item itself, of its strengthening, its jade stones and its washing.
std::vector<AttrValue> itemAttributes(const DATA_GOODS_BRIEF &item, int stepsFromWings = 0)
{
	// The steps from wings come from the player, not from the item. Only updateWornAttributes()
	// passes them, so they count for the hero but don't show up in the item's own attributes.
	const int steps = item.equip_info->strengthen_step + stepsFromWings;
	std::map<int, int> sums = table<GoodsCfg>().get_goods_battle_attribute(item.goods_id);
	// The total is rounded up, not each step: 150 hundredths at 3 steps add ceil(4.5) = 5, while
	// three rounded steps would add 6.
	if(const auto *row = table<StrengthenCfg>().get_base_strengthen(item.goods_id))
		for(auto &[type, hundredthsPerStep] : row->attr_list)
			sums[type] += std::ceil(hundredthsPerStep / 100.0 * steps);
	for(auto &hole : item.equip_info->hole_infos)
		for(auto &[type, value] : table<GoodsCfg>().get_goods_battle_attribute(hole.base_goods_id))
			sums[type] += value;
	for(auto &washed : item.equip_info->wash_attr_info)
		sums[washed.attr_type] += washed.value;

	// The map has merged all sources, so each type occurs once here, in ascending order.
	std::vector<AttrValue> attributes;
	for(auto &[type, value] : sums)
		attributes.push_back({type, value});
	return attributes;
}

// Both fields are derived from the steps, stones and washing. They are outdated after a change to
// any of these until this is called.
void updateItemAttributes(DATA_GOODS_BRIEF &item)
{
	item.equip_info->battle_attr = makeAttributeRecord(itemAttributes(item));
	item.equip_info->decompose_coin = strengtheningPrice(item.equip_info->strengthen_step);
}

// All jade suites, each with the number of worn stones that count for it.
std::vector<DATA_JADE_STONE_SUITE_INFO> makeJadeSuites(Wardrobe &wardrobe)
{
	std::vector<DATA_JADE_STONE_SUITE_INFO> suites;
	auto &parts = table<EquipPartCfg>();
	// Suite ids have to run from 1 to the count without gaps, because each row is dereferenced.
	for(int16_t id = 1; id <= parts.getJadeStoneSuitCount(); id++) {
		const JadeStoneSuitRow &row = *parts.getJadeStoneSuit(id);
		int16_t stones = 0;
		// The stones of all worn items are added up. A stone counts for each suite of its own
		// level or lower, so one of level 5 helps suites of level 3 and of level 5. Empty holes
		// contain 0 and are skipped.
		for(auto &[part, item] : wardrobe.worn)
			for(auto &hole : item.equip_info->hole_infos)
				if(hole.base_goods_id && jadeLevel(hole.base_goods_id) >= row.level)
					stones++;
		suites.push_back({id, stones, uint8_t(stones >= row.num)});
	}
	return suites;
}

// Changes the hero's look to that of a jade suite, 0 for none.
void showJadeSuite(Player &player, int suite)
{
	constexpr uint8_t SUITE_ATTRIBUTE = 49; // an attribute of the role, which sets the hero's look in each new scene
	// updateWornAttributes() calls this after every change, so without this test the whole scene
	// would get messages even when the look stays the same.
	if(player.role.ga.jade_stone_suite_id == suite)
		return;

	player.role.ga.jade_stone_suite_id = suite;
	player.push(HeroAttributesChanged{{{SUITE_ATTRIBUTE, suite}}});
	player.push(OwnJadeSuitChanged{int16_t(suite)});
	for(auto &other : player.server.onlinePlayers())
		if(other->scene == player.scene && other.get() != &player)
			other->push(OthersJadeSuitChanged{player.id, suite});
}

// ---------------------------------------------------------------- putting on and taking off

// Returns 0, or the reason why the player can't wear these goods.
uint8_t refusalToWear(const Player &player, const GoodsRow *goods)
{
	// These numbers go to the client as the result of EquipItem. transferUpgrades() only checks
	// for a value other than 0.
	enum Refusal : uint8_t { LEVEL_TOO_LOW = 1, OTHER_CAREER = 2, NOT_IN_BAG = 3, PART_CLOSED = 4 };

	// Callers pass null if the item isn't in the bag, so this has to come before the lines that
	// read `goods`.
	if(!goods || goods->type != GoodType::eEquip)
		return NOT_IN_BAG;
	// The part is checked before the item: if the hero's level is too low for both, the client is
	// told PART_CLOSED.
	const auto *part = table<EquipPartCfg>().get(partOf(*goods));
	if(!part || player.role.ga.lv < part->open_lv)
		return PART_CLOSED;
	if(player.role.ga.lv < goods->level)
		return LEVEL_TOO_LOW;
	const bool isForAllCareers = goods->career == 0;
	if(!isForAllCareers && goods->career != player.role.ga.career)
		return OTHER_CAREER;
	return 0;
}

// Puts on an item from the bag. The item that was worn before goes into the same bag cell.
void swapWithWorn(Player &player, DATA_GOODS_BRIEF &bagItem)
{
	auto &wardrobe = player.data<Wardrobe>();
	// The cell, the part and a copy of the item are taken first, because `bagItem` is overwritten
	// or erased below.
	const int16_t cell = bagItem.cell;
	const int16_t part = partOf(*table<GoodsCfg>().get(bagItem.goods_id));
	DATA_GOODS_BRIEF newItem = bagItem;
	newItem.cell = part;

	if(const DATA_GOODS_BRIEF *replacedItem = wardrobe.wornItemAt(part)) {
		bagItem = *replacedItem;
		bagItem.cell = cell;
		sendBagCell(player, bagItem);
	} else {
		// This destroys the item behind `bagItem`, so only `newItem` may be used from here on.
		player.data<Bag>().goods.erase(cell);
		sendBagCell(player, {.id = newItem.id, .goods_id = newItem.goods_id, .cell = cell});
	}

	wardrobe.worn[part] = newItem;
	// Passes the stored item instead of `newItem`, so that the updated attributes end up in the
	// wardrobe.
	updateWornItem(player, wardrobe.worn[part]);
}

// The item that was worn before loses its strengthening, and the player gets back the coins for it.
ItemEquipped wearFromBag(Player &player, ObjId itemId)
{
	DATA_GOODS_BRIEF *item = player.data<Bag>().findItem(itemId);
	const GoodsRow *goods = item ? table<GoodsCfg>().get(item->goods_id) : nullptr;
	if(const uint8_t refusal = refusalToWear(player, goods))
		return {refusal};

	// This comes before the swap, so that the old item reaches the bag and the client already
	// without its steps and with matching attributes.
	if(DATA_GOODS_BRIEF *replacedItem = player.data<Wardrobe>().wornItemAt(partOf(*goods))) {
		const int coins = strengtheningPrice(replacedItem->equip_info->strengthen_step);
		if(coins)
			giveRewards(player, {{RewardType::eCoin, coins}});
		replacedItem->equip_info->strengthen_step = 0;
		updateItemAttributes(*replacedItem);
	}
	swapWithWorn(player, *item);
	return {0};
}

// Uses the lowest free bag cell. Both refusals are decided before anything changes.
ItemUnequipped takeOffToBag(Player &player, ObjId itemId)
{
	enum Refusal : uint8_t { BAG_FULL = 1, NOT_WORN = 2 };

	auto &wardrobe = player.data<Wardrobe>();
	auto &bag = player.data<Bag>();
	const DATA_GOODS_BRIEF *wornItem = wardrobe.findWorn(itemId);
	if(!wornItem)
		return {NOT_WORN};
	// Cells count from 1. With 1, 2 and 4 in use the item goes into 3. If there is no gap, the
	// search ends behind the last cell, and the bag is full.
	int16_t cell = 1;
	while(bag.goods.contains(cell))
		cell++;
	if(cell > bag.cellCount)
		return {BAG_FULL};

	// `wornItem` points into `worn`, so its part and its contents have to be copied before the
	// entry is erased.
	const int16_t part = wornItem->cell;
	DATA_GOODS_BRIEF &bagItem = bag.goods[cell];
	bagItem = *wornItem;
	bagItem.cell = cell;
	wardrobe.worn.erase(part);

	sendBagCell(player, bagItem);
	const DATA_GOODS_BRIEF emptyPart{.id = itemId, .goods_id = bagItem.goods_id, .cell = part};
	player.push(StoredItemsChanged{StorageLocation::eLocationEquip, {emptyPart}});
	// updateWornItem() doesn't fit here, since the part has no item any more. Only the hero's
	// attributes need an update.
	updateWornAttributes(player);
	return {0};
}

// Moves all stones from one item to the other. Returns those that found no free hole.
std::vector<DATA_REWARD_ITEM> moveJadeStones(DATA_EQUIP_INFO &giver, DATA_EQUIP_INFO &receiver)
{
	std::vector<DATA_REWARD_ITEM> remainingStones;
	// Holes are paired by their index, so the receiver needs at least as many holes as the giver.
	// newEquipInfo() gives every item the same number.
	for(size_t i = 0; i < giver.hole_infos.size(); i++) {
		int &oldHole = giver.hole_infos[i].base_goods_id;
		int &newHole = receiver.hole_infos[i].base_goods_id;
		if(!oldHole)
			continue;
		// A stone isn't moved to another hole, even if one is free. If the giver has A and B, and
		// the receiver has C and an empty hole, B moves over and A is returned.
		if(newHole)
			remainingStones.push_back({RewardType::eGoods, 1, oldHole});
		else
			newHole = oldHole;
		// Emptied in both cases, or the stone would exist twice.
		oldHole = 0;
	}
	return remainingStones;
}

// Moves the strengthening and the stones of a worn item to one from the bag, and puts that on. Stones that find no free
// hole go into the bag. It costs nothing, because the client shows no price.
EquipmentUpgradesTransferred transferUpgrades(Player &player, const TransferEquipmentUpgrades &request)
{
	enum Refusal : uint8_t { NOT_STRENGTHENED = 2, OTHER_PART = 3, RECEIVER_IS_STRONGER = 4, CANNOT_WEAR = 5 };

	DATA_GOODS_BRIEF *giver = player.data<Wardrobe>().findWorn(request.equip_id1);
	DATA_GOODS_BRIEF *receiver = player.data<Bag>().findItem(request.equip_id2);
	const GoodsRow *goods = receiver ? table<GoodsCfg>().get(receiver->goods_id) : nullptr;
	if(!giver || refusalToWear(player, goods))
		return {.ret = CANNOT_WEAR};
	// `goods` can't be null here, because refusalToWear() refuses null.
	if(giver->cell != partOf(*goods))
		return {.ret = OTHER_PART};
	const uint8_t steps = giver->equip_info->strengthen_step;
	if(!steps)
		return {.ret = NOT_STRENGTHENED};
	// An equal number of steps is refused too. The steps replace those of the receiver and aren't
	// added: 5 steps moved onto an item with 2 make 5.
	if(receiver->equip_info->strengthen_step >= steps)
		return {.ret = RECEIVER_IS_STRONGER};

	// The first two items of the reply show the state before the transfer, so they are copied
	// before the changes.
	EquipmentUpgradesTransferred reply{.goods_info1 = *giver, .goods_info2 = *receiver};
	receiver->equip_info->strengthen_step = steps;
	giver->equip_info->strengthen_step = 0;
	reply.add_items = moveJadeStones(*giver->equip_info, *receiver->equip_info);
	updateItemAttributes(*giver);
	updateItemAttributes(*receiver);
	// This has to be copied before the swap. Afterwards `receiver` points to the bag cell that
	// then contains the giver.
	reply.goods_info3 = *receiver;

	swapWithWorn(player, *receiver);
	giveRewards(player, reply.add_items);
	return reply;
}

WornEquipment makeWornList(Player &player)
{
	const auto &wardrobe = player.data<Wardrobe>();
	WornEquipment reply;
	for(auto &[part, item] : wardrobe.worn)
		reply.equips.push_back(item);
	for(auto &[part, item] : wardrobe.mountWorn)
		reply.mount_equips.push_back(item);
	return reply;
}

int countStepsFromWings(const Player &player)
{
	constexpr int STRENGTHENING = 1; // the special attribute of wings that counts as steps of strengthening
	return table<WingCfg>().getWingSpecAttribute(player.role.ga.wing_id, STRENGTHENING);
}

const Feature wardrobe([](GameServer &server) {
	server.callOnPlayerEntered([](Player &player) {
		if(countStepsFromWings(player) > 0) // roles from older servers lack the attributes for these steps
			updateWornAttributes(player);
	});
	server.answer<RequestWornEquipment>(
		[](Player &player, const RequestWornEquipment &) { return makeWornList(player); });
	// Hero and mount share one message, so the owner of the item id decides which code handles it.
	server.answer<EquipItem>([](Player &player, const EquipItem &request) {
		return ownsMountGear(player, request.equip_id) ? equipOnMount(player, request.equip_id)
													   : wearFromBag(player, request.equip_id);
	});
	server.answer<UnequipItem>([](Player &player, const UnequipItem &request) {
		return ownsMountGear(player, request.equip_id) ? unequipFromMount(player, request.equip_id)
													   : takeOffToBag(player, request.equip_id);
	});
	server.answer<TransferEquipmentUpgrades>(transferUpgrades);
	server.answer<RequestJadeSuits>(
		[](Player &player, const RequestJadeSuits &) { return JadeSuits{makeJadeSuites(player.data<Wardrobe>())}; });
});
}

// Returns null for an empty part. The pointer is valid until the entry is erased.
DATA_GOODS_BRIEF *Wardrobe::wornItemAt(int part)
{
	const auto it = worn.find(part);
	return it == worn.end() ? nullptr : &it->second;
}

// The map is sorted by part, so finding an id means looking through all worn items.
DATA_GOODS_BRIEF *Wardrobe::findWorn(ObjId itemId)
{
	const auto it = std::find_if(worn.begin(), worn.end(), [&](auto &entry) { return entry.second.id == itemId; });
	return it == worn.end() ? nullptr : &it->second;
}

DATA_EQUIP_INFO newEquipInfo(int goodsId)
{
	DATA_EQUIP_INFO info;
	for(uint8_t hole = 1; hole <= JADE_HOLES; hole++)
		info.hole_infos.push_back({hole});
	if(const EquipWashRow *row = table<EquipPartCfg>().getEquipWash(goodsId))
		for(auto &line : row->lines)
			info.wash_attr_info.push_back({line.type});
	// Goods without a row for washing, or with an empty one, can't be washed.
	info.can_wash = !info.wash_attr_info.empty();

	// The attributes also depend on the goods id, which the info lacks, so a temporary item is
	// built around it. The result is taken from that item, because `info` itself isn't updated.
	DATA_GOODS_BRIEF item{.goods_id = goodsId, .equip_info = info};
	updateItemAttributes(item);
	return *item.equip_info;
}

// An item already worn at this part is overwritten and doesn't go to the bag. The id follows from
// the part, such as 400005 for part 5.
void wearNewItem(Player &player, int goodsId, int strengthenStep)
{
	static constexpr int FIRST_ID = 400000;
	const int16_t part = partOf(*table<GoodsCfg>().get(goodsId));
	auto &item = player.data<Wardrobe>().worn[part];
	item = {
		.id = ObjId(FIRST_ID + part), .goods_id = goodsId, .cell = part, .num = 1, .equip_info = newEquipInfo(goodsId)};
	// newEquipInfo() computed the attributes without steps, so updateWornItem() has to follow.
	item.equip_info->strengthen_step = strengthenStep;
	updateWornItem(player, item);
}

void updateWornItem(Player &player, DATA_GOODS_BRIEF &item)
{
	updateItemAttributes(item);
	player.push(StoredItemsChanged{StorageLocation::eLocationEquip, {item}});
	updateWornAttributes(player);
}

void updateWornAttributes(Player &player)
{
	// The steps from wings are added to every worn item, not shared among them.
	const int stepsFromWings = countStepsFromWings(player);
	auto &wardrobe = player.data<Wardrobe>();
	std::vector<AttrValue> attributes;
	for(auto &[part, item] : wardrobe.worn)
		for(auto &attribute : itemAttributes(item, stepsFromWings))
			attributes.push_back(attribute);

	// The suites come in ascending order, so the last active one wins. If suites 1 and 2 are
	// active, the hero gets the attributes of both but the look of 2. With none, the 0 removes the
	// look.
	int highestSuite = 0;
	for(auto &suite : makeJadeSuites(wardrobe)) {
		const bool isActive = suite.match;
		if(!isActive)
			continue;
		highestSuite = suite.id;
		const auto &suiteAttributes = table<EquipPartCfg>().getJadeStoneSuit(suite.id)->attr_list;
		attributes.insert(attributes.end(), suiteAttributes.begin(), suiteAttributes.end());
	}
	showJadeSuite(player, highestSuite);
	setAttributesFrom(player, "equip", std::move(attributes));
}

// The row for a step has the price of leaving it, so 3 steps cost the rows 0, 1 and 2. Steps
// without a row are free, and 0 steps cost nothing.
int strengtheningPrice(int steps)
{
	int coins = 0;
	for(int step = 0; step < steps; step++)
		if(const auto *row = table<StrengthenCfg>().get_base_strengthen_cost(step))
			coins += row->need_coin;
	return coins;
}

// The level is in the third and fourth digit from the right: an id ending in 0507 has level 5.
int jadeLevel(int stoneGoodsId)
{
	return stoneGoodsId / 100 % 100;
}

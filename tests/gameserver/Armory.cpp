/*
 * Handles the career weapon from its forge level and strengthen step to the attributes it gives
 * the hero. Forging and strengthening follow one pattern: refuse while nothing has been spent,
 * then pay, take the materials, change the armory and compute the attributes again.
 * updateWeaponAttributes() rebuilds the whole list from weapon, strengthening, stones and suits,
 * so it must be called after any change to these. The stones in the bag and in the weapon are kept
 * in separate maps but share one sequence of ids.
 */
#include "gameserver/Armory.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/StrengthenCfg.h"
#include "config/tables/WeaponCfg.h"
#include "core/BattleAttr.h"
#include "core/Enums.h"
#include "gameserver/Kept.h"
#include "gameserver/Progress.h"
#include "gameserver/Strength.h"
#include <set>

// The weapon of the hero's career: forging it, strengthening it, and adding up its attributes and those of its stones.
namespace {
constexpr int LUCK_PER_FAILED_TRY = 10;

const WeaponRow &weaponRow(Player &player, int forgeLevel)
{
	// Stands in for a missing row, so callers always get a valid reference. Its id of 0 tells
	// forgeWeapon() that there is no further level.
	static const WeaponRow NONE;
	const WeaponRow *row = table<WeaponCfg>().get_weapon(player.role.ga.career, forgeLevel);
	return row ? *row : NONE;
}

const WeaponStrengthenRow *strengthenRow(Player &player, int step)
{
	// The rows belong to the weapon's id, so forging the next weapon also changes the costs and
	// attributes of the same step.
	return table<StrengthenCfg>().get(weaponRow(player, player.data<Armory>().forgeLevel).id, step);
}

CareerWeaponForged forgeWeapon(Player &player)
{
	enum Refusal : uint8_t { NO_MATERIAL = 1, NO_COINS = 2, LEVEL_TOO_LOW = 3, HIGHEST_FORGE_LEVEL = 4 };

	auto &armory = player.data<Armory>();
	// The row of the present level holds what is needed to forge the next one.
	const WeaponRow &weapon = weaponRow(player, armory.forgeLevel);
	const bool hasNextLevel = weaponRow(player, armory.forgeLevel + 1).id != 0;
	if(!hasNextLevel)
		return {HIGHEST_FORGE_LEVEL};
	if(player.role.ga.lv < weapon.required_lv)
		return {LEVEL_TOO_LOW};
	if(!hasMaterials(player, weapon.forge_need_goods))
		return {NO_MATERIAL};
	// Payment is the last check because it takes the coins. The materials were checked before and
	// are taken afterwards, so a refusal costs nothing.
	if(!pay(player, RewardType::eCoin, weapon.forge_need_coin))
		return {NO_COINS};

	takeMaterials(player, weapon.forge_need_goods);
	armory.forgeLevel++;
	const int power = updateWeaponAttributes(player);
	return {0, int16_t(armory.forgeLevel), int16_t(armory.strengthenStep), power};
}

// A suit gives attributes for each number of inserted stones that is reached.
void addSuitAttributes(const Armory &armory, std::vector<AttrValue> &attributes)
{
	// A set, so that several stones of one suit don't add its attributes several times.
	std::set<int> suitIds;
	for(auto &[id, stone] : armory.insertedStones)
		suitIds.insert(table<GoodsCfg>().get(stone.goods_id)->suit_id);

	for(const int suitId : suitIds) {
		const WeaponStoneSuitRow *suit = table<WeaponCfg>().get_stone_suite(suitId);
		if(!suit)
			continue;

		size_t stoneCount = 0;
		// Equal stones count separately, so two of the same kind bring the suit two stones
		// further.
		for(auto &[id, stone] : armory.insertedStones)
			stoneCount += std::count(suit->goods_list.begin(), suit->goods_list.end(), stone.goods_id);

		// The entries add up, and their index is the number of stones: with three stones, the
		// entries 0 to 3 are all added, as far as the list has them.
		for(size_t reached = 0; reached <= stoneCount && reached < suit->attr_list.size(); reached++)
			attributes.insert(attributes.end(), suit->attr_list[reached].begin(), suit->attr_list[reached].end());
	}
}

CareerWeapon makeWeaponInfo(Player &player)
{
	auto &armory = player.data<Armory>();
	CareerWeapon reply{0, int16_t(armory.forgeLevel), uint8_t(armory.strengthenStep), uint8_t(armory.luck)};
	for(auto &[id, stone] : armory.insertedStones)
		reply.loaded_stones.push_back(stone);
	// Even this request for information sets the attributes again, as the power comes from the
	// same calculation.
	reply.power = updateWeaponAttributes(player);
	return reply;
}

const Kept keptArmory("armory", [](Player &player, Archive &archive) {
	auto &armory = player.data<Armory>();
	archive(armory.forgeLevel, armory.strengthenStep, armory.luck, armory.searchPlace, armory.foundStones,
			armory.stonesInBag, armory.insertedStones, armory.lastId, armory.random);

	// Forget stones that an update of the game has removed.
	const auto isRemoved = [](auto &entry) { return !table<GoodsCfg>().get(entry.second.goods_id); };
	// addSuitAttributes() uses the goods row of every inserted stone without a check, so such
	// stones must be gone before the attributes are computed.
	std::erase_if(armory.stonesInBag, isRemoved);
	std::erase_if(armory.insertedStones, isRemoved);
});

const Feature armory([](GameServer &server) {
	server.answer<RequestCareerWeapon>(
		[](Player &player, const RequestCareerWeapon &) { return makeWeaponInfo(player); });
	server.answer<ForgeCareerWeapon>([](Player &player, const ForgeCareerWeapon &) { return forgeWeapon(player); });
});
}

int Armory::findFreeCell() const
{
	std::set<int> occupiedCells;
	for(auto &[id, stone] : stonesInBag)
		occupiedCells.insert(stone.cell);

	// Takes the lowest free cell, so 3 if 1, 2 and 4 are occupied. Cells start at 1, which leaves
	// 0 to mean that the bag is full.
	for(int cell = 1; cell <= BAG_CELLS; cell++)
		if(!occupiedCells.contains(cell))
			return cell;
	return 0;
}

DATA_WEAPON_STONE *Armory::findStone(ObjId stoneId)
{
	for(auto *stones : {&stonesInBag, &insertedStones})
		if(const auto it = stones->find(stoneId); it != stones->end())
			return &it->second;
	return nullptr;
}

DATA_WEAPON_STONE *addStoneToBag(Player &player, int goodsId, int level)
{
	auto &armory = player.data<Armory>();
	// Looked up before the entry is created, so a full bag neither gets an empty stone nor uses up
	// an id.
	const int cell = armory.findFreeCell();
	if(!cell)
		return nullptr;

	const ObjId id(++armory.lastId);
	auto &stone = armory.stonesInBag[id];
	stone = {.id = id, .goods_id = goodsId, .cell = int16_t(cell), .lv = uint8_t(level)};
	return &stone;
}

EquipmentStrengthened strengthenWeapon(Player &player)
{
	enum Refusal : uint8_t { NO_MATERIAL = 1, HIGHEST_STEP = 2, NO_COINS = 3, LEVEL_TOO_LOW = 4 };
	const auto refuse = [](Refusal reason) { return EquipmentStrengthened{reason, EquipSubtype::eWeapon}; };

	auto &armory = player.data<Armory>();
	const WeaponStrengthenRow *row = strengthenRow(player, armory.strengthenStep);
	// The present row holds the price and the next one proves that there is a higher step, so both
	// must exist.
	if(!row || !strengthenRow(player, armory.strengthenStep + 1))
		return refuse(HIGHEST_STEP);
	// The new step can't exceed the player's level: going from step 10 to 11 needs level 11.
	if(player.role.ga.lv <= armory.strengthenStep)
		return refuse(LEVEL_TOO_LOW);
	if(!hasMaterials(player, row->need_goods))
		return refuse(NO_MATERIAL);
	if(!pay(player, RewardType::eCoin, row->need_coin))
		return refuse(NO_COINS);

	takeMaterials(player, row->need_goods);
	const int oldPower = updateWeaponAttributes(player);
	// The price is gone even if the try fails, but luck makes up for it. At step 30 the chance is
	// 60 percent, then 70 after one failure, and it reaches 100 on the fifth try. A success resets
	// the luck.
	if(armory.rollPercent(90 - armory.strengthenStep + armory.luck)) {
		armory.luck = 0;
		armory.strengthenStep++;
	} else
		armory.luck += LUCK_PER_FAILED_TRY;

	// The power is computed again for the reply, which also puts the new step into effect. After a
	// failed try the difference is 0.
	return {.part = EquipSubtype::eWeapon,
			.new_step = int16_t(armory.strengthenStep),
			.lucky_value = uint8_t(armory.luck),
			.add_power = int16_t(updateWeaponAttributes(player) - oldPower)};
}

int updateWeaponAttributes(Player &player)
{
	auto &armory = player.data<Armory>();
	std::vector<AttrValue> attributes = weaponRow(player, armory.forgeLevel).attr_list;
	if(const auto *row = strengthenRow(player, armory.strengthenStep))
		attributes.insert(attributes.end(), row->attr_list.begin(), row->attr_list.end());
	// A stone without a row for its level gives nothing itself but still counts for its suit.
	for(auto &[id, stone] : armory.insertedStones)
		if(const auto *row = table<WeaponCfg>().get_weapon_stone(stone.goods_id, stone.lv))
			attributes.push_back({row->ba_type, row->ba_value});
	addSuitAttributes(armory, attributes);

	// Added up as a fraction and cut to a whole number on return, so 10.6 and 10.6 give 21 and not
	// 20. This must happen before the list is moved away below.
	double power = 0;
	for(auto &[type, value] : attributes)
		power += count_ba_attr_power(type, value);
	setAttributesFrom(player, "weapon", std::move(attributes));
	return power;
}

#include "features/weapon/WeaponController.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/StrengthenCfg.h"
#include "config/tables/WeaponCfg.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "features/pack/PackController.h"
#include "features/role/RoleController.h"
#include "features/weapon/WeaponEvents.h"
#include "features/weapon/WeaponStoneShopUI.h"
#include "features/weapon/WeaponStoneUI.h"
#include "features/weapon/WeaponUI.h"
#include "net/GameSocket.h"
#include "ui/FloatingMsg.h"
#include "ui/Replies.h"

namespace {
WeaponStones sortById(const std::vector<DATA_WEAPON_STONE> &stoneList)
{
	WeaponStones stones;
	for(auto &stone : stoneList)
		stones[stone.id] = stone;
	return stones;
}

// Moves a stone between the bag and the weapon. Null if `from` doesn't have it.
DATA_WEAPON_STONE *moveStone(WeaponStones &from, WeaponStones &to, ObjId id)
{
	auto stone = from.extract(id);
	return stone ? &to.insert_or_assign(id, stone.mapped()).first->second : nullptr;
}

template <class Reply> bool showReplyResult(const Reply &reply)
{
	if(!reportResult(reply))
		return false;
	showMsg(text(fillPlaceholders("weapon.scmd%d_ret_0", {Reply::command.number})));
	return true;
}

void refreshWeapon()
{
	if(auto *screen = WeaponUI::getBuiltInstance())
		screen->refresh();
}
}

void WeaponController::start()
{
	the<Screens>().registerScreen<WeaponUI>();
	the<Screens>().registerScreen<WeaponStoneUI>();
	the<Screens>().registerScreen<WeaponStoneShopUI>();

	subscribeToWeaponUpgrades();
	subscribeToStoneDraws();
	subscribeToStones();
}

void WeaponController::subscribeToWeaponUpgrades()
{
	auto &socket = the<GameSocket>();
	socket.on<EquipmentStrengthened>([this](const EquipmentStrengthened &reply) {
		static constexpr ReplyRule RULE{"weapon.scmd15014_ret_"};
		if(reply.part == EquipSubtype::eWeapon && reportResult(reply.ret, RULE))
			onStrengthened(reply);
	});

	socket.on<CareerWeapon>([this](const CareerWeapon &reply) {
		if(reply.ret != 0)
			return the<Screens>().onRequestRefused(reply.command.number);
		weapon = {reply.forge_step, reply.strengthen_step, reply.power};
		loaded = sortById(reply.loaded_stones);
	});

	socket.on<CareerWeaponForged>([this](const CareerWeaponForged &reply) {
		if(!showReplyResult(reply))
			return;
		weapon = {reply.forge_step, reply.strengthen_step, reply.power};
		refreshWeapon();
	});
}

void WeaponController::onStrengthened(const EquipmentStrengthened &reply)
{
	const bool hasMissed = reply.new_step == weapon.strengthen_step; // although the attempt was paid for
	weapon.strengthen_step = reply.new_step;
	weapon.power += reply.add_power;
	refreshWeapon();
	if(hasMissed)
		showFailMsg(text("weapon.strengthen_missed"));
	else
		showMsg(text("weapon.scmd15014_ret_0"));
}

void WeaponController::subscribeToStoneDraws()
{
	auto &socket = the<GameSocket>();
	socket.on<DrawnWeaponStones>([this](const DrawnWeaponStones &reply) {
		draw = {reply.cur_place};
		for(auto &item : reply.tmp_bags)
			draw.tmp_bags[item.cell] = item.goods_id;
	});

	socket.on<WeaponStoneDrawn>([this](const WeaponStoneDrawn &reply) {
		if(reply.ret == 0) {
			draw.cur_place = reply.new_place;
			if(reply.goods_id)
				draw.tmp_bags[reply.cell] = reply.goods_id;
		}
		if(auto *screen = WeaponUI::getBuiltInstance())
			screen->update_on_scmd15042(reply);
	});

	socket.on<DrawnWeaponStonesCollected>([this](const DrawnWeaponStonesCollected &reply) {
		if(!showReplyResult(reply))
			return;
		for(auto &stone : reply.new_stone_infos)
			bag[stone.id] = stone;
		draw.tmp_bags.clear();
		refreshWeapon();
	});
}

void WeaponController::subscribeToStones()
{
	auto &socket = the<GameSocket>();
	socket.on<WeaponStoneBag>([this](const WeaponStoneBag &reply) { bag = sortById(reply.stone_infos); });
	socket.on<WeaponStoneInserted>([this](const WeaponStoneInserted &reply) { onStoneInserted(reply); });
	socket.on<WeaponStoneRemoved>([this](const WeaponStoneRemoved &reply) { onStoneRemoved(reply); });

	socket.on<WeaponStoneLockSet>([this](const WeaponStoneLockSet &reply) {
		const auto it = bag.find(reply.stone_id);
		if(reply.ret != 0 || it == bag.end())
			return;
		it->second.is_locked = reply.is_locked;
		if(auto *screen = WeaponStoneUI::getBuiltInstance())
			screen->refresh_on_scmd15046(it->second);
	});

	socket.on<WeaponStoneFed>([this](const WeaponStoneFed &reply) { onStoneUpgraded(reply); });
	socket.on<WeaponStoneBought>([this](const WeaponStoneBought &reply) {
		if(reply.ret == 0)
			bag[reply.new_stone_info.id] = reply.new_stone_info;
		showFailMsg(text(fillPlaceholders("weapon.scmd15048_ret_%d", {reply.ret})));
	});
	socket.on<WeaponStoneBagSorted>([this](const WeaponStoneBagSorted &reply) {
		bag = sortById(reply.stone_infos);
		the<Event>().Trigger(ON_WEAPON_STONE_BAG_CHANGE);
	});
}

void WeaponController::onStonesChanged(int newPower)
{
	weapon.power = newPower;
	the<Event>().Trigger(ON_WEAPON_LOAD_STONE_CHANGE);
	the<Event>().Trigger(ON_WEAPON_STONE_BAG_CHANGE);
}

// If another stone was in the slot, it moves to the bag, into the cell of the inserted stone.
void WeaponController::onStoneInserted(const WeaponStoneInserted &reply)
{
	if(!showReplyResult(reply))
		return;

	if(DATA_WEAPON_STONE *newStone = moveStone(bag, loaded, reply.stone_id)) {
		const int16_t freeBagCell = newStone->cell;
		newStone->cell = reply.cell;
		if(DATA_WEAPON_STONE *oldStone = moveStone(loaded, bag, reply.exchange_stone_id))
			oldStone->cell = freeBagCell;
	}
	onStonesChanged(reply.power);
}

void WeaponController::onStoneRemoved(const WeaponStoneRemoved &reply)
{
	if(!showReplyResult(reply))
		return;
	if(DATA_WEAPON_STONE *stone = moveStone(loaded, bag, reply.stone_id))
		stone->cell = reply.cell;
	onStonesChanged(reply.power);
}

void WeaponController::onStoneUpgraded(const WeaponStoneFed &reply)
{
	const bool hasSucceeded = reply.ret == 0;
	if(hasSucceeded) {
		for(auto *stones : {&bag, &loaded})
			if(const auto it = stones->find(reply.stone_info.id); it != stones->end())
				it->second = reply.stone_info;
		for(ObjId id : reply.swallowed_list)
			bag.erase(id);

		if(auto *screen = WeaponStoneUI::getBuiltInstance())
			screen->enter_normal_mode();
		onStonesChanged(reply.power);
	}

	const bool hasChangedNothing = hasSucceeded && reply.swallowed_list.empty();
	if(!hasChangedNothing)
		showFailMsg(text(fillPlaceholders("weapon.scmd15047_ret_%d", {reply.ret})));
}

const DATA_WEAPON_STONE *WeaponController::get_stone_by_id(ObjId id) const
{
	for(auto *stones : {&bag, &loaded})
		if(const auto it = stones->find(id); it != stones->end())
			return &it->second;
	return nullptr;
}

const DATA_WEAPON_STONE *WeaponController::get_load_stone_by_cell(int slot) const
{
	const auto it = std::find_if(loaded.begin(), loaded.end(), [&](auto &entry) { return entry.second.cell == slot; });
	return it == loaded.end() ? nullptr : &it->second;
}

bool WeaponController::check_can_stone_load(ObjId id) const
{
	const DATA_WEAPON_STONE *stone = get_stone_by_id(id);
	return stone && the<GoodsCfg>().get(stone->goods_id) && !isStoneOnlyForSwallowing(stone->goods_id);
}

const WeaponRow *WeaponController::getForgeRow(int stepsAhead) const
{
	return the<WeaponCfg>().get_weapon(the<RoleController>().get_career(), weapon.forge_step + stepsAhead);
}

const WeaponStrengthenRow *WeaponController::getStrengthenRow(int stepsAhead) const
{
	const WeaponRow *row = getForgeRow();
	return row ? the<StrengthenCfg>().get(row->id, weapon.strengthen_step + stepsAhead) : nullptr;
}

bool WeaponController::check_if_weapon_can_strengthen() const
{
	const WeaponStrengthenRow *row = getStrengthenRow();
	const bool hasNextStep = row && getStrengthenRow(1);
	if(!hasNextStep)
		return false;
	return std::all_of(row->need_goods.begin(), row->need_goods.end(), [](auto &material) {
		return the<PackController>().get_good_num_by_base_good_id(material.goods_id) >= material.num;
	});
}

void WeaponController::query_info()
{
	send(RequestCareerWeapon{});
}
void WeaponController::query_stone_bag()
{
	send(RequestWeaponStoneBag{});
}
void WeaponController::query_draw_info()
{
	send(RequestDrawnWeaponStones{});
}
void WeaponController::strengthen()
{
	send(StrengthenEquipment{EquipSubtype::eWeapon, 1});
}
void WeaponController::forge()
{
	the<GameSocket>().sendUnlessRepeated(ForgeCareerWeapon{});
}
void WeaponController::draw_stone(bool forGold)
{
	send(DrawWeaponStone{uint8_t(forGold ? 2 : 1)});
}
void WeaponController::batch_move_stones()
{
	the<GameSocket>().sendUnlessRepeated(CollectDrawnWeaponStones{});
}
void WeaponController::load_stone(ObjId id, int slot)
{
	send(InsertWeaponStone{id, static_cast<uint8_t>(slot)});
}
void WeaponController::unload_stone(ObjId id)
{
	the<GameSocket>().sendUnlessRepeated(RemoveWeaponStone{id});
}
void WeaponController::set_stone_lock_state(ObjId id, bool isLocked)
{
	send(SetWeaponStoneLock{id, isLocked});
}
void WeaponController::exchange_stone(int goodsId)
{
	the<GameSocket>().sendUnlessRepeated(BuyWeaponStone{ObjId(goodsId)});
}
void WeaponController::pack_stone_bag()
{
	send(SortWeaponStoneBag{});
}

bool WeaponController::fitsUpgradeMessage(ObjId stoneId)
{
	return ObjId(stoneId.lower32Bits()) == stoneId;
}

void WeaponController::upgrade_stone(ObjId id, const std::vector<ObjId> &swallowedIds)
{
	FeedWeaponStone request{id};
	for(ObjId stone : swallowedIds)
		request.swallowed_list.push_back(ShortId(stone));
	the<GameSocket>().sendUnlessRepeated(request);
}

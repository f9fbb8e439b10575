/*
 * Holds the last known state of the weapon, its stones and the stone draws, and follows the
 * server's replies. The request methods only send a message; the state changes when a reply
 * reaches one of the handlers that start subscribes. Handlers change the stored state before they
 * trigger an event, because listeners read the new state from here. The table lookups combine the
 * stored steps with the hero's career, so their results change with each forging or strengthening.
 */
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
template <class Reply> std::string getResultText(const Reply &reply)
{
	// The key is made of the command number and the result code: command 15047 with result 5 gives
	// weapon.scmd15047_ret_5.
	return text(fillPlaceholders("weapon.scmd%d_ret_%d", {Reply::command.number, reply.ret}));
}

// Returns whether the request succeeded.
template <class Reply> bool showReplyResult(const Reply &reply)
{
	if(!reportResult(reply))
		return false;
	showMsg(getResultText(reply));
	return true;
}

// For replies whose text is always red, also after a success.
template <class Reply> void showResultInRed(const Reply &reply)
{
	showFailMsg(getResultText(reply));
}
}

void WeaponController::start()
{
	the<Screens>().registerScreen<WeaponUI>();
	the<Screens>().registerScreen<WeaponStoneUI>();
	the<Screens>().registerScreen<WeaponStoneShopUI>();

	subscribeToWeaponUpgrades();
	subscribeToStoneDraws();
	subscribeToStoneBag();
	subscribeToStoneChanges();
}

void WeaponController::subscribeToWeaponUpgrades()
{
	auto &socket = the<GameSocket>();
	socket.on<EquipmentStrengthened>([this](const EquipmentStrengthened &reply) {
		static constexpr ReplyRule RULE{"weapon.scmd15014_ret_"}; // Other equipment has other texts.
		// The same reply also arrives for other parts of the equipment. The part is checked first,
		// so that their failures aren't reported from here.
		if(reply.part == EquipSubtype::eWeapon && reportResult(reply.ret, RULE))
			onStrengthened(reply);
	});

	socket.on<CareerWeapon>([this](const CareerWeapon &reply) {
		if(reply.ret != 0)
			return the<Screens>().onRequestRefused(reply.command.number);
		// This reply brings the total power, while onStrengthened gets only the power to add.
		weapon = {reply.forge_step, reply.strengthen_step, reply.power};
		stones.setLoaded(reply.loaded_stones);
	});

	socket.on<CareerWeaponForged>([this](const CareerWeaponForged &reply) {
		if(!showReplyResult(reply))
			return;
		weapon = {reply.forge_step, reply.strengthen_step, reply.power};
	});
}

void WeaponController::onStrengthened(const EquipmentStrengthened &reply)
{
	// Must be compared before the next line overwrites the old step. At step 7, a reply with step
	// 7 is a miss and a reply with step 8 is a success.
	const bool hasMissed = reply.new_step == weapon.strengthen_step; // although the attempt was paid for
	weapon.strengthen_step = reply.new_step;
	weapon.power += reply.add_power;

	if(hasMissed)
		showFailMsg(text("weapon.strengthen_missed"));
	else
		showMsg(text("weapon.scmd15014_ret_0"));
}

void WeaponController::subscribeToStoneDraws()
{
	auto &socket = the<GameSocket>();
	socket.on<DrawnWeaponStones>([this](const DrawnWeaponStones &reply) {
		// This also empties tmp_bags, so that no cell from an earlier list remains.
		draw = {reply.cur_place};
		for(auto &item : reply.tmp_bags)
			draw.tmp_bags[item.cell] = item.goods_id;
	});

	socket.on<WeaponStoneDrawn>([this](const WeaponStoneDrawn &reply) {
		if(reply.ret != 0) // The weapon screen, the only place to draw stones, shows the reason.
			return;
		// The new place is taken over even if no stone was found, which is what a goods id of 0
		// means.
		draw.cur_place = reply.new_place;
		if(reply.goods_id)
			draw.tmp_bags[reply.cell] = reply.goods_id;
	});

	socket.on<DrawnWeaponStonesCollected>([this](const DrawnWeaponStonesCollected &reply) {
		if(!showReplyResult(reply))
			return;
		// The bag has to be filled from the reply, because tmp_bags knows only the goods ids and
		// not the stones themselves.
		for(auto &stone : reply.new_stone_infos)
			stones.addToBag(stone);
		draw.tmp_bags.clear();
	});
}

void WeaponController::subscribeToStoneBag()
{
	auto &socket = the<GameSocket>();
	socket.on<WeaponStoneBag>([this](const WeaponStoneBag &reply) { stones.setBag(reply.stone_infos); });

	socket.on<WeaponStoneBagSorted>([this](const WeaponStoneBagSorted &reply) {
		// The stones may have other cells now, so the whole bag is replaced and an open stone
		// screen has to draw it again.
		stones.setBag(reply.stone_infos);
		the<Event>().Trigger(ON_WEAPON_STONE_BAG_CHANGE);
	});

	socket.on<WeaponStoneLockSet>([this](const WeaponStoneLockSet &reply) {
		if(reply.ret == 0) // There are no texts for a refusal. The player sees that the lock hasn't changed.
			stones.setLocked(reply.stone_id, reply.is_locked);
	});

	socket.on<WeaponStoneBought>([this](const WeaponStoneBought &reply) {
		if(reply.ret == 0)
			stones.addToBag(reply.new_stone_info);
		showResultInRed(reply);
	});
}

void WeaponController::subscribeToStoneChanges()
{
	auto &socket = the<GameSocket>();
	socket.on<WeaponStoneInserted>([this](const WeaponStoneInserted &reply) {
		if(!showReplyResult(reply))
			return;
		// The stones must be moved before onStonesChanged triggers the events, because the stone
		// screen then reads both the bag and the slots again.
		stones.insertIntoWeapon(reply.stone_id, reply.cell, reply.exchange_stone_id);
		onStonesChanged(reply.power);
	});

	socket.on<WeaponStoneRemoved>([this](const WeaponStoneRemoved &reply) {
		if(!showReplyResult(reply))
			return;
		stones.moveToBag(reply.stone_id, reply.cell);
		onStonesChanged(reply.power);
	});

	socket.on<WeaponStoneFed>([this](const WeaponStoneFed &reply) { onStoneUpgraded(reply); });
}

void WeaponController::onStoneUpgraded(const WeaponStoneFed &reply)
{
	const bool hasSucceeded = reply.ret == 0;
	if(hasSucceeded) {
		// The upgraded stone may be in the bag or in the weapon, and update finds it in either.
		// The swallowed stones are erased from the bag only.
		stones.update(reply.stone_info);
		for(const ObjId id : reply.swallowed_list)
			stones.eraseFromBag(id);
		onStonesChanged(reply.power);
	}

	// A success that swallowed nothing gets no message. Result 0 with three swallowed stones shows
	// a text, and so does every refusal.
	const bool hasChangedNothing = hasSucceeded && reply.swallowed_list.empty();
	if(!hasChangedNothing)
		showResultInRed(reply);
}

void WeaponController::onStonesChanged(int newPower)
{
	// Both events follow, since inserting or removing a stone changes the weapon and the bag at
	// once. The power is stored first, so that listeners find the new value.
	weapon.power = newPower;
	the<Event>().Trigger(ON_WEAPON_LOAD_STONE_CHANGE);
	the<Event>().Trigger(ON_WEAPON_STONE_BAG_CHANGE);
}

bool WeaponController::check_can_stone_load(ObjId id) const
{
	const DATA_WEAPON_STONE *stone = get_stone_by_id(id);
	// False for an unknown id, for goods without a table row and for stones that serve only to be
	// swallowed.
	return stone && the<GoodsCfg>().get(stone->goods_id) && !isStoneOnlyForSwallowing(stone->goods_id);
}

const WeaponRow *WeaponController::getForgeRow(int stepsAhead) const
{
	return the<WeaponCfg>().get_weapon(the<RoleController>().get_career(), weapon.forge_step + stepsAhead);
}

const WeaponStrengthenRow *WeaponController::getStrengthenRow(int stepsAhead) const
{
	const WeaponRow *row = getForgeRow();
	// The row id of the current forging step is part of the lookup, so each forging step has
	// strengthening rows of its own. Without a forging row the result is null.
	return row ? the<StrengthenCfg>().get(row->id, weapon.strengthen_step + stepsAhead) : nullptr;
}

bool WeaponController::check_if_weapon_can_strengthen() const
{
	const WeaponStrengthenRow *row = getStrengthenRow();
	const bool hasNextStep = row && getStrengthenRow(1);
	if(!hasNextStep)
		return false;
	// The material comes from the row of the current step, not of the next one. Every kind must be
	// there in full: with 4 of 5 needed pieces the answer is false. A step that needs no material
	// passes.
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
// Each tap is meant as a step of its own, so a tap before the last reply is sent, too.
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
	// The message takes 2 for a draw with gold and 1 for any other draw.
	send(DrawWeaponStone{uint8_t(forGold ? 2 : 1)});
}
void WeaponController::batch_move_stones()
{
	the<GameSocket>().sendUnlessRepeated(CollectDrawnWeaponStones{});
}
void WeaponController::load_stone(ObjId id, int slot)
{
	// The slot has to fit into 8 bits. The slots from listWeaponSlots do, as they end at 40 at the
	// latest.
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
	// Cuts the id to 32 bits and checks that nothing got lost: 4294967295 stays the same, but
	// 4294967296 becomes 0 and doesn't fit.
	return ObjId(stoneId.lower32Bits()) == stoneId;
}

void WeaponController::upgrade_stone(ObjId id, const std::vector<ObjId> &swallowedIds)
{
	FeedWeaponStone request{id};
	// The ids are shortened without a check here, so callers must ask fitsUpgradeMessage first, as
	// the stone screen does when it marks a stone.
	for(ObjId stone : swallowedIds)
		request.swallowed_list.push_back(ShortId(stone));
	the<GameSocket>().sendUnlessRepeated(request);
}

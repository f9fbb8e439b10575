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
template <class Wanted> const DATA_GOODS_BRIEF *first(const PackController::Goods &goods, Wanted wanted)
{
	const auto it = std::find_if(goods.begin(), goods.end(), [&](auto &entry) { return wanted(entry.second); });
	return it == goods.end() ? nullptr : &it->second;
}

void put(PackController::Goods &among, const DATA_GOODS_BRIEF &item)
{
	if(item.num > 0)
		among.insert_or_assign(item.cell, item);
	else
		among.erase(item.cell);
}

template <class Reply> bool isComposed(const Reply &reply)
{
	if(reply.ret)
		cclog("compose fail with return code %d", reply.ret);
	return reportResult(reply);
}

void showComposed(std::optional<int> goodsId, std::optional<int> num)
{
	playSuccessAnimation("compose_success");
	if(goodsId && num)
		showMsg(text("pack.compose_success", *num, the<GoodsCfg>().get_goods_name(*goodsId)));
}

void renameInScene(const SCMD15038 &told)
{
	const bool own = told.player_id == the<RoleController>().getRoleID();
	the<SceneController>().onPlayerRenamed(told.player_id, told.name);
	if(Obj *player = the<Scene>().findObj(told.player_id))
		player->setName(told.name, own ? Color::GOLDEN : Color::WHITE);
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
	screens.registerScreen("ComposeUI", [](const ScreenArg &arg) { ComposeUI::showFor(arg.number.value_or(0)); });
	hearOfBag();
	hearOfGoods();
	hearOfNames();
	hearOfPreferentialGifts();
}

void PackController::hearOfBag()
{
	auto &socket = the<GameSocket>();
	socket.on<SCMD15000>([this](const SCMD15000 &pack) {
		store(pack);
		the<Event>().Trigger(ON_PACK_UPDATE);
	});
	socket.on<SCMD15001>([this](const SCMD15001 &reply) {
		if(!reportResult(reply))
			return;
		const int more = reply.num - std::exchange(cells, reply.num);
		showMsg(text("pack.unlockcell_success", more));
		the<Event>().Trigger(ON_PACK_UPDATE);
	});
	socket.on<SCMD15003>([this](const SCMD15003 &told) { onStorage(told); });
	socket.on<SCMD15008>([](const SCMD15008 &told) {
		if(!told.goods_list.empty())
			the<Event>().Trigger(ON_GET_NEW_EQUIP, told.goods_list);
	});
}

void PackController::hearOfGoods()
{
	auto &socket = the<GameSocket>();
	socket.on<SCMD15002>([](const SCMD15002 &reply) {
		if(!isComposed(reply))
			return;
		cclog("compose success");
		const auto &made = reply.compose_goods;
		if(made)
			showComposed(made->goods_id, made->num);
		else
			showComposed({}, {});
		the<Event>().Trigger(ON_COMPOSE_INFO_UPDATE, nullptr);
	});
	socket.on<SCMD15004>([](const SCMD15004 &reply) {
		if(!isComposed(reply))
			return;
		cclog("onekey compose success");
		showComposed(reply.goods_id, reply.num);
		the<Event>().Trigger(ON_ONEKEY_COMPOSE_SUCCESS);
	});
	socket.on<SCMD15007>([this](const SCMD15007 &reply) {
		onUsed(reply);
		the<Event>().Trigger(ON_USE_GOOD_RESULT, reply);
	});
}

void PackController::hearOfNames()
{
	auto &socket = the<GameSocket>();
	socket.on<SCMD15037>([](const SCMD15037 &result) {
		if(!reportResult(result))
			return;
		the<RoleController>().handleRoleNameChange(result.name);
		showMsg(text("pack.change_player_name_ret_0"));
		ChangeNameUI::closeDlg();
	});
	socket.on<SCMD15039>([](const SCMD15039 &result) {
		if(!reportResult(result))
			return;
		showMsg(text("pack.change_guild_name_ret_0"));
		ChangeNameUI::closeDlg();
	});
	socket.on<SCMD15038>([](const SCMD15038 &told) { renameInScene(told); });
}

void PackController::hearOfPreferentialGifts()
{
	auto &socket = the<GameSocket>();
	socket.on<SCMD15060>([this](const SCMD15060 &reply) {
		if(!reportResult(reply))
			return;
		preferentialGift = reply;
	});
	socket.on<SCMD15061>([](const SCMD15061 &reply) {
		if(!reportResult(reply))
			return;
		showRewardMsg(reply.rewards);
		PreferentialGiftBagUI::closeDlg();
	});
	socket.on<SCMD15062>([this](const SCMD15062 &told) {
		receivableGifts = told.gift_base_id;
		the<Event>().Trigger(ON_PACK_UPDATE);
		the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);
	});
}

void PackController::onStorage(const SCMD15003 &told)
{
	auto &equip = the<EquipController>();
	switch(told.location) {
	case StorageLocation::eLocationPack: onBagItems(told.goods); break;
	case StorageLocation::eLocationEquip:
		for(auto &item : told.goods)
			equip.updateEquipInfo(item);
		the<Event>().Trigger(ON_EQUIP_INFO_UPDATE);
		break;
	case StorageLocation::eMountBag:
		for(auto &item : told.goods)
			put(the<MountController>().getMountEquipGoodsInfo().goods, item);
		the<Event>().Trigger(ON_PACK_UPDATE);
		break;
	case StorageLocation::eMountEquip:
		for(auto &item : told.goods)
			equip.updateMountEquipInfo(item);
		the<Event>().Trigger(ON_EQUIP_INFO_UPDATE);
		break;
	default: ccerr("unknow storage location %d", told.location);
	}
	the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);
}

// A stack may only have moved to another cell. So new spirits are found by comparing the bag's totals.
void PackController::onBagItems(const std::vector<DATA_GOODS_BRIEF> &items)
{
	std::map<int, int> spiritsBefore;
	for(auto &item : items)
		if(isSpirit(item.goods_id) && item.num > 0)
			spiritsBefore.try_emplace(item.goods_id, get_good_num_by_base_good_id(item.goods_id));
	for(auto &item : items) {
		put(goods, item);
		the<Event>().Trigger(ON_PACK_CELL_UPDATE, item);
	}
	for(auto &[goodsId, before] : spiritsBefore)
		spirits.note(goodsId, get_good_num_by_base_good_id(goodsId) - before);
}

void PackController::onUsed(const SCMD15007 &reply)
{
	if(!reportResult(reply))
		return;
	if(!reply.reward_items.empty())
		return showRewardMsg(reply.reward_items);
	// Doesn't check whether the player owns the weapon: the server may have added it before this reply.
	const bool isWeapon = weaponOfGoods(reply.base_goods_id);
	if(isWeapon && SacredWeaponShowUI::showDlg(ScreenArg{reply.base_goods_id}))
		return;
	constexpr int TITLE_CARD = 45;
	const GoodsRow *used = the<GoodsCfg>().get(reply.base_goods_id);
	const bool named = used && used->type == GoodType::eCardGoods && used->subtype == TITLE_CARD;
	showMsg(named ? text("pack.use_goods_ret_01", used->goods_name) : text("pack.use_goods_ret_00"));
}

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
	if(the<GoodsCfg>().get_equip_upgrade_quality_cfg(item->goods_id))
		the<Event>().Trigger(ON_UPGRADE_QUALITY_INFO_UPDATE, item);
	else
		cclog("good %d is not suitable for upgrade quality", item->goods_id);
}

void PackController::requestPackData()
{
	the<GameSocket>().send(CCMD15000{});
}
void PackController::unlockGrid(int more)
{
	the<GameSocket>().sendIfNonePending(CCMD15001{static_cast<int16_t>(more)});
}
void PackController::packBag()
{
	the<GameSocket>().send(CCMD15005{});
}
void PackController::composeGoods(int goodsId)
{
	the<GameSocket>().send(CCMD15002{goodsId});
}
void PackController::onekeyCompose(int goodsId)
{
	the<GameSocket>().send(CCMD15004{goodsId});
}
void PackController::requestPreferentialGiftBagInfo(int gift)
{
	the<GameSocket>().send(CCMD15060{gift});
}
void PackController::getPreferentialGiftBagReward(int gift)
{
	the<GameSocket>().sendOnce(CCMD15061{gift});
}
void PackController::use_goods(ObjId id, int num)
{
	the<GameSocket>().send(CCMD15007{id, static_cast<int16_t>(num)});
}

void PackController::change_player_name(ObjId card, const std::string &name)
{
	the<GameSocket>().sendOnce(CCMD15037{card, name});
}

void PackController::change_guild_name(ObjId card, const std::string &name)
{
	the<GameSocket>().sendOnce(CCMD15039{card, name});
}

void PackController::store(const SCMD15000 &pack)
{
	cells = pack.cell_num;
	cclog("from 15000, cell_num = %d", cells);
	goods.clear();
	for(auto &item : pack.goods)
		goods.insert_or_assign(item.cell, item);
}

int PackController::get_good_num_by_base_good_id(int goodsId) const
{
	int sum = 0;
	for(auto &[cell, item] : goods)
		if(item.goods_id == goodsId)
			sum += item.num;
	return sum;
}

const DATA_GOODS_BRIEF *PackController::get_good_info_by_base_good_id(int goodsId) const
{
	return first(goods, [&](auto &item) { return item.goods_id == goodsId; });
}

const DATA_GOODS_BRIEF *PackController::get_good_info_by_id(ObjId id) const
{
	return first(goods, [&](auto &item) { return item.id == id; });
}

std::vector<const DATA_GOODS_BRIEF *> PackController::getGoodsListByType(int type) const
{
	std::vector<const DATA_GOODS_BRIEF *> list;
	for(auto &[cell, item] : goods) {
		const GoodsRow *row = the<GoodsCfg>().get(item.goods_id);
		if(!row)
			cclog("getGoodsListByType %d, unknown baseGoods %d", type, item.goods_id);
		else if(row->type == type)
			list.push_back(&item);
	}
	return list;
}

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

#include "features/pack/PackController.h"
#include "config/tables/GoodsCfg.h"
#include "core/Enums.h"
#include "core/Log.h"
#include "features/pack/ChangeNameUI.h"
#include "features/role/RoleController.h"
#include "net/GameSocket.h"
#include "ui/FloatingMsg.h"
#include "ui/Replies.h"

namespace {
template <class Wanted> const DATA_GOODS_BRIEF *first(const PackController::Goods &goods, Wanted wanted)
{
	const auto it = std::find_if(goods.begin(), goods.end(), [&](auto &entry) { return wanted(entry.second); });
	return it == goods.end() ? nullptr : &it->second;
}
}

void PackController::start()
{
	the<GameSocket>().on<SCMD15037>([](const SCMD15037 &result) {
		if(!reportResult(result))
			return;
		the<RoleController>().handleRoleNameChange(result.name);
		showMsg(text("pack.change_player_name_ret_0"));
		ChangeNameUI::closeDlg();
	});
	the<GameSocket>().on<SCMD15039>([](const SCMD15039 &result) {
		if(!reportResult(result))
			return;
		showMsg(text("pack.change_guild_name_ret_0"));
		ChangeNameUI::closeDlg();
	});
}

void PackController::use_goods(ObjId id, int num)
{
	the<GameSocket>().send(CCMD15007{id, static_cast<int16_t>(num)});
}

void PackController::change_player_name(ObjId card, const std::string &name)
{
	the<GameSocket>().send(CCMD15037{card, name});
}

void PackController::change_guild_name(ObjId card, const std::string &name)
{
	the<GameSocket>().send(CCMD15039{card, name});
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

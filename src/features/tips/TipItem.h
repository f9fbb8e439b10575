#pragma once
#include "net/messages/Records.h"
#include "ui/RewardText.h"

// An item or a reward that a tip describes. A goods id is enough for a general description. For an item of a player the
// tip has more details, and for the player's own items also buttons:
//
//	showTips(TipsType::eEquip, goodsId, cell);
//	showTips(TipsType::eEquip, {item, TipItem::worn}, slot);
struct TipItem {
	enum Where { nowhere, inBag, worn, inlaid, others };

	TipItem(int goodsId) : goods_id(goodsId) {}
	TipItem(const DATA_GOODS_BRIEF &item, Where where = inBag)
		: num(item.num), goods_id(item.goods_id), where(where), id(item.id), equip_info(item.equip_info)
	{
	}
	TipItem(int type, int num, int goodsId = 0) : type(type), num(num), goods_id(goodsId) {} // a reward
	TipItem(const RewardItem &reward) : TipItem(reward.type, reward.num, reward.goods_id) {}
	template <std::convertible_to<RewardItem> Reward> TipItem(const Reward &reward) : TipItem(RewardItem(reward)) {}
	// A jade stone that is inlaid in the player's equipment.
	static TipItem createInlaidStone(int goodsId, int equipPart, int hole)
	{
		TipItem stone(goodsId);
		stone.where = inlaid;
		stone.equipPart = equipPart;
		stone.hole = hole;
		return stone;
	}

	int type = RewardType::eGoods, num = 0, goods_id = 0;
	Where where = nowhere;
	ObjId id;
	std::optional<DATA_EQUIP_INFO> equip_info;
	int equipPart = 0, hole = 0;
};

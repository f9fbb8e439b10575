#include "config/tables/EquipRewards.h"
#include "config/tables/GoodsCfg.h"
#include "core/Enums.h"
#include "engine/Runtime.h"

bool containsGoods(const std::vector<RewardEntry> &rewards, int goodsId)
{
	const int career = goodsId / 10000 % 10;
	for(auto &item : rewards)
		if(item.career == 0 && item.goods_id != 0 && goodsIdForCareer(item.goods_id, career) == goodsId)
			return true;
	return false;
}

bool containsEquipForPart(const std::vector<RewardEntry> &rewards, int part)
{
	for(auto &item : rewards) {
		// The item has another id for each career, but always belongs to the same part of the body. Any career works.
		const GoodsRow *goods = the<GoodsCfg>().get(goodsIdForCareer(item.goods_id, Career::eSpear));
		if(item.career == 0 && goods && goods->type == GoodType::eEquip && goods->subtype / 10 == part)
			return true;
	}
	return false;
}

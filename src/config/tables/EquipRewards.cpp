#include "config/tables/EquipRewards.h"
#include "config/tables/GoodsCfg.h"
#include "core/Enums.h"
#include "engine/Runtime.h"

bool containsGoods(const std::vector<RewardEntry> &rewards, int goodsId)
{
	const int career = goodsId / 10000 % 10;
	for(auto &reward : rewards) {
		const bool isGoodsForAllCareers = reward.career == 0 && reward.goods_id != 0;
		if(isGoodsForAllCareers && goodsIdForCareer(reward.goods_id, career) == goodsId)
			return true;
	}
	return false;
}

bool containsEquipForPart(const std::vector<RewardEntry> &rewards, int part)
{
	for(auto &reward : rewards) {
		// The item has another id for each career, but always belongs to the same part of the body. Any career works.
		const GoodsRow *goods = the<GoodsCfg>().get(goodsIdForCareer(reward.goods_id, Career::eSpear));
		const bool isForPart = goods && goods->type == GoodType::eEquip && goods->subtype / 10 == part;
		if(isForPart && reward.career == 0)
			return true;
	}
	return false;
}

#include "features/equip/DecomposeUI.h"
#include "config/tables/GoodsCfg.h"
#include "features/equip/EquipController.h"
#include "features/equip/EquipEvents.h"
#include "ui/Icons.h"
#include "ui/widgets/Palette.h"

void DecomposeUI::initUI()
{
	constexpr size_t PLACES = 6;
	constexpr float BELOW = 60;
	on("menuItemDecompose", [this] { the<EquipController>().decompose_equip(item.id); });
	keepSubscription(the<Event>().Register(ON_DECOMPOSE_SUCCESS, [](const Decomposed &) { closeDlg(); }));
	node("nodeEquip").add(createGoodIcon(item.goods_id));
	const RewardItems all = getReturnedItems();
	for(size_t i = 0; i < PLACES; i++) {
		Node &place = node("nodeReturn" + std::to_string(i + 1));
		if(i >= all.size()) {
			place.add(createEmptyIcon({.frame = GoodIconType::eRect}));
			continue;
		}
		place.add(translateRewardItemToSprite(all[i], {.count = false}));
		const auto name = translateRewardItemToTtf(all[i]);
		name->setColor(colorOnLightBackground(Color::GREEN));
		name->setPosition(0, -BELOW);
		name->setScale(0.7f); // small enough to fit beside the next name
		place.add(name);
	}
}

// Returns the materials and coins, followed by the inlaid stones.
RewardItems DecomposeUI::getReturnedItems() const
{
	RewardItems all;
	if(const GoodsRow *goods = the<GoodsCfg>().get(item.goods_id))
		for(auto &entry : goods->decompose_items)
			all.push_back({entry.type, entry.num, entry.goods_id});
	if(!item.equip_info)
		return all;
	if(item.equip_info->decompose_coin > 0)
		all.push_back({RewardType::eCoin, item.equip_info->decompose_coin});
	for(auto &hole : item.equip_info->hole_infos)
		if(hole.base_goods_id)
			all.push_back({RewardType::eGoods, 1, hole.base_goods_id});
	return all;
}

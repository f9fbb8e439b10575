/*
 * Shows a piece of equipment with the things that its decomposition returns, and sends the request
 * when the button is tapped. The preview is computed here from the goods table and the item's own
 * data, not from a reply. The success event closes the dialog.
 */
#include "features/equip/DecomposeUI.h"
#include "config/tables/GoodsCfg.h"
#include "features/equip/EquipController.h"
#include "features/equip/EquipEvents.h"
#include "ui/Icons.h"
#include "ui/widgets/Palette.h"

void DecomposeUI::initUI()
{
	constexpr size_t PLACES = 6;
	on("menuItemDecompose", [this] { the<EquipController>().decompose_equip(item.id); });
	keepSubscription(the<Event>().Register(ON_DECOMPOSE_SUCCESS, [](const Decomposed &) { closeDlg(); }));

	node("nodeEquip").add(createGoodIcon(item.goods_id));
	const RewardItems returnedItems = getReturnedItems();
	// Places without an item get an empty frame. Items after the sixth aren't shown.
	for(size_t i = 0; i < PLACES; i++) {
		Node &place = node("nodeReturn" + std::to_string(i + 1));
		if(i < returnedItems.size())
			showReturnedItem(place, returnedItems[i]);
		else
			place.add(createEmptyIcon({.frame = GoodIconType::eRect}));
	}
}

void DecomposeUI::showReturnedItem(Node &place, const RewardItem &returnedItem)
{
	constexpr float NAME_Y = -60;
	place.add(translateRewardItemToSprite(returnedItem, {.count = false}));
	const auto name = translateRewardItemToTtf(returnedItem);
	name->setColor(colorOnLightBackground(Color::GREEN));
	name->setPosition(0, NAME_Y);
	name->setScale(0.7f); // small enough to fit beside the next name
	place.add(name);
}

// Returns the materials and coins, followed by the inlaid stones.
RewardItems DecomposeUI::getReturnedItems() const
{
	RewardItems items;
	if(const GoodsRow *goods = the<GoodsCfg>().get(item.goods_id))
		for(auto &entry : goods->decompose_items)
			items.push_back({entry.type, entry.num, entry.goods_id});

	// Without equipment data there are only the entries from the goods table. The code below
	// relies on this check.
	if(!item.equip_info)
		return items;
	if(item.equip_info->decompose_coin > 0)
		items.push_back({RewardType::eCoin, item.equip_info->decompose_coin});

	// A hole whose id is 0 holds no stone. Each other hole returns one.
	for(auto &hole : item.equip_info->hole_infos)
		if(hole.base_goods_id)
			items.push_back({RewardType::eGoods, 1, hole.base_goods_id});
	return items;
}

#include "features/guide/NewEquipShow.h"
#include "app/GameMgr.h"
#include "battle/show/SceneEffect.h"
#include "core/Enums.h"
#include "engine/Theatre.h"
#include "engine/Touch.h"
#include "features/equip/EquipRules.h"
#include "features/guide/GuideOverlay.h"
#include "features/pack/PackController.h"
#include "features/pack/PackRules.h"
#include "features/role/RoleController.h"
#include "ui/Icons.h"
#include "ui/NodeTools.h"
#include "ui/Turns.h"

namespace {
constexpr int BANNER = 202, GO_ON = 204; // ids of effects
constexpr int NEW_EQUIP = 2; // index of the text for new equipment on the banner
constexpr int KNOWS = 10; // the last level at which a finger shows what to do
constexpr float ICON = 80, PITCH = 90;

// Keeps only the best of several items for the same slot. The others stay in the bag.
void keepBestPerSlot(std::vector<ObjId> &gained)
{
	// A goods id divided by this number tells who can wear the item, and in which slot.
	constexpr int PLACE = 100000;
	const auto goodsOf = [](ObjId id) {
		const auto *item = the<PackController>().get_good_info_by_id(id);
		return item ? item->goods_id : 0;
	};
	std::map<int, ObjId> best;
	for(const ObjId id : gained)
		if(const int goods = goodsOf(id); isEquipMorePowerful(goods)) {
			ObjId &first = best.try_emplace(goods / PLACE, id).first->second;
			if(get_equip_power(goods) > get_equip_power(goodsOf(first)))
				first = id;
		}
	std::erase_if(gained, [&](ObjId id) {
		const auto it = best.find(goodsOf(id) / PLACE);
		return it != best.end() && it->second != id;
	});
}

class NewEquipDisplay {
public:
	NewEquipDisplay(std::vector<ObjId> gained, std::function<void()> onDone)
		: gained(std::move(gained)), onDone(std::move(onDone))
	{
	}
	~NewEquipDisplay()
	{
		if(root)
			root->remove();
	}
	std::shared_ptr<Node> begin()
	{
		root = std::make_shared<Node>();
		root->name = "newEquip";
		const Size screen = the<Theatre>().visibleSize();
		root->setPosition(screen.width / 2, screen.height / 2);
		root->setScale(the<GameMgr>().getScaleFactor());
		root->add(SceneEffect::create(BANNER, {.removes = false, .onLoaded = [](Graph &banner) {
												   if(Armature *figure = banner.getArmature()) {
													   figure->showDisplay("wenzi", NEW_EQUIP);
													   figure->attachNode("DianJiJiXu", SceneEffect::create(
																							GO_ON, {.removes = false}));
												   }
											   }}));
		addIcons();
		if(the<RoleController>().get_lv() <= KNOWS)
			root->add(SceneEffect::create(GUIDE_FINGER, {.removes = false, .movement = "stand"}));
		root->addTouchListener({.began = [](const Touch &) { return true; },
								.ended =
									[this](const Touch &touch) {
										if(touch.cancelled)
											return;
										// The display disappears, so a second tap would hit an icon of the town.
										ignoreSecondTap(*the<Theatre>().stage());
										wearItems();
									}});
		the<GameMgr>().getGameScene()->add(root, LayerOrder::eULLockLayer);
		return root;
	}

private:
	void addIcons()
	{
		std::vector<std::shared_ptr<Icon>> icons;
		for(const ObjId id : gained)
			if(const auto *item = the<PackController>().get_good_info_by_id(id);
			   item && isEquipMorePowerful(item->goods_id))
				icons.push_back(createGoodIcon(item->goods_id, {.size = {ICON, ICON}}));
		float x = (1 - float(icons.size())) * PITCH / 2;
		for(auto &icon : icons) {
			icon->setPosition(std::exchange(x, x + PITCH), 0);
			root->add(icon);
		}
	}
	void wearItems()
	{
		root->remove();
		keepBestPerSlot(gained);
		for(const ObjId id : std::exchange(gained, {}))
			auto_inhert_equip(id);
		std::exchange(onDone, [] {})();
	}

	std::vector<ObjId> gained;
	std::function<void()> onDone;
	std::shared_ptr<Node> root;
};
}

std::shared_ptr<void> showNewEquip(const NewEquip &gains, std::function<void()> onDone)
{
	const auto better = [](ObjId id) {
		const auto *item = the<PackController>().get_good_info_by_id(id);
		return item && isEquipMorePowerful(item->goods_id);
	};
	std::vector<ObjId> gained;
	// Items that were gained together are kept if at least one of them is better than what the hero wears.
	for(auto &together : gains)
		if(std::any_of(together.begin(), together.end(), better))
			gained.insert(gained.end(), together.begin(), together.end());
	if(gained.empty()) {
		onDone();
		return nullptr;
	}
	const auto show = std::make_shared<NewEquipDisplay>(std::move(gained), std::move(onDone));
	the<Turns>().enqueueAnnouncement(Turns::equipment, [later = std::weak_ptr(show)] {
		const auto it = later.lock();
		return it ? it->begin() : nullptr;
	});
	return show;
}

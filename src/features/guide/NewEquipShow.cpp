/*
 * Picks the gained equipment worth showing, waits for a turn among the other announcements, then
 * shows the icons under a banner until the player taps. The tap removes the display, thins the
 * list to one candidate per slot, puts the items on and runs the callback. `gained` carries the
 * items through all these steps and is emptied at the end. The caller owns the display and the
 * queue holds only a weak pointer, so dropping the returned object before its turn cancels it.
 */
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
#include "ui/Turns.h"
#include "ui/UnwantedTaps.h"

namespace {
constexpr int BANNER = 202, GO_ON = 204; // ids of effects
constexpr int NEW_EQUIP = 2; // index of the text for new equipment on the banner
// The finger still appears at this level.
constexpr int LAST_LEVEL_WITH_FINGER = 10;

bool isBetterThanWorn(const DATA_GOODS_BRIEF *item)
{
	// The null check covers ids that the pack can't find.
	return item && isEquipMorePowerful(item->goods_id);
}

// Keeps only the best of several items for the same slot. The others stay in the bag.
void keepBestPerSlot(std::vector<ObjId> &gained)
{
	// For example, the goods ids 1200007 and 1200450 both give 12, so they compete for one slot.
	constexpr int GOODS_PER_SLOT = 100000; // a goods id divided by this tells who can wear the item, and in which slot
	const auto getGoodsId = [](ObjId id) {
		const auto *item = the<PackController>().get_good_info_by_id(id);
		return item ? item->goods_id : 0;
	};

	std::map<int, ObjId> bestItems; // by slot
	for(const ObjId id : gained) {
		const int goodsId = getGoodsId(id);
		if(!isEquipMorePowerful(goodsId))
			continue;
		// The first candidate for a slot becomes its best item. This is a reference into the map,
		// so the assignment below changes the entry. Of two equally powerful items the earlier one
		// stays.
		ObjId &bestItem = bestItems.try_emplace(goodsId / GOODS_PER_SLOT, id).first->second;
		if(get_equip_power(goodsId) > get_equip_power(getGoodsId(bestItem)))
			bestItem = id;
	}

	// Only items that lost to another one in their slot are dropped. A slot without an entry had
	// no candidate, so its items stay in the list.
	std::erase_if(gained, [&](ObjId id) {
		const auto best = bestItems.find(getGoodsId(id) / GOODS_PER_SLOT);
		return best != bestItems.end() && best->second != id;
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
		// `root` is null until the display's turn has come. It has to leave the scene with this
		// object because its touch listener holds a bare `this`.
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

		// The banner's text can be set only when the effect has loaded, hence the callback.
		root->add(SceneEffect::create(BANNER, {.removes = false, .onLoaded = labelBanner}));
		addIcons();
		if(the<RoleController>().get_lv() <= LAST_LEVEL_WITH_FINGER)
			root->add(SceneEffect::create(GUIDE_FINGER, {.removes = false, .movement = "stand"}));

		// Each touch is accepted wherever it begins, so the player needn't hit an icon.
		root->addTouchListener({.began = [](const Touch &) { return true; },
								.ended = [this](const Touch &touch) { onTouchEnded(touch); }});
		the<GameMgr>().getGameScene()->add(root, LayerOrder::eULLockLayer);
		return root;
	}

private:
	static void labelBanner(Graph &banner)
	{
		Armature *figure = banner.getArmature();
		if(!figure)
			return;
		figure->showDisplay("wenzi", NEW_EQUIP);
		figure->attachNode("DianJiJiXu", SceneEffect::create(GO_ON, {.removes = false}));
	}

	void addIcons()
	{
		constexpr float ICON_SIZE = 80, ICON_DISTANCE = 90;
		std::vector<std::shared_ptr<Icon>> icons;
		// The list can hold items that are no improvement, because groups are kept whole. They get
		// no icon. The comparison is repeated here since the display may have waited for its turn.
		for(const ObjId id : gained) {
			const auto *item = the<PackController>().get_good_info_by_id(id);
			if(isBetterThanWorn(item))
				icons.push_back(createGoodIcon(item->goods_id, {.size = {ICON_SIZE, ICON_SIZE}}));
		}

		// Centres the row on the root: three icons stand at -90, 0 and 90, two at -45 and 45.
		float x = (1 - float(icons.size())) * ICON_DISTANCE / 2;
		for(auto &icon : icons) {
			icon->setPosition(x, 0);
			root->add(icon);
			x += ICON_DISTANCE;
		}
	}

	void onTouchEnded(const Touch &touch)
	{
		if(touch.cancelled)
			return;
		// The display disappears, so a second tap would hit an icon of the town.
		ignoreDoubleTap(*the<Theatre>().stage());
		wearItems();
	}
	void wearItems()
	{
		root->remove();
		keepBestPerSlot(gained);
		// The loop walks a local list, and the member is empty from here on.
		const auto items = std::exchange(gained, {});
		for(const ObjId id : items)
			auto_inhert_equip(id);
		// The callback may destroy this display, so it is moved to a local variable first and
		// nothing touches a member after the call.
		const auto callback = std::exchange(onDone, [] {}); // called only once
		callback();
	}

	std::vector<ObjId> gained;
	std::function<void()> onDone;
	std::shared_ptr<Node> root;
};
}

std::shared_ptr<void> showNewEquip(const NewEquip &gains, std::function<void()> onDone)
{
	const auto isBetter = [](ObjId id) { return isBetterThanWorn(the<PackController>().get_good_info_by_id(id)); };
	// Items that were gained together are kept if at least one of them is better than what the hero wears.
	std::vector<ObjId> shownItems;
	for(const std::vector<ObjId> &items : gains)
		if(std::ranges::any_of(items, isBetter))
			shownItems.insert(shownItems.end(), items.begin(), items.end());
	// The callback runs before this function returns, so the caller doesn't have the result yet.
	// It must not be an empty function.
	if(shownItems.empty()) {
		onDone();
		return nullptr;
	}

	const auto display = std::make_shared<NewEquipDisplay>(std::move(shownItems), std::move(onDone));
	the<Turns>().enqueueAnnouncement(Turns::equipment, [weakDisplay = std::weak_ptr(display)] {
		const auto display = weakDisplay.lock();
		return display ? display->begin() : nullptr;
	});
	return display;
}

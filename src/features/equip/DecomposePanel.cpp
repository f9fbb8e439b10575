/*
 * Lets the player fill slots with items of one kind, asks for confirmation if needed, and sends
 * their ids to the controller for that kind. The success event then starts an effect that takes
 * the icons along, followed by a second effect and the result message. `items` is the source for
 * the slots, and drawSlots must follow each change that should be visible at once. `areItemsSent`
 * locks the slots between the request and the animation.
 */
#include "features/equip/DecomposePanel.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/GoodsCfg.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/equip/DecomposeRules.h"
#include "features/equip/EquipController.h"
#include "features/equip/EquipEvents.h"
#include "features/equip/EquipUI.h"
#include "features/mount/MountController.h"
#include "features/role/RoleController.h"
#include "ui/AlertManager.h"
#include "ui/FloatingMsg.h"
#include "ui/Icons.h"
#include "ui/Navigation.h"
#include "ui/UnwantedTaps.h"

namespace {
// Button 1 stands for the first entry, and the names btnDecompose1 to btnDecompose3 follow the
// same order.
constexpr int KINDS[] = {GoodType::eEquip, GoodType::eEquipFragment, GoodType::eMountEquip}; // one for each button
constexpr int SWALLOW_EFFECT = 1406, SUCCESS_EFFECT = 1407;

std::string getSlotName(int slot)
{
	return "nodeSlot" + std::to_string(slot);
}

std::string getBoneName(int slot)
{
	return "temp_" + std::to_string(slot); // a bone of SWALLOW_EFFECT
}

// Ends SWALLOW_EFFECT when it reaches this slot.
void endEffectAtSlot(Graph &effect, int slot, const std::function<void()> &onEnded)
{
	// Without an armature there are no frame events, so the effect isn't cut short and runs to its
	// own onEnded.
	Armature *figure = effect.getArmature();
	if(!figure)
		return;
	// For slot 4, the handler waits for the event "temp_4_begin".
	figure->onFrameEvent = [&effect, onEnded, slotEvent = getBoneName(slot) + "_begin"](const std::string &event) {
		if(event != slotEvent)
			return;
		const auto onEndedCopy = onEnded; // this handler is destroyed with the effect
		effect.remove(); // A removed effect doesn't call its own onEnded.
		onEndedCopy();
	};
}
}

DecomposePanel::DecomposePanel(EquipUI &workshop) : workshop(workshop), currencies(workshop)
{
	workshop.on("menuItemSelectDecompose", [this](int button) {
		if(button < 1 || button > std::ssize(KINDS))
			return;
		selectKind(KINDS[button - 1]);
		fillSlots();
	});
	workshop.on("unSelectDecomposeEquip", [this](int slot) { clearSlot(slot); });
	workshop.on("menuItemGoToMysticMall", [] { goToFunction(FunctionIDS::Mall); });
	workshop.onButton("menuItemDecomposeClick", [this] { decompose(); });
	workshop.node("btnDecompose3").setVisible(the<RoleController>().is_function_open(FunctionIDS::MountEquip));

	workshop.keepSubscription(the<Event>().Register(ON_DECOMPOSE_SUCCESS, [this](const Decomposed &result) {
		currencies.showAmounts();
		playAnimation(result);
		// The slots are empty now. If the player taps the button again, a message would say that nothing is selected.
		ignoreImpatientTap(*this->workshop.dialog());
	}));
}

// Leaves `items` alone, so callers replace them right afterwards. Otherwise the old items would be
// sent with the request for the new kind.
void DecomposePanel::selectKind(int newKind)
{
	kind = newKind;
	for(int i = 0; i < std::ssize(KINDS); i++)
		workshop.node<MenuItem>("btnDecompose" + std::to_string(i + 1)).setSelected(KINDS[i] == kind);
	currencies.showCurrenciesFor(kind);
}

// Each item of a stack takes a slot of its own.
void DecomposePanel::fillSlots()
{
	// Stacks of 5 and 6 give five copies of the first and three of the second, which fills the
	// eight slots. Copies from one stack share its id, so the request contains that id several
	// times.
	std::vector<DATA_GOODS_BRIEF> newItems;
	for(auto &stack : getDecomposableItems(kind))
		for(int i = 0; i < stack.num && newItems.size() < SLOTS; i++)
			newItems.push_back(stack);
	if(newItems.empty())
		showFailMsg(text("equip.decompose_no_" + std::to_string(kind)));
	selectItems(newItems);
}

void DecomposePanel::preselect(const DATA_GOODS_BRIEF &goods)
{
	// Goods without a row have no known kind. The slots are then emptied and the previous kind
	// stays selected.
	const GoodsRow *row = the<GoodsCfg>().get(goods.goods_id);
	if(!row)
		return selectItems({});
	selectKind(row->type);
	selectItems({goods});
}

void DecomposePanel::selectItems(const std::vector<DATA_GOODS_BRIEF> &newItems)
{
	items = newItems;
	// A new selection can be edited and sent even if the reply to an earlier request hasn't
	// arrived.
	areItemsSent = false;
	drawSlots();
}

void DecomposePanel::clearSlot(int slot)
{
	// Sent items must stay, because the animation takes its icons from these slots. Slots count
	// from 1.
	if(areItemsSent || slot < 1 || slot > std::ssize(items))
		return;
	// Later items move up, so there is never a gap: after slot 2 of 4 is cleared, the items of
	// slots 3 and 4 are in slots 2 and 3. The animation relies on this when it ends at the first
	// empty slot.
	items.erase(items.begin() + slot - 1);
	drawSlots();
}

void DecomposePanel::drawSlots()
{
	constexpr float ICON_SIZE = 80;
	// Goes through all slots, not just the filled ones, so that icons of removed items disappear.
	for(int slot = 1; slot <= SLOTS; slot++) {
		Node &place = workshop.node(getSlotName(slot));
		place.removeChildren();
		if(slot > std::ssize(items))
			continue;

		const DATA_GOODS_BRIEF &item = items[slot - 1];
		const IconLook look{.size = {ICON_SIZE, ICON_SIZE}};
		place.add(item.equip_info ? createEquipIcon(item.goods_id, item.equip_info->strengthen_step, false, look)
								  : createGoodIcon(item.goods_id, look));
	}
}

void DecomposePanel::decompose()
{
	if(areItemsSent)
		return;
	if(items.empty())
		return showFailMsg(text("equip.decompose_no_select_equip"));

	std::vector<ObjId> ids;
	for(auto &item : items)
		ids.push_back(item.id);

	// Holds copies of the kind and the ids. The player's answer therefore applies to the items
	// that the warning was about, even if the selection has changed since.
	const auto send = [this, kind = kind, ids] { sendItems(kind, ids); };
	const std::string warning = getDecomposeWarning(kind, items);
	if(warning.empty())
		send();
	else
		showAlert(
			AlertOKCancel{.content = warning, .okCallback = whileAlive(workshop.node("nodeDecomposeEffect"), send)});
}

void DecomposePanel::sendItems(int kindOfItems, const std::vector<ObjId> &ids)
{
	switch(kindOfItems) {
	case GoodType::eEquip: the<EquipController>().decomposeEquipBatch(ids); break;
	case GoodType::eEquipFragment: the<EquipController>().decomposeEquipFragmentBatch(ids); break;
	case GoodType::eMountEquip: the<MountController>().decomposeMountEquipBatch(ids); break;
	// Returns before the items are marked as sent, so the slots stay editable.
	default: return showFailMsg(text("equip.decompose_fail"));
	}
	areItemsSent = true;
}

// Also deselects items that the player has selected since the request, because their icons disappear, too.
void DecomposePanel::playAnimation(const Decomposed &result)
{
	Node &place = workshop.node("nodeDecomposeEffect");
	// The last link of the chain: the result message waits until this second effect has ended.
	const auto showSuccess = whileAlive(place, [&place, showResult = result.showResult] {
		place.add(SceneEffect::create(SUCCESS_EFFECT, {.onEnded = showResult}));
	});
	const auto onLoaded = [this, showSuccess](Graph &effect) {
		// Must be counted before the list is cleared. With five items the effect ends when it
		// reaches slot 6. With eight there is no next slot, so it plays to its end and calls
		// showSuccess itself.
		const int itemCount = items.size();
		moveIconsToEffect(effect);
		items.clear();
		areItemsSent = false;
		if(itemCount < SLOTS)
			endEffectAtSlot(effect, itemCount + 1, showSuccess);
	};
	place.add(SceneEffect::create(SWALLOW_EFFECT, {.onLoaded = onLoaded, .onEnded = showSuccess}));
}

// The icons disappear together with the effect.
void DecomposePanel::moveIconsToEffect(Graph &effect)
{
	Armature *figure = effect.getArmature();
	for(int slot = 1; slot <= std::ssize(items); slot++) {
		// drawSlots has put exactly one icon in each slot that has an item, so the first child
		// exists.
		Node *icon = workshop.node(getSlotName(slot)).children()[0];
		const bool isAttached = figure && figure->attachNode(getBoneName(slot), icon->shared_from_this());
		// An icon that couldn't join the effect is removed at once, so that the slot is empty
		// either way.
		if(!isAttached)
			icon->remove();
	}
}

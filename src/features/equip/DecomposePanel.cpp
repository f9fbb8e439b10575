#include "features/equip/DecomposePanel.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/GoodsCfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "features/equip/EquipController.h"
#include "features/equip/EquipEvents.h"
#include "features/equip/EquipRules.h"
#include "features/equip/EquipUI.h"
#include "features/mount/MountController.h"
#include "features/pack/PackController.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "ui/AlertManager.h"
#include "ui/FloatingMsg.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/LackOfRes.h"
#include "ui/Navigation.h"
#include "ui/UnwantedTaps.h"

namespace {
constexpr int KINDS[] = {GoodType::eEquip, GoodType::eEquipFragment, GoodType::eMountEquip}; // one for each button
constexpr int SWALLOW_EFFECT = 1406, SUCCESS_EFFECT = 1407;
constexpr int MOUNT_STONES[] = {91330001, 91330002};
constexpr int HIGHEST_COMMON_QUALITY = 3; // equipment of a higher quality needs a confirmation

std::string getSlotName(int slot)
{
	return "nodeSlot" + std::to_string(slot);
}

std::string getBoneName(int slot)
{
	return "temp_" + std::to_string(slot); // a bone of SWALLOW_EFFECT
}

int getEquipmentQuality(const DATA_GOODS_BRIEF &item)
{
	return item.goods_id % 10; // The last digit of the id is the quality.
}

int getGoodsLevel(const DATA_GOODS_BRIEF &item)
{
	const GoodsRow *goods = the<GoodsCfg>().get(item.goods_id);
	return goods ? goods->level : 0;
}

// Items that can be decomposed, the least valuable first.
std::vector<DATA_GOODS_BRIEF> getDecomposableItems(int kind)
{
	std::vector<DATA_GOODS_BRIEF> items;
	if(kind == GoodType::eMountEquip)
		for(auto &[cell, item] : the<MountController>().getMountEquipGoodsInfo().goods)
			items.push_back(item);
	else
		for(auto *item : the<PackController>().getGoodsListByType(kind))
			items.push_back(*item);

	const auto getValue = kind == GoodType::eEquipFragment ? getGoodsLevel : getEquipmentQuality;
	std::stable_sort(items.begin(), items.end(), [getValue](auto &a, auto &b) { return getValue(a) < getValue(b); });
	return items;
}

// Items that quality upgrades of the worn equipment need.
std::vector<int> getNeededFragments()
{
	std::vector<int> needed;
	for(auto &[cell, item] : the<EquipController>().getWornItems())
		if(const EquipUpgradeRow *rule = the<GoodsCfg>().get_equip_upgrade_quality_cfg(item.goods_id))
			for(auto &need : rule->need_goods)
				needed.push_back(need.goods_id);
	return needed;
}

// Ends SWALLOW_EFFECT when it reaches this slot.
void endEffectAtSlot(Graph &effect, int slot, const std::function<void()> &onEnded)
{
	Armature *figure = effect.getArmature();
	if(!figure)
		return;
	figure->onFrameEvent = [&effect, onEnded, slotEvent = getBoneName(slot) + "_begin"](const std::string &event) {
		if(event != slotEvent)
			return;
		const auto onEndedCopy = onEnded; // this handler is destroyed with the effect
		effect.remove(); // A removed effect doesn't call its own onEnded.
		onEndedCopy();
	};
}

void showCurrencySource(int currency)
{
	static constexpr int SOURCES[] = {LackOfResType::eCoin, LackOfResType::eFightingSpirit, WASH_STONE, MOUNT_STONES[0],
									  MOUNT_STONES[1]};
	if(currency >= 1 && currency <= std::ssize(SOURCES))
		showLackOfResCfgAlert(SOURCES[currency - 1]);
	else
		the<Screens>().show("RechargeUI");
}
}

DecomposePanel::DecomposePanel(EquipUI &workshop) : workshop(workshop)
{
	workshop.on("menuItemSelectDecompose", [this](int button) { fillSlotsWithKind(button); });
	workshop.on("unSelectDecomposeEquip", [this](int slot) { clearSlot(slot); });
	workshop.on("menuItemGoToMysticMall", [] { goToFunction(FunctionIDS::Mall); });
	workshop.onButton("menuItemDecomposeClick", [this] { decompose(); });
	workshop.on("onBtnShowSource", [](int currency) {
		the<SoundManager>().playButtonClickEffect();
		showCurrencySource(currency);
	});

	workshop.node("nodeDecomposeStone").addNew<Sprite>(getCurrencySpriteFrameName(WASH_STONE)).setScale(0.6f);
	for(int i = 0; i < 2; i++)
		workshop.node("nodeDecomposeMount" + std::to_string(i + 1))
			.addNew<Sprite>(getCurrencySpriteFrameName(MOUNT_STONES[i]))
			.setScale(0.6f);

	workshop.node("btnDecompose3").setVisible(the<RoleController>().is_function_open(FunctionIDS::MountEquip));

	for(auto *event : {&ON_COIN_NUM_CHANGE, &ON_FIGHTING_SPIRIT_NUM_CHANGE})
		workshop.keepSubscription(the<Event>().Register(*event, [this] { showCurrencyAmounts(); }));
	workshop.keepSubscription(the<Event>().Register(ON_DECOMPOSE_SUCCESS, [this](const Decomposed &result) {
		showCurrencyAmounts();
		playAnimation(result);
		// The slots are empty now. If the player taps the button again, a message would say that nothing is selected.
		ignoreImpatientTap(*this->workshop.dialog());
	}));
}

void DecomposePanel::showCurrencyAmounts()
{
	const auto &pack = the<PackController>();
	const auto &role = the<RoleController>();
	const std::pair<const char *, int64_t> amounts[] = {
		{"ttfDecomposeCoin", role.get_coin()},
		{"ttfDecomposeSpirit", role.get_fighting_spirit()},
		{"ttfDecomposeStone", pack.get_good_num_by_base_good_id(WASH_STONE)},
		{"ttfDecomposeMount1", pack.get_good_num_by_base_good_id(MOUNT_STONES[0])},
		{"ttfDecomposeMount2", pack.get_good_num_by_base_good_id(MOUNT_STONES[1])}};
	for(auto &[label, amount] : amounts)
		workshop.node<Label>(label).setText(format_currency_num(amount));
}

void DecomposePanel::showKind(int newKind)
{
	kind = newKind;
	for(int i = 0; i < std::ssize(KINDS); i++)
		workshop.node<MenuItem>("btnDecompose" + std::to_string(i + 1)).setSelected(KINDS[i] == kind);
	workshop.node("nodeEquipCurrency").setVisible(kind != GoodType::eMountEquip);
	workshop.node("nodeMountCurrency").setVisible(kind == GoodType::eMountEquip);
}

// Each item of a stack takes a slot of its own.
void DecomposePanel::fillSlotsWithKind(int kindButton)
{
	if(kindButton < 1 || kindButton > std::ssize(KINDS))
		return;

	showKind(KINDS[kindButton - 1]);
	slots.clear();
	for(auto &item : getDecomposableItems(kind))
		for(int i = 0; i < item.num && slots.size() < SLOTS; i++)
			slots.push_back(item);
	if(slots.empty())
		showFailMsg(text("equip.decompose_no_" + std::to_string(kind)));
	drawSlots();
}

void DecomposePanel::preselect(const DATA_GOODS_BRIEF &goods)
{
	slots.clear();
	if(const GoodsRow *row = the<GoodsCfg>().get(goods.goods_id)) {
		showKind(row->type);
		slots.push_back(goods);
	}
	drawSlots();
}

void DecomposePanel::clearSlot(int slot)
{
	if(slot < 1 || slot > std::ssize(slots))
		return;
	slots.erase(slots.begin() + slot - 1);
	drawSlots();
}

void DecomposePanel::drawSlots()
{
	constexpr float ICON_SIZE = 80;
	showsSentItems = false;
	for(int slot = 1; slot <= SLOTS; slot++) {
		Node &place = workshop.node(getSlotName(slot));
		place.removeChildren();
		if(slot > std::ssize(slots))
			continue;

		const DATA_GOODS_BRIEF &item = slots[slot - 1];
		const IconLook look{.size = {ICON_SIZE, ICON_SIZE}};
		place.add(item.equip_info ? createEquipIcon(item.goods_id, item.equip_info->strengthen_step, false, look)
								  : createGoodIcon(item.goods_id, look));
	}
}

void DecomposePanel::decompose()
{
	if(slots.empty()) {
		if(!showsSentItems)
			showFailMsg(text("equip.decompose_no_select_equip"));
		return;
	}

	std::vector<ObjId> ids;
	for(auto &item : slots)
		ids.push_back(item.id);
	switch(kind) {
	case GoodType::eEquip: return decomposeEquipment(ids);
	case GoodType::eEquipFragment: return decomposeFragments(ids);
	case GoodType::eMountEquip:
		return sendAndClearSlots([ids] { the<MountController>().decomposeMountEquipBatch(ids); });
	default: showFailMsg(text("equip.decompose_fail"));
	}
}

void DecomposePanel::decomposeEquipment(const std::vector<ObjId> &ids)
{
	const auto decomposeAll = [this, ids] {
		sendAndClearSlots([ids] { the<EquipController>().decomposeEquipBatch(ids); });
	};
	const bool hasPreciousItem =
		std::ranges::any_of(slots, [](auto &item) { return getEquipmentQuality(item) > HIGHEST_COMMON_QUALITY; });
	if(hasPreciousItem)
		showAlert(AlertOKCancel{.content = text("equip.decompose_alert"),
								.okCallback = whileAlive(workshop.node("nodeDecomposeEffect"), decomposeAll)});
	else
		decomposeAll();
}

void DecomposePanel::decomposeFragments(const std::vector<ObjId> &ids)
{
	const auto neededFragments = getNeededFragments();
	std::string neededNames; // one for each slot, so fragments from a stack are named several times
	for(auto &item : slots) {
		if(std::find(neededFragments.begin(), neededFragments.end(), item.goods_id) == neededFragments.end())
			continue;
		if(!neededNames.empty())
			neededNames += ",";
		neededNames += getGoodName(item.goods_id);
	}

	const auto decomposeAll = [this, ids] {
		sendAndClearSlots([ids] { the<EquipController>().decomposeEquipFragmentBatch(ids); });
	};
	if(neededNames.empty())
		decomposeAll();
	else
		showAlert(AlertOKCancel{.content = text("equip.decompose_needed_fragment", neededNames),
								.okCallback = whileAlive(workshop.node("nodeDecomposeEffect"), decomposeAll)});
}

// The icons stay in their slots until the animation removes them. The server's reply always starts the animation, even
// if no item could be decomposed.
void DecomposePanel::sendAndClearSlots(const std::function<void()> &sendRequest)
{
	sendRequest();
	slots.clear();
	showsSentItems = true;
}

void DecomposePanel::playAnimation(const Decomposed &result)
{
	Node &place = workshop.node("nodeDecomposeEffect");
	const auto showSuccess = whileAlive(place, [&place, showResult = result.showResult] {
		place.add(SceneEffect::create(SUCCESS_EFFECT, {.onEnded = showResult}));
	});
	const auto onLoaded = [this, showSuccess](Graph &effect) {
		const int iconCount = moveIconsToEffect(effect);
		if(iconCount < SLOTS)
			endEffectAtSlot(effect, iconCount + 1, showSuccess);
	};
	place.add(SceneEffect::create(SWALLOW_EFFECT, {.onLoaded = onLoaded, .onEnded = showSuccess}));
}

// Attaches the icons to the effect, so that they disappear with it, and returns their number. Items that the player has
// chosen in the meantime are deselected, since their icons disappear, too.
int DecomposePanel::moveIconsToEffect(Graph &effect)
{
	slots.clear();
	showsSentItems = false;

	Armature *figure = effect.getArmature();
	int iconCount = 0;
	for(int slot = 1; slot <= SLOTS; slot++) {
		const auto icons = workshop.node(getSlotName(slot)).children();
		if(icons.empty())
			break;
		iconCount++;
		const bool isAttached = figure && figure->attachNode(getBoneName(slot), icons[0]->shared_from_this());
		if(!isAttached)
			icons[0]->remove();
	}
	return iconCount;
}

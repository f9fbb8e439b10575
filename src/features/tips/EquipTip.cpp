/*
 * Fills the tips for equipment of the hero and of mounts. Both entry points look up the goods row,
 * work out the strengthening step and share the helpers for the header, the attribute rows and the
 * decompose yield; hero equipment also gets washed attributes, stones and a comparison with the
 * worn item. The helpers write into named nodes, so the tip's layout has to contain these. Buttons
 * come last and only in town, from constant tables that pair a condition with a handler. For a
 * comparison, a second tip is built and arranged here, while the tip passed in is filled but not
 * arranged.
 */
#include "config/tables/EquipPartCfg.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/OpenFunctionCfg.h"
#include "config/tables/StrengthenCfg.h"
#include "core/MultiLang.h"
#include "engine/Shapes.h"
#include "features/equip/EquipController.h"
#include "features/equip/EquipRules.h"
#include "features/role/RoleController.h"
#include "features/tips/Tip.h"
#include "features/tips/TipKinds.h"
#include "features/tips/TipWays.h"
#include "features/wing/WingController.h"
#include "ui/AlertManager.h"
#include "ui/ArtNum.h"
#include "ui/CombatPower.h"
#include "ui/FloatingMsg.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr float WORD_GAP = 5;

// An attribute of a piece of equipment: its value in the tables, and what strengthening adds.
struct AttributeLine {
	int attribute, base, gain;
	int total() const { return base + gain; }
};

int getStrengthenStep(const TipItem &item)
{
	// An item without `equip_info` counts as not strengthened, so callers need no null check.
	return item.equip_info ? item.equip_info->strengthen_step : 0;
}

// The hero's wings raise the steps of all items.
int getShownStep(const TipItem &item)
{
	// The bonus also applies at step 0: if the wings add 2, an item that was never strengthened
	// shows "+2".
	return getStrengthenStep(item) + the<WingController>().get_wing_stren_add();
}

// Pairs each base attribute of the goods with its growth at `step`. The base attributes decide
// which lines exist: an attribute that only the growth row names is left out, and without a growth
// row the gains stay 0.
std::vector<AttributeLine> listAttributes(int goodsId, int step)
{
	std::vector<AttributeLine> lines;
	const StrengthenRow *growth = the<StrengthenCfg>().get_base_strengthen(goodsId);
	for(auto &[attribute, base] : the<GoodsCfg>().get_goods_battle_attribute(goodsId)) {
		lines.push_back({attribute, base, 0});
		if(!growth)
			continue;
		// 0 is passed instead of the base, because `gain` holds only the increase and `total()`
		// adds the base itself.
		for(const AttrValue &gain : growth->attr_list)
			if(gain.type == attribute)
				lines.back().gain = getStrengthenedValue(0, gain.value, step);
	}
	return lines;
}

int64_t getItemPower(const TipItem &item)
{
	// An item with its own data is rated by the attribute list in that data. Otherwise only the
	// table's base values count, without any strengthening.
	if(item.equip_info)
		return count_ba_attr_list_power(parse_ba_list(item.equip_info->battle_attr));
	return count_ba_attr_list_power(the<GoodsCfg>().get_goods_battle_attribute(item.goods_id));
}

// Shows how much better or worse the item is than the one that the hero wears. The number ends at the parent's origin.
void showDifference(Node &parent, int64_t difference)
{
	// Equal values leave the parent empty instead of showing a zero.
	if(difference == 0)
		return;
	const bool isBetter = difference > 0;
	auto &number = parent.addNew<Label>(std::to_string(std::abs(difference)), TextStyle{.size = 18});
	number.setColor(the<LayoutStyles>().color(isBetter ? "jadeLit" : "vermilionLit"));
	// With the anchor at its right edge, the number grows to the left from x = 0. The arrow has to
	// follow its width: for a number 30 wide it is placed at x = -46.
	number.setAnchor({1, 0.5f});
	auto &arrow = parent.addNew<Sprite>(isBetter ? "common_better.png" : "common_worse.png");
	arrow.setPosition(-number.size().width - 16, 0);
}

void showEquipHeader(Tip &tip, const TipItem &item, const GoodsRow &goods, int step)
{
	// `step` is only what the name line displays, for hero items including the wings' bonus. The
	// power is worked out from `item` and doesn't depend on it.
	auto &name = tip.node<Label>("ttfEquipName");
	writeInQualityColor(name, goods.goods_name, goods.color);
	tip.node("nodeIcon").add(createGoodIcon(goods.id, {.size = {80, 80}}));
	tip.setLabelText("ttfEquipLv", text("multiCopy.level_tip", goods.level));

	// The step and the note that the hero wears the item follow the name.
	float x = name.position().x + name.size().width + WORD_GAP;
	auto &stepLabel = tip.node<Label>("ttfEquipStep");
	stepLabel.setText(step > 0 ? "+" + std::to_string(step) : "");
	stepLabel.setX(x);
	// With step 0 the label is empty, and leaving `x` alone avoids a second gap before the note.
	// If the name is at 100 and 80 wide, the note goes to 185; a step label 20 wide moves it to
	// 210.
	if(step > 0)
		x += stepLabel.size().width + WORD_GAP;
	tip.node("ttfLoaded").setVisible(item.where == TipItem::worn);
	tip.node("ttfLoaded").setX(x);

	const auto power = getArtNum("common_zhandouli", getItemPower(item));
	power->setScale(0.7f);
	tip.node("nodeTotalPower").add(power);
}

// Returns 0 if the item doesn't have the attribute.
int getAttributeTotal(const std::vector<AttributeLine> &lines, int attribute)
{
	for(auto &line : lines)
		if(line.attribute == attribute)
			return line.total();
	return 0;
}

// `wornLines` are the attributes of the item to compare with; null for none. Values that differ are marked.
void showAttributeLines(Tip &tip, const std::vector<AttributeLine> &lines, const std::vector<AttributeLine> *wornLines)
{
	constexpr float ROW_HEIGHT = 32;
	Node &parent = tip.node("nodeBAInfo");
	// The rows are placed down from this height, so it has to be set before the loop. Without
	// lines it is 0, and `Tip::arrangeContent` skips parts without height.
	parent.setSize({tip.getContentWidth(), lines.size() * ROW_HEIGHT});

	float y = parent.size().height;
	for(size_t i = 0; i < lines.size(); i++) {
		const AttributeLine &line = lines[i];
		const auto row = Layout::load("ui/tips/attribute", {}, {tip.getContentWidth(), ROW_HEIGHT});
		row->node("sprStripe").setVisible(i % 2 == 0);
		row->node<Label>("ttfName").setText(getBaTypeStr(line.attribute));
		row->node<Label>("ttfValue").setText(std::to_string(line.base));
		row->node<Label>("ttfGain").setText(line.gain > 0 ? "+" + std::to_string(line.gain) : "");
		// Totals are compared, so strengthening counts. An attribute that the worn item lacks
		// counts as 0 there and its whole value shows as a gain; one that only the worn item has
		// gets no row.
		if(wornLines)
			showDifference(row->node("nodeChange"), line.total() - getAttributeTotal(*wornLines, line.attribute));

		// Lowered before use, so that three rows, 96 high together, are placed at 64, 32 and 0.
		y -= ROW_HEIGHT;
		row->root()->setY(y);
		parent.add(row->root());
	}
}

// Lists the attributes gained by washing, in two columns.
void showWashedAttributes(Tip &tip, const TipItem &item)
{
	constexpr float LINE_HEIGHT = 26, FIRST_X = 20, COLUMN_WIDTH = 160;
	constexpr int COLUMNS = 2;
	if(!item.equip_info)
		return;
	// This is a copy, so entries without a gain can be removed without touching the item. They
	// would otherwise take up places in the grid.
	auto attributes = item.equip_info->wash_attr_info;
	std::erase_if(attributes, [](auto &attribute) { return attribute.value <= 0; });

	Node &parent = tip.node("nodeWashBA");
	// Rounds up: 3 attributes need (3 + 1) / 2 = 2 rows, which makes the node 52 high.
	const size_t rows = (attributes.size() + COLUMNS - 1) / COLUMNS;
	parent.setSize({tip.getContentWidth(), rows * LINE_HEIGHT});
	for(size_t i = 0; i < attributes.size(); i++) {
		const size_t row = i / COLUMNS, column = i % COLUMNS;
		const std::string gain = getBaTypeStr(attributes[i].attr_type) + " +" + std::to_string(attributes[i].value);
		auto &label = parent.addNew<Label>(gain, 16);
		label.setColor(the<LayoutStyles>().color("jadeLit"));
		label.setAnchor({0, 0.5f});
		// The labels are centred vertically in their rows. Of 3 attributes, the last is in row 1
		// and column 0, at x = 20 and y = 52 - 1.5 * 26 = 13.
		label.setPosition(FIRST_X + column * COLUMN_WIDTH, parent.size().height - (row + 0.5f) * LINE_HEIGHT);
	}
}

// Shows the inlaid stones. A lock marks the first hole that isn't open yet, except the last one; the holes after it are
// hidden.
void showStones(Tip &tip, const TipItem &item, int quality)
{
	constexpr int HOLES = MAX_EQUIP_INLAY_HOLE;
	constexpr Size STONE_SIZE{46, 46};
	const int openHoles = getStoneOpenHoldNum(quality);
	// Positions count from 1, but `hole_infos` is indexed from 0. The layout must have a child for
	// each position, since the result of `findChild` is dereferenced at once.
	for(int position = 1; position <= HOLES; position++) {
		Node &hole = *tip.node("nodeStoneInfo").findChild(position);
		const bool isOpen = position <= openHoles;
		// If there were 5 holes and 2 of them open, hole 3 would get the lock and 4 and 5 would be
		// hidden. With 4 open, hole 5 would be hidden without a lock.
		const bool hasLock = position == openHoles + 1 && position < HOLES;
		if(hasLock) {
			auto &lock = hole.addNew<Sprite>("common_xiaosuoto.png");
			// Makes the lock half as wide as a stone, whatever the size of its picture.
			lock.setScale(STONE_SIZE.width / 2 / lock.size().width);
		} else if(!isOpen) {
			hole.setVisible(false);
		} else if(item.equip_info && position <= std::ssize(item.equip_info->hole_infos)) {
			// The list may be shorter than the number of open holes, hence the check above. A hole
			// without an entry or with an id of 0 stays visible and empty.
			const int stone = item.equip_info->hole_infos[position - 1].base_goods_id;
			if(stone > 0)
				hole.add(createGoodIcon(stone, {.size = STONE_SIZE, .frame = GoodIconType::eRound}));
		}
	}
}

constexpr Size YIELD_ICON_SIZE{30, 30};

// Goods show their own picture, currencies a small one.
std::shared_ptr<Sprite> createYieldIcon(const RewardItem &item)
{
	if(item.type == RewardType::eGoods)
		return createGood(item.goods_id, YIELD_ICON_SIZE);
	auto icon = std::make_shared<Sprite>(getCurrencySpriteFrameName(item.type));
	icon->stretchTo(YIELD_ICON_SIZE);
	return icon;
}

// Shows in one row what the player gets for decomposing the item.
void showDecomposeYield(Tip &tip, RewardItems yield, const TipItem &item)
{
	constexpr float ITEM_GAP = 10;
	// The coins recorded in the item come on top of the yield from the tables. `yield` is taken by
	// value so that it can be replaced here.
	if(item.equip_info && item.equip_info->decompose_coin > 0)
		yield = merge_rewards({yield, {{RewardType::eCoin, item.equip_info->decompose_coin}}});

	Node &row = tip.node("nodeDecomposeTargetGood");
	tip.node("nodeOtherInfo").setVisible(!yield.empty());
	float x = 0;
	for(auto &reward : yield) {
		const auto icon = createYieldIcon(reward);
		icon->setAnchor({0, 0.5f});
		icon->setX(x);
		row.add(icon);
		x += YIELD_ICON_SIZE.width + WORD_GAP;

		auto &number = row.addNew<Label>(format_currency_num(reward.num), TextStyle{.size = 16});
		number.setAnchor({0, 0.5f});
		number.setX(x);
		x += number.size().width + ITEM_GAP;
	}

	// The best items yield too many things for the width.
	const float rowWidth = x - ITEM_GAP;
	const float availableWidth = tip.getContentWidth() - row.position().x;
	// The gap after the last entry has been taken off again. A row 400 wide with 300 available is
	// scaled to 0.75. For an empty yield the width is -10, so nothing is scaled.
	if(rowWidth > availableWidth)
		row.setScale(availableWidth / rowWidth);
}

// ---- buttons

bool isOpen(int function)
{
	return the<RoleController>().is_function_open(function);
}
bool isEquipInBag(const TipItem &item)
{
	return item.where == TipItem::inBag;
}
bool isWorn(const TipItem &item)
{
	return item.where == TipItem::worn;
}
// The function id is a template parameter so that each instance takes just the item, as the
// conditions in the action tables do.
template <int function> bool isInBagAndOpen(const TipItem &item)
{
	return isEquipInBag(item) && isOpen(function);
}
template <int function> bool isWornAndOpen(const TipItem &item)
{
	return isWorn(item) && isOpen(function);
}

int getEquipCell(const TipItem &item)
{
	// The row is dereferenced without a check. `fillEquipTip` returns early for unknown goods, so
	// no button that leads here exists for them.
	return get_equip_cell(the<GoodsCfg>().get(item.goods_id)->subtype);
}
template <int tab> void openEquipTab(const TipItem &item)
{
	openEquipScreen(tab, getEquipCell(item));
}
void openWashTab(const TipItem &item)
{
	// The wash button is there even while the function is closed, unlike those for strengthening
	// and inlaying. A tap then tells the player the level needed, or 0 if the table has no row.
	if(isOpen(FunctionIDS::StrengthenWash))
		return openEquipScreen(EquipTab::TabXilian, getEquipCell(item));
	const OpenFunctionRow *row = the<OpenFunctionCfg>().get(FunctionIDS::StrengthenWash);
	showMsg(text("equip.wash_not_open", row ? row->open_lv : 0));
}
void takeOff(const TipItem &item)
{
	the<EquipController>().unload_equip(item.id);
}
void wearOnMount(const TipItem &item)
{
	the<EquipController>().load_equip(item.id);
}

// Name of the first currency that decomposing the worn item yields. It is mentioned in the question whether the new
// item should inherit the strengthening.
std::string getInheritCurrency(const DATA_GOODS_BRIEF &worn)
{
	const GoodsRow *goods = the<GoodsCfg>().get(worn.goods_id);
	if(!goods || goods->decompose_items.empty())
		return "";
	switch(goods->decompose_items[0].type) {
	case RewardType::eCoin: return text("common.coin");
	case RewardType::eFightingSpirit: return text("common.fighting_spirit");
	default: return "";
	}
}

void wear(const TipItem &item)
{
	// Dividing by 10 makes ten subtypes share one part: subtype 37 belongs to part 3. Without a
	// row for the part there is no level to reach.
	const EquipPartRow *part = the<EquipPartCfg>().get(the<GoodsCfg>().get(item.goods_id)->subtype / 10);
	if(part && part->open_lv > the<RoleController>().get_lv())
		return showFailMsg(text("equip.equip_part_not_open", part->open_lv));

	// The callbacks hold copies of the ids, not references to the items, because the alert may be
	// answered after the tip and its item are gone.
	const auto wearWithoutInheriting = [id = item.id] { the<EquipController>().load_equip(id); };
	const DATA_GOODS_BRIEF *wornItem = findItemToInheritFrom(item.goods_id);
	if(!wornItem)
		return wearWithoutInheriting();

	const auto inherit = [oldId = wornItem->id, newId = item.id] { the<EquipController>().inhert_equip(oldId, newId); };
	// Cancelling doesn't keep the old item on: it wears the new one without inheriting.
	showAlert(AlertOKCancel{.content = text("equip.equip_inherit.content", getInheritCurrency(*wornItem)),
							.okContent = text("equip.equip_inherit.ok_content"),
							.cancelContent = text("equip.equip_inherit.cancel_content"),
							.okCallback = inherit,
							.cancelCallback = wearWithoutInheriting,
							.btnCloseVisible = true});
}

// The first two entries need an item in the bag, the other four a worn one. For an item in neither
// place no condition holds.
constexpr TipAction<TipItem> HERO_EQUIP_ACTIONS[] = {
	{"equiptips.decompose_equip", isInBagAndOpen<FunctionIDS::StrengthenDecompose>, openDecomposeScreen},
	{"equiptips.load_equip", isEquipInBag, wear, MAIN},
	{"equiptips.go_stren", isWornAndOpen<FunctionIDS::Strengthen>, openEquipTab<EquipTab::TabStrengthen>},
	{"equiptips.go_inlay", isWornAndOpen<FunctionIDS::StrengthenInlay>, openEquipTab<EquipTab::TabInlay>},
	{"equiptips.go_wash", isWorn, openWashTab},
	{"equiptips.unload_equip", isWorn, takeOff},
};
// Wearing goes straight to the controller here, without the part's level check and the question
// about inheriting that `wear` has for the hero.
constexpr TipAction<TipItem> MOUNT_EQUIP_ACTIONS[] = {
	{"equiptips.decompose_equip", isInBagAndOpen<FunctionIDS::StrengthenDecompose>, openDecomposeScreen},
	{"equiptips.load_equip", isEquipInBag, wearOnMount, MAIN},
	{"equiptips.go_stren", isWornAndOpen<FunctionIDS::Strengthen>, strengthenMountEquip},
	{"equiptips.unload_equip", isWorn, takeOff},
};

// The item that the hero wears in the same place; null if `item` itself is worn.
const DATA_GOODS_BRIEF *findWornCounterpart(const TipItem &item)
{
	// Without this, a worn item would be compared with itself.
	if(item.where == TipItem::worn)
		return nullptr;
	return the<EquipController>().get_load_equip_by_cell(get_equip_cell_by_id(item.goods_id));
}

// If there is a `wornItem`, the tip shows how the item differs from it.
void fillEquip(Tip &tip, const TipItem &item, const GoodsRow &goods, const DATA_GOODS_BRIEF *wornItem)
{
	const int step = getShownStep(item);
	showEquipHeader(tip, item, goods, step);
	if(wornItem) {
		const TipItem worn(*wornItem, TipItem::worn);
		// The worn item gets the wings' bonus too, so that both sides of the comparison are
		// measured alike.
		const auto wornLines = listAttributes(worn.goods_id, getShownStep(worn));
		showAttributeLines(tip, listAttributes(goods.id, step), &wornLines);
		showDifference(tip.node("nodePowerChange"), getItemPower(item) - getItemPower(worn));
	} else {
		showAttributeLines(tip, listAttributes(goods.id, step), nullptr);
	}

	showWashedAttributes(tip, item);
	// The quality, which is the colour of the goods, decides how many holes are open.
	showStones(tip, item, goods.color);
	showDecomposeYield(tip, rewardsStrToRewardItems(goods.decompose_items), item);
	if(isInTown())
		addActionButtons(tip, HERO_EQUIP_ACTIONS, item);
}

RewardItems getMountEquipYield(const TipItem &item)
{
	// The yield is the base material of the item scaled by the rate for its step, so both rows are
	// needed. If one is missing, the item yields nothing from the tables.
	const auto &tables = the<StrengthenCfg>();
	const MountEquipCostRow *cost = tables.getMountEquipStrengthenCostCfg(item.goods_id);
	const MountEquipStepRow *step = tables.getMountEquipStrengthenCfgByStep(getStrengthenStep(item));
	if(!cost || !step)
		return {};

	RewardItems yield = rewardsStrToRewardItems(cost->base_return_material);
	// The rate is a percentage: 10 pieces at a rate of 50 become 5.
	for(auto &reward : yield)
		reward.num = std::ceil(reward.num * step->decompose_return_rate / 100);
	// Amounts of 0 would still get an icon and a number in the row.
	std::erase_if(yield, [](auto &reward) { return reward.num == 0; });
	return yield;
}
}

void fillEquipTip(Tip &tip, const TipItem &item)
{
	const GoodsRow *goods = the<GoodsCfg>().get(item.goods_id);
	if(!goods)
		return;

	const DATA_GOODS_BRIEF *wornItem = findWornCounterpart(item);
	// An empty place, an item that is itself worn and a worn item without a goods row all lead to
	// a tip without a comparison.
	const GoodsRow *wornGoods = wornItem ? the<GoodsCfg>().get(wornItem->goods_id) : nullptr;
	if(!wornGoods)
		return fillEquip(tip, item, *goods, nullptr);

	fillEquip(tip, item, *goods, wornItem);
	// The second tip treats its item as worn, so in town it offers the buttons for worn equipment.
	// It gets null as the item to compare with, which keeps it free of difference marks.
	tip.comparedTip = std::make_shared<Tip>("ui/tips/equip");
	tip.comparedTip->node<Panel>("sprBg").setFrame("common_tip.png");
	fillEquip(*tip.comparedTip, {*wornItem, TipItem::worn}, *wornGoods, nullptr);
	// This measures the parts and lines up the buttons, so it has to come after the filling.
	tip.comparedTip->arrangeContent();
}

void fillMountEquipTip(Tip &tip, const TipItem &item)
{
	const GoodsRow *goods = the<GoodsCfg>().get(item.goods_id);
	if(!goods)
		return;

	// The wings' bonus is for the hero's items and is left out here.
	const int step = getStrengthenStep(item);
	// The header writes the hero's level text, so it must come before the line that replaces it.
	showEquipHeader(tip, item, *goods, step);
	// `level` is the required level of the mount, not of the hero.
	tip.setLabelText("ttfEquipLv", text("mount.gear_level", goods->level));
	showAttributeLines(tip, listAttributes(goods->id, step), nullptr);
	showDecomposeYield(tip, getMountEquipYield(item), item);
	if(isInTown())
		addActionButtons(tip, MOUNT_EQUIP_ACTIONS, item);
}

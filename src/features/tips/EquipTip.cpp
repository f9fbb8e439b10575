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
constexpr Size PICTURE{80, 80}, STONE{46, 46}, YIELD{30, 30};
constexpr float ROW = 32, WORD_GAP = 5;
constexpr int HOLES = 4;

// An attribute of a piece of equipment: its value in the tables, and what strengthening adds.
struct Line {
	int attribute, base, gain;
	int total() const { return base + gain; }
};

int getShownStep(const TipItem &item)
{
	const int own = item.equip_info ? item.equip_info->strengthen_step : 0;
	return own + the<WingController>().get_wing_stren_add();
}

std::vector<Line> listAttributes(int goodsId, int step)
{
	std::vector<Line> lines;
	const StrengthenRow *growth = the<StrengthenCfg>().get_base_strengthen(goodsId);
	for(auto &[attribute, base] : the<GoodsCfg>().get_goods_battle_attribute(goodsId)) {
		lines.push_back({attribute, base, 0});
		if(growth)
			for(const AttrValue &gain : growth->attr_list)
				if(gain.type == attribute)
					lines.back().gain = getStrengthenedValue(0, gain.value, step);
	}
	return lines;
}

int64_t getItemPower(const TipItem &item)
{
	return item.equip_info ? count_ba_attr_list_power(parse_ba_list(item.equip_info->battle_attr))
						   : count_ba_attr_list_power(the<GoodsCfg>().get_goods_battle_attribute(item.goods_id));
}

// Shows at the right end of `place` how much better or worse the item is than the one that the hero wears.
void showDifference(Node &place, int64_t difference)
{
	if(difference == 0)
		return;
	const bool better = difference > 0;
	auto &number = place.addNew<Label>(std::to_string(std::abs(difference)), TextStyle{.size = 18});
	number.setColor(the<LayoutStyles>().color(better ? "jadeLit" : "vermilionLit"));
	number.setAnchor({1, 0.5f});
	auto &mark = place.addNew<Sprite>(better ? "common_better.png" : "common_worse.png");
	mark.setPosition(-number.size().width - 16, 0);
}

void showEquipHeader(Tip &tip, const TipItem &item, const GoodsRow &goods, int step, bool worn)
{
	auto &name = tip.node<Label>("ttfEquipName");
	writeInQualityColor(name, goods.goods_name, goods.color);
	tip.node("nodeIcon").add(createGoodIcon(goods.id, {.size = PICTURE}));
	tip.setLabelText("ttfEquipLv", text("multiCopy.level_tip", goods.level));
	float x = name.position().x + name.size().width + WORD_GAP;
	auto &steps = tip.node<Label>("ttfEquipStep");
	steps.setText(step > 0 ? "+" + std::to_string(step) : "");
	steps.setX(x);
	if(step > 0)
		x += steps.size().width + WORD_GAP;
	tip.node("ttfLoaded").setVisible(worn);
	tip.node("ttfLoaded").setX(x);
	const auto power = getArtNum("common_zhandouli", getItemPower(item));
	power->setScale(0.7f);
	tip.node("nodeTotalPower").add(power);
}

// `others` are the attributes of the item to compare with; null for none. Values that differ are marked.
void showAttributeLines(Tip &tip, const std::vector<Line> &lines, const std::vector<Line> *others)
{
	Node &place = tip.node("nodeBAInfo");
	place.setSize({tip.getContentWidth(), lines.size() * ROW});
	float y = place.size().height;
	for(auto &line : lines) {
		const auto row = Layout::load("ui/tips/attribute", {}, {tip.getContentWidth(), ROW});
		row->node("sprStripe").setVisible((&line - lines.data()) % 2 == 0);
		row->node<Label>("ttfName").setText(getBaTypeStr(line.attribute));
		row->node<Label>("ttfValue").setText(std::to_string(line.base));
		row->node<Label>("ttfGain").setText(line.gain > 0 ? "+" + std::to_string(line.gain) : "");
		if(others) {
			const auto other =
				std::find_if(others->begin(), others->end(), [&](auto &it) { return it.attribute == line.attribute; });
			showDifference(row->node("nodeChange"), line.total() - (other == others->end() ? 0 : other->total()));
		}
		row->root()->setY(y -= ROW);
		place.add(row->root());
	}
}

// Lists the attributes gained by washing, in two columns.
void showWashedAttributes(Tip &tip, const TipItem &item)
{
	constexpr float LINE = 26, LEFT = 20, COLUMN = 160;
	if(!item.equip_info)
		return;
	auto washed = item.equip_info->wash_attr_info;
	std::erase_if(washed, [](auto &attribute) { return attribute.value <= 0; });
	Node &place = tip.node("nodeWashBA");
	place.setSize({tip.getContentWidth(), (washed.size() + 1) / 2 * LINE});
	for(size_t i = 0; i < washed.size(); i++) {
		auto &words =
			place.addNew<Label>(getBaTypeStr(washed[i].attr_type) + " +" + std::to_string(washed[i].value), 16);
		words.setColor(the<LayoutStyles>().color("jadeLit"));
		words.setAnchor({0, 0.5f});
		words.setPosition(LEFT + i % 2 * COLUMN, place.size().height - (i / 2 + 0.5f) * LINE);
	}
}

void showStones(Tip &tip, const TipItem &item, int quality)
{
	const int open = getStoneOpenHoldNum(quality);
	for(int i = 1; i <= HOLES; i++) {
		Node &hole = *tip.node("nodeStoneInfo").findChild(i);
		if(i == open + 1 && i < HOLES) {
			auto &lock = hole.addNew<Sprite>("common_xiaosuoto.png");
			lock.setScale(STONE.width / 2 / lock.size().width);
		} else if(i > open) {
			hole.setVisible(false);
		} else if(item.equip_info && i <= int(item.equip_info->hole_infos.size())) {
			const int stone = item.equip_info->hole_infos[i - 1].base_goods_id;
			if(stone > 0)
				hole.add(createGoodIcon(stone, {.size = STONE, .frame = GoodIconType::eRound}));
		}
	}
}

// Goods show their own picture, currencies a small one.
std::shared_ptr<Sprite> createYieldIcon(const RewardItem &item)
{
	if(item.type == RewardType::eGoods)
		return createGood(item.goods_id, YIELD);
	auto picture = std::make_shared<Sprite>(getCurrencySpriteFrameName(item.type));
	picture->stretchTo(YIELD);
	return picture;
}

void showDecomposeYield(Tip &tip, RewardItems yield, const TipItem &item)
{
	if(item.equip_info && item.equip_info->decompose_coin > 0)
		yield = merge_rewards({yield, {{RewardType::eCoin, item.equip_info->decompose_coin}}});
	Node &place = tip.node("nodeDecomposeTargetGood");
	tip.node("nodeOtherInfo").setVisible(!yield.empty());
	float x = 0;
	for(auto &one : yield) {
		const auto picture = createYieldIcon(one);
		picture->setAnchor({0, 0.5f});
		picture->setX(x);
		place.add(picture);
		x += YIELD.width + WORD_GAP;
		auto &number = place.addNew<Label>(format_currency_num(one.num), TextStyle{.size = 16});
		number.setAnchor({0, 0.5f});
		number.setX(x);
		x += number.size().width + 2 * WORD_GAP;
	}
	const float length = x - 2 * WORD_GAP, room = tip.getContentWidth() - place.position().x;
	if(length > room) // The best items yield too many things for the width.
		place.setScale(room / length);
}

// ---- buttons

bool isOpen(int function)
{
	return the<RoleController>().is_function_open(function);
}
template <int function> bool isInBagAndOpen(const TipItem &item)
{
	return item.where == TipItem::inBag && (!function || isOpen(function));
}
template <int function> bool isWornAndOpen(const TipItem &item)
{
	return item.where == TipItem::worn && (!function || isOpen(function));
}

int getEquipCell(const TipItem &item)
{
	return get_equip_cell(the<GoodsCfg>().get(item.goods_id)->subtype);
}
template <int tab> void openEquipTab(const TipItem &item)
{
	openEquipScreen(tab, getEquipCell(item));
}
void openWashTab(const TipItem &item)
{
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
	const int type = goods && !goods->decompose_items.empty() ? goods->decompose_items[0].type : 0;
	return type == RewardType::eCoin			 ? text("common.coin")
		   : type == RewardType::eFightingSpirit ? text("common.fighting_spirit")
												 : "";
}

void wear(const TipItem &item)
{
	const EquipPartRow *part = the<EquipPartCfg>().get(the<GoodsCfg>().get(item.goods_id)->subtype / 10);
	if(part && part->open_lv > the<RoleController>().get_lv())
		return showFailMsg(text("equip.equip_part_not_open", part->open_lv));
	const auto plainly = [id = item.id] { the<EquipController>().load_equip(id); };
	const DATA_GOODS_BRIEF *worn = findItemToInheritFrom(item.goods_id);
	if(!worn)
		return plainly();
	showAlert(
		AlertOKCancel{.content = text("equip.equip_inherit.content", getInheritCurrency(*worn)),
					  .okContent = text("equip.equip_inherit.ok_content"),
					  .cancelContent = text("equip.equip_inherit.cancel_content"),
					  .okCallback = [from = worn->id, to = item.id] { the<EquipController>().inhert_equip(from, to); },
					  .cancelCallback = plainly,
					  .btnCloseVisible = true});
}

constexpr TipAction<TipItem> HERO[] = {
	{"equiptips.decompose_equip", isInBagAndOpen<FunctionIDS::StrengthenDecompose>, openDecomposeScreen},
	{"equiptips.load_equip", isInBagAndOpen<0>, wear, MAIN},
	{"equiptips.go_stren", isWornAndOpen<FunctionIDS::Strengthen>, openEquipTab<EquipTab::TabStrengthen>},
	{"equiptips.go_inlay", isWornAndOpen<FunctionIDS::StrengthenInlay>, openEquipTab<EquipTab::TabInlay>},
	{"equiptips.go_wash", isWornAndOpen<0>, openWashTab},
	{"equiptips.unload_equip", isWornAndOpen<0>, takeOff},
};
constexpr TipAction<TipItem> MOUNT[] = {
	{"equiptips.decompose_equip", isInBagAndOpen<FunctionIDS::StrengthenDecompose>, openDecomposeScreen},
	{"equiptips.load_equip", isInBagAndOpen<0>, wearOnMount, MAIN},
	{"equiptips.go_stren", isWornAndOpen<FunctionIDS::Strengthen>, strengthenMountEquip},
	{"equiptips.unload_equip", isWornAndOpen<0>, takeOff},
};

// The item that the hero wears in the same place; null if `item` itself is worn.
const DATA_GOODS_BRIEF *findWornCounterpart(const TipItem &item)
{
	return item.where == TipItem::worn
			   ? nullptr
			   : the<EquipController>().get_load_equip_by_cell(get_equip_cell_by_id(item.goods_id));
}

void fillEquip(Tip &tip, const TipItem &item, const GoodsRow &goods, const DATA_GOODS_BRIEF *rival)
{
	const int step = getShownStep(item);
	showEquipHeader(tip, item, goods, step, item.where == TipItem::worn);
	if(rival) {
		const TipItem other(*rival, TipItem::worn);
		const auto others = listAttributes(rival->goods_id, getShownStep(other));
		showAttributeLines(tip, listAttributes(goods.id, step), &others);
		showDifference(tip.node("nodePowerChange"), getItemPower(item) - getItemPower(other));
	} else {
		showAttributeLines(tip, listAttributes(goods.id, step), nullptr);
	}
	showWashedAttributes(tip, item);
	showStones(tip, item, goods.color);
	showDecomposeYield(tip, rewardsStrToRewardItems(goods.decompose_items), item);
	if(isInTown())
		addActionButtons(tip, HERO, item);
}

RewardItems getMountEquipYield(const TipItem &item)
{
	const auto &tables = the<StrengthenCfg>();
	const MountEquipCostRow *cost = tables.getMountEquipStrengthenCostCfg(item.goods_id);
	const MountEquipStepRow *step =
		tables.getMountEquipStrengthenCfgByStep(item.equip_info ? item.equip_info->strengthen_step : 0);
	if(!cost || !step)
		return {};
	RewardItems yield = rewardsStrToRewardItems(cost->base_return_material);
	for(auto &one : yield)
		one.num = std::ceil(one.num * step->decompose_return_rate / 100);
	std::erase_if(yield, [](auto &one) { return one.num == 0; });
	return yield;
}
}

void fillEquipTip(Tip &tip, const TipItem &item)
{
	const GoodsRow *goods = the<GoodsCfg>().get(item.goods_id);
	if(!goods)
		return;
	const DATA_GOODS_BRIEF *rival = findWornCounterpart(item);
	const GoodsRow *rivalGoods = rival ? the<GoodsCfg>().get(rival->goods_id) : nullptr;
	fillEquip(tip, item, *goods, rivalGoods ? rival : nullptr);
	if(!rivalGoods)
		return;
	tip.comparedTip = std::make_shared<Tip>("ui/tips/equip");
	tip.comparedTip->node<Panel>("sprBg").setFrame("common_tip.png");
	fillEquip(*tip.comparedTip, {*rival, TipItem::worn}, *rivalGoods, nullptr);
	tip.comparedTip->arrangeContent();
}

void fillMountEquipTip(Tip &tip, const TipItem &item)
{
	const GoodsRow *goods = the<GoodsCfg>().get(item.goods_id);
	if(!goods)
		return;
	const int step = item.equip_info ? item.equip_info->strengthen_step : 0;
	showEquipHeader(tip, item, *goods, step, item.where == TipItem::worn);
	// `level` is the required level of the mount, not of the hero.
	tip.setLabelText("ttfEquipLv", text("mount.gear_level", goods->level));
	showAttributeLines(tip, listAttributes(goods->id, step), nullptr);
	showDecomposeYield(tip, getMountEquipYield(item), item);
	if(isInTown())
		addActionButtons(tip, MOUNT, item);
}

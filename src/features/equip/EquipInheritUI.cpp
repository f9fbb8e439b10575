/*
 * Plays the transfer of strengthening between two items as a timed sequence. The first two goods
 * records of the server's reply fill an old and a new form, and an effect runs over the old one.
 * The end of that effect starts the second stage, where the old form disappears and the new one
 * moves over and is filled again from the third record. Nothing here asks the server or changes an
 * item: the figures come from the copied reply, except the wing bonus, which is read at the moment
 * of drawing.
 */
#include "features/equip/EquipInheritUI.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/GoodsCfg.h"
#include "core/MultiLang.h"
#include "engine/Action.h"
#include "features/equip/EquipController.h"
#include "features/equip/EquipRules.h"
#include "features/wing/WingController.h"
#include "ui/CombatPower.h"
#include "ui/Icons.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int FLASH_EFFECT = 1003, STONE_EFFECT = 1002;
constexpr bool WITH_WING_BONUS = true, WITHOUT_WING_BONUS = false;
constexpr float HOLE_SIZE = 40;
constexpr float STONE_DISTANCE = 130; // between the centres of two returned stones
constexpr double SECONDS_TO_READ = 3; // until the screen closes

// Each attribute is followed by a space, so the line also ends with one. An item without
// equip_info gives an empty line.
std::string describeAttributes(const DATA_GOODS_BRIEF &item)
{
	std::string line;
	if(item.equip_info)
		for(auto &[type, value] : parse_ba_list(item.equip_info->battle_attr))
			line += getBaTypeStr(type) + "+" + std::to_string(value) + " ";
	return line;
}
}

void EquipInheritUI::initUI()
{
	// Both forms are kept in members because showResult() fills `after` a second time.
	for(auto &[form, place] : {std::pair(&before, "nodeOld"), {&after, "nodeNew"}}) {
		*form = Layout::load("ui/jicheng_item", {}, {1, 1});
		node(place).add((*form)->root());
	}
	tipsEquip(*before, result.goods_info1, WITH_WING_BONUS);
	tipsEquip(*after, result.goods_info2, WITHOUT_WING_BONUS);
	flashThenShowResult();
}

// May run repeatedly on the same form, since the icon nodes are emptied before they are filled. An
// unknown goods id leaves the form as it was.
void EquipInheritUI::tipsEquip(Layout &form, const DATA_GOODS_BRIEF &item, bool showsWingBonus)
{
	const GoodsRow *goods = the<GoodsCfg>().get(item.goods_id);
	if(!goods)
		return;
	writeInQualityColor(form.node<Label>("ttfName"), goods->goods_name, goods->color);

	form.node("nodeIcon").removeChildren();
	form.node("nodeIcon").add(createGoodIcon(goods->id));

	form.node<Label>("ttfLevel").setText(std::to_string(goods->level));
	form.node<Label>("ttfAttrs").setText(describeAttributes(item));
	form.node<Label>("ttfStep").setText(std::to_string(item.equip_info ? item.equip_info->strengthen_step : 0));
	// Without the bonus the label isn't touched, so such a call doesn't clear a bonus written
	// earlier.
	if(showsWingBonus) {
		const int wingSteps = the<WingController>().get_wing_stren_add();
		form.node<Label>("ttfWing").setText(wingSteps > 0 ? text("wing.special_attribute_stren_add", wingSteps) : "");
	}

	const int openHoles = getStoneOpenHoldNum(goods->color);
	for(int hole = 1; hole <= MAX_EQUIP_INLAY_HOLE; hole++) {
		// Holes count from 1 and the list from 0, so hole 4 needs four entries and reads index 3.
		// A hole that the list doesn't reach is treated as empty.
		const bool isKnown = item.equip_info && hole <= std::ssize(item.equip_info->hole_infos);
		const int stone = isKnown ? item.equip_info->hole_infos[hole - 1].base_goods_id : 0;
		showHole(form, hole, openHoles, stone);
	}
}

// The first locked hole shows when it will open.
void EquipInheritUI::showHole(Layout &form, int hole, int openHoles, int stone)
{
	constexpr int EMPTY_OPACITY = 70;
	Node &place = form.node("nodeHole" + std::to_string(hole));
	auto &label = form.node<Label>("ttfHole" + std::to_string(hole));
	place.removeChildren();
	// With two open holes, holes 1 to 3 are visible, the third with a lock, and hole 4 is hidden.
	// With four open holes none is locked.
	const bool isVisible = hole <= openHoles + 1;
	place.setVisible(isVisible);
	label.setVisible(isVisible);

	auto &frame = place.addNew<Sprite>("common_yuanxingtubiaokuang.png");
	frame.stretchTo({HOLE_SIZE, HOLE_SIZE});
	frame.setOpacity(stone > 0 ? 255 : EMPTY_OPACITY);

	const bool isLocked = hole > openHoles;
	if(isLocked) {
		place.addNew<Sprite>("common_xiaosuoto.png").stretchTo({HOLE_SIZE / 2, HOLE_SIZE / 2});
		return label.setText(text("equiptips.open_hole_lv_" + std::to_string(hole)));
	}

	label.setText(text("equiptips.empty"));
	if(stone <= 0)
		return;
	place.add(createGoodIcon(stone, {.size = {HOLE_SIZE, HOLE_SIZE}, .frame = GoodIconType::eRound}));
	for(auto &[type, value] : the<GoodsCfg>().get_goods_battle_attribute(stone))
		label.setText(getBaTypeStr(type) + ":+ " + std::to_string(value));
}

void EquipInheritUI::flashThenShowResult()
{
	Node &oldItem = node("nodeOld");
	oldItem.add(SceneEffect::create(
		FLASH_EFFECT,
		{.removes = false, .onEnded = whileAlive(oldItem, [this] { showResult(); }), .movement = "stand"}));
}

void EquipInheritUI::showResult()
{
	constexpr double MOVE_SECONDS = 0.2;
	node("nodeOld").setVisible(false);
	node("sprArrow").setVisible(false);
	// The empty position is the origin of the parent node.
	node("nodeNew").run(moveTo(MOVE_SECONDS, {}));
	tipsEquip(*after, result.goods_info3, WITH_WING_BONUS);
	showReturnedStones();
	// The timer runs on the row's node and not on a stone, so the screen also closes when no
	// stones are returned.
	node("nodeStones").run(sequence(wait(SECONDS_TO_READ), call([this] { hideDlg(); })));
}

// Shows the stones in a row, centred on their node.
void EquipInheritUI::showReturnedStones()
{
	Node &row = node("nodeStones");
	const int count = result.add_items.size();
	for(int position = 1; position <= count; position++) {
		Node &place = row.addNew<Node>();
		// Two stones stand at -65 and 65, three at -130, 0 and 130. The division must not be an
		// integer one: two stones would then stand at 0 and 130.
		place.setX((position - (count + 1) / 2.f) * STONE_DISTANCE);
		// Copied into the callback, because that runs when the effect ends, long after this loop.
		const RewardItem item = result.add_items[position - 1];
		const auto showIcon = whileAlive(place, [&place, item] {
			place.add(translateRewardItemToSprite(item, {.size = {85, 85}}));
		});
		place.add(SceneEffect::create(STONE_EFFECT, {.onEnded = showIcon, .movement = "stand"}));
	}
}

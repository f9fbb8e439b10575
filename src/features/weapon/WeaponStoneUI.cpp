#include "features/weapon/WeaponStoneUI.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/WeaponCfg.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "engine/Action.h"
#include "features/weapon/WeaponController.h"
#include "features/weapon/WeaponEvents.h"
#include "features/weapon/WeaponUI.h"
#include "ui/CombatPower.h"
#include "ui/FloatingMsg.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/TipsManager.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int BAG_CELLS = 160;
constexpr int ROWS = 4, COLUMNS = 4, CELLS_PER_PAGE = ROWS * COLUMNS;

Rgb getQualityColor(int goodsId)
{
	const GoodsRow *goods = the<GoodsCfg>().get(goodsId);
	return colorOnDarkBackground(getRGBColorByQuality(goods ? goods->color : 0));
}

void addSuitLine(ListItem &cell, const std::string &content, bool isLoaded)
{
	auto &label = cell.addNew<Label>(content, 15);
	label.setColor(colorOnDarkBackground(isLoaded ? Color::GREEN : Color::GRAY));
	label.setAnchor({0, 0.5f});
	label.setX(6 - cell.width() / 2);
}
}

std::vector<int> WeaponStoneUI::onPullData()
{
	the<WeaponController>().query_stone_bag();
	return replyCommandNumbers<WeaponStoneBag>();
}

void WeaponStoneUI::initUI()
{
	onButton("onUpgradeStoneClick", [this] { saveOrStartUpgrade(); });
	onButton("onUnloadStoneClick", [this] {
		if(upgrading)
			return reset_upgrade();
		if(const Stone *loadedStone = the<WeaponController>().get_load_stone_by_cell(selectedSlot))
			the<WeaponController>().unload_stone(loadedStone->id);
	});

	onButton("onOneKeySwallowClick", [this] { markStonesToSwallow(); });
	onButton("onPackBagClick", [] { the<WeaponController>().pack_stone_bag(); });
	onButton("onPrevStoneClick", [this] { selectSlot(selectedSlot - 1); });
	onButton("onNextStoneClick", [this] { selectSlot(selectedSlot + 1); });

	onButton("onGotoDraw", [] {
		closeDlg();
		WeaponUI::switch_to_draw_page();
	});

	createLists();
	keepSubscription(the<Event>().Register(ON_WEAPON_LOAD_STONE_CHANGE, [this] { refreshLoadStone(); }));
	keepSubscription(the<Event>().Register(ON_WEAPON_STONE_BAG_CHANGE, [this] { refreshBag(); }));
	setUpgradeMode(false);
}

void WeaponStoneUI::createLists()
{
	bag = &List<MaybeStone>::createIn(node("nodeStones"),
									  {.repeat_x = COLUMNS, .repeat_y = ROWS, .direction = DIRECTION_VERTICAL});
	bag->renderItemHandler = [this](ListItem &cell, const MaybeStone &stone) { renderStone(cell, stone); };
	bag->clickItemHandler = [this](const MaybeStone &stone, ListTap tap) { onStoneTapped(stone, tap.cell); };

	slots = &List<WeaponSlot>::createIn(node("nodeSlots"), {.repeat_y = 5, .direction = DIRECTION_VERTICAL});
	slots->renderItemHandler = renderWeaponSlot;
	slots->clickItemHandler = [this](const WeaponSlot &, ListTap tap) { selectSlot(tap.cell.get_cell_id()); };

	members = &List<SuitMember>::createIn(
		node("nodeMembers"), {.repeat_x = 4, .repeat_y = 2, .enable_scroll = false, .enable_click = false});
	members->renderItemHandler = [](ListItem &cell, auto &member) { addSuitLine(cell, member.name, member.loaded); };

	bonuses = &List<SuitBonus>::createIn(node("nodeBonuses"),
										 {.repeat_x = 2, .repeat_y = 3, .enable_scroll = false, .enable_click = false});
	bonuses->renderItemHandler = [](ListItem &cell, auto &bonus) {
		const std::string description =
			fillPlaceholders("(%d%s) %s + %d", {bonus.suit_num, text("weapon.suit_item"), getBaTypeStr(bonus.gain.type),
												bonus.gain.value});
		addSuitLine(cell, description, bonus.loaded);
	};
}

void WeaponStoneUI::refresh()
{
	refreshBag();
	refreshLoadStone();
}

void WeaponStoneUI::refreshLoadStone()
{
	slots->set_data(listWeaponSlots());
	slots->set_selected_item(selectedSlot);
	if(!upgrading)
		selectSlot(selectedSlot);
}

void WeaponStoneUI::refreshBag()
{
	std::vector<MaybeStone> cells(BAG_CELLS);
	for(auto &[id, stone] : the<WeaponController>().getStoneBags())
		if(stone.cell >= 1 && stone.cell <= BAG_CELLS)
			cells[stone.cell - 1] = stone;
	bag->set_data(std::move(cells));
}

// In upgrade mode the arrows skip empty slots, and the marked stones stay marked.
void WeaponStoneUI::selectSlot(int newSlot)
{
	const auto allSlots = listWeaponSlots();
	const auto exists = [&](int slot) { return slot >= 1 && slot <= std::ssize(allSlots); };
	if(upgrading) {
		const int direction = newSlot < selectedSlot ? -1 : 1;
		while(exists(newSlot) && !allSlots[newSlot - 1].stone)
			newSlot += direction;
	}
	if(!exists(newSlot))
		return;

	selectedSlot = newSlot;
	slots->set_selected_item(selectedSlot);
	selectedStone = previewedStone = allSlots[selectedSlot - 1].stone;
	if(upgrading) {
		for(ObjId id : markedStones)
			if(const Stone *stone = the<WeaponController>().get_stone_by_id(id))
				previewedStone = add_stone_exp(*previewedStone, get_stone_swallowed_add_exp(*stone));
		bag->refresh();
	} else {
		node<Label>("ttfTitle").setText(text("weapon.hole_name") + std::to_string(selectedSlot));
	}
	updateStoneDetailInfo();
}

void WeaponStoneUI::updateStoneDetailInfo()
{
	for(const char *name : {"nodeStone", "btnUnload", "btnUpgrade"})
		node(name).setVisible(previewedStone.has_value());
	node("sprStone").removeChildren();
	node<Label>("ttfName").setText("");

	if(previewedStone)
		return showStone(*previewedStone);
	members->set_data({});
	bonuses->set_data({});
}

void WeaponStoneUI::showStone(const Stone &stone)
{
	constexpr float SIZE = 110;
	node("sprStone").add(createGood(stone.goods_id, {SIZE, SIZE}));
	auto &name = node<Label>("ttfName");
	name.setText(getGoodName(stone.goods_id));
	name.setColor(getQualityColor(stone.goods_id));

	const GoodsRow *goods = the<GoodsCfg>().get(stone.goods_id);
	const std::string qualityName = text("common.color_" + std::to_string(goods ? goods->color : 0));
	auto &quality = node<Label>("ttfQuality");
	quality.setText(text("equiptips.stone_quality", qualityName));
	quality.setColor(getQualityColor(stone.goods_id));

	showStoneLevel(stone);
	showSuit(stone.goods_id);
}

void WeaponStoneUI::showStoneLevel(const Stone &stone)
{
	constexpr float BAR_WIDTH = 200, BAR_HEIGHT = 14;
	const WeaponStoneRow *row = getStoneLevelRow(stone);
	const int requiredExp = row ? row->exp_limit : 0;
	const float share = requiredExp > 0 ? std::min(1.f, float(stone.exp) / requiredExp) : 1;
	node<Label>("ttfLevel").setText(levelText(stone.lv));
	node<Label>("ttfExp").setText(fillPlaceholders("%d/%d", {stone.exp, requiredExp}));
	node("sprExp").setSize({BAR_WIDTH * share, BAR_HEIGHT});
	node("sprExp").setVisible(share > 0);

	std::string attribute, value, power;
	if(row) {
		attribute = getBaTypeStr(row->ba_type) + ":";
		value = std::to_string(row->ba_value);
		power = fillPlaceholders("+%d", {int(count_ba_attr_power(row->ba_type, row->ba_value))});
	}
	node<Label>("ttfAttr").setText(attribute);
	node<Label>("ttfAttrValue").setText(value);
	node<Label>("ttfPower").setText(power);
}

void WeaponStoneUI::showSuit(int goodsId)
{
	const WeaponStoneSuitRow *suit = get_suit_conf(goodsId);
	node<Label>("ttfSuit").setText(suit ? suit->name : "");
	if(!suit) {
		members->set_data({});
		bonuses->set_data({});
		return;
	}
	const auto &loadedStones = the<WeaponController>().getLoadedStones();
	members->set_data(generate_suit_name_list_view_data(*suit, loadedStones));
	bonuses->set_data(generate_suit_attr_list_view_data(*suit, loadedStones));
}

// ---------------------------------------------------------------- the bag

void WeaponStoneUI::renderStone(ListItem &cell, const MaybeStone &stone)
{
	constexpr int MARKED_OPACITY = 100;
	const IconLook look{.size = {70, 70}, .frame = GoodIconType::eRound};
	const auto icon = stone ? createGoodIcon(stone->goods_id, look) : createEmptyIcon(look);
	icon->setY(10);
	icon->passOpacityToChildren(true);
	cell.add(icon);
	cell.name = stone ? "stone" + std::to_string(stone->goods_id) : "";
	if(!stone)
		return;

	auto &name = cell.addNew<Label>(getGoodName(stone->goods_id), 14);
	name.setColor(getQualityColor(stone->goods_id));
	name.setAnchor({0.5f, 0.5f});
	name.setY(-35);
	if(stone->is_locked)
		cell.addNew<Sprite>("common_xiaosuoto.png").setPosition(24, -8);

	if(!upgrading)
		return;
	if(isMarked(stone->id))
		icon->setOpacity(MARKED_OPACITY);
	else if(canSelectedStoneSwallow(*stone))
		icon->run(forever(sequence(fadeOut(1), fadeIn(1))));
}

void WeaponStoneUI::onStoneTapped(const MaybeStone &stone, ListItem &cell)
{
	if(!stone)
		return;
	if(upgrading)
		return simulateSwallowStone(*stone);

	TipWeaponStone tip{*stone};
	if(isStoneOnlyForSwallowing(stone->goods_id)) {
		the<TipsManager>().showTips(TipsType::eWeaponStoneNormal, tip, cell);
		return;
	}

	tip.upgradeHandler = whileAlive(*bag, [this, stone] { enter_upgrade_mode(*stone); });
	tip.loadHandler =
		whileAlive(*bag, [this, id = stone->id] { the<WeaponController>().load_stone(id, selectedSlot); });
	tip.lockUnlockHandler = [id = stone->id, willBeLocked = !stone->is_locked] {
		the<WeaponController>().set_stone_lock_state(id, willBeLocked);
	};
	const bool hasSuit = get_suit_conf(stone->goods_id);
	const auto tipsType = hasSuit ? TipsType::eWeaponStoneUpgrade : TipsType::eWeaponStoneUpgradeNosuit;
	the<TipsManager>().showTips(tipsType, tip, cell);
}

void WeaponStoneUI::refresh_on_scmd15046(const Stone &stone)
{
	bag->refresh_item(stone.cell, stone);
}

// ---------------------------------------------------------------- upgrading a stone, which swallows others

void WeaponStoneUI::setUpgradeMode(bool isUpgrading)
{
	upgrading = isUpgrading;
	markedStones.clear();
	node("nodeSlots").setVisible(!upgrading);
	node("btnSwallow").setVisible(upgrading);
	node("btnGotoDraw").setVisible(!upgrading);
	node<Label>("ttfUnload").setText(text(upgrading ? "weapon.reset" : "weapon.unload"));
	node<Label>("ttfUpgrade").setText(text(upgrading ? "weapon.save" : "weapon.upgrade"));
	if(upgrading)
		node<Label>("ttfTitle").setText(text("weapon.title_upgrade_stone"));
}

void WeaponStoneUI::enter_normal_mode()
{
	setUpgradeMode(false);
	refreshLoadStone();
}

void WeaponStoneUI::enter_upgrade_mode(const Stone &stone)
{
	selectedStone = previewedStone = stone;
	setUpgradeMode(true);
	updateStoneDetailInfo();
	bag->refresh();
}

bool WeaponStoneUI::canSelectedStoneSwallow(const Stone &stone) const
{
	return !stone.is_locked && previewedStone && stone.id != previewedStone->id;
}

bool WeaponStoneUI::isMarked(ObjId id) const
{
	return std::find(markedStones.begin(), markedStones.end(), id) != markedStones.end();
}

void WeaponStoneUI::simulateSwallowStone(const Stone &stone)
{
	if(!canSelectedStoneSwallow(stone) || isMarked(stone.id) || is_stone_reach_limit(*previewedStone))
		return;
	if(!WeaponController::fitsUpgradeMessage(stone.id)) {
		ccerr("the id of stone %s is too long for a message to the server", std::to_string(stone.id.value()));
		return showFailMsg(text("weapon.scmd15047_ret_5"));
	}

	markedStones.push_back(stone.id);
	previewedStone = add_stone_exp(*previewedStone, get_stone_swallowed_add_exp(stone));
	bag->refresh_item(stone.cell);
	showStoneLevel(*previewedStone);
}

// Marks all stones on the bag's current page.
void WeaponStoneUI::markStonesToSwallow()
{
	const int page = std::max(1, bag->get_cur_page());
	const std::vector<MaybeStone> cells(bag->get_data().begin(), bag->get_data().end());
	const int firstIndex = CELLS_PER_PAGE * (page - 1);
	const int endIndex = std::min<int>(firstIndex + CELLS_PER_PAGE, cells.size());
	for(int i = firstIndex; i < endIndex; i++)
		if(cells[i])
			simulateSwallowStone(*cells[i]);
}

void WeaponStoneUI::reset_upgrade()
{
	markedStones.clear();
	previewedStone = selectedStone;
	updateStoneDetailInfo();
	bag->refresh();
}

void WeaponStoneUI::saveOrStartUpgrade()
{
	if(!previewedStone)
		return;
	if(upgrading)
		the<WeaponController>().upgrade_stone(previewedStone->id, markedStones);
	else
		enter_upgrade_mode(*previewedStone);
}

// The server sorts the stone bag, so that it is tidy when the player opens this screen again.
void WeaponStoneUI::destroy(bool)
{
	the<WeaponController>().pack_stone_bag();
}

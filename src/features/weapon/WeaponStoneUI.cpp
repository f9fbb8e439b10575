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
constexpr int CELLS = 160, ROWS = 4, PAGE = ROWS * ROWS;
constexpr int MARKED = 100; // opacity of stones that are marked to be swallowed

Rgb getQualityColor(int goodsId)
{
	const GoodsRow *goods = the<GoodsCfg>().get(goodsId);
	return colorOnDarkBackground(getRGBColorByQuality(goods ? goods->color : 0));
}

void addLine(ListItem &cell, const std::string &words, bool loaded)
{
	auto &label = cell.addNew<Label>(words, 15);
	label.setColor(colorOnDarkBackground(loaded ? Color::GREEN : Color::GRAY));
	label.setAnchor({0, 0.5f});
	label.setX(6 - cell.width() / 2);
}
}

std::vector<int> WeaponStoneUI::onPullData()
{
	the<WeaponController>().query_stone_bag();
	return replyCommandNumbers<SCMD15040>();
}

void WeaponStoneUI::initUI()
{
	onButton("onUpgradeStoneClick", [this] { saveOrStartUpgrade(); });
	onButton("onUnloadStoneClick", [this] {
		if(upgrading)
			return reset_upgrade();
		if(const Stone *loaded = the<WeaponController>().get_load_stone_by_cell(selectedSlot))
			the<WeaponController>().unload_stone(loaded->id);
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
	onUpgradeModeChanged();
}

void WeaponStoneUI::createLists()
{
	bag = &List<MaybeStone>::createIn(node("nodeStones"),
									  {.repeat_x = ROWS, .repeat_y = ROWS, .direction = DIRECTION_VERTICAL});
	bag->renderItemHandler = [this](ListItem &cell, const MaybeStone &stone) { renderStone(cell, stone); };
	bag->clickItemHandler = [this](const MaybeStone &stone, ListTap tap) { onStoneTapped(stone, tap.cell); };
	slots = &List<WeaponSlot>::createIn(node("nodeSlots"), {.repeat_y = 5, .direction = DIRECTION_VERTICAL});
	slots->renderItemHandler = renderWeaponSlot;
	slots->clickItemHandler = [this](const WeaponSlot &, ListTap tap) { selectSlot(tap.cell.get_cell_id()); };
	members = &List<SuitMember>::createIn(
		node("nodeMembers"), {.repeat_x = 4, .repeat_y = 2, .enable_scroll = false, .enable_click = false});
	members->renderItemHandler = [](ListItem &cell, auto &member) { addLine(cell, member.name, member.loaded); };
	bonuses = &List<SuitBonus>::createIn(node("nodeBonuses"),
										 {.repeat_x = 2, .repeat_y = 3, .enable_scroll = false, .enable_click = false});
	bonuses->renderItemHandler = [](ListItem &cell, auto &bonus) {
		addLine(cell,
				fillPlaceholders("(%d%s) %s + %d", {bonus.suit_num, text("weapon.suit_item"),
													getBaTypeStr(bonus.gain.type), bonus.gain.value}),
				bonus.loaded);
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
	std::vector<MaybeStone> cells(CELLS);
	for(auto &[id, stone] : the<WeaponController>().getStoneBags())
		if(stone.cell >= 1 && stone.cell <= CELLS)
			cells[stone.cell - 1] = stone;
	bag->set_data(std::move(cells));
}

// In upgrade mode the arrows skip empty slots, and the marked stones stay marked.
void WeaponStoneUI::selectSlot(int newSlot)
{
	const auto all = listWeaponSlots();
	const int by = newSlot < selectedSlot ? -1 : 1;
	while(upgrading && newSlot >= 1 && newSlot <= std::ssize(all) && !all[newSlot - 1].stone)
		newSlot += by;
	if(newSlot < 1 || newSlot > std::ssize(all))
		return;
	selectedSlot = newSlot;
	slots->set_selected_item(selectedSlot);
	selectedStone = previewedStone = all[selectedSlot - 1].stone;
	if(upgrading) {
		for(ObjId id : markedStones)
			if(const Stone *stone = the<WeaponController>().get_stone_by_id(id))
				previewedStone = add_stone_exp(*previewedStone, get_stone_swallowed_add_exp(*stone));
		bag->refresh();
	} else
		node<Label>("ttfTitle").setText(text("weapon.hole_name") + std::to_string(selectedSlot));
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
	auto &quality = node<Label>("ttfQuality");
	quality.setText(text("equiptips.stone_quality", text("common.color_" + std::to_string(goods ? goods->color : 0))));
	quality.setColor(getQualityColor(stone.goods_id));
	showStoneLevel();
	showSuit(stone.goods_id);
}

void WeaponStoneUI::showStoneLevel()
{
	constexpr float BAR = 200, BAR_HEIGHT = 14;
	const WeaponStoneRow *row = getStoneLevelRow(*previewedStone);
	const int limit = row ? row->exp_limit : 0;
	const float share = limit > 0 ? std::min(1.f, float(previewedStone->exp) / limit) : 1;
	node<Label>("ttfLevel").setText(levelText(previewedStone->lv));
	node<Label>("ttfExp").setText(fillPlaceholders("%d/%d", {previewedStone->exp, limit}));
	node("sprExp").setSize({BAR * share, BAR_HEIGHT});
	node("sprExp").setVisible(share > 0);
	node<Label>("ttfAttr").setText(row ? getBaTypeStr(row->ba_type) + ":" : "");
	node<Label>("ttfAttrValue").setText(row ? std::to_string(row->ba_value) : "");
	node<Label>("ttfPower")
		.setText(row ? fillPlaceholders("+%d", {int(count_ba_attr_power(row->ba_type, row->ba_value))}) : "");
}

void WeaponStoneUI::showSuit(int goodsId)
{
	const WeaponStoneSuitRow *suit = get_suit_conf(goodsId);
	const auto &loaded = the<WeaponController>().getLoadedStones();
	node<Label>("ttfSuit").setText(suit ? suit->name : "");
	members->set_data(suit ? generate_suit_name_list_view_data(*suit, loaded) : std::vector<SuitMember>());
	bonuses->set_data(suit ? generate_suit_attr_list_view_data(*suit, loaded) : std::vector<SuitBonus>());
}

// ---------------------------------------------------------------- the bag

void WeaponStoneUI::renderStone(ListItem &cell, const MaybeStone &stone)
{
	const IconLook round{.size = {70, 70}, .frame = GoodIconType::eRound};
	const auto icon = stone ? createGoodIcon(stone->goods_id, round) : createEmptyIcon(round);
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
	if(std::find(markedStones.begin(), markedStones.end(), stone->id) != markedStones.end())
		icon->setOpacity(MARKED);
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
	tip.lockUnlockHandler = [id = stone->id, locks = !stone->is_locked] {
		the<WeaponController>().set_stone_lock_state(id, locks);
	};
	const bool hasSuit = get_suit_conf(stone->goods_id);
	the<TipsManager>().showTips(hasSuit ? TipsType::eWeaponStoneUpgrade : TipsType::eWeaponStoneUpgradeNosuit, tip,
								cell);
}

void WeaponStoneUI::refresh_on_scmd15046(const Stone &stone)
{
	bag->refresh_item(stone.cell, stone);
}

// ---------------------------------------------------------------- upgrading a stone, which swallows others

void WeaponStoneUI::onUpgradeModeChanged()
{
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
	upgrading = false;
	onUpgradeModeChanged();
	refreshLoadStone();
}

void WeaponStoneUI::enter_upgrade_mode(const Stone &stone)
{
	selectedStone = previewedStone = stone;
	upgrading = true;
	onUpgradeModeChanged();
	updateStoneDetailInfo();
	bag->refresh();
}

bool WeaponStoneUI::canSelectedStoneSwallow(const Stone &stone) const
{
	return !stone.is_locked && previewedStone && stone.id != previewedStone->id;
}

void WeaponStoneUI::simulateSwallowStone(const Stone &stone)
{
	if(!canSelectedStoneSwallow(stone) ||
	   std::find(markedStones.begin(), markedStones.end(), stone.id) != markedStones.end() ||
	   is_stone_reach_limit(*previewedStone))
		return;
	if(!WeaponController::fitsUpgradeMessage(stone.id)) {
		ccerr("the id of stone %s is too long for a message to the server", std::to_string(stone.id.value()));
		return showFailMsg(text("weapon.scmd15047_ret_5"));
	}
	markedStones.push_back(stone.id);
	previewedStone = add_stone_exp(*previewedStone, get_stone_swallowed_add_exp(stone));
	bag->refresh_item(stone.cell);
	showStoneLevel();
}

void WeaponStoneUI::markStonesToSwallow()
{
	const int first = PAGE * (std::max(1, bag->get_cur_page()) - 1) + 1;
	const std::vector<MaybeStone> cells(bag->get_data().begin(), bag->get_data().end());
	for(int cell = first; cell < first + PAGE && cell <= std::ssize(cells); cell++)
		if(cells[cell - 1])
			simulateSwallowStone(*cells[cell - 1]);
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

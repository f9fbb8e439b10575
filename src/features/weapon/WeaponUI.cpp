#include "features/weapon/WeaponUI.h"
#include "battle/show/Graph.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/StrengthenCfg.h"
#include "config/tables/WeaponCfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Theatre.h"
#include "features/pack/PackEvents.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "features/weapon/WeaponController.h"
#include "features/weapon/WeaponEvents.h"
#include "features/weapon/WeaponStoneShopUI.h"
#include "features/weapon/WeaponStoneUI.h"
#include "ui/ArtNum.h"
#include "ui/Dialog.h"
#include "ui/FloatingMsg.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/Redraw.h"
#include "ui/TipsManager.h"
#include "ui/widgets/Growth.h"
#include "ui/widgets/Palette.h"

namespace {
enum { TAB_STRENGTHEN = 1, TAB_FORGE, TAB_DRAW };
constexpr int FOUND_CELLS = 24;
constexpr int DRAW_PLACES = 5;
constexpr int VIP_FOR_GOLD_DRAWS = 3;
constexpr bool FOR_COINS = false, FOR_GOLD = true; // how the player pays for a draw
constexpr int WEAPON_FIGURE = 10; // resource id, to which the career is added
constexpr double PAUSE_BETWEEN_DRAWS = 0.3, PAUSE_BEFORE_STONES = 0.2; // seconds
constexpr int DRAW_ACTION = 15042; // tag of the action that waits for the next draw

std::string formatCoins(int amount)
{
	return std::to_string(amount) + text("common.coin");
}

std::string formatFirstAttribute(const WeaponStrengthenRow *row)
{
	if(!row || row->attr_list.empty())
		return "";
	return getBaTypeStr(row->attr_list[0].type) + ":" + std::to_string(row->attr_list[0].value);
}

void showDigits(Node &place, const char *prefix, int number)
{
	place.removeChildren();
	place.add(getArtNum(prefix, number));
}

void openStoneScreen(int slot = 1)
{
	WeaponStoneUI::showDlg(slot);
}
}

std::vector<int> WeaponUI::onPullData()
{
	the<WeaponController>().query_info();
	the<WeaponController>().query_draw_info();
	return replyCommandNumbers<CareerWeapon, DrawnWeaponStones>();
}

void WeaponUI::initUI()
{
	auto &weapon = the<WeaponController>();
	onButton("onStrengthenClick", [&weapon] { weapon.strengthen(); });
	onButton("onForgeClick", [&weapon] { weapon.forge(); });
	on("onDrawStoneClick", [this] { drawStone(FOR_COINS); });
	on("onGoldDrawClick", [this] { drawStone(FOR_GOLD); });
	onButton("onBatchDrawStoneClick", [this] { toggleBatchDraw(); });
	onButton("onMoveToBagClick", [&weapon] { weapon.batch_move_stones(); });

	onButton("onLoadStoneUIClick", [this] {
		stopBatchDraw();
		openStoneScreen();
	});
	onButton("onOpenShopClick", [this] {
		stopBatchDraw();
		WeaponStoneShopUI::showDlg();
	});

	createLists();
	initTabs();
	showWeaponFigures();
	node<Label>("ttfBatch").setText(text("weapon.batch_draw"));

	keepSubscription(the<Event>().Register(ON_ROLE_ATTR_UPDATED, [this] { showMoney(); }));
	keepSubscription(the<Event>().Register(ON_WEAPON_LOAD_STONE_CHANGE, [this] {
		refreshLoadStone();
		update_power();
	}));
	// The server's reply refreshes the screen, but the bag may change later than that.
	keepSubscription(the<Event>().Register(ON_PACK_CELL_UPDATE, [this](auto &) {
		redraw(*dialog(), [this] {
			updateStrengthenInfo();
			updateForgeInfo();
		});
	}));
}

void WeaponUI::createLists()
{
	foundStones = &List<int>::createIn(node("nodeFound"), {.repeat_x = 8, .repeat_y = 3, .enable_scroll = false});
	foundStones->renderItemHandler = [this](ListItem &cell, int goods) { renderFoundStone(cell, goods); };
	foundStones->clickItemHandler = [](int goods, ListTap tap) {
		if(goods)
			the<TipsManager>().showTips(TipsType::eWeaponStoneNormal, TipWeaponStone{{.goods_id = goods}}, tap.cell);
	};

	slots = &List<WeaponSlot>::createIn(node("nodeSlots"), {.repeat_y = 5, .direction = DIRECTION_VERTICAL});
	slots->renderItemHandler = renderWeaponSlot;
	slots->clickItemHandler = [this](const WeaponSlot &slot, ListTap tap) {
		if(slot.isLocked())
			return;
		const int position = tap.cell.get_cell_id();
		slots->run(sequence(wait(PAUSE_BEFORE_STONES), call([position] { openStoneScreen(position); })));
	};

	bonusList = &List<AttrValue>::createIn(
		node("nodeTotals"),
		{.repeat_y = 7, .direction = DIRECTION_VERTICAL, .enable_scroll = false, .enable_click = false});
	bonusList->renderItemHandler = [](ListItem &cell, const AttrValue &bonus) {
		auto &label = cell.addNew<Label>(fillPlaceholders("%s +%d", {getBaTypeStr(bonus.type), bonus.value}), 16);
		label.setColor(colorOnDarkBackground(Color::GREEN));
		label.setAnchor({0, 0.5f});
		label.setX(12 - cell.width() / 2);
	};
}

void WeaponUI::initTabs()
{
	tabs = Tab({.items = nodes<MenuItem>({"btnTabStrengthen", "btnTabForge", "btnTabDraw"}),
				.labels = nodes<Label>({"ttfTabStrengthen", "ttfTabForge", "ttfTabDraw"}),
				.views = nodes({"viewStrengthen", "viewForge", "viewDraw"}),
				.clickHandler = [this](int tab, int) { onTabChanged(tab); }});

	const auto &role = the<RoleController>();
	tabs.set_tab_visible(TAB_FORGE, role.is_function_open(FunctionIDS::WeaponForge));
	tabs.set_tab_visible(TAB_DRAW, role.is_function_open(FunctionIDS::AttachSoul));
}

void WeaponUI::showWeaponFigures()
{
	constexpr int OLD_OPACITY = 90;
	const int weaponFigure = WEAPON_FIGURE + the<RoleController>().get_career();
	for(const char *place : {"nodeWeapon1", "nodeWeapon2"}) {
		auto &figure = node(place).addNew<Graph>(weaponFigure);
		figure.setScale(0.8f);
		figure.loadAnimate();
	}

	auto &oldWeapon = node("nodeOldWeapon").addNew<Graph>(weaponFigure);
	oldWeapon.setScale(-0.6f, 0.6f);
	oldWeapon.passOpacityToChildren(true);
	oldWeapon.setOpacity(OLD_OPACITY);
	oldWeapon.loadAnimate();
}

void WeaponUI::onTabChanged(int tab)
{
	node("nodePurse").setVisible(tab != TAB_DRAW);
	if(tab != TAB_DRAW)
		stopBatchDraw();
}

void WeaponUI::switch_to_draw_page()
{
	if(WeaponUI *screen = getBuiltInstance())
		screen->tabs.set_cur_tab(TAB_DRAW, true);
}

void WeaponUI::refresh()
{
	showDigits(node("nodeStep"), "common_num_b_", the<WeaponController>().getWeaponInfo().strengthen_step);
	update_power();
	refreshLoadStone();
	updateStrengthenInfo();
	updateForgeInfo();
	updateDrawStoneInfo();
}

void WeaponUI::update_power()
{
	showDigits(node("nodePower"), "common_num_yellow_", the<WeaponController>().getWeaponInfo().power);
}

void WeaponUI::refreshLoadStone()
{
	slots->set_data(listWeaponSlots());

	std::vector<AttrValue> bonuses;
	for(auto &[type, value] : sumStoneBonuses(the<WeaponController>().getLoadedStones()))
		bonuses.push_back({type, value});
	bonusList->set_data(std::move(bonuses));
}

// After the last step there is no next value and no price.
void WeaponUI::updateStrengthenInfo()
{
	const WeaponStrengthenRow *currentStep = the<WeaponController>().getStrengthenRow();
	const WeaponStrengthenRow *nextStep = the<WeaponController>().getStrengthenRow(1);
	node<Label>("ttfNow").setText(formatFirstAttribute(currentStep));
	node<Label>("ttfNext").setText(formatFirstAttribute(nextStep));
	node<Label>("ttfNextLevel").setText(nextStep ? levelText(nextStep->step) : "");
	node("sprArrow").setVisible(nextStep);

	const bool canContinue = currentStep && nextStep;
	node<Label>("ttfCost").setText(canContinue ? formatCoins(currentStep->need_coin) : "");
	Node &place = node("nodeGoods");
	place.removeChildren();
	if(canContinue && !currentStep->need_goods.empty()) {
		const auto &material = currentStep->need_goods[0];
		showMaterial(place, material.goods_id, material.num, {.width = 210, .icon = 70});
	}
}

void WeaponUI::updateForgeInfo()
{
	for(const char *place : {"nodeForgeGoods", "nodeForgeMore"})
		node(place).removeChildren();
	const WeaponRow *weapon = the<WeaponController>().getForgeRow();
	if(!weapon)
		return;

	const bool hasNextStep = the<WeaponController>().getForgeRow(1);
	if(hasNextStep)
		showForgeMaterials(weapon->forge_need_goods);

	const bool hasAttribute = !weapon->attr_list.empty();
	node<Label>("ttfAttr").setText(hasAttribute ? getBaTypeStr(weapon->attr_list[0].type) : "");
	node<Label>("ttfAttrValue").setText(hasAttribute ? std::to_string(weapon->attr_list[0].value) : "");
	node<Label>("ttfDesc").setText(weapon->desc);
	node<Label>("ttfName").setText(weapon->name);
	node<Label>("ttfLevel").setText(levelText(weapon->required_lv));
	node<Label>("ttfForgeCost").setText(formatCoins(weapon->forge_need_coin));
}

// The first material has a place of its own. The others are in a row.
void WeaponUI::showForgeMaterials(const std::vector<GoodsNum> &materials)
{
	constexpr float COLUMN_WIDTH = 220;
	for(size_t i = 0; i < materials.size(); i++) {
		const bool isFirst = i == 0;
		Node &place = node(isFirst ? "nodeForgeGoods" : "nodeForgeMore").addNew<Node>();
		place.setX(isFirst ? 0 : (i - 1) * COLUMN_WIDTH);
		showMaterial(place, materials[i].goods_id, materials[i].num, {.width = 190, .icon = 70});
	}
}

void WeaponUI::updateDrawStoneInfo()
{
	const auto &draw = the<WeaponController>().getDrawInfo();
	std::vector<int> cells(FOUND_CELLS);
	for(auto &[cell, goodsId] : draw.tmp_bags)
		if(cell >= 1 && cell <= FOUND_CELLS)
			cells[cell - 1] = goodsId;
	foundStones->set_data(std::move(cells));
	showMoney();

	for(int place = 1; place <= DRAW_PLACES; place++) {
		const std::string number = std::to_string(place);
		const WeaponStoneDrawRow *row = the<WeaponCfg>().get_draw_stone_conf(place);
		node<Label>("ttfPlace" + number).setText(std::to_string(row ? row->coin : 0));

		const bool isCurrentPlace = place == draw.cur_place;
		auto &button = node<MenuItem>("btnPlace" + number);
		button.setEnabled(isCurrentPlace);
		button.setSelected(isCurrentPlace);
	}
	node("btnGoldDraw").setVisible(the<RoleController>().get_vip() >= VIP_FOR_GOLD_DRAWS);
}

void WeaponUI::showMoney()
{
	const auto &role = the<RoleController>();
	node<Label>("ttfSpirit").setText(std::to_string(role.get_fighting_spirit()));
	for(const char *label : {"ttfGold", "ttfDrawGold"})
		node<Label>(label).setText(format_currency_num(role.get_gold()));
	for(const char *label : {"ttfCoin", "ttfDrawCoin"})
		node<Label>(label).setText(format_currency_num(role.get_coin()));
}

void WeaponUI::renderFoundStone(ListItem &cell, int goodsId)
{
	const IconLook look{.size = {54, 54}, .frame = GoodIconType::eRound};
	const auto icon = goodsId ? createGoodIcon(goodsId, look) : createEmptyIcon(look);
	icon->setY(8);
	cell.add(icon);

	const GoodsRow *goods = goodsId ? the<GoodsCfg>().get(goodsId) : nullptr;
	if(!goods)
		return;

	auto &name = cell.addNew<Label>(goods->goods_name, 13);
	name.setColor(colorOnDarkBackground(getRGBColorByQuality(goods->color)));
	name.setAnchor({0.5f, 0.5f});
	name.setY(-28);
}

// ---------------------------------------------------------------- drawing stones

void WeaponUI::drawStone(bool forGold)
{
	the<SoundManager>().playButtonClickEffect();
	slots->stopActionsWithTag(DRAW_ACTION); // The next draw starts after this one's reply.
	pendingDraws.addRequest(forGold);
	the<WeaponController>().draw_stone(forGold);
}

void WeaponUI::toggleBatchDraw()
{
	if(isBatchDraw)
		return stopBatchDraw();

	isBatchDraw = true;
	showMsg(text("weapon.start_batch_draw"));
	node<Label>("ttfBatch").setText(text("weapon.stop_batch_draw"));
	drawStone(FOR_COINS);
}

void WeaponUI::stopBatchDraw()
{
	if(!isBatchDraw)
		return;
	slots->stopActionsWithTag(DRAW_ACTION);
	isBatchDraw = false;
	node<Label>("ttfBatch").setText(text("weapon.batch_draw"));
}

// The next automatic draw waits for all replies. Otherwise each manual draw would start another endless series.
void WeaponUI::update_on_scmd15042(const WeaponStoneDrawn &reply)
{
	pendingDraws.takeAnsweredRequest();
	updateDrawStoneInfo();
	if(reply.ret != 0) {
		showFailMsg(text("weapon.scmd15042_ret_" + std::to_string(reply.ret)));
		return stopBatchDraw();
	}

	std::string gains = reply.goods_id > 0 ? getGoodName(reply.goods_id) : "";
	if(reply.fighting_spirit > 0) {
		if(!gains.empty())
			gains += "、";
		gains += text("currency_type_9");
	}
	if(!gains.empty())
		showMsg(text("weapon.batch_draw_get_stone") + gains);

	if(isBatchDraw && !pendingDraws.isReplyPending())
		slots->run(sequence(wait(PAUSE_BETWEEN_DRAWS), call([this] { drawStone(FOR_COINS); })), DRAW_ACTION);
}

void WeaponUI::destroy(bool)
{
	slots->stopActions();
}

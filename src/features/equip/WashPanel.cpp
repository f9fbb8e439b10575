/*
 * Washes the attributes of a worn item, and holds the outcome until the player keeps or discards
 * it. A request takes the chosen payment and a count, and onWashed() stores the reply in
 * `pendingResult`. While that is set, the same three buttons have other titles and other effects,
 * and the lines show the washed values with their changes. Lines and titles therefore have to be
 * redrawn whenever it is set or reset. Whether a request is still under way isn't stored here, but
 * asked from the socket.
 */
#include "features/equip/WashPanel.h"
#include "config/tables/EquipPartCfg.h"
#include "config/tables/GoodsCfg.h"
#include "core/MultiLang.h"
#include "features/equip/EquipController.h"
#include "features/equip/EquipRules.h"
#include "features/equip/EquipUI.h"
#include "features/pack/PackController.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "ui/AlertManager.h"
#include "ui/CombatPower.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/RewardText.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int ATTRIBUTES = 4;
constexpr struct { // in the order of their numbers in the request, which start at 1
	const char *handler, *button, *mark; // names in the layout
} PAYMENTS[] = {
	{"onBtnXilianNormal", "btnXilianNormal", "sprXilianNormal"}, // wash stones
	{"onBtnXilianCoin", "btnXilianCoin", "sprXilianCoin"},
	{"onBtnXilianGold", "btnXilianGold", "sprXilianGold"},
};
constexpr int WASH_COUNTS[] = {1, 5, 10}; // one for each button

bool isWashRequested() // and the server hasn't replied yet
{
	return the<GameSocket>().isReplyPending(EquipmentWashed::command);
}

bool isKeepingRequested()
{
	return the<GameSocket>().isReplyPending(WashedAttributesKept::command);
}
}

WashPanel::WashPanel(EquipUI &workshop)
	: workshop(workshop),
	  lines(List<Line>::createIn(
		  workshop.node("nodeWashLines"),
		  {.repeat_y = ATTRIBUTES, .direction = DIRECTION_VERTICAL, .enable_scroll = false, .enable_click = false}))
{
	lines.renderItemHandler = [this](ListItem &row, const Line &line) { renderAttribute(row, line); };

	// Payments count from 1, as the request expects, while the array starts at 0. The handler
	// captures its own copy of the number.
	for(int newPayment = 1; newPayment <= std::ssize(PAYMENTS); newPayment++)
		workshop.onButton(PAYMENTS[newPayment - 1].handler, [this, newPayment] { selectPayment(newPayment); });
	// The layout's handlers are numbered from 1 too: onBtnXilian1 starts one wash, onBtnXilian2
	// five and onBtnXilian3 ten.
	for(int button = 1; button <= std::ssize(WASH_COUNTS); button++)
		workshop.onButton("onBtnXilian" + std::to_string(button), [this, button] { onButtonPressed(button); });

	for(const char *place : {"nodeWashStone", "nodeXilianStone"})
		workshop.node(place).addNew<Sprite>(getCurrencySpriteFrameName(WASH_STONE)).setScale(0.6f);

	workshop.keepSubscription(the<Event>().Register(ON_EQUIP_WASH, [this](const Washed *result) { onWashed(result); }));
	workshop.keepSubscription(the<Event>().Register(ON_SAVE_EQUIP_WASH, [this](auto *) {
		onResultKeptOrDiscarded();
		// The button that keeps a result now starts ten washes. The player may tap it again before noticing.
		ignoreImpatientTap(*this->workshop.dialog());
	}));
	workshop.keepSubscription(
		the<Event>().Register(ON_UNSAVE_EQUIP_WASH, [this](auto *) { onResultKeptOrDiscarded(); }));

	for(auto *event :
		{&ON_ROLE_ATTR_UPDATED, &ON_CHECK_NOTICE_UPDATE}) // the second one also reports changes of the bag
		workshop.keepSubscription(the<Event>().Register(*event, [this] { showMoney(); }));

	// Brings marks, titles and amounts in line with the initial state. The item itself isn't drawn
	// before show() is called.
	selectPayment(payment);
	showButtonTitles();
	showMoney();
}

const DATA_GOODS_BRIEF *WashPanel::getItem() const
{
	return getWornEquip(cell);
}

void WashPanel::show(int newCell)
{
	cell = newCell;

	const DATA_GOODS_BRIEF *item = getItem();
	const bool isWashable = checkEquipCanbeWashed(cell);
	workshop.node("nodeWashable").setVisible(isWashable);
	// An empty cell shows neither the washing controls nor this note.
	workshop.node("ttfNoWash").setVisible(item && !isWashable);
	workshop.node<Label>("ttfWashTitle").setText("");

	if(!item)
		return workshop.node("nodeWashIcon").removeChildren();
	replaceIconIfChanged(workshop.node("nodeWashIcon"), item->goods_id, [&] {
		return createGoodIcon(item->goods_id, {.size = {90, 90}});
	});
	if(!isWashable)
		return;

	const GoodsRow *goods = the<GoodsCfg>().get(item->goods_id);
	workshop.node<Label>("ttfWashTitle")
		.setText(getGoodName(item->goods_id) + " Lv" + std::to_string(goods ? goods->level : 0));
	// A waiting result takes precedence over the worn item, so that the undecided values appear
	// again after a redraw.
	showAttributes(pendingResult ? pendingResult->after : *item);
}

void WashPanel::showMoney()
{
	const auto &role = the<RoleController>();
	workshop.node<Label>("ttfWashGold").setText(format_currency_num(role.get_gold()));
	workshop.node<Label>("ttfWashCoin").setText(format_currency_num(role.get_coin()));
	workshop.node<Label>("ttfWashStone")
		.setText(format_currency_num(the<PackController>().get_good_num_by_base_good_id(WASH_STONE)));
}

void WashPanel::showAttributes(const DATA_GOODS_BRIEF &equip)
{
	// Without a row for washing or details of the item, the lines stay as they are.
	const EquipWashRow *row = the<EquipPartCfg>().getEquipWash(equip.goods_id);
	if(!row || !equip.equip_info)
		return;

	const auto strengthenedValues = getStrengthenedValues(equip.goods_id, equip.equip_info->strengthen_step);
	const auto &washes = equip.equip_info->wash_attr_info;

	std::vector<Line> newLines;
	for(int i = 0; i < ATTRIBUTES; i++) {
		// The table decides which attributes appear and in which order. The strengthened value is
		// searched by type, since its list may be ordered differently or lack the attribute.
		Line line{row->lines[i].type};
		for(auto &[type, value] : strengthenedValues)
			if(type == line.attribute)
				line.strengthenedValue = value;

		// An item with only two washed attributes shows 0 in the third and fourth line.
		line.washedValue = i < std::ssize(washes) ? washes[i].value : 0;
		// The table counts the lines from 1, and the maximum depends on the player's level.
		line.maxValue = the<EquipPartCfg>().getEquipMaxWash(equip.goods_id, i + 1, the<RoleController>().get_lv());
		// Stays unset if no result waits, which renderAttribute() tells apart from a change of 0.
		if(pendingResult && i < std::ssize(pendingResult->changes))
			line.change = pendingResult->changes[i];
		newLines.push_back(line);
	}
	lines.set_data(std::move(newLines));
}

void WashPanel::renderAttribute(ListItem &row, const Line &line)
{
	Layout &form = row.load("ui/weapon/attrItem");
	auto &picture = form.node<Sprite>("imgAttr");
	picture.setFrame(BattleAttributeRes(line.attribute));
	picture.stretchTo({34, 34});
	form.node<Label>("ttfName").setText(getBaTypeStr(line.attribute));
	form.node<Label>("ttfShown").setText(std::to_string(line.strengthenedValue));

	auto &washLabel = form.node<Label>("ttfWash");
	// Without a change, the label shows the value and its maximum. A change of 0 uses the positive
	// text but gets neither colour nor arrow, while -3 is written in red with the arrow down.
	const int change = line.change.value_or(0);
	if(!line.change)
		washLabel.setText(text("equip.no_wash", line.washedValue, line.maxValue));
	else if(change >= 0)
		washLabel.setText(text("equip.washing_positive", line.washedValue, change));
	else
		washLabel.setText(text("equip.washing_negative", line.washedValue, change));

	if(change)
		washLabel.setColor(colorOnLightBackground(change > 0 ? Color::GREEN : Color::RED));
	form.node("imgUp").setVisible(change > 0);
	form.node("imgDown").setVisible(change < 0);
}

void WashPanel::selectPayment(int newPayment)
{
	// Nothing is sent here. The next request takes the payment from this field.
	payment = newPayment;
	for(int i = 1; i <= std::ssize(PAYMENTS); i++) {
		const bool isSelected = i == newPayment;
		const auto &[handler, button, mark] = PAYMENTS[i - 1];
		workshop.node<MenuItem>(button).setSelected(isSelected);
		workshop.node<Sprite>(mark).setFrame(isSelected ? "commonnew_danxuananniu_Selected.png"
														: "commonnew_danxuananniu_Normal.png");
	}
}

void WashPanel::showButtonTitles()
{
	const auto washTitle = [](int count) { return text("equip.wash_times_tip", count); };
	// The titles are in the order of the buttons and have to match what onButtonPressed() does in
	// the same state.
	std::array<std::string, 3> titles;
	if(pendingResult)
		titles = {text("equip.unsave_wash_tip"), washTitle(pendingResult->washCount), text("equip.save_wash_tip")};
	else
		titles = {washTitle(WASH_COUNTS[0]), washTitle(WASH_COUNTS[1]), washTitle(WASH_COUNTS[2])};

	for(size_t i = 0; i < titles.size(); i++)
		workshop.node<Label>("ttfXilian" + std::to_string(i + 1)).setText(titles[i]);
}

// The buttons start 1, 5 or 10 washes. While a result waits, they discard it, wash again, or keep it.
void WashPanel::onButtonPressed(int button)
{
	// Refuses a second request until the first is answered, since its reply could change what the
	// buttons mean. The check for an item also protects the calls below, which use it without
	// asking again.
	if(!getItem() || isWaitingForReply())
		return;

	// The second button repeats the count of the waiting result. After five washes it starts five
	// more, with the payment that is selected now.
	if(!pendingResult)
		requestWashes(WASH_COUNTS[button - 1]);
	else if(button == 1)
		askToDiscard();
	else if(button == 2)
		requestWashes(pendingResult->washCount);
	else
		the<EquipController>().save_wash(getItem()->id);
}

bool WashPanel::isWaitingForReply()
{
	return isWashRequested() || isKeepingRequested();
}

bool WashPanel::hasPendingResult() const
{
	// Once the player has asked to keep the result, it no longer counts as undecided, although it
	// stays stored until the confirmation arrives.
	return pendingResult && !isKeepingRequested();
}

// Also true while a wash is under way, since the player would lose its result.
bool WashPanel::hasOrAwaitsResult() const
{
	return getItem() && (hasPendingResult() || isWashRequested());
}

void WashPanel::requestWashes(int count)
{
	// Remembered for onWashed(), which takes the count from here and not from the reply.
	requestedCount = count;
	the<EquipController>().wash_equip(getItem()->id, payment, count);
}

// If the wash fails, an earlier result still waits for a decision.
void WashPanel::onWashed(const Washed *result)
{
	// Comes before the checks below, so the amounts are also updated if the wash has failed or
	// belongs to another item.
	showMoney();
	// The buttons that start washes now keep or discard the result. The player may tap again before seeing it.
	ignoreImpatientTap(*workshop.dialog());

	// Do nothing if the wash has failed, or if another item is selected by now.
	if(!result || !getItem() || result->after.id != getItem()->id)
		return;

	// Replaces an earlier result. The changes are then added in the order of the reply, because
	// showAttributes() matches them to its lines by index.
	pendingResult = {result->after, {}, requestedCount};
	for(auto &attribute : result->results)
		pendingResult->changes.push_back(attribute.value);
	showAttributes(pendingResult->after);
	showButtonTitles();
}

void WashPanel::onResultKeptOrDiscarded()
{
	// Has to come first, since both calls below read the result and would show it again.
	pendingResult.reset();
	show(cell);
	showButtonTitles();
}

void WashPanel::discardResult()
{
	if(hasOrAwaitsResult()) // otherwise the wash has failed in the meantime
		the<EquipController>().unsave_wash(getItem()->id);
	// Drops the result at once instead of waiting for the event, which later runs the same method
	// again.
	onResultKeptOrDiscarded();
}

void WashPanel::askToDiscard()
{
	// The alert may still be open when the panel is gone, so the callback depends on the list
	// being alive.
	showAlert(AlertOKCancel{.content = text("equip.unsave_check_tip"),
							.okContent = text("equip.unsave_confirm"),
							.cancelContent = text("equip.unsave_cancel"),
							.okCallback = whileAlive(lines, [this] { discardResult(); })});
}

void WashPanel::askBeforeClosing()
{
	// No question is needed if neither a result nor a running wash would be lost.
	if(!hasOrAwaitsResult())
		return EquipUI::closeDlg();
	showAlert(AlertOKCancel{.content = text("equip.unsave_check_tip"),
							.okContent = text("equip.unsave_confirm"),
							.cancelContent = text("equip.unsave_cancel"),
							.okCallback = whileAlive(lines, [this] { discardResult(); }),
							.cancelCallback = [] { EquipUI::closeDlg(); }});
}

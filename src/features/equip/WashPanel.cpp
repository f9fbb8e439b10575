#include "features/equip/WashPanel.h"
#include "config/tables/EquipPartCfg.h"
#include "config/tables/GoodsCfg.h"
#include "core/MultiLang.h"
#include "features/equip/EquipController.h"
#include "features/equip/EquipRules.h"
#include "features/equip/EquipUI.h"
#include "features/pack/PackController.h"
#include "features/role/RoleController.h"
#include "net/GameSocket.h"
#include "ui/AlertManager.h"
#include "ui/CombatPower.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/NodeTools.h"
#include "ui/RewardText.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int LINES = 4;
constexpr const char *PAYMENTS[] = {"Normal", "Coin", "Gold"};
constexpr int TIMES[] = {1, 5, 10};
}

WashPanel::WashPanel(EquipUI &workshop)
	: workshop(workshop),
	  lines(List<Line>::createIn(
		  workshop.node("nodeWashLines"),
		  {.repeat_y = LINES, .direction = DIRECTION_VERTICAL, .enable_scroll = false, .enable_click = false}))
{
	lines.renderItemHandler = [this](ListItem &row, const Line &line) { renderAttribute(row, line); };
	for(int kind = 1; kind <= std::ssize(PAYMENTS); kind++)
		workshop.onButton(std::string("onBtnXilian") + PAYMENTS[kind - 1], [this, kind] { selectPayment(kind); });
	for(int button = 1; button <= std::ssize(TIMES); button++)
		workshop.onButton("onBtnXilian" + std::to_string(button), [this, button] { onButtonPressed(button); });
	for(const char *place : {"nodeWashStone", "nodeXilianStone"})
		workshop.node(place).addNew<Sprite>(getCurrencySpriteFrameName(WASH_STONE)).setScale(0.6f);
	workshop.keepSubscription(the<Event>().Register(ON_EQUIP_WASH, [this](const Washed *result) { onWashed(result); }));
	workshop.keepSubscription(the<Event>().Register(ON_SAVE_EQUIP_WASH, [this](auto *) {
		onResultKeptOrDiscarded();
		// The button that keeps a result now starts ten washes. The player may tap it again before noticing.
		ignoreTapAfterReply(*this->workshop.dialog());
	}));
	workshop.keepSubscription(
		the<Event>().Register(ON_UNSAVE_EQUIP_WASH, [this](auto *) { onResultKeptOrDiscarded(); }));
	selectPayment(payment);
	showButtonTitles();
}

const DATA_GOODS_BRIEF *WashPanel::getItem() const
{
	return getWornEquip(cell);
}

void WashPanel::show(int to)
{
	cell = to;
	const DATA_GOODS_BRIEF *worn = getItem();
	const bool washable = checkEquipCanbeWashed(cell);
	workshop.node("nodeWashable").setVisible(washable);
	workshop.node("ttfNoWash").setVisible(worn && !washable);
	workshop.node<Label>("ttfWashTitle").setText("");
	if(!worn)
		return workshop.node("nodeWashIcon").removeChildren();
	replaceIconIfChanged(workshop.node("nodeWashIcon"), worn->goods_id, [&] {
		return createGoodIcon(worn->goods_id, {.size = {90, 90}});
	});
	if(!washable)
		return;
	const GoodsRow *goods = the<GoodsCfg>().get(worn->goods_id);
	workshop.node<Label>("ttfWashTitle")
		.setText(getGoodName(worn->goods_id) + " Lv" + std::to_string(goods ? goods->level : 0));
	showAttributes(offer ? offer->after : *worn);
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
	const EquipWashRow *row = the<EquipPartCfg>().getEquipWash(equip.goods_id);
	if(!row || !equip.equip_info)
		return;
	const auto own = getStrengthenedValues(equip.goods_id, equip.equip_info->strengthen_step);
	const auto &washed = equip.equip_info->wash_attr_info;
	std::vector<Line> all;
	for(int i = 0; i < LINES; i++) {
		Line line{row->lines[i].type};
		for(auto &[type, value] : own)
			if(type == line.attribute)
				line.shown = value;
		line.now = i < std::ssize(washed) ? washed[i].value : 0;
		line.most = the<EquipPartCfg>().getEquipMaxWash(equip.goods_id, i + 1, the<RoleController>().get_lv());
		if(offer && i < std::ssize(offer->changes))
			line.change = offer->changes[i];
		all.push_back(line);
	}
	lines.set_data(std::move(all));
}

void WashPanel::renderAttribute(ListItem &row, const Line &line)
{
	Layout &form = row.load("ui/weapon/attrItem");
	auto &picture = form.node<Sprite>("imgAttr");
	picture.setFrame(BattleAttributeRes(line.attribute));
	picture.stretchTo({34, 34});
	form.node<Label>("ttfName").setText(getBaTypeStr(line.attribute));
	form.node<Label>("ttfShown").setText(std::to_string(line.shown));
	const int change = line.change.value_or(0);
	auto &wash = form.node<Label>("ttfWash");
	wash.setText(!line.change
					 ? text("equip.no_wash", line.now, line.most)
					 : text(change >= 0 ? "equip.washing_positive" : "equip.washing_negative", line.now, change));
	if(change)
		wash.setColor(colorOnLightBackground(change > 0 ? Color::GREEN : Color::RED));
	form.node("imgUp").setVisible(change > 0);
	form.node("imgDown").setVisible(change < 0);
}

void WashPanel::selectPayment(int newPayment)
{
	payment = newPayment;
	for(int i = 1; i <= std::ssize(PAYMENTS); i++) {
		const std::string name = PAYMENTS[i - 1];
		workshop.node<MenuItem>("btnXilian" + name).setSelected(i == newPayment);
		workshop.node<Sprite>("sprXilian" + name)
			.setFrame(i == newPayment ? "commonnew_danxuananniu_Selected.png" : "commonnew_danxuananniu_Normal.png");
	}
}

void WashPanel::showButtonTitles()
{
	const auto again = [](int count) { return text("equip.wash_times_tip", count); };
	const std::array titles =
		offer ? std::array{text("equip.unsave_wash_tip"), again(offer->times), text("equip.save_wash_tip")}
			  : std::array{again(TIMES[0]), again(TIMES[1]), again(TIMES[2])};
	for(size_t i = 0; i < titles.size(); i++)
		workshop.node<Label>("ttfXilian" + std::to_string(i + 1)).setText(titles[i]);
}

// The buttons start 1, 5 or 10 washes. While a result waits, they discard it, wash again, or keep it.
void WashPanel::onButtonPressed(int button)
{
	if(!getItem() || isWaitingForReply())
		return;
	if(!offer)
		return requestWashes(TIMES[button - 1]);
	if(button == 1)
		askToDiscard();
	else if(button == 2)
		requestWashes(offer->times);
	else
		the<EquipController>().save_wash(getItem()->id);
}

bool WashPanel::isWaitingForReply()
{
	const auto &socket = the<GameSocket>();
	return socket.isReplyPending(SCMD15025::command) || socket.isReplyPending(SCMD15026::command);
}

bool WashPanel::hasPendingResult() const
{
	return offer && !the<GameSocket>().isReplyPending(SCMD15026::command);
}

// Also true while a wash is under way, since the player would lose its result.
bool WashPanel::hasOrAwaitsResult() const
{
	return getItem() && (hasPendingResult() || the<GameSocket>().isReplyPending(SCMD15025::command));
}

void WashPanel::requestWashes(int times)
{
	asked = times;
	the<EquipController>().wash_equip(getItem()->id, payment, times);
}

// If the wash fails, an earlier result still waits for a decision.
void WashPanel::onWashed(const Washed *result)
{
	showMoney();
	// The buttons that start washes now keep or discard the result. The player may tap again before seeing it.
	ignoreTapAfterReply(*workshop.dialog());
	// Do nothing if the wash has failed, or if another item is selected by now.
	if(!result || !getItem() || result->after.id != getItem()->id)
		return;
	offer = {result->after, {}, asked};
	for(auto &line : result->results)
		offer->changes.push_back(line.value);
	showAttributes(offer->after);
	showButtonTitles();
}

void WashPanel::onResultKeptOrDiscarded()
{
	offer.reset();
	show(cell);
	showButtonTitles();
}

void WashPanel::discardResult()
{
	if(hasOrAwaitsResult()) // otherwise the wash has failed in the meantime
		the<EquipController>().unsave_wash(getItem()->id);
	onResultKeptOrDiscarded();
}

void WashPanel::askToDiscard()
{
	showAlert(AlertOKCancel{.content = text("equip.unsave_check_tip"),
							.okContent = text("equip.unsave_confirm"),
							.cancelContent = text("equip.unsave_cancel"),
							.okCallback = whileAlive(lines, [this] { discardResult(); })});
}

void WashPanel::askBeforeClosing()
{
	if(!hasOrAwaitsResult())
		return EquipUI::closeDlg();
	showAlert(AlertOKCancel{.content = text("equip.unsave_check_tip"),
							.okContent = text("equip.unsave_confirm"),
							.cancelContent = text("equip.unsave_cancel"),
							.okCallback = whileAlive(lines, [this] { discardResult(); }),
							.cancelCallback = [] { EquipUI::closeDlg(); }});
}

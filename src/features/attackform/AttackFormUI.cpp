#include "features/attackform/AttackFormUI.h"
#include "config/tables/AttFormCfg.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "features/attackform/AttackFormController.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "ui/CombatPower.h"
#include "ui/FloatingMsg.h"
#include "ui/LackOfRes.h"
#include "ui/widgets/Growth.h"
#include "ui/widgets/PageList.h"
#include "ui/widgets/Palette.h"

namespace {
using Controller = AttackFormController;

const FormInfo *getFormInfo(int form)
{
	return the<Controller>().getAttackFormInfo(form);
}

bool isComplete(int form)
{
	return getFormInfo(form) && getFormInfo(form)->isComplete();
}

std::string formatPercent(int hundredths) // "25.5%" for 2550
{
	char digits[24];
	std::snprintf(digits, sizeof digits, "%g%%", hundredths / 100.0);
	return digits;
}

void showSource(int tag)
{
	constexpr int GOLD_TAG = 1, COIN_TAG = 2;
	if(tag == GOLD_TAG)
		the<Screens>().show("RechargeUI");
	else
		showLackOfResAlert(tag == COIN_TAG ? LackOfResType::eCoin : LackOfResType::eStrategy);
}
}

// The labels of one way to pay for an attempt.
struct AttackFormUI::PaymentLabels {
	const char *price; // in strategy points or gold
	const char *coins, *successRate, *successBonus;
};

std::vector<int> AttackFormUI::onPullData()
{
	the<Controller>().queryAttackForm();
	return replyCommandNumbers<FormationList>();
}

void AttackFormUI::initUI()
{
	initFormList();
	initAttributes();
	attempt = std::make_unique<FormAttempt>(*this, [this] { forms->setDraggable(true); });
	on("onAttackForm", [this](int payment) { onAttackForm(payment); });
	on("onNextChapter", [this] { turnPage(1); });
	on("onPreChapter", [this] { turnPage(-1); });
	on("onOpenAttrTable", [this] { setAttributeTableOpen(true); });
	on("onCloseAttrTable", [this] { setAttributeTableOpen(false); });
	on("onBtnShowSource", showSource);

	showBalance(node<Label>("ttfGold"), node("nodeGold"), CurrencyType::eGold);
	showBalance(node<Label>("ttfCoin"), node("nodeCoin"), CurrencyType::eCoin);
	showBalance(node<Label>("ttfBinglue"), node("nodeVitality"), CurrencyType::eVitality);
	keepSubscription(the<Event>().Register(ON_ROLE_ATTR_UPDATED, [this] { updateGeneralInfo(); }));
}

void AttackFormUI::refresh()
{
	updateGeneralInfo();
}

// ---------------------------------------------------------------- the pages

void AttackFormUI::initFormList()
{
	forms = &List<const AttFormRow *>::createIn(node("nodeFormList"), {.enable_click = false, .align_page = true});
	hidePageArrows(*forms);
	forms->renderItemHandler = [this](ListItem &cell, const AttFormRow *row) { renderForm(cell, *row); };
	forms->pageChangeHandler = [this](int) { updateFormInfo(); };

	std::vector<const AttFormRow *> rows;
	for(auto &[id, row] : the<AttFormCfg>().getAllForms())
		rows.push_back(&row);
	forms->set_data(std::move(rows));
}

void AttackFormUI::renderForm(ListItem &cell, const AttFormRow &row)
{
	Layout &form = cell.load("ui/formItem");
	Page &page = pages[row.id];
	page.form = &row;
	page.isLimit = the<RoleController>().get_lv() < row.enable_lv;
	form.node("nodeLock").setVisible(page.isLimit);
	form.node<Label>("ttfLock").setText(text("attackform.unLock_level", row.enable_lv));

	page.ring = std::make_unique<StatueRing>(form, row.id);
	page.ring->showState(getFormInfo(row.id));
}

void AttackFormUI::turnPage(int pages)
{
	if(attempt->isRunning())
		return the<SoundManager>().playFlipEffect();
	if(beginPageTurn(currentForm(), pages, forms->get_total_page()))
		forms->set_page(currentForm() + pages, true);
}

// ---------------------------------------------------------------- an attempt

void AttackFormUI::onAttackForm(int paymentType)
{
	the<SoundManager>().playButtonClickEffect();
	const auto page = pages.find(currentForm());
	if(attempt->isRunning() || page == pages.end())
		return;
	if(page->second.isLimit)
		return showFailMsg(text("attackform.scmd_ret_6"));
	if(isComplete(currentForm()))
		return showFailMsg(text("attackform.scmd_ret_5"));

	forms->setDraggable(false);
	attempt->start(*page->second.form, *page->second.ring, paymentType);
}

void AttackFormUI::attackFormMsgReturn(const FormationStepTried &reply)
{
	const bool isBroken = reply.ret == 0 && reply.form;
	if(isBroken)
		showBrokenStatue(reply.form->form_id);
	else
		attempt->onFailed();
	updateGeneralInfo();
}

void AttackFormUI::showBrokenStatue(int form)
{
	const FormInfo *info = getFormInfo(form);
	const auto page = pages.find(form);
	if(!info || page == pages.end())
		return;

	if(attempt->isRunningFor(form))
		attempt->onStatueBroken(*info);
	else // the reply came after the timeout
		page->second.ring->showState(info);
}

// ---------------------------------------------------------------- attributes and prices

void AttackFormUI::initAttributes()
{
	const ListOptions options{
		.repeat_y = Controller::FORMS, .direction = DIRECTION_VERTICAL, .enable_scroll = false, .enable_click = false};
	attributes = &List<int>::createIn(node("nodeAttrList"), options);
	attributes->renderItemHandler = [](ListItem &cell, int form) {
		const AttFormRow *row = the<AttFormCfg>().getForm(form);
		const FormInfo *info = getFormInfo(form);
		const int bonus = info ? info->totalAttributeBonus() : 0;
		Layout &line = cell.load("ui/formAttr");
		line.node<Label>("ttfName").setText(getBaTypeStr(row ? row->attr_type : 0) + "：");
		line.node<Label>("ttfValue").setText("+" + std::to_string(bonus));
	};
}

void AttackFormUI::updateGeneralInfo()
{
	std::vector<int> ids;
	for(auto &[id, row] : the<AttFormCfg>().getAllForms())
		ids.push_back(id);
	attributes->set_data(std::move(ids));
	updateFormInfo();
	for(int form = 1; form <= Controller::FORMS; form++)
		if(Node *mark = node("nodeNotice").findChild(form))
			mark->setVisible(the<Controller>().isFormCanBeAttack(form));
}

void AttackFormUI::updateFormInfo()
{
	constexpr const char *TITLES[] = {"xpozheng_tian.png", "xpozheng_di.png", "xpozheng_feng.png", "xpozheng_yun.png",
									  "xpozheng_long.png", "xpozheng_hu.png", "xpozheng_niao.png", "xpozheng_she.png"};
	const int shownForm = currentForm();
	for(int form = 1; form <= Controller::FORMS; form++)
		if(auto *light = dynamic_cast<MenuItem *>(node("menuformLight").findChild(form)))
			light->setSelected(form == shownForm);
	if(shownForm < 1 || shownForm > Controller::FORMS)
		return;

	const FormInfo *info = getFormInfo(shownForm);
	const int level = std::min<int>(info ? info->lv : 0, Controller::LEVELS);
	node<Sprite>("sprFormName").setFrame(TITLES[shownForm - 1]);
	node<Label>("ttfFormLv").setText("LV" + std::to_string(level));
	showPrices(shownForm);
}

// Shows what the next attempt costs, and its chance of success. The player pays coins, and either strategy points or
// gold.
void AttackFormUI::showPrices(int form)
{
	constexpr PaymentLabels STRATEGY{"ttfConsumeBinglue", "ttfConsumeCoin", "ttfSuccessRate", "ttfAddSuccessRate"};
	constexpr PaymentLabels GOLD{"ttfConsumeGold", "ttfConsumeCoin2", "ttfSuccessRate2", "ttfAddSuccessRate2"};
	const FormStep step = stepForNextAttempt(getFormInfo(form));
	const AttFormStepRow *row = the<AttFormCfg>().getFormStep(form, step.lv, step.pos);
	if(!row) {
		if(!isComplete(form))
			ccerr("can't find config for form %d, lv %d, step %d", form, step.lv, step.pos);
		clearPaymentOption(STRATEGY);
		clearPaymentOption(GOLD);
		return;
	}

	const auto &role = the<RoleController>();
	showPaymentOption(STRATEGY, *row, row->strategy, role.get_strategy());
	showPaymentOption(GOLD, *row, row->gold, role.get_gold());
}

void AttackFormUI::clearPaymentOption(const PaymentLabels &labels)
{
	for(const char *label : {labels.price, labels.coins, labels.successRate, labels.successBonus})
		node<Label>(label).setText("");
}

// `price` and `balance` are in strategy points or gold.
void AttackFormUI::showPaymentOption(const PaymentLabels &labels, const AttFormStepRow &row, int price, int balance)
{
	const auto showPrice = [this](const char *label, int amount, int ownAmount) {
		node<Label>(label).setText(std::to_string(amount));
		node<Label>(label).setColor(colorOnDarkBackground(amount > ownAmount ? Color::RED : Color::GREEN));
	};
	showPrice(labels.price, price, balance);
	showPrice(labels.coins, row.coin, the<RoleController>().get_coin());

	// Each failure raises the chance of the next attempt by a percent.
	const FormInfo *info = getFormInfo(row.form_id);
	const int failures = info ? info->failure_num : 0;
	node<Label>(labels.successRate).setText(formatPercent(row.upgrade_rate));
	node<Label>(labels.successBonus).setText(fillPlaceholders("(+%d%%)", {failures}));
	node(labels.successBonus).setVisible(failures > 0);
}

void AttackFormUI::setAttributeTableOpen(bool open)
{
	constexpr double SECONDS = 0.2;
	constexpr float CLOSED_SCALE = 0.01f, BUTTON_DISTANCE = 50;
	the<SoundManager>().playTabClickEffect();
	Node &table = node("nodeAttr"), &button = node("openButton");
	const bool isMoving = table.hasActions();
	if(isMoving || open == isAttributeTableOpen)
		return;

	isAttributeTableOpen = open;
	table.run(scaleTo(SECONDS, open ? 1 : CLOSED_SCALE));
	button.setVisible(true);
	if(open)
		button.run(sequence(moveBy(SECONDS, {-BUTTON_DISTANCE, 0}), hide())); // the open table covers the button
	else
		button.run(moveBy(SECONDS, {BUTTON_DISTANCE, 0}));
}

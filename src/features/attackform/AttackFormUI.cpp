#include "features/attackform/AttackFormUI.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/AttFormCfg.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "engine/Shapes.h"
#include "engine/Theatre.h"
#include "features/attackform/AttackFormController.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "net/GameSocket.h"
#include "ui/CombatPower.h"
#include "ui/Dialog.h"
#include "ui/FloatingMsg.h"
#include "ui/LackOfRes.h"
#include "ui/NodeTools.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/Growth.h"
#include "ui/widgets/PageList.h"
#include "ui/widgets/Palette.h"

namespace {
using Controller = AttackFormController;
constexpr int REPLY_TIMEOUT_TAG = 13101; // tag of the action that waits for the server's reply

const FormInfo *getFormInfo(int form)
{
	return the<Controller>().getAttackFormInfo(form);
}

bool isComplete(int form)
{
	return getFormInfo(form) && getFormInfo(form)->isComplete();
}

// Covers the whole screen wherever the parent is, and takes all touches.
void addDarkness(Node &parent)
{
	constexpr int OPACITY = 155, SCALE = 3;
	const Size screen = the<Theatre>().visibleSize();
	auto &darkness = parent.addNew<Fill>(screen, Rgb{0, 0, 0});
	darkness.setOpacity(OPACITY);
	darkness.setScale(SCALE);
	darkness.setPosition(-screen.width * SCALE / 2, -screen.height * SCALE / 2);
	blockTouchesBehind(darkness);
}

std::string formatPercent(int hundredths) // "25.5%" for 2550
{
	char digits[24];
	std::snprintf(digits, sizeof digits, "%g%%", hundredths / 100.0);
	return digits;
}
}

// A way to pay for an attempt: with coins, and either strategy points or gold.
struct AttackFormUI::PaymentOption {
	const char *priceLabel, *coinLabel, *successRateLabel, *bonusLabel;
	int AttFormStepRow::*price; // in strategy points or gold
	int (RoleController::*getBalance)() const; // the player's strategy points or gold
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
	on("onAttackForm", [this](int payment) { onAttackForm(payment); });
	on("onNextChapter", [this] { turnPage(1); });
	on("onPreChapter", [this] { turnPage(-1); });
	on("onOpenAttrTable", [this] { setAttributeTableOpen(true); });
	on("onCloseAttrTable", [this] { setAttributeTableOpen(false); });
	on("onBtnShowSource", [](int tag) {
		constexpr int GOLD_TAG = 1, COIN_TAG = 2;
		if(tag == GOLD_TAG)
			the<Screens>().show("RechargeUI");
		else
			showLackOfResAlert(tag == COIN_TAG ? LackOfResType::eCoin : LackOfResType::eStrategy);
	});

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
	page.isLimit = the<RoleController>().get_lv() < row.enable_lv;
	form.node("nodeLock").setVisible(page.isLimit);
	form.node<Label>("ttfLock").setText(text("attackform.unLock_level", row.enable_lv));

	page.ring = std::make_unique<StatueRing>(form, row.id);
	page.ring->showState(getFormInfo(row.id));
}

StatueRing *AttackFormUI::findRing(int form)
{
	const auto page = pages.find(form);
	return page == pages.end() ? nullptr : page->second.ring.get();
}

void AttackFormUI::turnPage(int pages)
{
	if(isAttacking)
		return the<SoundManager>().playFlipEffect();
	if(beginPageTurn(currentForm(), pages, forms->get_total_page()))
		forms->set_page(currentForm() + pages, true);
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

	showPaymentOption({"ttfConsumeBinglue", "ttfConsumeCoin", "ttfSuccessRate", "ttfAddSuccessRate",
					   &AttFormStepRow::strategy, &RoleController::get_strategy});
	showPaymentOption({"ttfConsumeGold", "ttfConsumeCoin2", "ttfSuccessRate2", "ttfAddSuccessRate2",
					   &AttFormStepRow::gold, &RoleController::get_gold});
}

void AttackFormUI::showPaymentOption(const PaymentOption &option)
{
	const int form = currentForm();
	const FormInfo *info = getFormInfo(form);
	const FormStep step = stepForNextAttempt(info);
	const AttFormStepRow *row = the<AttFormCfg>().getFormStep(form, step.lv, step.pos);
	if(!row && !isComplete(form))
		ccerr("can't find config for form %d, lv %d, step %d", form, step.lv, step.pos);

	const auto &role = the<RoleController>();
	const auto showPrice = [&](const char *label, int price, int balance) {
		node<Label>(label).setText(row ? std::to_string(price) : "");
		node<Label>(label).setColor(colorOnDarkBackground(price > balance ? Color::RED : Color::GREEN));
	};
	showPrice(option.priceLabel, row ? row->*option.price : 0, (role.*option.getBalance)());
	showPrice(option.coinLabel, row ? row->coin : 0, role.get_coin());

	// Each failure raises the chance of the next attempt by a percent.
	const int failures = info ? info->failure_num : 0;
	node<Label>(option.successRateLabel).setText(row ? formatPercent(row->upgrade_rate) : "");
	node<Label>(option.bonusLabel).setText(row ? fillPlaceholders("(+%d%%)", {failures}) : "");
	node(option.bonusLabel).setVisible(failures > 0);
}

void AttackFormUI::setAttributeTableOpen(bool open)
{
	constexpr double SECONDS = 0.2;
	constexpr float CLOSED_SCALE = 0.01f, BUTTON_DISTANCE = 50;
	the<SoundManager>().playTabClickEffect();
	Node &table = node("nodeAttr"), &button = node("openButton");
	const bool isClosed = table.scaleX() < 0.1f;
	const bool isOpen = table.scaleX() > 0.9f;
	const bool canMove = open ? isClosed : isOpen; // false while the table is still moving
	if(!canMove)
		return;

	table.run(scaleTo(SECONDS, open ? 1 : CLOSED_SCALE));
	button.setVisible(true);
	if(open)
		button.run(sequence(moveBy(SECONDS, {-BUTTON_DISTANCE, 0}), hide())); // the open table covers the button
	else
		button.run(moveBy(SECONDS, {BUTTON_DISTANCE, 0}));
}

// ---------------------------------------------------------------- an attempt

void AttackFormUI::onAttackForm(int paymentType)
{
	the<SoundManager>().playButtonClickEffect();
	const int form = currentForm();
	StatueRing *ring = findRing(form);
	if(isAttacking || !ring)
		return;
	if(pages[form].isLimit)
		return showFailMsg(text("attackform.scmd_ret_6"));
	if(isComplete(form))
		return showFailMsg(text("attackform.scmd_ret_5"));

	isAttacking = true;
	forms->setDraggable(false);
	const FormInfo *info = getFormInfo(form);
	const int statue = info ? std::clamp<int>(info->step, 1, Controller::STEPS) : 1;
	ring->playStrike(statue, [this, paymentType, form] {
		if(!isBuilt()) // the player has left the screen during the animation
			return;
		allowNextAttemptIfNoReply();
		the<Controller>().attackForm(form, paymentType);
	});
}

// Ends the attempt if the connection is lost or the server doesn't reply in time.
void AttackFormUI::allowNextAttemptIfNoReply()
{
	constexpr double TIMEOUT_SECONDS = 5;
	const int connection = the<GameSocket>().connectionNumber();
	const double endTime = the<Theatre>().engineTime() + TIMEOUT_SECONDS;
	const auto hasFailed = [=] {
		return the<Theatre>().engineTime() >= endTime || the<GameSocket>().connectionNumber() != connection ||
			   the<GameSocket>().get_socket_state() != Connection::connected;
	};
	dialog()->run(sequence(waitUntil(hasFailed), call([this] { allowNextAttempt(); })), REPLY_TIMEOUT_TAG);
}

void AttackFormUI::allowNextAttempt()
{
	if(!dialog()) // the player has left the screen
		return;
	dialog()->stopActionsWithTag(REPLY_TIMEOUT_TAG);
	isAttacking = isFalling = false;
	forms->setDraggable(true);
}

void AttackFormUI::attackFormMsgReturn(const FormationStepTried &reply)
{
	const bool isBroken = reply.ret == 0 && reply.form;
	StatueRing *ring = isBroken ? findRing(reply.form->form_id) : nullptr;
	if(ring && isAttacking && !isFalling && reply.form->form_id == currentForm()) {
		dialog()->stopActionsWithTag(REPLY_TIMEOUT_TAG);
		isFalling = true;
		const int fallenStatue = reply.form->step > 1 ? reply.form->step - 1 : Controller::STEPS;
		ring->playFall(fallenStatue, [this, form = currentForm()] { onStatueFallen(form); });
	} else if(!isFalling) {
		allowNextAttempt();
		if(ring) // the reply came after the timeout
			ring->showState(getFormInfo(reply.form->form_id));
	}
	updateGeneralInfo();
}

void AttackFormUI::onStatueFallen(int form)
{
	const FormInfo &info = *getFormInfo(form);
	const bool isLevelComplete = info.step <= 1, isFormComplete = info.isComplete();
	const int fallenStatue = isLevelComplete ? Controller::STEPS : info.step - 1;
	const int level = isLevelComplete ? info.lv - 1 : info.lv;
	findRing(form)->addLight(fallenStatue, level);
	findRing(form)->turnToNextStatue([=, this] {
		if(isLevelComplete || isFormComplete)
			onLevelCompleted(form, isFormComplete);
		else
			allowNextAttempt();
	});
}

void AttackFormUI::onLevelCompleted(int form, bool isFormComplete)
{
	constexpr int LEVEL_EFFECT = 96;
	if(isFormComplete)
		return showFormUpgradeMsg(form);

	findRing(form)->removeLights();
	const auto raiseStatues = [this, form] {
		findRing(form)->raiseStatues();
		showFormUpgradeMsg(form);
	};
	node("nodeUpdateEffect").add(SceneEffect::create(LEVEL_EFFECT, {.onEnded = raiseStatues}));
}

void AttackFormUI::showFormUpgradeMsg(int form)
{
	const auto message = std::make_shared<Node>();
	addDarkness(*message);

	const auto close = [this, weakMessage = std::weak_ptr(message)] {
		if(const auto shownMessage = weakMessage.lock())
			shownMessage->remove();
		allowNextAttempt();
	};
	const auto layout = Layout::load("ui/attackFormStepUpgrade", {{"onCloseClick", withClickSound(close)}}, {1, 1});
	const AttFormRow &row = *the<AttFormCfg>().getForm(form);
	const FormInfo &info = *getFormInfo(form);
	const int64_t power = count_ba_attr_power(row.attr_type, info.lv_add);
	layout->node<Label>("labelFormName").setText(row.name + text("attackform.form"));
	layout->node<Label>("labelFormLv").setText("Lv" + std::to_string(info.lv - 1));
	layout->node<Label>("labelAttrType").setText(getBaTypeStr(row.attr_type));
	layout->node<Label>("labelAttrValueAdded").setText("+" + std::to_string(info.lv_add));
	layout->node<Label>("labelPower").setText("+" + std::to_string(power));

	message->add(layout->root());
	message->attachedData<std::shared_ptr<Layout>>() = layout; // keeps the button's handler alive
	node("nodeUpdateEffect").add(message);
}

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
#include "ui/widgets/Growth.h"
#include "ui/widgets/PageList.h"
#include "ui/widgets/Palette.h"

namespace {
using Controller = AttackFormController;
constexpr int UP_LEVEL = 96, WAITING = 13101;
// PATIENCE: seconds to wait for the server's reply. FOLD: seconds in which the table of attributes opens or closes.
constexpr double PATIENCE = 5, FOLD = 0.2;
constexpr float FOLDED = 0.01f, OPEN_BUTTON_WAY = 50;
constexpr const char *WORDS[] = {"tian", "di", "feng", "yun", "long", "hu", "niao", "she"};

const FormInfo *formInfo(int form)
{
	return the<Controller>().getAttackFormInfo(form);
}

bool isComplete(int form)
{
	return formInfo(form) && formInfo(form)->lv > Controller::LEVELS;
}

std::string formatPercent(int hundredths) // "25.5%" for 2550
{
	char digits[24];
	std::snprintf(digits, sizeof digits, "%g%%", hundredths / 100.0);
	return digits;
}
}

// A way to pay for an attempt, with strategy points or with gold: its labels, its price and the player's balance.
struct AttackFormUI::PaymentOption {
	const char *price, *coin, *rate, *bonus;
	int AttFormStepRow::*cost;
	int (RoleController::*purse)() const;
};

std::vector<int> AttackFormUI::onPullData()
{
	the<Controller>().queryAttackForm();
	return replyCommandNumbers<SCMD13100>();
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
	on("onBtnShowSource", [](int source) {
		if(source == 1)
			the<Screens>().show("RechargeUI");
		else
			showLackOfResAlert(source == 2 ? LackOfResType::eCoin : LackOfResType::eStrategy);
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
	page.ring->showState(formInfo(row.id));
}

StatueRing *AttackFormUI::findRing(int form)
{
	const auto page = pages.find(form);
	return page == pages.end() ? nullptr : page->second.ring.get();
}

void AttackFormUI::turnPage(int by)
{
	if(isAttacking)
		return the<SoundManager>().playFlipEffect();
	if(checkPageExists(currentForm(), by, forms->get_total_page()))
		forms->set_page(currentForm() + by, true);
}

// ---------------------------------------------------------------- attributes and prices

void AttackFormUI::initAttributes()
{
	attributes = &List<int>::createIn(node("nodeAttrList"), {.repeat_y = Controller::FORMS,
															 .direction = DIRECTION_VERTICAL,
															 .enable_scroll = false,
															 .enable_click = false});
	attributes->renderItemHandler = [](ListItem &cell, int id) {
		const AttFormRow *row = the<AttFormCfg>().getForm(id);
		Layout &line = cell.load("ui/formAttr");
		line.node<Label>("ttfName").setText(getBaTypeStr(row ? row->attr_type : 0) + "：");
		line.node<Label>("ttfValue")
			.setText("+" + std::to_string(formInfo(id) ? formInfo(id)->totalAttributeBonus() : 0));
	};
}

void AttackFormUI::updateGeneralInfo()
{
	std::vector<int> ids;
	for(auto &[id, row] : the<AttFormCfg>().getAllForms())
		ids.push_back(id);
	attributes->set_data(std::move(ids));
	updateFormInfo();
	for(int i = 1; i <= Controller::FORMS; i++)
		if(Node *mark = node("nodeNotice").findChild(i))
			mark->setVisible(the<Controller>().isFormCanBeAttack(i));
}

void AttackFormUI::updateFormInfo()
{
	const int shown = currentForm();
	for(int i = 1; i <= Controller::FORMS; i++)
		if(auto *light = dynamic_cast<MenuItem *>(node("menuformLight").findChild(i)))
			light->setSelected(i == shown);
	if(shown < 1 || shown > Controller::FORMS)
		return;
	node<Sprite>("sprFormName").setFrame(fillPlaceholders("xpozheng_%s.png", {WORDS[shown - 1]}));
	node<Label>("ttfFormLv")
		.setText("LV" + std::to_string(std::min<int>(formInfo(shown) ? formInfo(shown)->lv : 0, Controller::LEVELS)));
	showPaymentOption({"ttfConsumeBinglue", "ttfConsumeCoin", "ttfSuccessRate", "ttfAddSuccessRate",
					   &AttFormStepRow::strategy, &RoleController::get_strategy});
	showPaymentOption({"ttfConsumeGold", "ttfConsumeCoin2", "ttfSuccessRate2", "ttfAddSuccessRate2",
					   &AttFormStepRow::gold, &RoleController::get_gold});
}

void AttackFormUI::showPaymentOption(const PaymentOption &option)
{
	const FormStep step = stepForNextAttempt(formInfo(currentForm()));
	const AttFormStepRow *row = the<AttFormCfg>().getFormStep(currentForm(), step.lv, step.pos);
	const int failures = formInfo(currentForm()) ? formInfo(currentForm())->failure_num : 0;
	const auto &role = the<RoleController>();
	const auto cost = [&](const char *label, int amount, int there) {
		node<Label>(label).setText(row ? std::to_string(amount) : "");
		node<Label>(label).setColor(colorOnDarkBackground(amount > there ? Color::RED : Color::GREEN));
	};
	if(!row && !isComplete(currentForm()))
		ccerr("can't find config for form %d, lv %d, step %d", currentForm(), step.lv, step.pos);
	cost(option.price, row ? row->*option.cost : 0, (role.*option.purse)());
	cost(option.coin, row ? row->coin : 0, role.get_coin());
	node<Label>(option.rate).setText(row ? formatPercent(row->upgrade_rate) : "");
	node<Label>(option.bonus).setText(row ? fillPlaceholders("(+%d%%)", {failures}) : "");
	node(option.bonus).setVisible(failures > 0);
}

void AttackFormUI::setAttributeTableOpen(bool open)
{
	the<SoundManager>().playTabClickEffect();
	Node &table = node("nodeAttr"), &button = node("openButton");
	if(open ? table.scaleX() >= 0.1f : table.scaleX() <= 0.9f)
		return;
	table.run(scaleTo(FOLD, open ? 1 : FOLDED));
	button.setVisible(true);
	if(open)
		button.run(sequence(moveBy(FOLD, {-OPEN_BUTTON_WAY, 0}), hide())); // the open table covers the button
	else
		button.run(moveBy(FOLD, {OPEN_BUTTON_WAY, 0}));
}

// ---------------------------------------------------------------- an attempt

void AttackFormUI::onAttackForm(int paymentType)
{
	the<SoundManager>().playButtonClickEffect();
	StatueRing *statues = findRing(currentForm());
	if(isAttacking || !statues)
		return;
	if(pages[currentForm()].isLimit)
		return showFailMsg(text("attackform.scmd_ret_6"));
	if(isComplete(currentForm()))
		return showFailMsg(text("attackform.scmd_ret_5"));
	isAttacking = true;
	forms->setDraggable(false);
	const int statue =
		formInfo(currentForm()) ? std::clamp<int>(formInfo(currentForm())->step, 1, Controller::STEPS) : 1;
	statues->playStrike(statue, [this, paymentType, id = currentForm()] {
		if(!isBuilt()) // the player has left the screen during the animation
			return;
		allowNextAttemptIfNoReply();
		the<Controller>().attackForm(id, paymentType);
	});
}

// Ends the attempt if the connection is lost or the server doesn't reply in time.
void AttackFormUI::allowNextAttemptIfNoReply()
{
	const int line = the<GameSocket>().connectionNumber();
	const double until = the<Theatre>().engineTime() + PATIENCE;
	dialog()->run(sequence(waitUntil([=] {
							   return the<Theatre>().engineTime() >= until ||
									  the<GameSocket>().connectionNumber() != line ||
									  the<GameSocket>().get_socket_state() != Connection::connected;
						   }),
						   call([this] { allowNextAttempt(); })),
				  WAITING);
}

void AttackFormUI::allowNextAttempt()
{
	if(!dialog()) // the player has left the screen
		return;
	dialog()->stopActionsWithTag(WAITING);
	isAttacking = isFalling = false;
	forms->setDraggable(true);
}

void AttackFormUI::attackFormMsgReturn(const SCMD13101 &reply)
{
	const bool broken = reply.ret == 0 && reply.form;
	StatueRing *statues = broken ? findRing(reply.form->form_id) : nullptr;
	if(statues && isAttacking && !isFalling && reply.form->form_id == currentForm()) {
		dialog()->stopActionsWithTag(WAITING);
		isFalling = true;
		const int fallen = reply.form->step > 1 ? reply.form->step - 1 : Controller::STEPS;
		statues->playFall(fallen, [this, id = currentForm()] { onStatueFallen(id); });
	} else if(!isFalling) {
		allowNextAttempt();
		if(statues) // the reply came after the timeout
			statues->showState(formInfo(reply.form->form_id));
	}
	updateGeneralInfo();
}

void AttackFormUI::onStatueFallen(int id)
{
	const FormInfo &info = *formInfo(id);
	const bool levelUp = info.step <= 1, complete = info.lv > Controller::LEVELS;
	const int fallen = levelUp ? Controller::STEPS : info.step - 1;
	findRing(id)->addLight(fallen, levelUp ? info.lv - 1 : info.lv, fallen);
	findRing(id)->turnToNextStatue(
		[=, this] { levelUp || complete ? onLevelCompleted(id, complete) : allowNextAttempt(); });
}

void AttackFormUI::onLevelCompleted(int id, bool isFormComplete)
{
	if(isFormComplete)
		return showFormUpgradeMsg(id);
	findRing(id)->removeLights();
	node("nodeUpdateEffect").add(SceneEffect::create(UP_LEVEL, {.onEnded = [this, id] {
														 findRing(id)->raiseStatues();
														 showFormUpgradeMsg(id);
													 }}));
}

void AttackFormUI::showFormUpgradeMsg(int id)
{
	constexpr int DARK = 155, TIMES = 3;
	const AttFormRow &row = *the<AttFormCfg>().getForm(id);
	const FormInfo &info = *formInfo(id);
	const auto message = std::make_shared<Node>();
	const Size screen = the<Theatre>().visibleSize();
	auto &dark = message->addNew<Fill>(screen, Rgb{0, 0, 0});
	dark.setOpacity(DARK);
	dark.setScale(TIMES);
	dark.setPosition(-screen.width * TIMES / 2, -screen.height * TIMES / 2);
	swallowTouches(dark);
	const auto form = Layout::load("ui/attackFormStepUpgrade",
								   {{"onCloseClick", withClickSound([this, held = std::weak_ptr(message)] {
										 if(const auto shown = held.lock())
											 shown->remove();
										 allowNextAttempt();
									 })}},
								   {1, 1});
	const auto write = [&](const char *label, const std::string &words) { form->node<Label>(label).setText(words); };
	write("labelFormName", row.name + text("attackform.form"));
	write("labelFormLv", "Lv" + std::to_string(info.lv - 1));
	write("labelAttrType", getBaTypeStr(row.attr_type));
	write("labelAttrValueAdded", "+" + std::to_string(info.lv_add));
	write("labelPower", "+" + std::to_string(int64_t(count_ba_attr_power(row.attr_type, info.lv_add))));
	message->add(form->root());
	message->attachedData<std::shared_ptr<Layout>>() = form; // keeps the button's handler alive
	node("nodeUpdateEffect").add(message);
}

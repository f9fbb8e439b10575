/*
 * Shows one page for each formation and connects the pages, the prices, the attribute table and
 * the running attempt. An attack tap passes the checks in onAttackForm and goes to FormAttempt,
 * which asks the server. The reply comes in through attackFormMsgReturn and is passed to the
 * attempt or, if none is running for that formation, straight to the page's ring. Progress is
 * looked up in AttackFormController each time it is needed, so no FormInfo pointer is kept here
 * between calls.
 */
#include "features/attackform/AttackFormUI.h"
#include "config/tables/AttFormCfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "features/attackform/AttackFormController.h"
#include "features/attackform/FormPrices.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "ui/FloatingMsg.h"
#include "ui/LackOfRes.h"
#include "ui/widgets/Growth.h"
#include "ui/widgets/PageList.h"

namespace {
using Controller = AttackFormController;

// May give null, so callers test the result. A formation without an entry counts as level 0 and
// not complete.
const FormInfo *getFormInfo(int form)
{
	return the<Controller>().getAttackFormInfo(form);
}

bool isComplete(int form)
{
	return getFormInfo(form) && getFormInfo(form)->isComplete();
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

std::vector<int> AttackFormUI::onPullData()
{
	the<Controller>().queryAttackForm();
	return replyCommandNumbers<FormationList>();
}

void AttackFormUI::initUI()
{
	initFormList();
	attributeTable = std::make_unique<FormAttributeTable>(*this);
	// Undoes the setDraggable(false) in onAttackForm. The attempt calls it when it ends, whether
	// the statue broke or not.
	attempt = std::make_unique<FormAttempt>(*this, [this] { forms->setDraggable(true); });
	on("onAttackForm", [this](int payment) { onAttackForm(payment); });
	on("onNextChapter", [this] { turnPage(1); });
	on("onPreChapter", [this] { turnPage(-1); });
	on("onOpenAttrTable", [this] { attributeTable->setOpen(true); });
	on("onCloseAttrTable", [this] { attributeTable->setOpen(false); });
	on("onBtnShowSource", showSource);

	showBalance(node<Label>("ttfGold"), node("nodeGold"), CurrencyType::eGold);
	showBalance(node<Label>("ttfCoin"), node("nodeCoin"), CurrencyType::eCoin);
	showBalance(node<Label>("ttfBinglue"), node("nodeVitality"), CurrencyType::eVitality);
	// updateGeneralInfo uses both the list and the attribute table, so this subscription comes
	// after both have been created.
	keepSubscription(the<Event>().Register(ON_ROLE_ATTR_UPDATED, [this] { updateGeneralInfo(); }));
}

// Only attempts change the statues, so a repeated request for the formations doesn't draw the pages again.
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
	// The list and `pages` keep pointers to these rows, so the config table must outlive the
	// screen. The list's page number is later used as the formation id, so the ids have to run 1,
	// 2, 3 in this order.
	for(auto &[id, row] : the<AttFormCfg>().getAllForms())
		rows.push_back(&row);
	forms->set_data(std::move(rows));
}

// The list calls this once for each page, so an attempt can keep a pointer to the page's ring.
void AttackFormUI::renderForm(ListItem &cell, const AttFormRow &row)
{
	Layout &form = cell.load("ui/formItem");
	Page &page = pages[row.id];
	page.form = &row;
	// A player exactly at the required level gets in: with enable_lv 30, level 29 is locked and
	// level 30 is not.
	page.isLocked = the<RoleController>().get_lv() < row.enable_lv;
	form.node("nodeLock").setVisible(page.isLocked);
	form.node<Label>("ttfLock").setText(text("attackform.unLock_level", row.enable_lv));

	page.ring = std::make_unique<StatueRing>(form, row.id);
	page.ring->showState(getFormInfo(row.id));
}

// The parameter hides the member `pages` in this method. During an attempt a tap only makes the
// flip sound, because the attempt is animating the ring of the current page.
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
	// A page that hasn't been rendered has no ring to animate, so the tap is dropped. A lookup
	// with [] would insert an empty page instead.
	const auto page = pages.find(currentForm());
	if(attempt->isRunning() || page == pages.end())
		return;
	// Both refusals come before dragging is turned off and before the attempt starts, so they
	// leave nothing to undo.
	if(page->second.isLocked)
		return showFailMsg(text("attackform.scmd_ret_6"));
	if(isComplete(currentForm()))
		return showFailMsg(text("attackform.scmd_ret_5"));

	forms->setDraggable(false);
	attempt->start(*page->second.form, *page->second.ring, paymentType);
}

void AttackFormUI::attackFormMsgReturn(const FormationStepTried &reply)
{
	// A success needs both ret 0 and the formation's data. Anything else goes to onFailed.
	const bool isBroken = reply.ret == 0 && reply.form;
	if(isBroken)
		showBrokenStatue(reply.form->form_id);
	else
		attempt->onFailed();
	// Needed after a failure too, since the chance shown for the next attempt depends on the
	// number of failures.
	updateGeneralInfo();
}

// Reads the new state from the controller, not from the reply, so the controller must have stored
// the reply before this runs.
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

// ---------------------------------------------------------------- the panels around the pages

void AttackFormUI::updateGeneralInfo()
{
	attributeTable->update();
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
	// The check follows the lights on purpose: a page number out of range turns them all off, but
	// leaves the name, level and prices as they were. In range, formation 1 takes TITLES[0].
	if(shownForm < 1 || shownForm > Controller::FORMS)
		return;

	const FormInfo *info = getFormInfo(shownForm);
	// A level beyond LEVELS is shown as LEVELS, and a formation without an entry as level 0.
	const int level = std::min<int>(info ? info->lv : 0, Controller::LEVELS);
	node<Sprite>("sprFormName").setFrame(TITLES[shownForm - 1]);
	node<Label>("ttfFormLv").setText("LV" + std::to_string(level));
	showFormPrices(*this, shownForm);
}

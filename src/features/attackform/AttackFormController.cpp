/*
 * Keeps the formations as the server reports them, sends attempts at their statues and works out
 * whether the player can pay for the next one. Replies are stored before the notice event is
 * triggered, so that checks of the badges see the new step and its price. An attempt changes
 * nothing here until its reply arrives.
 */
#include "features/attackform/AttackFormController.h"
#include "config/tables/AttFormCfg.h"
#include "core/Enums.h"
#include "features/attackform/AttackFormUI.h"
#include "features/role/RoleController.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "ui/Functions.h"
#include "ui/Replies.h"

namespace {
template <class Check> bool isAnyForm(Check check)
{
	for(int form = 1; form <= AttackFormController::FORMS; form++)
		if(check(form))
			return true;
	return false;
}
}

bool FormInfo::isComplete() const
{
	// The last level still counts as unfinished: with nine levels, a formation is complete from
	// level 10 on.
	return lv > AttackFormController::LEVELS;
}

FormStep FormStep::next() const
{
	// Level 3, position 7 leads to position 8 of the same level, and position 8 leads to level 4,
	// position 1.
	return pos < AttackFormController::STEPS ? FormStep{lv, pos + 1} : FormStep{lv + 1, 1};
}

FormStep stepForNextAttempt(const FormInfo *info)
{
	return info ? FormStep{info->lv, info->step}.next() : FormStep().next();
}

void AttackFormController::start()
{
	the<Screens>().registerScreen<AttackFormUI>();
	the<Functions>().registerCallbacks(FunctionIDS::AttForm,
									   {.anythingToDo = [this] { return anyFormCanBeAttackOnce(); },
										.isIconMarked = [this] { return anyFormCanBeAttack(); }});

	auto &socket = the<GameSocket>();
	socket.on<FormationList>([this](const FormationList &reply) {
		for(auto &form : reply.forms)
			storeForm(form);
		the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);
	});
	socket.on<FormationStepTried>([this](const FormationStepTried &reply) {
		enum { RET_BROKEN, RET_MISSED }; // all higher results are refusals
		reportResult(reply);
		// A missed attempt is stored like a successful one, but a refusal leaves the known
		// formation untouched.
		if(reply.form && reply.ret <= RET_MISSED)
			storeForm(*reply.form);
		the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE); // the next statue has another price: update the badges
		if(AttackFormUI *screen = AttackFormUI::getBuiltInstance())
			screen->attackFormMsgReturn(reply);
	});
}

void AttackFormController::storeForm(const DATA_FORM_INFO &info)
{
	const AttFormRow *row = the<AttFormCfg>().getForm(info.form_id);
	// Replaces an earlier report of the same formation. One without a row in AttFormCfg gets 0,
	// for no attribute.
	forms[info.form_id] = {info, row ? row->attr_type : 0};
}

void AttackFormController::queryAttackForm()
{
	the<GameSocket>().send(RequestFormations{});
}

void AttackFormController::attackForm(int form, int paymentType)
{
	the<GameSocket>().send(TryFormationStep{uint8_t(form), uint8_t(paymentType)});
}

const FormInfo *AttackFormController::getAttackFormInfo(int form) const
{
	const auto info = forms.find(form);
	return info == forms.end() ? nullptr : &info->second;
}

bool AttackFormController::canAfford(int form, int attempts) const
{
	const FormInfo *info = getAttackFormInfo(form);
	// A formation that the server hasn't reported yet counts as unaffordable, so it can't cause a
	// badge.
	if(!info)
		return false;
	const FormStep step = stepForNextAttempt(info);
	const AttFormStepRow *price = the<AttFormCfg>().getFormStep(form, step.lv, step.pos);
	const auto &role = the<RoleController>();
	// Without a price for the step, or below its required level, no attempt counts as affordable,
	// however much the player owns.
	if(!price || role.get_lv() < price->enable_lv)
		return false;
	// Both currencies have to suffice: at 200 coins and 3 strategy points each, five attempts need
	// 1000 and 15.
	return role.get_coin() >= attempts * price->coin && role.get_strategy() >= attempts * price->strategy;
}

bool AttackFormController::anyFormCanBeAttack() const
{
	return isAnyForm([this](int form) { return isFormCanBeAttack(form); });
}

bool AttackFormController::anyFormCanBeAttackOnce() const
{
	return isAnyForm([this](int form) { return isFormCanBeAttackOnce(form); });
}

void AttackFormController::setReturnUI(std::function<void()> show)
{
	returnUI.showAfterClosing(AttackFormUI::NAME, std::move(show));
}

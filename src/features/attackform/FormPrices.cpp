/*
 * Fills the labels of the two ways to pay from the config row of the step that comes next. Both
 * ways share the coin price and the chance of success, and differ in strategy points or gold.
 * Without a row, both are emptied so that no old prices stay on the screen.
 */
#include "features/attackform/FormPrices.h"
#include "config/tables/AttFormCfg.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "features/attackform/AttackFormController.h"
#include "features/role/RoleController.h"
#include "ui/Screen.h"
#include "ui/widgets/Palette.h"

namespace {
// The labels of one way to pay for an attempt.
struct PaymentLabels {
	const char *price; // in strategy points or gold
	const char *coins, *successRate, *successBonus;
};
constexpr PaymentLabels STRATEGY{"ttfConsumeBinglue", "ttfConsumeCoin", "ttfSuccessRate", "ttfAddSuccessRate"};
constexpr PaymentLabels GOLD{"ttfConsumeGold", "ttfConsumeCoin2", "ttfSuccessRate2", "ttfAddSuccessRate2"};

std::string formatPercent(int hundredths) // "25.5%" for 2550
{
	// The format drops trailing zeros, so 2500 gives "25%" and 2505 gives "25.05%". It writes at
	// most six significant digits, so the buffer is long enough.
	char digits[24];
	std::snprintf(digits, sizeof digits, "%g%%", hundredths / 100.0);
	return digits;
}

void clearPaymentOption(const DialogUI &screen, const PaymentLabels &labels)
{
	for(const char *label : {labels.price, labels.coins, labels.successRate, labels.successBonus})
		screen.node<Label>(label).setText("");
}

void showPrice(Label &label, int amount, int balance)
{
	label.setText(std::to_string(amount));
	// A balance that just covers the price is enough: with 500 in hand, 500 is green and 501 is
	// red.
	label.setColor(colorOnDarkBackground(amount > balance ? Color::RED : Color::GREEN));
}

void showChance(const DialogUI &screen, const PaymentLabels &labels, const AttFormStepRow &row)
{
	// Each failure raises the chance of the next attempt by a percent.
	const FormInfo *info = the<AttackFormController>().getAttackFormInfo(row.form_id);
	const int failures = info ? info->failure_num : 0;
	// The bonus isn't added to the rate but stands beside it: 2550 with 3 failures shows "25.5%"
	// and "(+3%)". Without failures the bonus is hidden.
	screen.node<Label>(labels.successRate).setText(formatPercent(row.upgrade_rate));
	screen.node<Label>(labels.successBonus).setText(fillPlaceholders("(+%d%%)", {failures}));
	screen.node(labels.successBonus).setVisible(failures > 0);
}
}

void showFormPrices(const DialogUI &screen, int form)
{
	const FormInfo *info = the<AttackFormController>().getAttackFormInfo(form);
	const FormStep step = stepForNextAttempt(info);
	const AttFormStepRow *row = the<AttFormCfg>().getFormStep(form, step.lv, step.pos);
	if(!row) {
		// A complete formation has no next step, so a missing row is normal there and is logged
		// only for the others.
		const bool isComplete = info && info->isComplete();
		if(!isComplete)
			ccerr("can't find config for form %d, lv %d, step %d", form, step.lv, step.pos);
		clearPaymentOption(screen, STRATEGY);
		clearPaymentOption(screen, GOLD);
		return;
	}

	const auto &role = the<RoleController>();
	showPrice(screen.node<Label>(STRATEGY.price), row->strategy, role.get_strategy());
	showPrice(screen.node<Label>(GOLD.price), row->gold, role.get_gold());
	for(const PaymentLabels &labels : {STRATEGY, GOLD}) {
		showPrice(screen.node<Label>(labels.coins), row->coin, role.get_coin());
		showChance(screen, labels, *row);
	}
}

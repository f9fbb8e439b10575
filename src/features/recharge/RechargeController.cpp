#include "features/recharge/RechargeController.h"
#include "core/MultiLang.h"
#include "ui/AlertManager.h"
#include "ui/Screens.h"

void RechargeController::showRechargeAlert(std::string question)
{
	showAlert(AlertOKCancel{.content = question.empty() ? text("recharge.go_recharge") : std::move(question),
							.okContent = text("recharge.state2"),
							.okCallback = [] { the<Screens>().show("RechargeUI"); }});
}

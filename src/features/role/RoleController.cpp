#include "features/role/RoleController.h"
#include "app/PlatformSdk.h"
#include "features/role/BuyPsUI.h"
#include "features/role/RoleEvents.h"
#include "net/GameSocket.h"
#include "ui/FloatingMsg.h"
#include "ui/Replies.h"
#include "ui/Screens.h"

void RoleController::start()
{
	the<Screens>().enter<BuyPsUI>();
	the<GameSocket>().on<SCMD13041>([this](const SCMD13041 &figures) {
		stamina = figures;
		the<Screens>().finishPullCmd(figures);
		the<Event>().Trigger(FINISH_PULL_PS_DATA, figures);
	});
	the<GameSocket>().on<SCMD13042>([this](const SCMD13042 &result) {
		if(!reportResult(result))
			return;
		showMsg(text("buy_ps.scmd_13042_ret_0"));
		stamina.remain_times = result.remain_times;
		BuyPsUI::closeDlg();
		the<Event>().Trigger(BUY_PS_SUCCESS);
	});
}

void RoleController::request_buy_ps_remain_times()
{
	the<GameSocket>().send(CCMD13041());
}

void RoleController::buy_ps()
{
	the<GameSocket>().send(CCMD13042());
}

void RoleController::handleRoleNameChange(const std::string &name)
{
	the<PlatformSdk>().set_role_name(name);
	role.name = name;
	the<Event>().Trigger(ON_ROLE_ATTR_UPDATED);
}

void RoleController::store(const SCMD13000 &record)
{
	static_cast<DATA_GEN_ATTR &>(role) = record.ga;
	static_cast<DATA_BATTLE_ATTR &>(role) = record.ba;
}

void RoleController::openNewFunction(int function)
{
	open.insert(function);
	fresh.insert(function);
}

#include "features/campwar/CampWarController.h"
#include "core/MultiLang.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "ui/AlertManager.h"
#include "ui/Functions.h"
#include "ui/Replies.h"
#include <utility>

void CampWarController::start()
{
	the<GameSocket>().on<SCMD45103>([this](const SCMD45103 &told) {
		invitation = told;
		the<Event>().Trigger(ON_CAMPWAR_ASSIST_INVITATION);
	});
	the<GameSocket>().on<SCMD45104>([](const SCMD45104 &reply) { reportResult(reply); });
	the<Functions>().enter(FunctionIDS::CampWar, {.open = [this] { return is_function_open(); }});
	the<Functions>().enter(TownOffer::CampWarInvite,
						   {.open = [this] { return invitation.has_value(); }, .show = [this] { answerInvitation(); }});
}

void CampWarController::resetAssistInvitation()
{
	invitation.reset();
	the<Event>().Trigger(ON_CAMPWAR_ASSIST_INVITATION);
}

void CampWarController::answerInvitation()
{
	if(!invitation)
		return;
	const auto asked = *invitation;
	showAlert(
		AlertOKCancel{.content = text("campwar.invitation_desc", asked.name), .okCallback = [asked] {
						  constexpr uint8_t ACCEPT_INVITATION = 1;
						  the<GameSocket>().send(CCMD45104{asked.player_id, asked.resource_id, ACCEPT_INVITATION});
					  }});
	resetAssistInvitation();
}

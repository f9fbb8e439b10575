#include "features/campwar/CampWarController.h"
#include "core/MultiLang.h"
#include "features/camp/CampController.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "ui/AlertManager.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/Replies.h"
#include "ui/Screens.h"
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

void CampWarController::enter_camp_war()
{
	constexpr int CAMP_LEVEL = 3;
	if(is_function_open())
		the<Screens>().show("CampWarUI");
	else
		showFailMsg(text(the<CampController>().get_camp_lv() < CAMP_LEVEL ? "campwar.not_enough_camp_lv"
																		  : "campwar.not_enough_role_lv"));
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

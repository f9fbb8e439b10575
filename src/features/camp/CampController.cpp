#include "features/camp/CampController.h"
#include "features/camp/CampBankUI.h"
#include "features/camp/CampEvents.h"
#include "hud/NoticeEvents.h"
#include "ui/Replies.h"

void CampController::start()
{
	the<Screens>().enter<CampBankUI>();
	auto &socket = the<GameSocket>();
	socket.on<SCMD45019>([this](const SCMD45019 &reply) { exchange_times = reply.exchange_times; });
	socket.on<SCMD45020>([this](const SCMD45020 &reply) {
		trades.answered();
		if(!reportResult(reply))
			return;
		exchange_times++;
		the<Event>().Trigger(ON_CAMP_EXCHANGE_INFO_UPDATE, reply);
		the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);
	});
}

void CampController::query_exchange_info()
{
	the<GameSocket>().send(CCMD45019{});
}

void CampController::exchange()
{
	if(trades.busy())
		return;
	trades.sent();
	the<GameSocket>().send(CCMD45020{});
}

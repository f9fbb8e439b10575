#pragma once
#include "gameserver/GameServer.h"

// For an answer that another day changes: who still looks at yesterday's sees today's, or he would pay other prices.
//
//	answerByDay<CCMD13241>(server, [](Player &player) { return SCMD13241{...}; });
template <ClientMessage Ask, class Answer> void answerByDay(GameServer &server, Answer answer)
{
	struct Told {
		int day = 0;
	};
	server.answer<Ask>([answer](Player &player, const Ask &) {
		player.its<Told>().day = the<Days>().today();
		return answer(player);
	});
	server.go([answer](Player &player) {
		int &day = player.its<Told>().day;
		const int today = the<Days>().today();
		if(!day || std::exchange(day, today) == today)
			return;
		const auto told = answer(player);
		if constexpr(requires { told.ret; })
			if(told.ret != 0) // what he looked at is over; he has asked for nothing
				return;
		player.push(told);
	});
}

#pragma once
#include "gameserver/GameServer.h"

// For answers that change every day, such as the goods of a shop. After midnight the server sends today's answer to all
// players who have asked before. Otherwise they would see yesterday's prices, but pay today's.
//
//	answerAndUpdateDaily<RequestMainShopGoods>(server, [](Player &player) { return MainShopGoods{...}; });
template <ClientMessage Request, class Answer> void answerAndUpdateDaily(GameServer &server, Answer answer)
{
	struct LastAnswer {
		int day = 0; // 0 if the player has never asked
	};

	server.answer<Request>([answer](Player &player, const Request &) {
		player.data<LastAnswer>().day = the<Days>().dayNumber();
		return answer(player);
	});

	server.callOnPlayerTick([answer](Player &player) {
		int &lastDay = player.data<LastAnswer>().day;
		const int today = the<Days>().dayNumber();
		if(lastDay == 0 || lastDay == today)
			return;
		lastDay = today;

		const auto reply = answer(player);
		if constexpr(requires { reply.ret; })
			if(reply.ret != 0) // The event has ended. The player didn't ask now, so send no refusal.
				return;
		player.push(reply);
	});
}

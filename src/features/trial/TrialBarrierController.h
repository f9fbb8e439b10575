#pragma once
#include "net/GameSocket.h"
#include "net/messages/pt_12.h"

// The trials. Nothing is known of them yet, but who waits for the server's answer goes on with it.
class TrialBarrierController {
public:
	void start()
	{
		the<GameSocket>().on<SCMD12570>([] {});
	}
	void query_info() { the<GameSocket>().send(CCMD12570{}); }
};

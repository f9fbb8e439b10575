#pragma once
#include "net/GameSocket.h"
#include "net/messages/pt_13.h"

// The demon hunt. Nothing is known of it yet but whether it rests.
class DemonController {
public:
	void start()
	{
		the<GameSocket>().on<SCMD13340>([this](const SCMD13340 &told) { closedTime = told.time; });
	}
	void open_function() { closedTime = 0; } // the player has it now
	bool isClosed() const { return closedTime != 0; }

private:
	int closedTime = 0;
};

#pragma once
#include "net/messages/pt_13.h"

// How far the player has come in what makes him strong, as the server measures it for the handbook.
class HandbookController {
public:
	void start();
	void requestHandbookInfo();

	const SCMD13005 &getHandbookInfo() const { return told; }
	const DATA_HANDBOOK_INFO *getHandbookPowerInfoById(int index) const; // null when nothing is known of it

private:
	SCMD13005 told;
};

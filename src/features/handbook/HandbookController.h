#pragma once
#include "net/messages/pt_13.h"

// The player's progress in all features that add to the hero's power, as calculated by the server.
class HandbookController {
public:
	void start();
	void requestHandbookInfo();

	const HandbookProgress &getHandbookInfo() const { return handbookInfo; }
	const DATA_HANDBOOK_INFO *getHandbookPowerInfoById(int index) const; // null if the server sent nothing about it

private:
	HandbookProgress handbookInfo;
};

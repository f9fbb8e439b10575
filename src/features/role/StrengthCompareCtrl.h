#pragma once
#include "net/messages/pt_13.h"

// The sources of power of the player and of another player.
class StrengthCompareCtrl {
public:
	void start();
	void requestStrengthInfo(ObjId playerId);
	const PowerComparison &getStrengthInfo() const { return info; } // of the last reply

private:
	PowerComparison info;
};

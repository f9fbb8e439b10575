#pragma once
#include "engine/Timers.h"

class DialogUI;
using StaminaTerms = struct SCMD13041;

// Tells in the panel of BuyPsUI when stamina recovers, and how often the player has bought some today.
class StaminaRecovery {
public:
	explicit StaminaRecovery(const DialogUI &screen) : screen(screen) {}

	void updateNodeCheck(const StaminaTerms &terms); // also starts the countdowns

private:
	void updateTime();
	void showTimes();

	const DialogUI &screen;
	bool isRecovering = false;
	int secondsPerPoint = 0, secondsToNextPoint = 0, secondsToLastPoint = 0;
	Timer clock;
};

#pragma once
#include "features/duel/DuelResult.h"
#include "net/messages/pt_23.h"

class Gauge;

// The result of a ladder fight. An abacus shows the points, and a bar moves the player up through the positions.
class PvpResultUI : public Screen<PvpResultUI, DuelResult> {
public:
	static constexpr const char *NAME = "PvpResultUI";
	explicit PvpResultUI(const MatchedDuelResult &result);
	void initUI() override;

private:
	void showGainedPoints();
	void showLadderPosition();
	void advanceExpBar();

	const MatchedDuelResult result;
	int position, exp, limit; // the values on display, which start as they were before the fight
	Gauge *bar = nullptr;
};

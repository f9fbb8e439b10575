#pragma once
#include "features/duel/DuelResult.h"
#include "net/messages/pt_23.h"

class Gauge;

// What a fight of the ladder was worth, reckoned on an abacus, and how it moves the player from position to position.
class PvpResultUI : public Screen<PvpResultUI, DuelResult> {
public:
	static constexpr const char *NAME = "PvpResultUI";
	explicit PvpResultUI(const SCMD23104 &result);
	void initUI() override;

private:
	void showSums();
	void showPosition();
	void climb();

	const SCMD23104 result;
	int position, exp, limit; // as far as the climb has come; at first as before the fight
	Gauge *bar = nullptr;
};

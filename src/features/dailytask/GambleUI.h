#pragma once
#include "features/dailytask/DiceGamble.h"

// The gamble of the board.
class GambleUI : public Screen<GambleUI, DiceGamble> {
public:
	static constexpr const char *NAME = "GambleUI";
	GambleUI();
	void initUI() override;
	void destroy(bool keepTextures) override;

protected:
	void wager(int side) override;
};

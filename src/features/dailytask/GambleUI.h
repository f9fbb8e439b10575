#pragma once
#include "features/dailytask/DiceGamble.h"

// The bet on three dice in the board game.
class GambleUI : public Screen<GambleUI, DiceGamble> {
public:
	static constexpr const char *NAME = "GambleUI";
	GambleUI();
	void initUI() override;
	void destroy(bool keepTextures) override;

protected:
	void sendBet(int side) override;
};

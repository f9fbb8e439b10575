#pragma once
#include "features/dailytask/DiceGamble.h"
#include "net/messages/pt_45.h"

// A bet on three dice against a soldier who visits the barracks. The player may also leave without a bet.
class CampGambleUI : public Screen<CampGambleUI, DiceGamble> {
public:
	static constexpr const char *NAME = "CampGambleUI";
	explicit CampGambleUI(const DATA_CAMP_VISITOR &soldier) : Screen("赌大小"), soldier(soldier) {}
	void initUI() override;
	void destroy(bool keepTextures) override;

protected:
	void sendBet(int side) override;

private:
	void onGambleReply(const BarracksDicePlayed &reply);

	const DATA_CAMP_VISITOR soldier;
	int coinsWon = 0;
};

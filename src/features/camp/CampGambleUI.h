#pragma once
#include "features/dailytask/DiceGamble.h"
#include "net/messages/pt_45.h"

// A soldier of the barracks bets on three dice. Who doesn't care to may leave him standing.
class CampGambleUI : public Screen<CampGambleUI, DiceGamble> {
public:
	static constexpr const char *NAME = "CampGambleUI";
	explicit CampGambleUI(const DATA_CAMP_VISITOR &soldier) : Screen("赌大小"), soldier(soldier) {}
	void initUI() override;
	void destroy(bool keepTextures) override;

protected:
	void wager(int side) override;

private:
	void play(const SCMD45010 &told);

	const DATA_CAMP_VISITOR soldier;
	int won = 0; // coins
};

#pragma once
#include "net/messages/pt_45.h"
#include "ui/Screen.h"

// The bank, where the player buys coins for gold. A pair of scales shows the trade. The first trade of a day is free.
class CampBankUI : public Screen<CampBankUI> {
public:
	static constexpr const char *NAME = "CampBankUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void onTraded(const GoldExchangedAtBank &trade);
	void playBonusEffect(int multiplier);
	void animateScalesTo(float degrees); // swings the scales until they rest at this angle
	void setScalesAngle(float degrees); // tilts the scales at once; above 0 the coins are heavier

	float tilt = 0;
};

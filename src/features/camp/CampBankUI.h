#pragma once
#include "net/messages/pt_45.h"
#include "ui/Screen.h"

// The bank: gold for coins, which a pair of scales weighs. The first trade of a day is free.
class CampBankUI : public Screen<CampBankUI> {
public:
	static constexpr const char *NAME = "CampBankUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void onTraded(const SCMD45020 &trade);
	void celebrate(int times);
	void swing(float degrees); // until the scales rest so
	void tip(float degrees); // them and their pans; above 0 the coins weigh more

	float tilt = 0;
};

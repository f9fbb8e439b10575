#pragma once
#include "features/role/FunctionStrip.h"
#include "net/messages/pt_13.h"
#include "ui/Screen.h"

// Compares the player's power with another player's, one source at a time.
class StrengthCompareUI : public Screen<StrengthCompareUI> {
public:
	static constexpr const char *NAME = "StrengthCompareUI";
	explicit StrengthCompareUI(ObjId player) : player(player) {}

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void showPlayer(const char *nodeName, const DATA_PLAYER_POWER_INFO &powerInfo);
	void showSelectedCategory();
	void showPowerBar(const char *nodeName, int power, int higherPower);

	const ObjId player;
	std::optional<FunctionStrip> strip;
	int category = 1; // number of the selected source of power
};

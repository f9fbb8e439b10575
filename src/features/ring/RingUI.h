#pragma once
#include "net/ObjId.h"
#include "ui/Screen.h"

struct DATA_RING_DEFENDER;

// The ring's screen in town: three opponents that the player can challenge, and his own rank, fights and cooldown.
class RingUI : public Screen<RingUI> {
public:
	static constexpr const char *NAME = "RingUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void showDefenders();

private:
	void showDefender(int slot, const DATA_RING_DEFENDER *defender);
	void selectDefender(int slot);
	void challengeSelected();
	void askToBuyFights();
	void askToClearCooldown();
	void askToRefreshDefenders();

	ObjId selected; // 0 for none
};

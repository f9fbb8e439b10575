#pragma once
#include "net/ObjId.h"
#include "ui/Screen.h"

struct DATA_RING_DEFENDER;

// The ring in town: three whom the player may challenge, each on his post, and what he has to know before.
class RingUI : public Screen<RingUI> {
public:
	static constexpr const char *NAME = "RingUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void showDefenders();

private:
	void showDefender(int slot, const DATA_RING_DEFENDER *who);
	void select(int slot);
	void challenge();
	void buyTimes();
	void clearCooldown();
	void refreshDefenders();

	ObjId selected; // 0 for none
};

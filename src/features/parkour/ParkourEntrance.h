#pragma once
#include "ui/Screen.h"

class ListItem;
struct ParkourBarrierRow;

// The runner's entrance: the roads with their rewards, and the hero on his mount.
class ParkourEntrance : public Screen<ParkourEntrance> {
public:
	static constexpr const char *NAME = "ParkourEntrance";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void listRoads();
	void select(const ParkourBarrierRow &road);
	void showMount();
	void run() const;
	static void buyToken();

	const ParkourBarrierRow *road = nullptr;
	int mount = 0;
};

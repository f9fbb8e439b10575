#pragma once
#include "ui/Screen.h"

class ListItem;
struct ParkourBarrierRow;

// The start: the hero in his saddle behind a rope, and the gates of the roads.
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

	const ParkourBarrierRow *road = nullptr; // the chosen one
	int mount = 0; // that stands there
};

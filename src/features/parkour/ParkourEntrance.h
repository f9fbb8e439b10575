#pragma once
#include "ui/Screen.h"

class ListItem;
struct ParkourBarrierRow;

// The runner's entrance: the courses with their rewards, and the hero on his mount.
class ParkourEntrance : public Screen<ParkourEntrance> {
public:
	static constexpr const char *NAME = "ParkourEntrance";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void createCourseList();
	void selectCourse(const ParkourBarrierRow &newCourse);
	void showMount();
	void startRun() const;
	static void askToBuyToken();

	const ParkourBarrierRow *selectedCourse = nullptr;
	int shownMount = 0;
};

#pragma once
#include "features/mount/MountEvents.h"
#include "ui/Screen.h"

// Trains the mount for gold, once or several times, and shows the experience gained by each training.
class GoldTrainMountUI : public Screen<GoldTrainMountUI> {
public:
	static constexpr const char *NAME = "GoldTrainMountUI";

	void initUI() override;
	void refresh() override;

private:
	void selectTrainingCount(int choice);
	void showExp(int level, int exp);
	void showTrainingSteps(const std::vector<DATA_MOUNT_TRAIN_STEP> &steps);
	void showTrainingStep(const DATA_MOUNT_TRAIN_STEP &step);

	int selectedChoice = 1;
};

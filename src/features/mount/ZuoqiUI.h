#pragma once
#include "features/mount/MountRules.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// The screen of the mounts: their list, the selected mount with the hero, and the training.
class ZuoqiUI : public Screen<ZuoqiUI> {
public:
	static constexpr const char *NAME = "ZuoqiUI";

	void initUI() override;
	void refresh() override; // keeps the chosen mount

	void playUpgradeAction();
	void onRecJinjie(bool isLent = false); // the player has a new mount: of the next rank, or a lent one

private:
	void setUpButtons();
	void renderMount(ListItem &cell, const MountRow &mount);
	void renderRankState(Layout &form, const MountRow &mount);
	void renderLentState(Layout &form, const MountRow &mount);
	void selectMount(const MountRow &mount);
	void selectRow(int position); // 1 for the first row
	void refreshTraining();
	void refreshEquipButton();
	void refreshMountFigure(int mountId);
	void rideOrActivate();
	void openMountEquip();

	List<const MountRow *> *mounts = nullptr;
	const MountRow *selected = nullptr;
	std::pair<int, bool> shownMount; // the mount on display, and whether the hero rides it
};

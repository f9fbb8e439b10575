#pragma once
#include "features/general/GeneralPanel.h"
#include "ui/Screen.h"

// The player's generals: the chosen one before the lamp of the camp, his worth on a scroll beside him.
class GeneralUI : public Screen<GeneralUI> {
public:
	static constexpr const char *NAME = "GeneralUI";
	GeneralUI() = default;
	explicit GeneralUI(const ScreenArg &arg) : whenBuilt(arg.built) {}

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void resizeStage() override;
	Node *pointAt(const std::string &button) override; // what sends him out, until he is

private:
	void initControls();
	void renderGeneral(ListItem &cell, int id);
	void fillList();
	void fillPanel();
	const GeneralInfo *info() const; // of the chosen one, as he is now

	std::function<void()> whenBuilt;
	List<int> *generals = nullptr;
	std::optional<GeneralPanel> panel;
	int selected = 0; // his row, 0 for nobody
};

#pragma once
#include "features/general/GeneralPanel.h"
#include "ui/Screen.h"

// The player's generals: a list, and the selected one with attributes and skill.
class GeneralUI : public Screen<GeneralUI> {
public:
	static constexpr const char *NAME = "GeneralUI";
	GeneralUI() = default;
	// The number is the id of the general to select. By default, that is the first one.
	explicit GeneralUI(const ScreenArg &arg) : whenBuilt(arg.onBuilt), selected(arg.number.value_or(0)) {}

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void resizeStage() override;
	// Returns the button with this name until the selected general fights beside the hero, then null.
	Node *findTutorialTarget(const std::string &button) override;

private:
	void initButtons();
	void renderGeneral(ListItem &cell, int id);
	void fillList();
	void showSelectedGeneral();
	const GeneralInfo *info() const; // the latest record of the selected general

	std::function<void()> whenBuilt;
	List<int> *generals = nullptr;
	std::optional<GeneralPanel> panel;
	int selected = 0; // id of the selected general's table row, or 0
};

#pragma once
#include "config/tables/GeneralCfg.h"
#include "features/general/GeneralPanel.h"
#include "ui/Screen.h"

// Details of any general, including generals that the player doesn't have yet.
class GeneralDetailUI : public Screen<GeneralDetailUI> {
public:
	static constexpr const char *NAME = "GeneralDetailUI";
	explicit GeneralDetailUI(const GeneralRow &general) : general(general) {}

	void initUI() override;
	void refresh() override;
	// Returns the button that activates the general, or null if the general is already active.
	Node *findTutorialTarget(const std::string &) override;

private:
	// The latest record of the general, or null if the player doesn't have this one.
	const GeneralInfo *info() const { return the<GeneralController>().get_general_info(general.id); }
	void addStarOrActivate();

	const GeneralRow &general;
	std::optional<GeneralPanel> panel;
};

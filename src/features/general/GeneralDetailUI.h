#pragma once
#include "config/tables/GeneralCfg.h"
#include "features/general/GeneralPanel.h"
#include "ui/Screen.h"

// One general, also one who isn't won yet.
class GeneralDetailUI : public Screen<GeneralDetailUI> {
public:
	static constexpr const char *NAME = "GeneralDetailUI";
	explicit GeneralDetailUI(const GeneralRow &general) : general(general) {}

	void initUI() override;
	void refresh() override;
	Node *pointAt(const std::string &) override; // what wins him, until he is won

private:
	const GeneralInfo *info() const { return the<GeneralController>().get_general_info(general.id); }
	void upStar();

	const GeneralRow &general;
	std::optional<GeneralPanel> panel;
};

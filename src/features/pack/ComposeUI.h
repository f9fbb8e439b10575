#pragma once
#include "config/tables/ComposeCfg.h"
#include "ui/Screen.h"

// Makes better goods of a material, once or as often as the bag allows. By name it is opened with the material's id.
class ComposeUI : public Screen<ComposeUI> {
public:
	static constexpr const char *NAME = "ComposeUI";
	explicit ComposeUI(const ComposeRow &rule) : rule(rule) {}
	static void showFor(int material); // nothing when it can't be composed

	void initUI() override;
	void refresh() override;

private:
	void fillCounts();

	const ComposeRow rule;
};

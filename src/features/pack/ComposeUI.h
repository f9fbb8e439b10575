#pragma once
#include "config/tables/ComposeCfg.h"
#include "ui/Screen.h"

// Composes better goods from a material, once or as often as the bag allows. Other screens open it by Screens::show
// with the material's id.
class ComposeUI : public Screen<ComposeUI> {
public:
	static constexpr const char *NAME = "ComposeUI";
	explicit ComposeUI(const ComposeRow &rule) : rule(rule) {}
	static void showForMaterial(int materialId); // does nothing if the material can't be composed

	void initUI() override;
	void refresh() override;

private:
	void updateCountsAndCost();

	const ComposeRow rule;
};

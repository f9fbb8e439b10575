#pragma once
#include "features/target/TargetTitles.h"
#include "ui/Screen.h"
#include "ui/widgets/Tab.h"

// The book of the road: the growth targets with their rewards, and a guide to the features that make the player
// stronger or yield resources.
class TargetUI : public Screen<TargetUI> {
public:
	static constexpr const char *NAME = "TargetUI";
	enum Page { Targets = 1, Strategy };
	explicit TargetUI(const ScreenArg &arg = {}) : initialTab(arg.number) {}

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	struct StrategyEntry;
	void showTarget(const Target &target);
	void initStrategyTab();
	void openStrategyScreen(const StrategyEntry &entry);

	const std::optional<int> initialTab;
	Tab tabs;
	std::optional<TargetTitles> titles;
	const TargetRow *selected = nullptr;
	List<const StrategyEntry *> *entryList = nullptr;
};

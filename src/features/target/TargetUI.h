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
	explicit TargetUI(const ScreenArg &arg = {}) : asked(arg.number) {}

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	struct Way;
	void show(const Target &target);
	void initStrategy();
	void follow(const Way &way);

	const std::optional<int> asked;
	Tab tabs;
	std::optional<TargetTitles> titles;
	const TargetRow *selected = nullptr;
	List<const Way *> *ways = nullptr;
};

#pragma once
#include "features/target/TargetTitles.h"
#include "ui/Screen.h"
#include "ui/widgets/Tab.h"

// The book of the road: how far the player has come and what that brings him, and where to go for whatever he lacks.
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

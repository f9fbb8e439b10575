#pragma once
#include "ui/Screen.h"
#include "ui/widgets/List.h"

struct WingRow;
class RoleGraph;

// The wings for the hero's career. Shows each one on the hero, its attributes, and where to get it.
class WingUI : public Screen<WingUI> {
public:
	static constexpr const char *NAME = "WingUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override; // keeps the selected wing
	void destroy(bool keepTextures) override;

private:
	void renderWing(ListItem &cell, const WingRow &wing);
	void select(const WingRow &wing);
	void showTime(const WingRow &wing, int state);
	void showGains(const WingRow &wing);
	void act();

	List<const WingRow *> *wings = nullptr;
	const WingRow *selected = nullptr;
	std::shared_ptr<RoleGraph> hero;
};

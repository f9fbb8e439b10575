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
	void selectWing(const WingRow &wing);
	void showTimeLeft(const WingRow &wing, int wingState);
	void showAttributes(const WingRow &wing);
	void addAttributeLabels(const std::string &name, const std::string &value, Vec2 position);
	void toggleWearingOrShowSource();

	List<const WingRow *> *wings = nullptr;
	const WingRow *selectedWing = nullptr;
	std::shared_ptr<RoleGraph> hero;
};

#pragma once
#include "ui/Screen.h"
#include "ui/widgets/List.h"

struct WorldBoss;

// The grades of the world boss, each with its time and a button to enter.
class WorldBossUI : public Screen<WorldBossUI> {
public:
	static constexpr const char *NAME = "WorldBossUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void renderBoss(ListItem &cell, const WorldBoss &boss);
	static void enter(int grade);

	List<WorldBoss> *bosses = nullptr;
};

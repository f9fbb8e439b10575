#pragma once
#include "ui/Screen.h"
#include "ui/widgets/List.h"

struct WorldBoss;

// The world boss's grades, each with its hour: to one of them the player may go.
class WorldBossUI : public Screen<WorldBossUI> {
public:
	static constexpr const char *NAME = "WorldBossUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void showBoss(ListItem &cell, const WorldBoss &boss);

	List<WorldBoss> *bosses = nullptr;
};

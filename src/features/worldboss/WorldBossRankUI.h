#pragma once
#include "net/messages/pt_52.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// Who did a boss how much harm, and what that brought him.
class WorldBossRankUI : public Screen<WorldBossRankUI> {
public:
	static constexpr const char *NAME = "WorldBossRankUI";
	explicit WorldBossRankUI(int grade = 0) : grade(grade) {} // 0: of the fight that was told last

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	using Ranking = List<DATA_WORLDBOSS_RANK_DETAIL>;
	Ranking &list(const char *place, int rows);

	const int grade;
	Ranking *all = nullptr, *own = nullptr, *last = nullptr;
};

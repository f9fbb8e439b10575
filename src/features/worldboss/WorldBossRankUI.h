#pragma once
#include "net/messages/pt_52.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// The players' ranking by damage to a boss, with their rewards.
class WorldBossRankUI : public Screen<WorldBossRankUI> {
public:
	static constexpr const char *NAME = "WorldBossRankUI";
	// Without a grade, shows the last ranking that the server has sent.
	explicit WorldBossRankUI(std::optional<int> grade = {}) : grade(grade) {}

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	using Ranking = List<DATA_WORLDBOSS_RANK_DETAIL>;
	Ranking &createRankList(const char *nodeName, int rowCount);
	static void showSingleRow(Ranking &list, const DATA_WORLDBOSS_RANK_DETAIL &player);

	const std::optional<int> grade;
	Ranking *bestPlayers = nullptr, *ownRow = nullptr, *lastHitRow = nullptr;
};

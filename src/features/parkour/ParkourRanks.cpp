/*
 * Draws the ranking that belongs to the chosen tab. The rankings were handed over when the screen
 * was created, so a change of tab only looks one up and rebuilds the list. The longest distance is
 * determined before the lanes are drawn, because each mount is placed in proportion to it.
 */
#include "features/parkour/ParkourRanks.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "ui/Formats.h"
#include "ui/widgets/List.h"
#include "ui/widgets/Tab.h"

namespace {
void renderLane(ListItem &cell, const ParkourRanking::Runner &runner, bool isOwn, int longestDistance)
{
	Layout &form = cell.load("ui/parkour/ranks_item");
	// Only even ranks have a background, so that neighbouring lanes differ.
	form.node("bg").setVisible(runner.rank % 2 == 0);
	form.node("nodeOwn").setVisible(isOwn);
	form.node<Label>("rank").setText(std::to_string(runner.rank));
	form.node<Label>("name").setText(runner.name);
	form.node<Label>("level").setText(levelText(runner.level));
	form.node<Label>("career").setText(getCareerStr(runner.career));
	form.node<Label>("distance").setText(std::to_string(runner.distance) + text("parkour.dist"));
	form.node<Label>("score").setText(std::to_string(runner.score) + text("parkour.score"));

	constexpr int MOUNT_PICTURES = 5;
	constexpr float LANE_LENGTH = 360;
	// The pictures repeat: rank 5 has picture 5, and rank 6 has picture 1 again. Ranks must start
	// at 1, since 0 would give picture 0.
	const int pictureNumber = 1 + (runner.rank - 1) % MOUNT_PICTURES;
	auto &mount = form.node<Sprite>("sprMount");
	mount.setFrame("runner_mount" + std::to_string(pictureNumber) + ".png");
	// If the longest distance is 1000, a runner with 500 moves by 180, half the lane. The test
	// avoids a division by zero when nobody has covered any distance.
	if(longestDistance > 0)
		mount.setX(mount.position().x + LANE_LENGTH * runner.distance / longestDistance);
}
}

void ParkourRanks::initUI()
{
	Tab({.items = nodes<MenuItem>({"btnRank1", "btnRank2", "btnRank3"}),
		 .clickHandler = [this](int tab, int) { showRankType(tab); }});
}

void ParkourRanks::showRankType(int type)
{
	node("nodeRankList").removeChildren();
	const auto ranking = rankings.find(type);
	if(ranking == rankings.end())
		return;

	const auto &runners = ranking->second.rank_players;
	const int ownRank = ranking->second.player_rank;
	int longestDistance = 0;
	for(auto &runner : runners)
		longestDistance = std::max(longestDistance, runner.distance);

	auto &list = List<ParkourRanking::Runner>::createIn(
		node("nodeRankList"), {.repeat_y = 10, .direction = DIRECTION_VERTICAL, .enable_scroll = false});
	// Both values are captured by copy, because the handler stays with the list after this method
	// has returned.
	list.renderItemHandler = [ownRank, longestDistance](ListItem &cell, const ParkourRanking::Runner &runner) {
		renderLane(cell, runner, runner.rank == ownRank, longestDistance);
	};
	list.set_data(runners);
	node<Label>("ttfMyRank").setText(std::to_string(ownRank));
}

#include "features/parkour/ParkourRanks.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "ui/Formats.h"
#include "ui/widgets/List.h"
#include "ui/widgets/Tab.h"

namespace {
constexpr int LANES = 10, MOUNTS = 5;
constexpr float TRACK = 360; // length of a lane

void renderLane(ListItem &cell, const ParkourRanking::Runner &runner, bool own, int longest)
{
	Layout &form = cell.load("ui/parkour/ranks_item");
	form.node("bg").setVisible(runner.rank % 2 == 0);
	form.node("nodeOwn").setVisible(own);
	form.node<Label>("rank").setText(std::to_string(runner.rank));
	form.node<Label>("name").setText(runner.name);
	form.node<Label>("level").setText(levelText(runner.level));
	form.node<Label>("career").setText(getCareerStr(runner.career));
	form.node<Label>("distance").setText(std::to_string(runner.distance) + text("parkour.dist"));
	form.node<Label>("score").setText(std::to_string(runner.score) + text("parkour.score"));
	auto &mount = form.node<Sprite>("sprMount");
	mount.setFrame("runner_mount" + std::to_string(1 + (runner.rank - 1) % MOUNTS) + ".png");
	mount.setX(mount.position().x + (longest > 0 ? TRACK * runner.distance / longest : 0));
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
	const int own = ranking->second.player_rank;
	int longest = 0;
	for(auto &runner : runners)
		longest = std::max(longest, runner.distance);
	auto &list = List<ParkourRanking::Runner>::createIn(
		node("nodeRankList"), {.repeat_y = LANES, .direction = DIRECTION_VERTICAL, .enable_scroll = false});
	list.renderItemHandler = [own, longest](ListItem &cell, const ParkourRanking::Runner &runner) {
		renderLane(cell, runner, runner.rank == own, longest);
	};
	list.set_data(runners);
	node<Label>("ttfMyRank").setText(std::to_string(own));
}

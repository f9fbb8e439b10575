#include "features/pvp/PvpResultUI.h"
#include "config/tables/PvpCfg.h"
#include "engine/Action.h"
#include "engine/Gauge.h"
#include "engine/Label.h"
#include "features/pvp/PvpController.h"

namespace {
constexpr double STEP = 0.02; // seconds per point of experience
constexpr int RODS = 6, MOST = 6; // rods of the abacus, and the most beads on each
constexpr float BEAD = 21;
constexpr Size BAR{302, 18};
}

PvpResultUI::PvpResultUI(const SCMD23104 &result) : Screen(result.fight_result == 1), result(result)
{
	const SCMD23100 &before = the<PvpController>().selfInfo();
	position = before.position_lv;
	exp = before.exp;
	limit = before.exp_limit;
}

void PvpResultUI::initUI()
{
	DuelResult::initUI();
	showGainedPoints();
	for(const char *name : {"ttfExtraRewardTimeSlot1", "ttfExtraRewardTimeSlot2"})
		node(name).setVisible(result.is_extra_reward_timeslot == 1);
	bar = &node("nodeProgress").addNew<Gauge>("common_bar_green.png");
	bar->stretchTo(BAR);
	showLadderPosition();
	bar->run(forever(sequence(wait(STEP), call([this] { advanceExpBar(); }))));
}

void PvpResultUI::showGainedPoints()
{
	const struct {
		const char *label;
		int sum, bead; // bead: the value of a single bead
		const char *sign = "+";
	} rows[RODS] = {{"ttfBaseExp", result.base_exp, 6},
					{"ttfExtraBaseExp", result.extra_base_exp, 6},
					{"ttfWinStreakExp", result.win_streak_exp, 6},
					{"ttfDailyWinStreak", result.daily_win_streak, 1, ""},
					{"ttfTotalExp", result.total_exp, 18},
					{"ttfTotalSpirit", result.total_spirit, 24}};
	constexpr int PARTS = 4; // the first PARTS rows are details, the others are totals
	for(int i = 0; i < RODS; i++) {
		const auto &row = rows[i];
		node<Label>(row.label).setText(row.sign + std::to_string(row.sum));
		Node &rod = node("nodeRod" + std::to_string(i + 1));
		for(int bead = 0; bead < std::min((row.sum + row.bead - 1) / row.bead, MOST); bead++)
			rod.addNew<Sprite>(i < PARTS ? "pvp_bead.png" : "pvp_bead_red.png").setX(-BEAD * bead);
	}
	for(Sprite *badge : nodes<Sprite>({"sprRewardFactor1", "sprRewardFactor2"})) {
		badge->setVisible(result.reward_factor == 2 || result.reward_factor == 3);
		badge->setFrame(result.reward_factor == 3 ? "longzhanbahuang_3bei.png" : "longzhanbahuang_2bei.png");
	}
}

void PvpResultUI::showLadderPosition()
{
	const PvpPositionRow *row = the<PvpCfg>().get_position(limit > 0 ? position : result.position_lv);
	node<Label>("ttfPositionName").setText(row ? row->name : "");
	bar->setPercent(limit > 0 ? 100.f * exp / limit : 100);
}

// Moves the bar by one point of experience. At the last position, the bar stays full.
void PvpResultUI::advanceExpBar()
{
	const bool there = position == result.position_lv && exp == result.pvp_exp;
	if(there || limit <= 0)
		return bar->stopActions();
	if(exp + 1 < limit)
		exp++;
	else {
		const PvpPositionRow *next = the<PvpCfg>().get_position(++position);
		exp = 0;
		limit = next ? next->exp_limit : 0;
	}
	showLadderPosition();
}

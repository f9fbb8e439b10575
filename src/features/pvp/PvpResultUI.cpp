#include "features/pvp/PvpResultUI.h"
#include "config/tables/PvpCfg.h"
#include "engine/Action.h"
#include "engine/Gauge.h"
#include "engine/Label.h"
#include "features/pvp/PvpController.h"

namespace {
// A rod of the abacus. Its beads show an amount.
struct AbacusRod {
	const char *label;
	int amount, amountPerBead;
	const char *sign = "+";
};

void addBeads(Node &rod, const char *frame, int count)
{
	constexpr float BEAD_WIDTH = 21;
	for(int i = 0; i < count; i++)
		rod.addNew<Sprite>(frame).setX(-BEAD_WIDTH * i);
}
}

PvpResultUI::PvpResultUI(const MatchedDuelResult &result) : Screen(result.fight_result == 1), result(result)
{
	const MatchedDuelState &oldInfo = the<PvpController>().selfInfo();
	position = oldInfo.position_lv;
	exp = oldInfo.exp;
	limit = oldInfo.exp_limit;
}

void PvpResultUI::initUI()
{
	constexpr Size BAR_SIZE{302, 18};
	constexpr double SECONDS_PER_POINT = 0.02;
	DuelResult::initUI();
	showGainedPoints();
	for(const char *name : {"ttfExtraRewardTimeSlot1", "ttfExtraRewardTimeSlot2"})
		node(name).setVisible(result.is_extra_reward_timeslot == 1);

	bar = &node("nodeProgress").addNew<Gauge>("common_bar_green.png");
	bar->stretchTo(BAR_SIZE);
	showLadderPosition();
	bar->run(forever(sequence(wait(SECONDS_PER_POINT), call([this] { advanceExpBar(); }))));
}

void PvpResultUI::showGainedPoints()
{
	constexpr int RODS = 6, MAX_BEADS = 6;
	constexpr int DETAILS = 4; // the first rods show details, the others totals
	const AbacusRod rods[RODS] = {{"ttfBaseExp", result.base_exp, 6},
								  {"ttfExtraBaseExp", result.extra_base_exp, 6},
								  {"ttfWinStreakExp", result.win_streak_exp, 6},
								  {"ttfDailyWinStreak", result.daily_win_streak, 1, ""},
								  {"ttfTotalExp", result.total_exp, 18},
								  {"ttfTotalSpirit", result.total_spirit, 24}};
	for(int i = 0; i < RODS; i++) {
		const AbacusRod &rod = rods[i];
		node<Label>(rod.label).setText(rod.sign + std::to_string(rod.amount));
		const int neededBeads = (rod.amount + rod.amountPerBead - 1) / rod.amountPerBead; // rounded up
		const char *beadFrame = i < DETAILS ? "pvp_bead.png" : "pvp_bead_red.png";
		addBeads(node("nodeRod" + std::to_string(i + 1)), beadFrame, std::min(neededBeads, MAX_BEADS));
	}

	const bool isDoubled = result.reward_factor == 2, isTripled = result.reward_factor == 3;
	for(Sprite *badge : nodes<Sprite>({"sprRewardFactor1", "sprRewardFactor2"})) {
		badge->setVisible(isDoubled || isTripled);
		badge->setFrame(isTripled ? "longzhanbahuang_3bei.png" : "longzhanbahuang_2bei.png");
	}
}

void PvpResultUI::showLadderPosition()
{
	const bool isAtLastPosition = limit <= 0;
	const PvpPositionRow *row = the<PvpCfg>().get_position(isAtLastPosition ? result.position_lv : position);
	node<Label>("ttfPositionName").setText(row ? row->name : "");
	bar->setPercent(isAtLastPosition ? 100 : 100.f * exp / limit);
}

// Moves the bar by one point of experience. At the last position, the bar stays full.
void PvpResultUI::advanceExpBar()
{
	const bool isAtNewValue = position == result.position_lv && exp == result.pvp_exp;
	const bool isAtLastPosition = limit <= 0;
	if(isAtNewValue || isAtLastPosition)
		return bar->stopActions();

	exp++;
	if(exp >= limit) {
		position++;
		exp = 0;
		const PvpPositionRow *newPosition = the<PvpCfg>().get_position(position);
		limit = newPosition ? newPosition->exp_limit : 0;
	}
	showLadderPosition();
}

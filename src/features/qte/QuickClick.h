#pragma once
#include "core/Event.h"
#include "engine/Node.h"

class BattleNumFast;
class Gauge;
class MenuItem;
class Sprite;

// The settings of a tapping game.
struct TapGame {
	double seconds = 0;
	int buttons = 1; // 1 or 2
	int levels = 0;
	std::vector<int> tapsPerLevel; // total number of taps that reach each level, ascending
	std::function<void(int level)> onLevelReached; // called with each level that is reached, from 1
};

// While the hero performs a skill that gets stronger with each tap, one or two large buttons take all touches. The
// fight continues behind them. On keyboards and gamepads, the attack button counts as a tap.
class QuickClick : public Node {
public:
	explicit QuickClick(TapGame settings);

private:
	void addButton(Vec2 buttonPosition);
	void addProgressBar();
	void onClick();
	void showPraise(int level);
	void close();

	const TapGame game;
	const int total_click; // number of taps that fill the bar
	int click_num = 0, curLevel = 0;
	bool wasAttackHeld = true; // at first true, since the button that started the skill may still be held
	std::vector<BattleNumFast *> counters; // one for each colour
	std::vector<Sprite *> mStateSpr;
	Gauge *bar = nullptr;
	Subscription sceneSubscription;
};

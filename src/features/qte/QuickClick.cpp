/*
 * Counts taps for a limited time and reports each level they reach. Screen buttons and the attack
 * button both lead to onClick, which advances the level, fills the bar and animates the number and
 * the praise. The node replaces the attack buttons of the battle display when it is created and
 * gives them back in close, which runs when the time is up or the scene changes.
 */
#include "features/qte/QuickClick.h"
#include "battle/show/BattleNumFast.h"
#include "battle/show/SceneEffect.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "engine/Gauge.h"
#include "engine/Input.h"
#include "engine/Theatre.h"
#include "hud/FightingUI.h"
#include "hud/Huds.h"
#include "scene/SceneEvents.h"
#include "ui/NodeTools.h"
#include "ui/UnwantedTaps.h"
#include <utility>

namespace {
constexpr const char *COLORS[] = {"White", "Hit_Red", "Red", "Red"}; // by the level that the tap reaches
constexpr const char *PRAISE[] = {"common_jingcai.png", "common_wanmei.png"};

// Returns 0 if the settings have no levels, or fewer tap counts than levels. The bar then has no
// marks and is full from the first tap.
int getTapsForLastLevel(const TapGame &game)
{
	const bool hasLastLevel = game.levels > 0 && size_t(game.levels) <= game.tapsPerLevel.size();
	return hasLastLevel ? game.tapsPerLevel[game.levels - 1] : 0;
}

void setAttackButtonsReplaced(bool on)
{
	if(FightingUI *hud = the<Huds>().get<FightingUI>())
		hud->setQuickTimeEventRunning(on);
}
}

// `total_click` is computed from the member `game`, not from `settings`, which has been moved from
// by then. This relies on `game` being declared first.
QuickClick::QuickClick(TapGame settings) : game(std::move(settings)), total_click(getTapsForLastLevel(game))
{
	const Size screen = the<Theatre>().visibleSize();
	setSize(screen);
	blockTouchesBehind(*this);

	constexpr float BUTTON_DISTANCE = 100; // from the edge of the screen
	addButton({screen.width - BUTTON_DISTANCE, screen.height / 2});
	if(game.buttons > 1)
		addButton({BUTTON_DISTANCE, screen.height / 2});

	constexpr int DIGITS_FIGURE = 101;
	for(const char *color : COLORS) {
		auto &counter = addNew<BattleNumFast>(DIGITS_FIGURE, 3, color);
		counter.setPosition(screen.width / 2, screen.height / 2);
		counter.setVisible(false);
		counters.push_back(&counter);
	}
	addProgressBar();

	setAttackButtonsReplaced(true);
	sceneSubscription = the<Event>().Register(ON_ENTER_SCENE_PREPARE, [this](int64_t) { close(); });
	run(sequence(wait(game.seconds), call([this] { close(); })));
	everyFrame([this](double) {
		const bool isAttackHeld = the<Input>().pressedButtons().contains("buttonB");
		// Only the change from released to held counts, so holding the button down gives a single
		// tap.
		const bool isNewPress = isAttackHeld && !wasAttackHeld;
		wasAttackHeld = isAttackHeld;
		if(isNewPress)
			onClick();
	});
}

void QuickClick::addButton(Vec2 buttonPosition)
{
	constexpr int LIGHT_EFFECT = 200;
	auto &button = addNew<MenuItem>("common_qteanniu_Normal.png", "common_qteanniu_Selected.png");
	button.setPosition(buttonPosition);
	button.onTap = [this](int, MenuItem &) { onClick(); };

	const auto light = SceneEffect::create(LIGHT_EFFECT, {.removes = false});
	light->setBoneAnimationSpeedScale(3);
	light->setPosition(buttonPosition);
	add(light);
}

void QuickClick::addProgressBar()
{
	constexpr Size BAR_SIZE{420, 12}, FRAME_SIZE{436, 22};
	constexpr float BAR_Y = 50, PRAISE_Y = 90;
	const float centre = size().width / 2;
	addNew<Panel>("common_bar.png", FRAME_SIZE).setPosition(centre, BAR_Y);
	bar = &addNew<Gauge>("common_bar_gold.png");
	bar->stretchTo(BAR_SIZE);
	bar->setPosition(centre, BAR_Y);

	// A mark for each level before the last
	for(int level = 1; level < game.levels && total_click > 0; level++) {
		// The share of the bar at which the level lies, measured from its centre. With tap counts
		// of 10, 20 and 40, the first mark has a share of 0.25 and sits 105 to the left of the
		// centre.
		const float share = float(game.tapsPerLevel[level - 1]) / total_click;
		addNew<Sprite>("common_zhizhen.png").setPosition(centre + BAR_SIZE.width * (share - 0.5f), BAR_Y);
	}

	for(const char *image : PRAISE) {
		auto &praise = addNew<Sprite>(image);
		praise.setPosition(centre, PRAISE_Y);
		praise.setVisible(false);
		mStateSpr.push_back(&praise);
	}
}

void QuickClick::onClick()
{
	click_num++;
	// A tap raises the level by one at most. `curLevel` is the number of levels reached so far,
	// and thus also the index of the next one's tap count.
	const bool reachesLevel = size_t(curLevel) < game.tapsPerLevel.size() && click_num >= game.tapsPerLevel[curLevel];
	if(reachesLevel)
		curLevel++;
	bar->setPercent(total_click > 0 ? 100.f * click_num / total_click : 100);

	// Levels beyond the last colour keep using the last counter.
	BattleNumFast &shownCounter = *counters[std::min<size_t>(curLevel, counters.size() - 1)];
	for(BattleNumFast *counter : counters)
		counter->setVisible(counter == &shownCounter);
	shownCounter.setBattleNumber(click_num);
	// Quick taps would otherwise overlap with the animation of the tap before, so it is stopped
	// and the scale set back first.
	shownCounter.stopActions();
	shownCounter.setScale(2);
	shownCounter.run(sequence(scaleTo(0.08, 4), scaleTo(0.08, 2), scaleTo(0.04, 3), scaleTo(0.04, 2)));

	if(reachesLevel) {
		showPraise(curLevel);
		if(game.onLevelReached)
			game.onLevelReached(curLevel);
	}

	// At the last level, each further tap makes the praise bounce.
	const bool isLastLevel = curLevel > 0 && curLevel == game.levels;
	// On the tap that reaches the last level, this replaces the animation that showPraise has just
	// started, and the picture grows from scale 0 with the shorter timing.
	if(isLastLevel && size_t(curLevel) <= mStateSpr.size()) {
		Sprite &praise = *mStateSpr[curLevel - 1];
		praise.stopActions();
		praise.run(sequence(scaleTo(0.08, 1.25f), scaleTo(0.05, 1)));
	}
}

void QuickClick::showPraise(int level)
{
	// Levels count from 1, pictures from 0. A level without a picture hides the earlier praise and
	// shows nothing new.
	const size_t praiseIndex = level - 1;
	for(size_t index = 0; index < mStateSpr.size(); index++)
		mStateSpr[index]->setVisible(index == praiseIndex);
	if(praiseIndex >= mStateSpr.size())
		return;
	mStateSpr[praiseIndex]->setScale(0);
	mStateSpr[praiseIndex]->run(sequence(scaleTo(0.15, 1.25f), scaleTo(0.1, 1)));
}

void QuickClick::close()
{
	sceneSubscription.cancel();
	setAttackButtonsReplaced(false);
	// Comes last, since removing the node may release the last reference to it.
	remove();
}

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
#include <utility>

namespace {
constexpr const char *COLORS[] = {"White", "Hit_Red", "Red", "Red"}; // by the level that the tap reaches
constexpr const char *PRAISE[] = {"common_jingcai.png", "common_wanmei.png"};
constexpr int DIGITS = 101, BUTTON_LIGHT = 200; // ids of figures
constexpr float BUTTON_FROM_EDGE = 100, BAR_HEIGHT = 50, PRAISE_HEIGHT = 90;
constexpr Size BAR{420, 12};
constexpr float BED = 8, BED_HEIGHT = 22;

void setAttackButtonsReplaced(bool on)
{
	if(FightingUI *hud = the<Huds>().get<FightingUI>())
		hud->setQuickTimeEventRunning(on);
}
}

QuickClick::QuickClick(TapGame how)
	: game(std::move(how)),
	  total_click(
		  game.levels > 0 && size_t(game.levels) <= game.tapsPerLevel.size() ? game.tapsPerLevel[game.levels - 1] : 0)
{
	const Size screen = the<Theatre>().visibleSize();
	setSize(screen);
	swallowTouches(*this);
	addButton({screen.width - BUTTON_FROM_EDGE, screen.height / 2});
	if(game.buttons > 1)
		addButton({BUTTON_FROM_EDGE, screen.height / 2});
	for(const char *color : COLORS) {
		auto &counter = addNew<BattleNumFast>(DIGITS, 3, color);
		counter.setPosition(screen.width / 2, screen.height / 2);
		counter.setVisible(false);
		counters.push_back(&counter);
	}
	addProgressBar();
	setAttackButtonsReplaced(true);
	sceneSubscription = the<Event>().Register(ON_ENTER_SCENE_PREPARE, [this](int64_t) { close(); });
	run(sequence(wait(game.seconds), call([this] { close(); })));
	everyFrame([this](double) {
		if(!std::exchange(padHeld, the<Input>().pressedButtons().contains("buttonB")) && padHeld)
			onClick();
	});
}

void QuickClick::addButton(Vec2 at)
{
	auto &button = addNew<MenuItem>("common_qteanniu_Normal.png", "common_qteanniu_Selected.png");
	button.setPosition(at);
	button.onTap = [this](int, MenuItem &) { onClick(); };
	const auto light = SceneEffect::create(BUTTON_LIGHT, {.removes = false});
	light->setBoneAnimationSpeedScale(3);
	light->setPosition(at);
	add(light);
}

void QuickClick::addProgressBar()
{
	const float middle = size().width / 2;
	addNew<Panel>("common_bar.png", Size{BAR.width + 2 * BED, BED_HEIGHT}).setPosition(middle, BAR_HEIGHT);
	bar = &addNew<Gauge>("common_bar_gold.png");
	bar->stretchTo(BAR);
	bar->setPosition(middle, BAR_HEIGHT);
	for(int level = 1; level < game.levels && total_click > 0; level++)
		addNew<Sprite>("common_zhizhen.png")
			.setPosition(middle + BAR.width * (float(game.tapsPerLevel[level - 1]) / total_click - 0.5f), BAR_HEIGHT);
	for(const char *frame : PRAISE) {
		auto &praise = addNew<Sprite>(frame);
		praise.setPosition(middle, PRAISE_HEIGHT);
		praise.setVisible(false);
		mStateSpr.push_back(&praise);
	}
}

void QuickClick::onClick()
{
	click_num++;
	const bool rises = size_t(curLevel) < game.tapsPerLevel.size() && click_num >= game.tapsPerLevel[curLevel];
	curLevel += rises;
	bar->setPercent(total_click > 0 ? 100.f * click_num / total_click : 100);
	BattleNumFast &now = *counters[std::min<size_t>(curLevel, counters.size() - 1)];
	for(BattleNumFast *counter : counters)
		counter->setVisible(counter == &now);
	now.setBattleNumber(click_num);
	now.stopActions();
	now.setScale(2);
	now.run(sequence(scaleTo(0.08, 4), scaleTo(0.08, 2), scaleTo(0.04, 3), scaleTo(0.04, 2)));
	if(rises) {
		showPraise(curLevel);
		if(game.onLevelReached)
			game.onLevelReached(curLevel);
	}
	if(curLevel > 0 && curLevel == game.levels && size_t(curLevel) <= mStateSpr.size()) {
		Sprite &praise = *mStateSpr[curLevel - 1];
		praise.stopActions();
		praise.run(sequence(scaleTo(0.08, 1.25f), scaleTo(0.05, 1)));
	}
}

void QuickClick::showPraise(int level)
{
	for(size_t i = 0; i < mStateSpr.size(); i++)
		mStateSpr[i]->setVisible(int(i) + 1 == level);
	if(size_t(level) > mStateSpr.size())
		return;
	mStateSpr[level - 1]->setScale(0);
	mStateSpr[level - 1]->run(sequence(scaleTo(0.15, 1.25f), scaleTo(0.1, 1)));
}

void QuickClick::close()
{
	sceneSubscription.cancel();
	setAttackButtonsReplaced(false);
	remove();
}

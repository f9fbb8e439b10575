#include "features/dailytask/DiceGamble.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "ui/FloatingMsg.h"
#include <utility>

namespace {
constexpr int DICE = 3, FACES = 6;
// Corrections of the dice's positions after their throw animations.
constexpr Vec2 FALLS_BACK[] = {{-50, -10}, {-50, 70}, {50, 20}};
}

GambleDice::GambleDice(int number, int face, std::function<void()> onStopped)
	: Graph(DIE_FIGURE), number(number), face(face), lies(std::move(onStopped))
{
}

void GambleDice::initAfterResLoaded()
{
	runAnimation("throw" + std::to_string(number));
}

void GambleDice::animationHandler(const std::string &movement)
{
	if(movement == "throw" + std::to_string(number)) {
		setPosition(position() - FALLS_BACK[number - 1]);
		return runAnimation("throwRun" + std::to_string(face));
	}
	run(sequence(wait(DIE_LIES), call([this] { callIfSet(lies); })));
}

// ---------------------------------------------------------------- the gambling screen

void DiceGamble::initUI()
{
	node<Label>("labelTitle").setText(title);
	for(const char *hidden : {"nodeMenuClose", "sprCoin1", "sprCoin2"})
		node(hidden).setVisible(false);
	on("menuItemBig", [this](int side) { placeBet(side); });
	on("menuItemSmall", [this](int side) { placeBet(side); });
	onButton("menuItemEndGamble", [this] { endGamble(); });
	onButton("onClose", [this] { endGamble(); });
}

void DiceGamble::placeBet(int side)
{
	constexpr double PATIENCE = 10;
	the<SoundManager>().playButtonClickEffect();
	node("sprCoin" + std::to_string(side)).setVisible(true);
	for(Node *button : node("menuGamble").children())
		if(auto *item = dynamic_cast<MenuItem *>(button))
			item->setEnabled(false);
	node("menuGamble").run(sequence(wait(PATIENCE), call([this] {
										if(!isRolling)
											node("nodeMenuClose").setVisible(true);
									})));
	sendBet(side);
}

void DiceGamble::onBetRefused()
{
	showFailMsg("");
	node("nodeMenuClose").setVisible(true);
}

void DiceGamble::onGambleResult(const Outcome &outcome)
{
	if(std::exchange(isRolling, true))
		return;
	Node &table = node("nodeDice");
	std::vector<DATA_RICH_GAMBLE_POINT> dice;
	for(auto &it : outcome.points)
		if(it.times >= 1 && it.times <= DICE && it.point >= 1 && it.point <= FACES)
			dice.push_back(it);
		else
			ccerr("invalid result of a bet: die %d shows %d", it.times, it.point);
	if(dice.empty())
		return announceOutcome(outcome);
	node("sprCup").run(parallel(ease(Ease::out, moveBy(0.3, {148, 86})), rotateTo(0.3, 28)));
	the<SoundManager>().playEffect("sound/ui/throw_dice.wav");
	for(auto &it : dice) {
		const bool last = &it == &dice.back();
		table
			.addNew<GambleDice>(it.times, it.point,
								last ? std::function<void()>([=, this] { announceOutcome(outcome); }) : nullptr)
			.loadAnimate();
	}
}

void DiceGamble::announceOutcome(const Outcome &outcome)
{
	constexpr TextStyle LARGE{.size = 60, .outline = 4};
	constexpr Rgb LAMP{255, 217, 120}, VERMILION{244, 128, 90};
	winCoin = outcome.coin;
	node("nodeMenuClose").setVisible(true);
	auto &words = node("nodeTips").addNew<Label>(text(outcome.won ? "camp.gamble_win" : "camp.gamble_lose"), LARGE);
	words.setColor(outcome.won ? LAMP : VERMILION);
	words.setAnchor({0.5f, 0.5f});
	words.setScale(0.2f);
	words.run(ease(Ease::backOut, scaleTo(0.3, 1)));
	if(outcome.won)
		animateCoinsWon(outcome.coin, words);
	else
		updateCurWinCoin(outcome.coin);
}

// The sum and some single coins fly to the counter that shows the coins won.
void DiceGamble::animateCoinsWon(int coin, Label &words)
{
	constexpr int COINS = 14;
	constexpr double WAITS = 0.5, FLIES = 1, EACH = 0.04, BURSTS = 0.2;
	constexpr float GAP = 12;
	constexpr TextStyle SUM{.size = 44, .outline = 3};
	Node &from = node("nodeDice"), &to = node("nodeEffect");
	auto &sum = to.addNew<Node>();
	sum.passOpacityToChildren(true);
	auto &number = sum.addNew<Label>(std::to_string(coin), SUM);
	number.setColor(Color::CANARY);
	number.setAnchor({0, 0.5f});
	auto &icon = sum.addNew<Sprite>("commonnew_tongqian.png");
	icon.setAnchor({0, 0.5f});
	icon.setX(number.size().width + GAP);
	words.setX(-(GAP + icon.position().x + icon.size().width) / 2);
	sum.setPosition(
		to.worldToLocal(words.parent()->localToWorld({words.position().x + words.size().width / 2 + GAP, 0})));
	sum.run(sequence(wait(WAITS), ease(Ease::in, moveTo(FLIES, {})), parallel(scaleTo(BURSTS, 2), fadeOut(BURSTS)),
					 removeSelf()));
	const Vec2 start = to.worldToLocal(from.localToWorld({}));
	for(int i = 0; i < COINS; i++) {
		auto &flying = to.addNew<Sprite>("commonnew_tongqian.png");
		flying.setPosition(start + Vec2{float(i % 5 - 2) * 22, float(i % 3) * 16});
		flying.run(sequence(wait(WAITS + i * EACH),
							ease(Ease::in, curveTo(FLIES, start + Vec2{0, 160}, Vec2{120, -60}, {})),
							parallel(scaleTo(BURSTS, 2), fadeOut(BURSTS)), removeSelf()));
	}
	to.run(sequence(wait(WAITS + FLIES + COINS * EACH + BURSTS), call([this, coin] {
						updateCurWinCoin(coin);
						node("nodeTips").removeChildren();
					})));
}

// Shows the coins won, as a multiple of the stake.
void DiceGamble::updateCurWinCoin(int coin)
{
	constexpr double STAKE = 5000;
	std::string number = std::to_string(coin / STAKE);
	number.erase(number.find_last_not_of('0') + 1);
	if(number.ends_with('.'))
		number.pop_back();
	node<Label>("ttfCurWinCoin").setText(number);
}

void DiceGamble::endGamble()
{
	if(winCoin > 0)
		showRewardMsg({{RewardType::eCoin, std::exchange(winCoin, 0)}});
	hideDlg();
}

/*
 * Plays one bet on three dice. placeBet disables the menu and hands the side to the derived class,
 * which sends the bet and passes the server's reply to onGambleResult or onBetRefused. A result
 * throws the dice as GambleDice figures, whose faces are already decided. When the last one has
 * come to rest, announceOutcome shows the result and, after a win, lets coins fly to the counter.
 * The coins won stay in winCoin until endGamble shows them as a reward.
 */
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
}

GambleDice::GambleDice(int number, int face, std::function<void()> onStopped)
	: Graph(DIE_FIGURE), number(number), face(face), onStopped(std::move(onStopped))
{
}

void GambleDice::initAfterResLoaded()
{
	runAnimation("throw" + std::to_string(number));
}

// Steps through the movements: for die 2 with face 5, the end of "throw2" starts "throwRun5", and
// the end of that one starts the short rest before onStopped.
void GambleDice::animationHandler(const std::string &movement)
{
	const bool hasBeenThrown = movement == "throw" + std::to_string(number);
	if(hasBeenThrown) {
		constexpr Vec2 CORRECTIONS[] = {{-50, -10}, {-50, 70}, {50, 20}}; // of the three dice's positions
		// `number` must be 1 to 3 here. onGambleResult drops other dice before it creates the
		// figures.
		setPosition(position() - CORRECTIONS[number - 1]);
		return runAnimation("throwRun" + std::to_string(face));
	}
	run(sequence(wait(DIE_REST_SECONDS), call([this] { callIfSet(onStopped); })));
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
	the<SoundManager>().playButtonClickEffect();
	node("sprCoin" + std::to_string(side)).setVisible(true);
	// Nothing enables these items again, which limits the player to one bet.
	for(Node *button : node("menuGamble").children())
		if(auto *item = dynamic_cast<MenuItem *>(button))
			item->setEnabled(false);

	// Let the player leave if the server doesn't reply.
	constexpr double TIMEOUT = 10;
	node("menuGamble").run(sequence(wait(TIMEOUT), call([this] {
										if(!hasResult)
											node("nodeMenuClose").setVisible(true);
									})));
	sendBet(side);
}

void DiceGamble::onBetRefused()
{
	showFailMsg(""); // the common text for an unknown error
	node("nodeMenuClose").setVisible(true);
}

void DiceGamble::onGambleResult(const Outcome &outcome)
{
	if(hasResult)
		return;
	// From here on the timeout no longer shows the close button, so both ways below have to lead
	// to announceOutcome, which shows it.
	hasResult = true;

	Node &table = node("nodeDice");
	std::vector<DATA_RICH_GAMBLE_POINT> dice;
	for(auto &die : outcome.points) {
		const bool isValid = die.times >= 1 && die.times <= DICE && die.point >= 1 && die.point <= FACES;
		if(isValid)
			dice.push_back(die);
		else
			ccerr("invalid result of a bet: die %d shows %d", die.times, die.point);
	}
	if(dice.empty())
		return announceOutcome(outcome);

	node("sprCup").run(parallel(ease(Ease::out, moveBy(0.3, {148, 86})), rotateTo(0.3, 28)));
	the<SoundManager>().playEffect("sound/ui/throw_dice.wav");
	for(auto &die : dice) {
		std::function<void()> onStopped;
		// Just the last die gets a callback, so the outcome is announced once. The lambda holds a
		// copy of the outcome, because the reference may be gone when the die stops.
		if(&die == &dice.back())
			onStopped = [=, this] { announceOutcome(outcome); };
		table.addNew<GambleDice>(die.times, die.point, std::move(onStopped)).loadAnimate();
	}
}

void DiceGamble::announceOutcome(const Outcome &outcome)
{
	constexpr TextStyle LARGE{.size = 60, .outline = 4};
	constexpr Rgb LAMP{255, 217, 120}, VERMILION{244, 128, 90};
	// Set before the animation, so that a player who leaves during it still gets the reward
	// message.
	winCoin = outcome.coin;
	node("nodeMenuClose").setVisible(true);

	auto &message = node("nodeTips").addNew<Label>(text(outcome.won ? "camp.gamble_win" : "camp.gamble_lose"), LARGE);
	message.setColor(outcome.won ? LAMP : VERMILION);
	message.setAnchor({0.5f, 0.5f});
	message.setScale(0.2f);
	message.run(ease(Ease::backOut, scaleTo(0.3, 1)));

	if(outcome.won)
		animateCoinsWon(outcome.coin, message);
	else
		updateCurWinCoin(outcome.coin);
}

// The sum and some single coins fly to the counter that shows the coins won.
void DiceGamble::animateCoinsWon(int coin, Label &message)
{
	constexpr int FLYING_COINS = 14;
	constexpr double DELAY = 0.5, FLIGHT_SECONDS = 1, SECONDS_BETWEEN_COINS = 0.04, FADE_SECONDS = 0.2;
	constexpr float GAP = 12;
	constexpr TextStyle SUM_STYLE{.size = 44, .outline = 3};
	Node &dice = node("nodeDice");
	Node &counter = node("nodeEffect"); // all coins fly to its origin
	const auto growAndFade = [] { return parallel(scaleTo(FADE_SECONDS, 2), fadeOut(FADE_SECONDS)); };

	// The sum: a number and the icon of a coin.
	auto &sum = counter.addNew<Node>();
	sum.passOpacityToChildren(true);
	auto &number = sum.addNew<Label>(std::to_string(coin), SUM_STYLE);
	number.setColor(Color::CANARY);
	number.setAnchor({0, 0.5f});
	auto &icon = sum.addNew<Sprite>("commonnew_tongqian.png");
	icon.setAnchor({0, 0.5f});
	icon.setX(number.size().width + GAP);

	// Put the sum to the right of the message, and both together into the middle.
	const float sumWidth = icon.position().x + icon.size().width;
	// With a message 200 wide and a sum 100 wide, the message's centre goes to -56 and the sum
	// starts at 56. Together they reach from -156 to 156.
	message.setX(-(GAP + sumWidth) / 2);
	const float sumX = message.position().x + message.size().width / 2 + GAP;
	sum.setPosition(counter.worldToLocal(message.parent()->localToWorld({sumX, 0})));
	sum.run(sequence(wait(DELAY), ease(Ease::in, moveTo(FLIGHT_SECONDS, {})), growAndFade(), removeSelf()));

	const Vec2 start = counter.worldToLocal(dice.localToWorld({}));
	for(int i = 0; i < FLYING_COINS; i++) {
		auto &flyingCoin = counter.addNew<Sprite>("commonnew_tongqian.png");
		flyingCoin.setPosition(start + Vec2{float(i % 5 - 2) * 22, float(i % 3) * 16});
		auto flight = ease(Ease::in, curveTo(FLIGHT_SECONDS, start + Vec2{0, 160}, Vec2{120, -60}, {}));
		flyingCoin.run(
			sequence(wait(DELAY + i * SECONDS_BETWEEN_COINS), std::move(flight), growAndFade(), removeSelf()));
	}

	// Lasts until the last coin has gone: it starts after 0.5 + 13 * 0.04 = 1.02 seconds and has
	// faded at 2.22, and this gives 2.26.
	const double totalSeconds = DELAY + FLIGHT_SECONDS + FLYING_COINS * SECONDS_BETWEEN_COINS + FADE_SECONDS;
	counter.run(sequence(wait(totalSeconds), call([this, coin] {
							 updateCurWinCoin(coin);
							 node("nodeTips").removeChildren();
						 })));
}

// Shows the coins won, as a multiple of the stake.
void DiceGamble::updateCurWinCoin(int coin)
{
	constexpr double STAKE = 5000;
	// to_string writes six decimals, so there is a point that stops the removal of zeros: 50000
	// coins give "10.000000" and then "10", 7500 give "1.5", and 0 gives "0".
	std::string number = std::to_string(coin / STAKE);

	// Remove zeros at the end, and then a decimal point without digits after it.
	number.erase(number.find_last_not_of('0') + 1);
	if(number.ends_with('.'))
		number.pop_back();
	node<Label>("ttfCurWinCoin").setText(number);
}

void DiceGamble::endGamble()
{
	// Taking the coins out of winCoin keeps a second click from showing the reward again.
	if(winCoin > 0)
		showRewardMsg({{RewardType::eCoin, std::exchange(winCoin, 0)}});
	hideDlg();
}

/*
 * Runs a round of the bun contest on screen. The server's reply leads to start_game(), after which
 * advanceRound() moves all eaters forward in each frame. Shaking reaches onShaken(), which pushes
 * the hero's meal ahead without adding to the used time. finishRound() ends the round, whether the
 * last bun is eaten or the player gives up, and reports time and bonus. `running` guards these
 * steps, so that a round starts and ends only once.
 */
#include "features/eatinggame/EatingGameUI.h"
#include "battle/show/SceneEffect.h"
#include "core/Format.h"
#include "core/MultiLang.h"
#include "core/Random.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "engine/Input.h"
#include "engine/KeyValueStore.h"
#include "engine/Theatre.h"
#include "features/eatinggame/EatingGameController.h"
#include "features/eatinggame/EatingGuide.h"
#include "features/role/RoleController.h"
#include "net/GameSocket.h"
#include "ui/AlertManager.h"
#include "ui/DialogPad.h"
#include "ui/NodeTools.h"
#include "ui/widgets/Palette.h"
#include <cmath>

namespace {
constexpr int CONTESTANTS = 3, RANKS = 3;
constexpr int FIXED_STAMINA = 50; // the reward for every contestant
constexpr double MAX_ANIMATION_SPEED = 4;
constexpr double ROUNDING_TOLERANCE = 1e-6; // for sums of frame times
enum RankChild { NAME = 1, TIME = 2, PENNANT = 3 }; // child tags of a row in the ranking

EatingGameController &contest()
{
	return the<EatingGameController>();
}

std::string firstTimeKey()
{
	return "firstTimePlayEatingGame" + std::to_string(the<RoleController>().getRoleID().value());
}

std::string formatUsedTime(int hundredths)
{
	// The last two digits are hundredths: 4575 becomes "45:75".
	std::string digits = std::to_string(hundredths);
	if(digits.size() >= 2)
		digits.insert(digits.size() - 2, ":");
	return digits;
}

// Returns how long a rival takes to eat all buns.
double chooseMealSeconds(const DATA_EATING_RANK_ITEM *rankedPlayer)
{
	if(!rankedPlayer) // a passer-by takes 10 to 30 seconds
		return 9 + the<GameRandom>().fromOneTo(21);
	// The used time is in hundredths of a second. The minimum of 1 keeps the result above zero,
	// because start_game() divides by it.
	return std::max(1, rankedPlayer->used_time) / 100.0;
}

// The rows of the ranking come and go one after another. `row` starts at 1.
double getRowMoveSeconds(int row)
{
	// Row 1 takes 1.5 seconds and row 3 takes 2.5, so the last row's time is that of the whole
	// movement.
	return 1 + 0.5 * row;
}
}

std::vector<int> EatingGameUI::onPullData()
{
	contest().queryGameInfo();
	return replyCommandNumbers<BunContestState>();
}

void EatingGameUI::initUI()
{
	firstTime = the<KeyValueStore>().getBool(firstTimeKey(), true);
	onButton("menuItemStartGame", [] { contest().startGame(); });
	onButton("menuItemQuickFinishGame", [this] { askToFinish(); });
	// During a round the exit only asks whether to finish; the screen itself stays open.
	onButton("onExitClick", [this] {
		if(running)
			askToFinish();
		else
			hideDlg();
	});
	onButton("menuItemShowGuide", [this] { showGuide(); });
	on("menuItemShowHideRankList", [this] { toggleRanking(); });

	keepSubscription(the<Event>().Register(ON_EATING_GAME_RANK_LIST_CHANGE, [this] { fillRanking(); }));
	// The server sends this message when the contest opens or closes.
	keepSubscription(the<GameSocket>().subscribeTo<BunContestStatusChanged>([this](auto &) { updateButtons(); }));

	seatContestants();
	node("layer").everyFrame([this](double dt) { advanceRound(dt); });
	if(firstTime)
		showGuide();
}

void EatingGameUI::refresh()
{
	fillRanking();
	updateButtons();
	showStaminaReward();
}

void EatingGameUI::finishAnimation()
{
	// Without a first place there is nothing to show, so the ranking stays as it is.
	if(contest().getRankInfo(1) && !ranksShown)
		toggleRanking();
}

void EatingGameUI::destroy(bool)
{
	// The sensor and its subscription are released here too, for a screen that closes before
	// finishRound() has done so.
	the<Input>().accelerometer = false;
	accelerations.cancel();
	node("layer").stopEveryFrameCallback();
	closeGuide();
	contest().quitGame();
}

// The two fastest players of the ranking sit beside the hero. Random passers-by fill empty seats.
void EatingGameUI::seatContestants()
{
	const auto &hero = the<RoleController>();
	eaters.push_back(
		{{&node("nodeObj_self"), &node("nodefood_self"), &node("sprBite_self")}, hero.get_career(), false});
	node<Label>("ttfName_self").setText(hero.get_name());

	for(int i = 1; i < CONTESTANTS; i++) {
		const std::string suffix = "npc" + std::to_string(i);
		// Seat i belongs to rank i. start_game() uses the same index to choose the rival's eating
		// time.
		const auto *rival = contest().getRankInfo(i);
		const int career = rival ? rival->career : the<GameRandom>().fromOneTo(3);
		const bool looksLeft = i == 2;
		eaters.push_back(
			{{&node("nodeObj_" + suffix), &node("nodefood_" + suffix), &node("sprBite_" + suffix)}, career, looksLeft});
		node<Label>("ttfName_" + suffix).setText(rival ? rival->player_name : text("eatingGame.passer_by"));
	}
}

void EatingGameUI::showGuide()
{
	const auto newGuide = std::make_shared<EatingGuide>();
	// The stage holds the guide, and this class keeps only a weak pointer. closeGuide() can
	// therefore be called at any time, even if the guide is already gone.
	guide = newGuide;
	the<Theatre>().stage()->add(newGuide, LayerOrder::eULLockLayer);
	the<DialogPad>().setPanelForGamepad(*newGuide);
}

void EatingGameUI::closeGuide()
{
	if(const auto openGuide = guide.lock())
		openGuide->remove();
}

// ---------------------------------------------------------------- labels and the ranking

void EatingGameUI::fillRanking()
{
	const bool isEmpty = !contest().getRankInfo(1); // then all rows are shown without names
	for(int rank = 1; rank <= RANKS; rank++) {
		const auto *player = contest().getRankInfo(rank);
		Node &row = node("nodeRank" + std::to_string(rank));
		// With one ranked player, rows 2 and 3 are hidden; with none, all three stay visible but
		// blank.
		row.setVisible(player || isEmpty);
		row.requireChild<Label>(RankChild::NAME).setText(player ? player->player_name : "");
		row.requireChild<Label>(RankChild::TIME).setText(player ? formatUsedTime(player->used_time) : "");
	}
}

void EatingGameUI::toggleRanking()
{
	constexpr double READING_SECONDS = 2; // then the ranking hides by itself
	constexpr int HIDE_ACTION = 1;
	the<SoundManager>().playEffect("sound/ui/rank_show.wav");
	// This call flips `ranksShown`, so the check below sees the new state.
	setRankingVisible(!ranksShown);

	Node &ranking = node("nodeRank");
	// A hide still pending from an earlier opening would close the ranking too soon.
	ranking.stopActionsWithTag(HIDE_ACTION);
	if(ranksShown) {
		// 2.5 seconds until the last row has arrived and 2 for reading: the ranking hides after
		// 4.5 seconds.
		const double secondsUntilHidden = getRowMoveSeconds(RANKS) + READING_SECONDS;
		ranking.run(sequence(wait(secondsUntilHidden), call([this] { setRankingVisible(false); })), HIDE_ACTION);
	}
}

void EatingGameUI::setRankingVisible(bool isVisible)
{
	constexpr float ELASTIC_PERIOD = 0.6f;
	ranksShown = isVisible;
	for(int i = 1; i <= RANKS; i++) {
		Node &row = node("nodeRank" + std::to_string(i));
		// Hidden rows are shifted left by the width of their pennant.
		const float hiddenX = -row.requireChild<Sprite>(RankChild::PENNANT).size().width;
		// A row may still be moving from the previous toggle, and two movements would compete for
		// its position.
		row.stopActions();
		row.run(ease(Ease::elasticOut, moveTo(getRowMoveSeconds(i), {isVisible ? 0 : hiddenX, 0}), ELASTIC_PERIOD));
	}
}

void EatingGameUI::updateButtons()
{
	node("btnQuitGame").setVisible(running);
	node("btnStart").setVisible(!running);
	node("btnGuide").setVisible(!running);
	node("nodeShake").setVisible(running);

	auto &status = node<Label>("ttfGameStatus");
	// On the first visit the contest isn't shown as closed, even outside its period.
	const bool isClosed = contest().getGameStatus() == ContestStatus::GAME_STATUS_NOT_IN_PERIOD && !firstTime;
	if(running)
		status.setText(text("eatingGame.quickFinish"));
	else if(isClosed)
		status.setText(text("eatingGame.gameStatus.not_in_period"));
	else
		status.setText(text("eatingGame.gameStatus.normal"));
}

int EatingGameUI::getUsedHundredths() const
{
	// The conversion to int cuts off decimals. Summed frame times may give 11.9999999999 instead
	// of 12, and the tolerance turns that into 1200 rather than 1199. The upper limit is 6000.
	return std::min(usedTime, BunMeal::LENGTH) * 100 + ROUNDING_TOLERANCE;
}

void EatingGameUI::showUsedTime()
{
	constexpr int DIGITS = 4;
	int remainingDigits = getUsedHundredths();
	// For 1234, child 1 gets the 4 and child 4 the 1. Shorter times are filled with zeros.
	for(int position = 1; position <= DIGITS; position++) { // the last digit first
		auto &digit = node("nodeUsedTime").requireChild<Sprite>(position);
		digit.setFrame(fillPlaceholders("common_sxj%d.png", {remainingDigits % 10}));
		remainingDigits /= 10;
	}
}

int EatingGameUI::getBonusStamina() const
{
	constexpr int MAX_BONUS = 10;
	constexpr double SECONDS_PER_POINT = 4;
	// One point for each full 4 seconds gained, so 40 seconds reach the maximum. Gains come in
	// tenths, whose sum may fall just short of a multiple of 4; the tolerance makes up for that.
	return std::min<int>(MAX_BONUS, (gainedTime + ROUNDING_TOLERANCE) / SECONDS_PER_POINT);
}

void EatingGameUI::showStaminaReward()
{
	auto &label = node<Label>("ttfPSGet");
	label.setText(fillPlaceholders("%d + %d", {FIXED_STAMINA, getBonusStamina()}));
	label.setColor(colorOnDarkBackground(getBonusStamina() ? Color::GREEN : Color::WHITE));
}

// ---------------------------------------------------------------- the contest

void EatingGameUI::start_game()
{
	// A second start reply must not reset a round in progress.
	if(running)
		return;
	closeGuide(); // the player may have opened the guide while waiting for the reply
	running = true;
	usedTime = 0;
	timeToAnimate = 0;
	gainedTime = 0;
	// Products with a zero reading are zero, so the first reading of a round can't count as a
	// reversal.
	lastReading = {};

	eaters[0].start(BunMeal::LENGTH);
	for(int i = 1; i < CONTESTANTS; i++) {
		const double seconds = chooseMealSeconds(contest().getRankInfo(i));
		eaters[i].start(seconds);
		// A rival who needs 20 seconds is animated at speed 3. One who needs 10 would get 6 and is
		// limited to 4, while the buns still vanish at the rival's own pace.
		eaters[i].setSpeed(std::min(BunMeal::LENGTH / seconds, MAX_ANIMATION_SPEED));
	}

	updateButtons();
	showStaminaReward();
	setRankingVisible(false);
	the<Input>().accelerometer = true;
	accelerations = the<Input>().onAcceleration.connect([this](float x, float y, float z) { onAcceleration(x, y, z); });
}

void EatingGameUI::advanceRound(double dt)
{
	constexpr double FRAMES_TO_CATCH_UP = 5;
	if(!running)
		return;
	// Rivals go first, so one who finishes in the same frame as the hero still gets the victory
	// pose before finishRound() stops the others.
	advanceRivals(dt);

	usedTime += dt;
	if(timeToAnimate > 0) {
		// The meal has already skipped ahead in onShaken(); only the animation has to catch up.
		// With frames of 0.02 seconds, 0.2 seconds left give speed 2, and 0.4 or more give the
		// maximum of 4. The speed falls back to 1 as the rest shrinks.
		eaters[0].setSpeed(std::clamp(timeToAnimate / (FRAMES_TO_CATCH_UP * dt), 1.0, MAX_ANIMATION_SPEED));
		timeToAnimate -= dt;
	}
	const bool hasEatenBun = eaters[0].advance(dt);
	if(hasEatenBun)
		onBunEaten(dt);
	// The last bun may have ended the round just now, and then finishRound() has already shown the
	// final time.
	if(running)
		showUsedTime();
}

void EatingGameUI::advanceRivals(double dt)
{
	for(int i = 1; i < CONTESTANTS; i++) {
		const bool hasEatenBun = eaters[i].advance(dt);
		if(hasEatenBun && eaters[i].getMeal().isOver()) {
			the<SoundManager>().playEffect("sound/ui/eat_all.wav");
			eaters[i].stop("victoryPose");
		}
	}
}

// Called when the hero has eaten a bun. Ends the round after the last one.
void EatingGameUI::onBunEaten(double dt)
{
	// This reference is valid only until finishRound(), which discards the meal through stop().
	const BunMeal &meal = eaters[0].getMeal();
	the<SoundManager>().playEffect(meal.isOver() ? "sound/ui/eat_all.wav" : "sound/ui/eat_baozi.wav");
	showBriefly("sprBurp");
	if(meal.isOver()) {
		// Subtract the part of this frame after the end of the last bun.
		usedTime -= std::min(dt, meal.getSecondsSinceLastBun());
		// The time must be corrected before this call, which shows it and sends it to the server.
		finishRound();
	}
}

// Detects shaking: a strong acceleration that has reversed its direction since the last reading.
void EatingGameUI::onAcceleration(float x, float y, float z)
{
	constexpr float MIN_SQUARED_ACCELERATION = 4; // in g²
	const Reading previous = lastReading;
	// Weak readings are stored as well, so each comparison is with the reading directly before.
	lastReading = {x, y, z};

	const bool isStrong = x * x + y * y + z * z > MIN_SQUARED_ACCELERATION;
	// One axis with opposite signs is enough. Going from 1.5 to -2.1 along x counts: the product
	// is negative, and 2.1² = 4.41 exceeds the limit.
	const bool isReversed = x * previous.x < 0 || y * previous.y < 0 || z * previous.z < 0;
	if(running && isStrong && isReversed)
		onShaken();
}

void EatingGameUI::onShaken()
{
	const double gainedSeconds = (1 + the<GameRandom>().fromOneTo(4)) / 10.0; // 0.2 to 0.5
	// Only the meal moves ahead, not `usedTime`, so the gained seconds shorten the hero's result.
	// Buns finished by the skip are taken away by the next calls of advance().
	eaters[0].skipAhead(gainedSeconds);
	timeToAnimate += gainedSeconds;
	gainedTime += gainedSeconds;

	the<SoundManager>().playFlipEffect();
	showStaminaReward();
	showBriefly("sprMore");
	node<Label>("ttfGain").setText(text("eatingGame.gain", fillPlaceholders("%.1f", {gainedTime})));

	auto &phone = node("sprPhone");
	// A new shake can interrupt the last wobble, so start again from an upright, enlarged phone.
	phone.stopActions();
	phone.setRotation(0);
	phone.setScale(1.25f);
	phone.run(parallel(scaleTo(0.15, 1), sequence(rotateTo(0.05, 16), rotateTo(0.05, -12), rotateTo(0.05, 0))));
}

void EatingGameUI::showBriefly(const char *nodeName)
{
	auto &sprite = node(nodeName);
	sprite.stopActions();
	sprite.setVisible(true);
	// The last run ends faded out, or may have been cut short, so opacity and scale are set anew.
	sprite.setOpacity(255);
	sprite.setScale(0.5f);
	sprite.run(sequence(ease(Ease::backOut, scaleTo(0.15, 1)), wait(0.25), fadeOut(0.2), hide()));
}

void EatingGameUI::askToFinish()
{
	// The bonus in the text is the one earned when the question appears. whileAlive ties the
	// callback to this screen, which may be gone when the player answers.
	showAlert(AlertOKCancel{.content = text("eatingGame.quickFinishDesc", getBonusStamina()),
							.okCallback = whileAlive(*this, [this] { finishRound(); })});
}

void EatingGameUI::finishRound()
{
	// The round may have ended before the player confirmed the question; a second result must not
	// be sent.
	if(!running)
		return;
	running = false;
	the<Input>().accelerometer = false;
	accelerations.cancel();
	showUsedTime();
	updateButtons();

	eaters[0].stop("victoryPose");
	for(int i = 1; i < CONTESTANTS; i++) {
		// Rivals who have finished were already stopped and keep their victory pose.
		if(eaters[i].isEating())
			eaters[i].stop();
	}

	// The flag is cleared only by a finished round. Until then, each visit opens the guide.
	if(firstTime) {
		firstTime = false;
		the<KeyValueStore>().setBool(firstTimeKey(), false);
	}

	// `usedTime` and `gainedTime` keep their values until the next start, so both can still be
	// read after the round has stopped.
	contest().finishGame(getUsedHundredths(), getBonusStamina());
	showReward(getBonusStamina());
}

void EatingGameUI::showReward(int bonusStamina)
{
	constexpr int RAYS_EFFECT = 63;
	const auto form = Layout::load("ui/eatingGame/jiesuanjiemian");
	scaleBlocksToScreen(*form->root());
	form->node("nodeEffect").add(SceneEffect::create(RAYS_EFFECT, {.removes = false}));
	form->node<Label>("ttfFixedPs").setText(std::to_string(FIXED_STAMINA));
	form->node<Label>("ttfAdditionPs").setText(std::to_string(bonusStamina));
	form->node<Label>("ttfTotalRewardDesc").setText(text("eatingGame.totalRewardDesc", FIXED_STAMINA + bonusStamina));
	onClick(*form, "menuItemOKclick", [] {
		hideAlert();
		closeDlg();
	});
	showAlert(std::make_shared<Alert>(form));
}

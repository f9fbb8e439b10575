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
#include <utility>

namespace {
constexpr int RANKS = 3, STAMINA = 50;
constexpr double SLACK = 1e-6; // tolerance for rounding errors when frame times are added up
enum Row { who = 1, time = 2, pennant = 3 };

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
	std::string digits = std::to_string(hundredths);
	return digits.size() < 2 ? digits : digits.insert(digits.size() - 2, ":");
}
}

std::vector<int> EatingGameUI::onPullData()
{
	contest().queryGameInfo();
	return replyCommandNumbers<SCMD13200>();
}

void EatingGameUI::initUI()
{
	firstTime = the<KeyValueStore>().getBool(firstTimeKey(), true);
	onButton("menuItemStartGame", [] { contest().startGame(); });
	onButton("menuItemQuickFinishGame", [this] { askToFinish(); });
	onButton("onExitClick", [this] { running ? askToFinish() : hideDlg(); });
	onButton("menuItemShowGuide", [this] { showGuide(); });
	on("menuItemShowHideRankList", [this] { toggleRanking(); });
	keepSubscription(the<Event>().Register(ON_EATING_GAME_RANK_LIST_CHANGE, [this] { fillRanking(); }));
	// The server sends this message when the contest opens or closes.
	keepSubscription(the<GameSocket>().subscribeTo<SCMD13204>([this](auto &) { updateButtons(); }));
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
	if(contest().getRankInfo(1) && !ranksShown)
		toggleRanking();
}

void EatingGameUI::destroy(bool)
{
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
	for(int i = 1; i < RANKS; i++) {
		const std::string who = "npc" + std::to_string(i);
		const auto *rival = contest().getRankInfo(i);
		const int career = rival ? rival->career : the<GameRandom>().fromOneTo(3);
		eaters.push_back(
			{{&node("nodeObj_" + who), &node("nodefood_" + who), &node("sprBite_" + who)}, career, i == 2});
		node<Label>("ttfName_" + who).setText(rival ? rival->player_name : text("eatingGame.passer_by"));
	}
}

void EatingGameUI::showGuide()
{
	const auto steps = std::make_shared<EatingGuide>();
	guide = steps;
	the<Theatre>().stage()->add(steps, LayerOrder::eULLockLayer);
	the<DialogPad>().setPanelForGamepad(*steps);
}

void EatingGameUI::closeGuide()
{
	if(const auto open = guide.lock())
		open->remove();
}

// ---------------------------------------------------------------- labels and the ranking

void EatingGameUI::fillRanking()
{
	const bool empty = !contest().getRankInfo(1);
	for(int i = 1; i <= RANKS; i++) {
		const auto *its = contest().getRankInfo(i);
		Node &row = node("nodeRank" + std::to_string(i));
		row.setVisible(its || empty);
		row.requireChild<Label>(Row::who).setText(its ? its->player_name : "");
		row.requireChild<Label>(Row::time).setText(its ? formatUsedTime(its->used_time) : "");
	}
}

void EatingGameUI::toggleRanking()
{
	constexpr double REST = 2;
	constexpr int AWAY = 1;
	the<SoundManager>().playEffect("sound/ui/rank_show.wav");
	setRankingVisible(!ranksShown);
	Node &all = node("nodeRank");
	all.stopActionsWithTag(AWAY);
	if(ranksShown)
		all.run(sequence(wait(1 + RANKS / 2.0 + REST), call([this] { setRankingVisible(false); })), AWAY);
}

void EatingGameUI::setRankingVisible(bool isVisible)
{
	constexpr float PERIOD = 0.6f;
	ranksShown = isVisible;
	for(int i = 1; i <= RANKS; i++) {
		Node &row = node("nodeRank" + std::to_string(i));
		const float away = -row.requireChild<Sprite>(Row::pennant).size().width;
		row.stopActions();
		row.run(ease(Ease::elasticOut, moveTo(1 + 0.5 * i, {isVisible ? 0 : away, 0}), PERIOD));
	}
}

void EatingGameUI::updateButtons()
{
	node("btnQuitGame").setVisible(running);
	node("btnStart").setVisible(!running);
	node("btnGuide").setVisible(!running);
	node("nodeShake").setVisible(running);
	const bool closed = contest().getGameStatus() == ContestStatus::GAME_STATUS_NOT_IN_PERIOD && !firstTime;
	node<Label>("ttfGameStatus")
		.setText(text(running  ? "eatingGame.quickFinish"
					  : closed ? "eatingGame.gameStatus.not_in_period"
							   : "eatingGame.gameStatus.normal"));
}

void EatingGameUI::showUsedTime()
{
	int hundredths = std::min(usedTime, BunMeal::LENGTH) * 100 + SLACK;
	for(int place = 1; place <= 4; place++, hundredths /= 10)
		node("nodeUsedTime")
			.requireChild<Sprite>(place)
			.setFrame(fillPlaceholders("common_sxj%d.png", {hundredths % 10}));
}

int EatingGameUI::getBonusStamina() const
{
	constexpr int MOST = 10;
	constexpr double EACH = 4;
	return std::min<int>(MOST, (gainedTime + SLACK) / EACH);
}

void EatingGameUI::showStaminaReward()
{
	auto &label = node<Label>("ttfPSGet");
	label.setText(fillPlaceholders("%d + %d", {STAMINA, getBonusStamina()}));
	label.setColor(colorOnDarkBackground(getBonusStamina() ? Color::GREEN : Color::WHITE));
}

// ---------------------------------------------------------------- the contest

void EatingGameUI::start_game()
{
	constexpr double FASTEST = 4;
	if(running)
		return;
	closeGuide(); // the player may have opened the guide while waiting for the reply
	running = true;
	usedTime = timeToAnimate = gainedTime = 0;
	lastReading = {};
	eaters[0].start(BunMeal::LENGTH);
	for(int i = 1; i < RANKS; i++) {
		const auto *rival = contest().getRankInfo(i);
		const double seconds = rival ? std::max(1, rival->used_time) / 100.0 : 9 + the<GameRandom>().fromOneTo(21);
		eaters[i].start(seconds);
		eaters[i].setSpeed(std::min(BunMeal::LENGTH / seconds, FASTEST));
	}
	updateButtons();
	showStaminaReward();
	setRankingVisible(false);
	the<Input>().accelerometer = true;
	accelerations = the<Input>().onAcceleration.connect([this](float x, float y, float z) { onAcceleration(x, y, z); });
}

void EatingGameUI::advanceRound(double dt)
{
	constexpr double FASTEST = 4, SHARE = 5;
	if(!running)
		return;
	for(int i = 1; i < RANKS; i++)
		if(eaters[i].advance(dt) && eaters[i].getMeal().isOver()) {
			the<SoundManager>().playEffect("sound/ui/eat_all.wav");
			eaters[i].stop("victoryPose");
		}
	usedTime += dt;
	if(timeToAnimate > 0) {
		eaters[0].setSpeed(std::clamp(timeToAnimate / (SHARE * dt), 1.0, FASTEST));
		timeToAnimate -= dt;
	}
	if(eaters[0].advance(dt)) {
		const BunMeal &meal = eaters[0].getMeal();
		the<SoundManager>().playEffect(meal.isOver() ? "sound/ui/eat_all.wav" : "sound/ui/eat_baozi.wav");
		showBriefly("sprBurp");
		if(meal.isOver()) {
			// Subtract the part of this frame after the end of the last bun.
			usedTime -= std::min(dt, meal.getSecondsSinceLastBun());
			return finishRound();
		}
	}
	showUsedTime();
}

// Detects shaking: a strong acceleration that has reversed its direction since the last reading.
void EatingGameUI::onAcceleration(float x, float y, float z)
{
	constexpr float STRONG = 4; // threshold for the squared acceleration, in g²
	const Reading last = std::exchange(lastReading, {x, y, z});
	if(running && x * x + y * y + z * z > STRONG && (x * last.x < 0 || y * last.y < 0 || z * last.z < 0))
		onShaken();
}

void EatingGameUI::onShaken()
{
	const double gain = (1 + the<GameRandom>().fromOneTo(4)) / 10.0;
	eaters[0].skipAhead(gain);
	timeToAnimate += gain;
	gainedTime += gain;
	the<SoundManager>().playFlipEffect();
	showStaminaReward();
	showBriefly("sprMore");
	node<Label>("ttfGain").setText(text("eatingGame.gain", fillPlaceholders("%.1f", {gainedTime})));
	auto &phone = node("sprPhone");
	phone.stopActions();
	phone.setRotation(0);
	phone.setScale(1.25f);
	phone.run(parallel(scaleTo(0.15, 1), sequence(rotateTo(0.05, 16), rotateTo(0.05, -12), rotateTo(0.05, 0))));
}

void EatingGameUI::showBriefly(const char *nodeName)
{
	auto &word = node(nodeName);
	word.stopActions();
	word.setVisible(true);
	word.setOpacity(255);
	word.setScale(0.5f);
	word.run(sequence(ease(Ease::backOut, scaleTo(0.15, 1)), wait(0.25), fadeOut(0.2), hide()));
}

void EatingGameUI::askToFinish()
{
	showAlert(AlertOKCancel{.content = text("eatingGame.quickFinishDesc", getBonusStamina()),
							.okCallback = whileAlive(*this, [this] { finishRound(); })});
}

void EatingGameUI::finishRound()
{
	if(!std::exchange(running, false))
		return;
	the<Input>().accelerometer = false;
	accelerations.cancel();
	showUsedTime();
	updateButtons();
	eaters[0].stop("victoryPose");
	for(int i = 1; i < RANKS; i++)
		if(eaters[i].isEating())
			eaters[i].stop();
	if(std::exchange(firstTime, false))
		the<KeyValueStore>().setBool(firstTimeKey(), false);
	contest().finishGame(std::min(usedTime, BunMeal::LENGTH) * 100 + SLACK, getBonusStamina());
	showReward(getBonusStamina());
}

void EatingGameUI::showReward(int bonusStamina)
{
	constexpr int RAYS = 63;
	const auto form = Layout::load("ui/eatingGame/jiesuanjiemian");
	scaleBlocksToScreen(*form->root());
	form->node("nodeEffect").add(SceneEffect::create(RAYS, {.removes = false}));
	form->node<Label>("ttfFixedPs").setText(std::to_string(STAMINA));
	form->node<Label>("ttfAdditionPs").setText(std::to_string(bonusStamina));
	form->node<Label>("ttfTotalRewardDesc").setText(text("eatingGame.totalRewardDesc", STAMINA + bonusStamina));
	onClick(*form, "menuItemOKclick", [] {
		hideAlert();
		closeDlg();
	});
	showAlert(std::make_shared<Alert>(form));
}

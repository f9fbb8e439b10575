/*
 * Runs a dungeon in which the hero protects a lamp against waves of monsters, and keeps a record
 * for each of its levels. The request methods only send; the records change when a successful
 * reply arrives, after which an open screen is redrawn. A run starts when the hero enters, with
 * subscriptions to hits and defeated waves. Defeat and victory both pass through endRun(), which
 * drops these subscriptions, and go on only if the run was still active, so that a run has one
 * result.
 */
#include "features/guardbarrier/GuardBarrierController.h"
#include "battle/BattleEvent.h"
#include "core/MultiLang.h"
#include "features/guardbarrier/GuardBarrierEntry.h"
#include "features/guardbarrier/GuardBarrierResult.h"
#include "features/guardbarrier/GuardRewardPanel.h"
#include "net/GameSocket.h"
#include "scene/BattleOutcome.h"
#include "scene/Scene.h"
#include "scene/SceneEntry.h"
#include "scene/SceneEvents.h"
#include "scene/actors/AssistNPC.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Ward.h"
#include "ui/FloatingMsg.h"
#include "ui/Replies.h"

namespace {
constexpr int LAMP = 42000718; // id of the lamp's resource
constexpr float LIFE_BAR_HEIGHT = 220;

// Replies can arrive while the screen is closed; then there is nothing to redraw.
void refreshScreen()
{
	if(GuardBarrierEntry *screen = GuardBarrierEntry::getBuiltInstance())
		screen->showAttemptsAndCooldown();
}
}

void GuardBarrierController::start()
{
	the<Screens>().registerScreen<GuardBarrierEntry>();
	the<SceneFeatures>().registerMode({SceneType::stGuardDungeon}, *this);
	the<SceneFeatures>().reopenOnReturnToTown(ReturnTo::guardBarrier, {SceneType::stGuardDungeon},
											  [] { GuardBarrierEntry::showDlg(); });
	// The hero can leave without winning or losing. This drops what is left of the old run before
	// the next scene, whose hits and kills would otherwise count for it.
	sceneSubscription = the<Event>().Register(ON_ENTER_SCENE_PREPARE, [this](int64_t) { runSubscriptions.clear(); });
	subscribeToReplies();
}

void GuardBarrierController::subscribeToReplies()
{
	auto &socket = the<GameSocket>();
	socket.on<GuardedLampLevels>([this](const GuardedLampLevels &reply) {
		// The reply replaces all records. Pointers from findLevel() and get_barrier_item() lead
		// into this container, so they mustn't be kept from one reply to the next.
		levels.clear();
		for(auto &item : reply.guard_items)
			levels.push_back({item, TimeLeft(item.remain_cd)});
	});

	socket.on<GuardedLampLevelEntered>([this](const GuardedLampLevelEntered &reply) {
		if(!reportResult(reply))
			return;
		// Resets the previous run only after a successful entry. The level itself was already
		// stored by enter_dungeon().
		wave = 1;
		gains.clear();
		runLost = false;
	});

	socket.on<GuardedLampWaveWon>([this](const GuardedLampWaveWon &reply) {
		if(!reportResult(reply))
			return;
		showRewardMsg(reply.reward_items, {.header = markup("guard_barrier.scmd12523_ret_0", reply.wave)});
		// The record can only rise: winning wave 3 again after having passed wave 7 leaves it at
		// 7.
		if(GuardLevel *currentLevel = findLevel(level))
			currentLevel->passed_max_wave = std::max(currentLevel->passed_max_wave, reply.wave);
		// The reply's list replaces the old one and isn't added to it. It is stored before the
		// event, so that listeners read the new state.
		gains = reply.acc_reward_items;
		the<Event>().Trigger(GUARD_BARRIER_UPDATE_REWARD_INFO);
	});

	socket.on<GuardedLampLevelSwept>([this](const GuardedLampLevelSwept &reply) {
		if(!reportResult(reply))
			return;
		if(GuardLevel *sweptLevel = findLevel(reply.level)) {
			// The count is lowered here, as the reply is only used for the cooldown; the check
			// keeps it from going below 0.
			if(sweptLevel->remain_fight_times > 0)
				sweptLevel->remain_fight_times--;
			sweptLevel->cooldown = TimeLeft(reply.remain_cd);
		}
		refreshScreen();
		showRewardMsg(reply.reward_items);
	});

	socket.on<GuardedLampFightBought>([this](const GuardedLampFightBought &reply) {
		if(!reportResult(reply))
			return;
		if(GuardLevel *boughtLevel = findLevel(reply.level)) {
			// The number of fights is counted up here, while the price of the next purchase comes
			// with the reply.
			boughtLevel->remain_fight_times++;
			boughtLevel->buy_cost = reply.buy_cost;
		}
		refreshScreen();
		showMsg(text("guard_barrier.scmd12525_ret_0"));
	});

	socket.on<GuardedLampCooldownCleared>([this](const GuardedLampCooldownCleared &reply) {
		if(!reportResult(reply))
			return;
		showFailMsg(text("guard_barrier.scmd12526_ret_ok"));
		if(GuardLevel *readyLevel = findLevel(reply.level))
			readyLevel->cooldown = {};
		refreshScreen();
	});
}

void GuardBarrierController::query_info()
{
	the<GameSocket>().send(RequestGuardedLampLevels{});
}

void GuardBarrierController::enter_dungeon(int newLevel)
{
	// `level` changes only if the request is really sent. Otherwise a second choice made while the
	// first is pending would credit the run's waves to a level that the hero isn't in.
	if(the<GameSocket>().sendUnlessReplyPending(EnterGuardedLampLevel{int16_t(newLevel)}))
		level = newLevel;
}

void GuardBarrierController::sweep_dungeon(int sweptLevel)
{
	the<GameSocket>().sendUnlessRepeated(SweepGuardedLampLevel{int16_t(sweptLevel)});
}

void GuardBarrierController::buy_fight_times(int boughtLevel)
{
	the<GameSocket>().sendUnlessRepeated(BuyGuardedLampFight{int16_t(boughtLevel)});
}

void GuardBarrierController::clean_cd(int restingLevel)
{
	the<GameSocket>().sendUnlessRepeated(ClearGuardedLampCooldown{int16_t(restingLevel)});
}

// Searches by the level's number, not by its place in the list. Null means that there is no
// record, for example before the first reply, so callers have to check.
GuardLevel *GuardBarrierController::findLevel(int number)
{
	const auto found = std::ranges::find(levels, number, &GuardLevel::level);
	return found == levels.end() ? nullptr : &*found;
}

const GuardLevel *GuardBarrierController::get_barrier_item(int number) const
{
	// Shares the search with the non-const method. findLevel() changes nothing itself, and the
	// result is const again.
	return const_cast<GuardBarrierController *>(this)->findLevel(number);
}

// After the last wave the number doesn't grow any more.
int GuardBarrierController::getCurrentWave() const
{
	const GuardLevel *currentLevel = get_barrier_item(level);
	// With 10 waves, pass_wave() raises `wave` to 11 after the last one, and this still returns
	// 10. Without a record the limit is unknown, so the plain number is returned.
	return currentLevel ? std::min(wave, int(currentLevel->max_wave)) : wave;
}

// ---------------------------------------------------------------- the fight

void GuardBarrierController::addHudPanels(Hud &hud)
{
	hud.node("buttomCenter").addNew<GuardRewardPanel>();
}

void GuardBarrierController::onWaveStarted()
{
	// The lamp is looked up again for each wave, so no pointer to it has to stay valid in between.
	if(const AssistNPC *lamp = findProtectedAlly(LAMP))
		sendMonstersAtProtectedAlly(*lamp);
}

void GuardBarrierController::onHeroEntered()
{
	if(AssistNPC *lamp = findProtectedAlly(LAMP))
		makeProtectedAlly(*lamp, LIFE_BAR_HEIGHT);

	auto &events = the<Event>();
	// These subscriptions last until endRun() or until the next scene is prepared.
	runSubscriptions.push_back(
		events.Register(OBJ_BE_ATTACKED, [this](Obj &, Obj &target, double) { onObjectHit(target); }));
	runSubscriptions.push_back(events.Register(ON_KILL_ONE_WAVE_MONS, [this] { pass_wave(); }));
}

void GuardBarrierController::onObjectHit(const Obj &target)
{
	// The event reports hits on other objects too. If there is no lamp, the comparison is with
	// null and no target matches.
	if(&target != findProtectedAlly(LAMP))
		return;
	if(target.attr.hp <= 0)
		return loseRun();
	MainRole *hero = the<Scene>().hero();
	// The lamp can be hit many times in a row; the hero doesn't start the sentence again while
	// still speaking.
	if(hero && !hero->sayNode().isSpeaking())
		hero->say(text("guard_barrier.flag_attacked"), {.showTime = 2, .fadeTime = 1});
}

void GuardBarrierController::pass_wave()
{
	// Keeps the number of the defeated wave, since `wave` already moves on to the next: after the
	// first wave it is 2, and the report says 1. The rewards follow later, with
	// GuardedLampWaveWon.
	const int defeatedWave = wave;
	wave++;
	the<GameSocket>().send(ReportGuardedLampWave{uint8_t(defeatedWave)});
	the<Event>().Trigger(GUARD_BARRIER_UPDATE_REWARD_INFO);
}

bool GuardBarrierController::endRun()
{
	// Has to be asked before the subscriptions are dropped, because callers need the state from
	// before this call.
	const bool wasActive = isRunActive();
	runSubscriptions.clear();
	return wasActive;
}

// Called when the lamp is out or the hero is defeated. Does nothing if the run has already ended or the player is
// leaving.
void GuardBarrierController::loseRun()
{
	// Called before either condition is tested, so the subscriptions are dropped even if the
	// player is leaving and no result will be shown.
	const bool wasRunning = endRun();
	const bool isLeaving = the<BattleOutcome>().isFailed();
	if(!wasRunning || isLeaving)
		return;

	// Set before the dialog opens, so the outcome is already known when it is built.
	runLost = true;
	the<BattleOutcome>().stopAutoFight();
	the<Scene>().stopMonAI();
	GuardBarrierResult::showDlg();
}

void GuardBarrierController::onLastAreaCleared()
{
	const bool wasRunning = endRun();
	if(!wasRunning)
		return;
	// The dialog is passed on as a callback for victory() to use, while loseRun() opens it
	// directly.
	the<BattleOutcome>().victory(the<SceneEntry>().whileInScene([] { GuardBarrierResult::showDlg(); }));
}

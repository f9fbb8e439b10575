/*
 * Follows the player's progress in the tower and runs the fights on its floors. Requests go to the
 * server, and the replies update `info`, after which open tower screens are redrawn where needed.
 * Sweeping and fighting share `info.cur_barrier`: a sweep moves it on by timer, a fight through
 * `onLastAreaCleared` and `nextBarrier`. Both count ahead locally, and the server's replies can
 * set the number again. `start` has to run before the first request, since it registers the
 * handlers.
 */
#include "features/tower/TowerController.h"
#include "app/GameMgr.h"
#include "app/update/UpdateController.h"
#include "config/tables/TowerCfg.h"
#include "core/MultiLang.h"
#include "core/Scheduler.h"
#include "features/role/RoleController.h"
#include "features/tower/TowerRankRewardUI.h"
#include "features/tower/TowerRewardUI.h"
#include "features/tower/TowerSweepUI.h"
#include "features/tower/TowerUI.h"
#include "hud/FightingUI.h"
#include "hud/PassCondition.h"
#include "net/GameSocket.h"
#include "scene/BattleOutcome.h"
#include "scene/Game.h"
#include "scene/SceneEntry.h"
#include "scene/SceneEvents.h"
#include "scene/actors/MainRole.h"
#include "scene/brains/Brain.h"
#include "ui/FloatingMsg.h"
#include "ui/Replies.h"
#include <utility>

namespace {
// Touches only screens that are already built, so replies that arrive while they are closed do no
// harm.
void refreshScreen()
{
	if(TowerUI *screen = TowerUI::getBuiltInstance())
		screen->refresh();
	if(TowerSweepUI *screen = TowerSweepUI::getBuiltInstance())
		screen->refresh();
}
}

void TowerController::start()
{
	the<Screens>().registerScreen<TowerUI>();
	the<Screens>().registerScreen<TowerRewardUI>();
	the<Screens>().registerScreen<TowerRankRewardUI>();
	the<Screens>().registerScreen<TowerSweepUI>();
	the<SceneFeatures>().registerMode({SceneType::stTower}, *this);
	the<SceneFeatures>().reopenOnReturnToTown(ReturnTo::tower, {SceneType::stTower}, [] { TowerUI::showDlg(); });
	subscribeToReplies();
}

void TowerController::subscribeToReplies()
{
	auto &socket = the<GameSocket>();
	socket.on<TowerState>([this](const TowerState &reply) {
		info = reply;
		// When this time runs out, the floor counts as swept. countDown() doesn't call its callback for a time that is
		// already over, so wait at least 1 second.
		sweepTimeLeft = TimeLeft(std::max<int>(1, reply.sweep_remain_time));
	});
	socket.on<TowerReset>([this](const TowerReset &reply) {
		if(!reportResult(reply))
			return;
		// The reply isn't used for the new state; the floor and the remaining resets are adjusted
		// here instead.
		info.cur_barrier = 1;
		info.remain_reset_times--;
		refreshScreen();
	});
	socket.on<TowerFloorEntered>([](const TowerFloorEntered &reply) {
		reportResult(reply); // On success the server sends the player into the fight by itself.
	});
	socket.on<TowerFloorWon>([this](const TowerFloorWon &reply) {
		// Every reported victory is answered here, but only one reported with `returnsToTown` ends
		// the visit. On the top floor both reports go out in a row, so the first successful answer
		// already returns to town. Clearing the flag keeps the second from doing it again.
		if(reply.ret != 0 || !returnsToTown)
			return;
		returnsToTown = false;
		the<GameMgr>().returnToMainScene();
	});

	socket.on<TowerSweepStarted>([this](const TowerSweepStarted &reply) {
		if(!reportResult(reply))
			return;
		info.sweep_status = 1;
		// The list shows the floors of one sweep, so a new sweep starts with an empty one.
		sweptFloors.clear();
		sweepTimeLeft = TimeLeft(getTimePerSweep());
		refreshScreen();
	});
	socket.on<TowerSweepRewardsClaimed>([this](const TowerSweepRewardsClaimed &reply) {
		if(!reportResult(reply))
			return;
		info.has_reward = 0;
		showRewardMsg(reply.reward_items);
		refreshScreen();
	});
	socket.on<TowerSweepEnded>([this](const TowerSweepEnded &state) {
		// Here 1 is the value that counts, unlike in the handler below, where 0 means success.
		const bool hasEnded = state.ret == 1;
		if(hasEnded)
			onSweepEnded(state.cur_barrier);
	});
	socket.on<TowerSweepStopped>([this](const TowerSweepStopped &reply) {
		if(reply.ret == 0)
			onSweepEnded(reply.cur_barrier);
	});
	socket.on<TowerSweptAtOnce>([this](const TowerSweptAtOnce &reply) {
		if(!reportResult(reply))
			return;
		showMsg(text("tower.fast_sweep_ok"));
		// Set before `onSweepEnded`, because that redraws the screens and they should already see
		// the reward.
		info.has_reward = 1;
		onSweepEnded(reply.cur_barrier);
	});

	socket.on<TowerPercentSurpassed>(
		[this](const TowerPercentSurpassed &statistics) { percentSurpassed = statistics.beyond; });
}

void TowerController::requestTowerInfo()
{
	the<GameSocket>().send(RequestTowerState{});
}
void TowerController::resetTowerBarrier()
{
	the<GameSocket>().sendUnlessRepeated(ResetTower{});
}
void TowerController::fastSweep()
{
	the<GameSocket>().sendUnlessRepeated(SweepTowerAtOnce{});
}
void TowerController::startSweep()
{
	the<GameSocket>().sendUnlessRepeated(StartTowerSweep{});
}
void TowerController::endSweep()
{
	the<GameSocket>().send(StopTowerSweep{});
}
void TowerController::getSweepReward()
{
	the<GameSocket>().sendUnlessRepeated(ClaimTowerSweepRewards{});
}

void TowerController::enterTowerBarrier(int floor)
{
	// A floor that the player enters by choice starts without auto-fight. The flag is kept if no
	// request was sent. `nextBarrier` sends its own message, so auto-fight carries over from floor
	// to floor.
	if(the<GameSocket>().sendUnlessReplyPending(EnterTowerFloor{int16_t(floor)}))
		keepsAutoFight = false;
}

std::string TowerController::getRankText() const
{
	// Ranks 1 to 99 are shown as numbers; 0 or 100 gives the text for players who aren't listed.
	constexpr int LAST_LISTED_RANK = 99;
	const bool isListed = info.my_rank >= 1 && info.my_rank <= LAST_LISTED_RANK;
	return isListed ? std::to_string(info.my_rank) : text("arena.not_on_the_list");
}

int TowerController::getTimePerSweep() const
{
	// From this level on a floor takes 1 second instead of 30, so ten floors take 10 seconds
	// instead of 5 minutes.
	constexpr int VIP_LEVEL_FOR_FAST_SWEEPS = 9;
	const bool isFast = the<RoleController>().get_vip() >= VIP_LEVEL_FOR_FAST_SWEEPS;
	return isFast ? 1 : 30;
}

void TowerController::sweepTimeUp()
{
	// Counts the floor without waiting for the server. If floor 7 was being swept, 7 goes to the
	// front of the list, the current floor becomes 8 and its time starts. The order matters: the
	// floor has to be recorded before it is raised.
	sweptFloors.insert(sweptFloors.begin(), info.cur_barrier);
	info.cur_barrier++;
	info.has_reward = 1;
	sweepTimeLeft = TimeLeft(getTimePerSweep());
}

void TowerController::onSweepEnded(int nextFloor)
{
	// The server's number replaces the one that `sweepTimeUp` has counted locally.
	info.sweep_status = 0;
	info.cur_barrier = nextFloor;
	refreshScreen();
}

// ---------------------------------------------------------------- on the tower's floors

const TowerFloorRow *TowerController::getCurrentFloor() const
{
	// Null if the table has no such floor, as after the top floor. Callers have to check this.
	return the<TowerCfg>().get(info.cur_barrier);
}

void TowerController::onHeroEntered()
{
	// The flag is valid for one entrance only. It is cleared even if there is no hero, so that it
	// can't start auto-fight on a later visit.
	const bool startsAutoFight = keepsAutoFight;
	keepsAutoFight = false;
	MainRole *hero = the<Game>().getMainRole();
	if(startsAutoFight && hero) {
		hero->brain->start();
		FightingUI::setAutofightMarkVisible(true);
	}
}

void TowerController::addHudPanels(Hud &hud)
{
	const TowerFloorRow *row = getCurrentFloor();
	if(!row)
		return;

	Node &floorNode = hud.node("nodeTowerBarrier");
	floorNode.addNew<Sprite>("zhandojiemian_heidi.png");
	floorNode.addNew<Label>(text("tower.cur_barrier", row->id), TextStyle{.size = 18, .outline = 2});
	if(const auto timer = PassCondition::createTimeLimit(row->time_limit, TimerType::eTower))
		hud.node("nodeTowerTimer").add(timer);
}

TimeLimit TowerController::getTimeLimit()
{
	// The same limit as on the timer in `addHudPanels`. When it runs out, the battle is lost.
	const TowerFloorRow *row = getCurrentFloor();
	return {row ? double(row->time_limit) : 0, [] { the<BattleOutcome>().loseBattle(); }};
}

void TowerController::onLastAreaCleared()
{
	const MainRole *hero = the<Game>().getMainRole();
	// Remembered now for `onHeroEntered` on the next floor, where auto-fight has to be started
	// again.
	keepsAutoFight = hero && hero->isAIActive();
	the<BattleOutcome>().victory(the<SceneEntry>().whileInScene([this] { nextBarrier(); }));
	the<Event>().Trigger(ON_DUNGEON_PASSED);
	// The rewards are looked up by `info.cur_barrier`, so this has to happen before `nextBarrier`
	// raises it.
	showFloorRewards();
}

// On every fifth floor from the tenth on, the percentage of the players who got less far is shown before the rewards.
void TowerController::showFloorRewards() const
{
	const TowerFloorRow *row = getCurrentFloor();
	if(!row)
		return;

	// Captures the row instead of looking it up later: when the delayed call runs,
	// `info.cur_barrier` may already be the next floor.
	const auto showRewards = [row] {
		showRewardMsg(merge_rewards({rewardsStrToRewardItems(row->reward), rewardsStrToRewardItems(row->spec_reward)}));
	};
	// True for 10, 15 and 20, but not for 5 or 12. Without a percentage above 0 the rewards are
	// shown at once.
	const bool isSpecialFloor = row->id >= 10 && row->id % 5 == 0;
	if(!isSpecialFloor || percentSurpassed <= 0)
		return showRewards();

	constexpr double DELAY = 0.8; // seconds between the two messages
	showMsg(text("tower.beyond_per", percentSurpassed));
	the<Scheduler>().delayCall(showRewards, DELAY);
}

// Reports the victory first, so that it counts even if the next floor's files can't be downloaded. The top floor is
// reported twice: the second time to return to town.
void TowerController::nextBarrier()
{
	constexpr bool STAYS = false, RETURNS_TO_TOWN = true;
	passTowerBarrier(STAYS);
	// From here on `getCurrentFloor` means the next floor. After the top floor it finds no row,
	// which is how the end of the tower is noticed.
	info.cur_barrier++;
	const TowerFloorRow *nextFloor = getCurrentFloor();
	if(!nextFloor)
		return passTowerBarrier(RETURNS_TO_TOWN);

	// Doesn't use `enterTowerBarrier`, which would clear `keepsAutoFight`. The message is passed
	// as a callback to the check of the scene's files.
	const auto enterNextFloor = [this] { the<GameSocket>().send(EnterTowerFloor{info.cur_barrier}); };
	the<UpdateController>().check_res_by_scene(nextFloor->scene_id, the<SceneEntry>().whileInScene(enterNextFloor));
}

void TowerController::passTowerBarrier(bool thenReturnsToTown)
{
	// Stored before sending, because the handler of the answer decides by this flag.
	returnsToTown = thenReturnsToTown;
	the<GameSocket>().send(ReportTowerFloorWon{});
}

TowerController &tower()
{
	return the<TowerController>();
}

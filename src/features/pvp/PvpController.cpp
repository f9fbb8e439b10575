/*
 * Holds the player's ladder state and turns server messages into matchmaking steps and fights. A
 * found opponent is stored together with the remaining time, and entering the PVP scene builds a
 * PvpDuel from both. Screens send requests through the controller and learn of changes through
 * ON_PVP_MATCHING_STATE_CHANGED. Against a robot, the duel itself adds the opponent to the scene
 * and reports each fighter's life to the server.
 */
#include "features/pvp/PvpController.h"
#include "battle/BattleEvent.h"
#include "config/Registry.h"
#include "core/MultiLang.h"
#include "features/duel/Duel.h"
#include "features/login/LoginEvents.h"
#include "features/pvp/PvpEntry.h"
#include "features/pvp/PvpResultUI.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "scene/actors/MainRole.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/Replies.h"
#include <cmath>

namespace {
class PvpDuel : public HostedDuel {
public:
	// The factor is at least 1, so a value of 0 from the server can't take away the hero's life.
	PvpDuel(const MatchedDuelOpponentFound &match, DuelTime time, int hpFactor)
		: HostedDuel(createRival(match.defender), match.dir == 1, time, "pvp.exit_confirm"),
		  isRobot(match.defender.is_robot == 1), hpFactor(std::max(1, hpFactor))
	{
		maxRefloats = the<Registry>().get("battleConf.totalRefloatLimPVP", 0);
	}

	bool isBattleDecidedByClient() override { return isRobot; }
	void adjustHeroAttributes(MainRole &hero) override
	{
		// The limit is raised first, so the hero starts with full life: 1000 with a factor of 3
		// becomes 3000 of 3000. Each call multiplies again.
		hero.attr.hpLim *= hpFactor;
		hero.attr.hp = hero.attr.hpLim;
	}

private:
	void prepareFight(Call onPrepared) override { waitForOtherPlayers(std::move(onPrepared)); }
	void startFight() override
	{
		// The copy and the reports on its life are set up before the common start of the fight.
		if(isRobot)
			startRobotFight();
		HostedDuel::startFight();
	}
	void startRobotFight();
	void reportLife(const Obj &victim);

	const bool isRobot;
	const int hpFactor;
	bool isDefeatReported = false; // a fighter was defeated, and the server was informed
};

void PvpDuel::startRobotFight()
{
	keepSubscription(
		the<Event>().Register(OBJ_BE_ATTACKED, [this](Obj &, Obj &victim, double) { reportLife(victim); }));
	// Death by burning has no attacker and doesn't trigger OBJ_BE_ATTACKED. So it is reported here.
	keepSubscription(the<Event>().Register(ON_ROLE_DEATH, [this](const Role &victim) {
		// If the handler above has already reported the fatal hit, the death isn't reported again.
		if(!isDefeatReported)
			reportLife(victim);
	}));
	// The subscriptions above come first, so that the first hit is already reported.
	addCopyToScene(rival)->AIStart();
}

// Reports a fighter's remaining life to the server, which decides when the fight is over.
void PvpDuel::reportLife(const Obj &victim)
{
	// The events cover all objects in the scene, but only the two fighters count. The copy is
	// reported under the id of the player it was made from, not under that of its object in the
	// scene.
	const bool isHero = victim.getType() == ObjType::eMainRole;
	if(!isHero && &victim != opponent())
		return;
	if(victim.attr.hp <= 0)
		isDefeatReported = true;
	const ObjId playerId = isHero ? victim.getInstID() : rival.player_id;
	// Rounded up, so a fighter with 0.3 life left is reported with 1 and not as defeated.
	the<GameSocket>().send(ReportMatchedDuelLife{playerId, int64_t(std::ceil(victim.attr.hp))});
}
}

void PvpController::start()
{
	the<Screens>().registerScreen<PvpEntry>();
	the<Functions>().registerCallbacks(FunctionIDS::Pvp, {.hasLiveEvent = [this] { return is_extra_reward_timeslot; }});
	disconnectSubscription =
		the<Event>().Register(ON_SOCKET_DISCONNECTED, [this] { setMatchingState(MatchingStateType::init); });

	auto &socket = the<GameSocket>();
	socket.on<MatchedDuelState>([this](const MatchedDuelState &reply) { info = reply; });
	socket.on<MatchedDuelBought>([this](const MatchedDuelBought &reply) { onFightsBought(reply); });
	socket.on<MatchedDuelBonusActive>([this](const MatchedDuelBonusActive &message) {
		is_extra_reward_timeslot = message.is_extra_reward_timeslot == 1;
		// The hint for this function depends on the flag, so it has to be checked again after each
		// change.
		the<Event>().Trigger(ON_CHECK_FUNCTION_NOTICE_UPDATE);
	});
	subscribeToMatching();
	subscribeToFight();
}

void PvpController::subscribeToMatching()
{
	auto &socket = the<GameSocket>();
	// The state changes with the server's reply, not with the tap. A refused request leaves it as
	// it was.
	socket.on<DuelMatchingStarted>([this](const DuelMatchingStarted &reply) {
		if(reportResult(reply))
			setMatchingState(MatchingStateType::waiting);
	});
	socket.on<DuelMatchingStopped>([this](const DuelMatchingStopped &) { setMatchingState(MatchingStateType::init); });
	socket.on<MatchedDuelOpponentFound>([this](const MatchedDuelOpponentFound &found) {
		// The opponent and the time are stored before the state changes, because listeners read
		// defenderInfo() as soon as the event is triggered.
		match = found;
		time = {found.remain_time};
		setMatchingState(MatchingStateType::playing);
	});
}

void PvpController::onFightsBought(const MatchedDuelBought &reply)
{
	constexpr int LIMIT_REACHED = 1;
	if(reply.ret == LIMIT_REACHED)
		showFailMsg(text("pvp.buy_times_reach_limit"));
	// A refused purchase leaves the price and the counts untouched.
	if(!reportResult(reply))
		return;
	info.buy_gold = reply.buy_gold;
	info.remain_buy_times = reply.remain_buy_times;
	info.remain_fight_times = reply.remain_fight_times;
	showMsg(text("pvp.buy_times_success"));
}

void PvpController::subscribeToFight()
{
	the<SceneFeatures>().registerMode({SceneType::stPVP}, [this]() -> std::shared_ptr<SceneFeature> {
		// The id is 0 until an opponent has been found, and then the scene gets no duel.
		const bool hasOpponent(match.defender.id);
		return hasOpponent ? std::make_shared<PvpDuel>(match, time, info.hp_mult) : nullptr;
	});
	the<SceneFeatures>().reopenOnReturnToTown(ReturnTo::pvp, {SceneType::stPVP}, [] { PvpEntry::showDlg(); });

	the<GameSocket>().on<MatchedDuelResult>([](const MatchedDuelResult &result) {
		// A result that arrives outside such a duel is ignored. The callback holds its own copy of
		// the result, since the message may be gone when it runs.
		if(auto *duel = the<SceneFeatures>().getCurrentBout<PvpDuel>())
			duel->finish(result.fight_result == 1, [result] { PvpResultUI::showDlg(result); });
	});
	the<GameSocket>().on<MatchedDuelTimeLeft>([this](const MatchedDuelTimeLeft &message) {
		// Stored even when no duel is open, so one that is created later starts with the latest
		// time.
		time = {message.remain_time, true};
		if(auto *duel = the<SceneFeatures>().getCurrentBout<PvpDuel>())
			duel->setTimeLeft(time);
	});
}

void PvpController::setMatchingState(MatchingStateType::Value newState)
{
	// Set before the event, whose listeners read matching_state(). The event is triggered even if
	// the state stays the same.
	state = newState;
	the<Event>().Trigger(ON_PVP_MATCHING_STATE_CHANGED);
}

void PvpController::query_ui()
{
	the<GameSocket>().send(RequestMatchedDuelState{});
}

void PvpController::start_matching(int reward_factor)
{
	// A second tap sends nothing while the first request is unanswered.
	the<GameSocket>().sendUnlessReplyPending(StartDuelMatching{uint8_t(reward_factor)});
}

void PvpController::stop_matching()
{
	the<GameSocket>().send(StopDuelMatching{});
}

void PvpController::buy_fight_times()
{
	the<GameSocket>().sendUnlessRepeated(BuyMatchedDuel{});
}

#include "features/mars/MarsController.h"
#include "config/Registry.h"
#include "core/MultiLang.h"
#include "features/duel/ChallengeResultUI.h"
#include "features/login/LoginEvents.h"
#include "features/mars/KnockoutMatch.h"
#include "features/mars/MarsUI.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/Replies.h"
#include "ui/ScreenLock.h"

namespace {
class SelectionDuel : public HostedDuel {
public:
	SelectionDuel(const SCMD58004 &found, DuelTime time)
		: HostedDuel(createRival(found.defender), found.dir == 1, time, "mars.exit_confirm")
	{
		maxRefloats = the<Registry>().get("battleConf.totalRefloatLimPVP", 0);
	}

private:
	void prepareFight(Call onPrepared) override { waitForOtherPlayers(std::move(onPrepared)); }
};
}

void MarsController::start()
{
	the<Screens>().registerScreen<MarsUI>();
	the<Functions>().registerCallbacks(FunctionIDS::Mars, {.hasLiveEvent = [this] { return phase.icon_state == 1; },
														   .isInSeason = [this] { return phase.phase > 0; }});
	const auto reopenScreen = [this] {
		matchingState = MatchingStateType::init; // still `playing` if the player left before the end of the fight
		MarsUI::showDlg();
	};
	the<SceneFeatures>().reopenOnReturnToTown(ReturnTo::mars,
											  {SceneType::stMarsSelection, SceneType::stMarsPromotion,
											   SceneType::stCsMarsSelection, SceneType::stCsMarsPromotion},
											  reopenScreen);
	disconnectSubscription =
		the<Event>().Register(ON_SOCKET_DISCONNECTED, [this] { setMatchingState(MatchingStateType::init); });
	subscribeToTournamentState();
	subscribeToMatching();
	subscribeToRounds();
}

void MarsController::subscribeToTournamentState()
{
	auto &socket = the<GameSocket>();
	socket.on<SCMD58000>([this](const SCMD58000 &newPhase) {
		phase = newPhase;
		the<Event>().Trigger(ON_CHECK_FUNCTION_NOTICE_UPDATE);
		if(MarsUI::getInstance())
			MarsUI::reShow();
	});
	socket.on<SCMD58001>([this](const SCMD58001 &reply) {
		info = reply;
		knockoutArena = {reply.phase, reply.cur_promotion_match_id};
	});

	socket.on<SCMD58007>([this](const SCMD58007 &reply) {
		if(!reportResult(reply))
			return;
		info.selection_info.remain_ticket++;
		if(MarsUI *screen = MarsUI::getBuiltInstance())
			screen->showTickets();
		showMsg(text("mars.scmd_58007_ret_0"));
	});
	socket.on<SCMD58008>([this](const SCMD58008 &reply) { hallOfFame = reply; });
}

void MarsController::subscribeToMatching()
{
	the<SceneFeatures>().registerMode(
		{SceneType::stMarsSelection, SceneType::stCsMarsSelection}, [this]() -> std::shared_ptr<SceneFeature> {
			return foundMatch.defender.id ? std::make_shared<SelectionDuel>(foundMatch, duelTime) : nullptr;
		});
	auto &socket = the<GameSocket>();
	socket.on<SCMD58002>([this](const SCMD58002 &reply) {
		the<ScreenLock>().unlockScreen();
		if(!reportResult(reply))
			return;
		if(!MarsUI::getInstance()) // the player has already left this screen
			return stop_matching();
		setMatchingState(MatchingStateType::waiting);
	});
	socket.on<SCMD58003>([this](const SCMD58003 &) { setMatchingState(MatchingStateType::init); });

	socket.on<SCMD58004>([this](const SCMD58004 &match) {
		foundMatch = match;
		duelTime = {match.remain_time};
		setMatchingState(MatchingStateType::playing);
	});
	socket.on<SCMD58005>([this](const SCMD58005 &result) { onSelectionDuelEnded(result); });
	socket.on<SCMD58006>([this](const SCMD58006 &message) {
		duelTime = {message.remain_time, true};
		timeToRound = TimeLeft(message.remain_time);
		if(auto *duel = the<SceneFeatures>().getCurrentBout<SelectionDuel>())
			duel->setTimeLeft(duelTime);
	});
}

void MarsController::onSelectionDuelEnded(const SCMD58005 &result)
{
	auto *duel = the<SceneFeatures>().getCurrentBout<SelectionDuel>();
	if(!duel)
		return;
	matchingState = MatchingStateType::init;
	const bool hasWon = result.fight_result == 1;
	duel->finish(hasWon, [hasWon, points = std::to_string(result.add_point)] {
		ChallengeResultUI::showDlg(ChallengeResult{.won = hasWon, .desc = {text("mars.get_points"), points}});
	});
}

void MarsController::subscribeToRounds()
{
	the<SceneFeatures>().registerMode(
		{SceneType::stMarsPromotion, SceneType::stCsMarsPromotion}, [this]() -> std::shared_ptr<SceneFeature> {
			return knockoutOpponent.id ? std::make_shared<KnockoutMatch>(knockoutOpponent, timeToRound) : nullptr;
		});
	auto &socket = the<GameSocket>();
	socket.on<SCMD58009>([this](const SCMD58009 &newArena) { knockoutArena = newArena; });
	socket.on<SCMD58010>([this](const SCMD58010 &reply) {
		if(!reportResult(reply))
			return the<ScreenLock>().unlockScreen();
		knockoutOpponent = reply.defender;
		timeToRound = TimeLeft(reply.remain_time);
	});

	socket.on<SCMD58011>([](const SCMD58011 &round) {
		if(auto *match = the<SceneFeatures>().getCurrentBout<KnockoutMatch>())
			match->beginRound(round);
	});
	socket.on<SCMD58013>([](const SCMD58013 &result) {
		if(auto *match = the<SceneFeatures>().getCurrentBout<KnockoutMatch>())
			match->endRound(result);
	});
}

void MarsController::setMatchingState(MatchingStateType::Value newState)
{
	matchingState = newState;
	the<Event>().Trigger(ON_MARS_MATCHING_STATE_CHANGED);
}

void MarsController::requestMarsInfo()
{
	the<GameSocket>().send(CCMD58001{});
}

void MarsController::start_matching()
{
	the<ScreenLock>().showLoadingEffect();
	the<GameSocket>().send(CCMD58002{});
}

void MarsController::stop_matching()
{
	the<GameSocket>().send(CCMD58003{});
}

void MarsController::buy_ticket()
{
	the<GameSocket>().sendUnlessRepeated(CCMD58007{});
}

void MarsController::requestMarsHallOfFameInfo()
{
	the<GameSocket>().send(CCMD58008{});
}

void MarsController::enterKnockoutArena()
{
	the<ScreenLock>().showLoadingEffect(); // disappears when the player has entered the arena
	the<GameSocket>().send(CCMD58010{});
}

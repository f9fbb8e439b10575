/*
 * Keeps the player's ring data, sends his requests and starts his ring fights. The request methods
 * only send; the handlers set up by start() store the replies and update RingUI if it is built. An
 * accepted challenge is stored before the scene is entered, and RingDuel takes its opponent and
 * key from it. The duel reports its outcome to the server, whose RingFightResult then finishes the
 * duel and opens the result screen.
 */
#include "features/ring/RingController.h"
#include "core/MultiLang.h"
#include "features/duel/Duel.h"
#include "features/ring/RingReportUI.h"
#include "features/ring/RingResultUI.h"
#include "features/ring/RingRewardUI.h"
#include "features/ring/RingUI.h"
#include "net/GameSocket.h"
#include "scene/SceneController.h"
#include "scene/SceneKind.h"
#include "ui/FloatingMsg.h"
#include "ui/Replies.h"
#include "ui/ScreenLock.h"

namespace {
// Sets the defender's place in the scene, overriding whatever position createRival() gave him.
Rival createDefender(const RingOpponentChallenged &accepted)
{
	Rival defender = createRival(accepted);
	defender.x = 1400;
	defender.y = 200;
	return defender;
}

// Copies the rank and key out of the accepted challenge, so a later reply can't change a running
// duel. The key goes back to the server with the result.
class RingDuel : public CopyDuel {
public:
	explicit RingDuel(const RingOpponentChallenged &accepted)
		: CopyDuel(createDefender(accepted), sceneKind(SceneType::stRing).life, "ring.exit_confirm"),
		  opponentRank(accepted.rank), key(accepted.cipher_key)
	{
	}
	const int opponentRank;

private:
	// Only reports the outcome. The result screen waits for the server's answer in onDuelResult().
	void sendResult(bool won) override
	{
		constexpr uint8_t WON = 1, LOST = 2;
		the<GameSocket>().send(ReportRingFight{key, won ? WON : LOST});
	}

	const int key;
};

// Does nothing while the screen isn't built; the handlers have stored their data by then in any
// case.
void refreshScreen()
{
	if(RingUI *screen = RingUI::getBuiltInstance())
		screen->refresh();
}
}

void RingController::start()
{
	auto &screens = the<Screens>();
	screens.registerScreen<RingUI>();
	screens.registerScreen<RingReportUI>();
	screens.registerScreen<RingRewardUI>();
	// No challenge has been accepted yet at this point. The reply handler below fills
	// acceptedChallenge before each fight.
	the<SceneFeatures>().registerMode<RingDuel>({SceneType::stRing}, acceptedChallenge);
	the<SceneFeatures>().reopenOnReturnToTown(ReturnTo::ring, {SceneType::stRing}, [] { RingUI::showDlg(); });
	subscribeToReplies();
}

void RingController::subscribeToReplies()
{
	auto &socket = the<GameSocket>();
	socket.on<RingState>([this](const RingState &reply) { storeRingInfo(reply); });
	socket.on<RingOpponentChallenged>([this](const RingOpponentChallenged &reply) {
		// A refused challenge has to unlock the screen here, because no change of scene follows.
		if(!reportResult(reply))
			return the<ScreenLock>().unlockScreen();
		// Must be stored before enterScene(), since the duel is created from it.
		acceptedChallenge = reply;
		the<SceneController>().enterScene(RING_SCENE_ID);
	});
	socket.on<RingFightResult>([this](const RingFightResult &result) { onDuelResult(result); });
	socket.on<RingRankReward>([this](const RingRankReward &reply) { rankReward = reply; });
	socket.on<RingRankRewardClaimed>([this](const RingRankRewardClaimed &reply) {
		if(!reportResult(reply))
			return;
		// Marks the reward as taken locally, without requesting the state again.
		rankReward.reward_state = LadderRewards::TAKEN;
		showRewardMsg(reply.reward_items);
	});
	socket.on<RingChallengeBought>([this](const RingChallengeBought &reply) {
		if(!reportResult(reply))
			return;
		info.remain_buy_times = reply.remain_buy_times;
		info.buy_gold = reply.buy_gold;
		// The reply's values used here cover the purchases left and the price, so the bought fight
		// is added by hand.
		info.remain_fight_times++;
		refreshScreen();
		showMsg(text("common.buy_success"));
	});
	socket.on<RingNews>([this](const RingNews &message) {
		news = message;
		refreshScreen();
	});
	// The new opponents follow in a message of their own.
	socket.on<RingOpponentsRefreshed>([this](const RingOpponentsRefreshed &reply) {
		if(!reportResult(reply))
			return;
		// getRefreshDefenderCost() works out the next price from this count.
		info.refresh_defender_times = reply.refresh_defender_times;
		showMsg(text("ring.refresh_defender_ret_0"));
	});
	socket.on<RingOpponents>([this](const RingOpponents &message) {
		info.ring_defenders = message.ring_defenders;
		std::ranges::sort(info.ring_defenders, {}, &DATA_RING_DEFENDER::rank);
		if(RingUI *screen = RingUI::getBuiltInstance())
			screen->showDefenders();
	});
	socket.on<RingCooldownCleared>([this](const RingCooldownCleared &reply) {
		if(!reportResult(reply))
			return;
		cooldown = {};
		refreshScreen();
		showMsg(text("ring.clear_cd_ret_0"));
	});
}

void RingController::query_info()
{
	the<GameSocket>().send(RequestRingState{});
}
void RingController::challenge(ObjId playerId)
{
	the<GameSocket>().send(ChallengeRingOpponent{playerId});
}
void RingController::buyChallengeTimes()
{
	// Requests that buy or claim something use sendUnlessRepeated(); queries, challenges and the
	// read mark use plain send().
	the<GameSocket>().sendUnlessRepeated(BuyRingChallenge{});
}
void RingController::refreshDefenders()
{
	the<GameSocket>().sendUnlessRepeated(RefreshRingOpponents{});
}
void RingController::clearCD()
{
	the<GameSocket>().sendUnlessRepeated(ClearRingCooldown{});
}

void RingController::queryRankReward()
{
	the<GameSocket>().send(RequestRingRankReward{});
}
void RingController::takeRankReward()
{
	the<GameSocket>().sendUnlessRepeated(ClaimRingRankReward{});
}
void RingController::didReadReport()
{
	the<GameSocket>().send(MarkRingReportsRead{});
}

int RingController::getRefreshDefenderCost() const
{
	constexpr int COINS_PER_REFRESH = 500; // each refresh adds this to the price
	// The first refresh costs 500, and after three refreshes the next one costs 2000.
	return (info.refresh_defender_times + 1) * COINS_PER_REFRESH;
}

void RingController::storeRingInfo(const RingState &reply)
{
	info = reply;
	// Lowest rank number first, the same order as in the RingOpponents handler. Reports are sorted
	// the other way, newest first.
	std::ranges::sort(info.ring_defenders, {}, &DATA_RING_DEFENDER::rank);
	std::ranges::sort(info.ring_reports, std::greater(), &DATA_RING_REPORT::time);
	// Clearing the cooldown resets only this field, while info.cd keeps the value of the last
	// reply. Read the remaining time from here.
	cooldown = TimeLeft(reply.cd);
}

// Shows the ranks from before the fight. The list is requested again in town.
void RingController::onDuelResult(const RingFightResult &result)
{
	// Null when no ring duel is running; the result is then dropped without a screen.
	auto *duel = the<SceneFeatures>().getCurrentBout<RingDuel>();
	if(!duel)
		return;
	const bool isWon = result.result == 1;
	// Copies all it needs, because finish() may call it after the message is gone and info.rank
	// has been replaced.
	duel->finish(isWon, [=, ownRank = info.rank, opponentRank = duel->opponentRank] {
		RingResultUI::showDlg(isWon, ownRank, opponentRank, result.reward_items);
	});
}

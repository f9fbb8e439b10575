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
Rival createDefender(const SCMD23201 &accepted)
{
	Rival defender = createRival(accepted);
	defender.x = 1400;
	defender.y = 200;
	return defender;
}

class RingDuel : public CopyDuel {
public:
	explicit RingDuel(const SCMD23201 &accepted)
		: CopyDuel(createDefender(accepted), sceneKind(SceneType::stRing).life, "ring.exit_confirm"),
		  opponentRank(accepted.rank), key(accepted.cipher_key)
	{
	}
	const int opponentRank;

private:
	void sendResult(bool won) override
	{
		constexpr uint8_t WON = 1, LOST = 2;
		the<GameSocket>().send(CCMD23202{key, won ? WON : LOST});
	}

	const int key;
};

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
	the<SceneFeatures>().registerMode<RingDuel>({SceneType::stRing}, acceptedChallenge);
	the<SceneFeatures>().reopenOnReturnToTown(ReturnTo::ring, {SceneType::stRing}, [] { RingUI::showDlg(); });
	subscribeToReplies();
}

void RingController::subscribeToReplies()
{
	auto &socket = the<GameSocket>();
	socket.on<SCMD23200>([this](const SCMD23200 &reply) { storeRingInfo(reply); });
	// A challenge was accepted or refused
	socket.on<SCMD23201>([this](const SCMD23201 &reply) {
		if(!reportResult(reply))
			return the<ScreenLock>().unlockScreen();
		acceptedChallenge = reply;
		the<SceneController>().enterScene(RING_SCENE_ID);
	});
	socket.on<SCMD23202>([this](const SCMD23202 &result) { onDuelResult(result); });
	socket.on<SCMD23203>([this](const SCMD23203 &reply) { rankReward = reply; });
	// The reward for the player's rank was taken
	socket.on<SCMD23204>([this](const SCMD23204 &reply) {
		if(!reportResult(reply))
			return;
		rankReward.reward_state = LadderRewards::TAKEN;
		showRewardMsg(reply.reward_items);
	});
	// One more fight was bought
	socket.on<SCMD23205>([this](const SCMD23205 &reply) {
		if(!reportResult(reply))
			return;
		info.remain_buy_times = reply.remain_buy_times;
		info.buy_gold = reply.buy_gold;
		info.remain_fight_times++;
		refreshScreen();
		showMsg(text("common.buy_success"));
	});
	// Unread reports and available rewards
	socket.on<SCMD23206>([this](const SCMD23206 &message) {
		news = message;
		refreshScreen();
	});
	// New opponents were bought
	socket.on<SCMD23207>([this](const SCMD23207 &reply) {
		if(!reportResult(reply))
			return;
		info.refresh_defender_times = reply.refresh_defender_times;
		showMsg(text("ring.refresh_defender_ret_0"));
	});
	// The new opponents
	socket.on<SCMD23208>([this](const SCMD23208 &message) {
		info.ring_defenders = message.ring_defenders;
		std::ranges::sort(info.ring_defenders, {}, &DATA_RING_DEFENDER::rank);
		if(RingUI *screen = RingUI::getBuiltInstance())
			screen->showDefenders();
	});
	// The cooldown was cleared
	socket.on<SCMD23209>([this](const SCMD23209 &reply) {
		if(!reportResult(reply))
			return;
		cooldown = {};
		refreshScreen();
		showMsg(text("ring.clear_cd_ret_0"));
	});
}

void RingController::query_info()
{
	the<GameSocket>().send(CCMD23200{});
}
void RingController::challenge(ObjId playerId)
{
	the<GameSocket>().send(CCMD23201{playerId});
}
void RingController::buyChallengeTimes()
{
	the<GameSocket>().sendUnlessRepeated(CCMD23205{});
}
void RingController::refreshDefenders()
{
	the<GameSocket>().sendUnlessRepeated(CCMD23207{});
}
void RingController::clearCD()
{
	the<GameSocket>().sendUnlessRepeated(CCMD23209{});
}

void RingController::queryRankReward()
{
	the<GameSocket>().send(CCMD23203{});
}
void RingController::takeRankReward()
{
	the<GameSocket>().sendUnlessRepeated(CCMD23204{});
}
void RingController::didReadReport()
{
	the<GameSocket>().send(CCMD23210{});
}

int RingController::getRefreshDefenderCost() const
{
	constexpr int COINS_PER_REFRESH = 500; // each refresh adds this to the price
	return (info.refresh_defender_times + 1) * COINS_PER_REFRESH;
}

void RingController::storeRingInfo(const SCMD23200 &reply)
{
	info = reply;
	std::ranges::sort(info.ring_defenders, {}, &DATA_RING_DEFENDER::rank);
	std::ranges::sort(info.ring_reports, std::greater(), &DATA_RING_REPORT::time);
	cooldown = TimeLeft(reply.cd);
}

// Shows the ranks from before the fight. The list is requested again in town.
void RingController::onDuelResult(const SCMD23202 &result)
{
	auto *duel = the<SceneFeatures>().getCurrentBout<RingDuel>();
	if(!duel)
		return;
	const bool isWon = result.result == 1;
	duel->finish(isWon, [=, ownRank = info.rank, opponentRank = duel->opponentRank] {
		RingResultUI::showDlg(isWon, ownRank, opponentRank, result.reward_items);
	});
}

/*
 * Keeps the runner's state on the client and exchanges messages about it with the server. The
 * request methods only send; the state changes when the handlers that `start()` has registered
 * receive the replies. The exception is `enter()`, which notes the requested level at once. A
 * successful entry brings the key that each revival and the final result send back, so a run has
 * to be entered before either of them.
 */
#include "features/parkour/ParkourController.h"
#include "app/GameMgr.h"
#include "config/tables/ParkourCfg.h"
#include "core/MultiLang.h"
#include "features/parkour/ParkourEntrance.h"
#include "features/parkour/ParkourRanks.h"
#include "features/parkour/ParkourRetry.h"
#include "features/parkour/ParkourShop.h"
#include "features/parkour/ParkourUI.h"
#include "features/trial/TrialBarrierController.h"
#include "hud/Huds.h"
#include "net/GameSocket.h"
#include "scene/Game.h"
#include "scene/GameSpeed.h"
#include "scene/actors/MainRole.h"
#include "ui/FloatingMsg.h"
#include "ui/Replies.h"

void ParkourController::start()
{
	the<Screens>().registerScreen<ParkourEntrance>();
	the<Screens>().registerScreen<ParkourRanks>();
	the<Screens>().registerScreen<ParkourShop>();
	the<Huds>().registerHud<ParkourUI>();
	the<SceneFeatures>().registerMode({SceneType::stParkour}, *this);
	subscribeToRuns();
	subscribeToPurchases();
}

void ParkourController::subscribeToRuns()
{
	auto &socket = the<GameSocket>();
	socket.on<RunnerState>([this](const RunnerState &reply) {
		info = reply;
		cooldown = TimeLeft(reply.remain_cd);
	});

	socket.on<RunnerCourseEntered>([this](const RunnerCourseEntered &reply) {
		if(!reportResult(reply)) {
			// A refused entry may find the player outside the town already; then he has to be
			// taken back.
			if(!the<Game>().isTown())
				the<GameMgr>().returnToMainScene();
			return;
		}
		key = reply.cipher_key;
		highestScore = reply.max_score;
		// The count selects the price, so each run begins with the first price again.
		revivalCount = 0;
		ParkourEntrance::closeDlg();
	});

	socket.on<RunnerRevived>([this](const RunnerRevived &reply) {
		const bool isRevived = reportResult(reply);
		if(isRevived)
			revivalCount++;
		// The dialog may be gone by now: it stops waiting for a late reply, and then its countdown
		// can run out.
		if(ParkourRetry *screen = ParkourRetry::getBuiltInstance())
			screen->confirmRevive(isRevived);
	});

	socket.on<RunnerResultAccepted>([this](const RunnerResultAccepted &reply) {
		if(!reportResult(reply))
			leave(); // ParkourResult only opens after a success, so nothing else would lead back to town
	});
}

void ParkourController::subscribeToPurchases()
{
	auto &socket = the<GameSocket>();
	socket.on<RunnerTokenBought>([this](const RunnerTokenBought &reply) {
		// Without an earlier `RunnerState`, there is nothing to update.
		if(!reportResult(reply) || !info)
			return;
		info->token = reply.token;
		info->buy_token_cost = reply.buy_token_cost;
		// The remaining purchases are counted here, not taken from the reply. They must not drop
		// below 0, because the entrance refuses a purchase only at exactly 0.
		if(info->buy_remain_times > 0)
			info->buy_remain_times--;
		cooldown = TimeLeft(reply.remain_cd);
		showMsg(text("common.buy_success"));
	});

	socket.on<RunnerCooldownCleared>([this](const RunnerCooldownCleared &reply) {
		if(!reportResult(reply))
			return;
		cooldown = {};
		showFailMsg(text("parkour.scmd12535_clean_ret_ok"));
	});
}

void ParkourController::query_info()
{
	the<GameSocket>().send(RequestRunnerState{});
}

void ParkourController::enter(int level, const TrialDungeonRow *trial)
{
	// The level is noted only if the request goes out, so a second tap while the reply is pending
	// can't replace it. The message holds the level in one byte, so it must not exceed 255.
	if(the<GameSocket>().sendUnlessReplyPending(EnterRunnerCourse{uint8_t(level)}))
		requestedLevel = {level, the<ParkourCfg>().getScoreRewardsByLevel(level), trial};
}

void ParkourController::reborn()
{
	the<GameSocket>().sendUnlessRepeated(ReviveRunner{key});
}

void ParkourController::finish_barrier(int score, int distance)
{
	the<GameSocket>().send(ReportRunnerResult{score, distance, key});
}

void ParkourController::buy_token()
{
	the<GameSocket>().sendUnlessRepeated(BuyRunnerToken{});
}

void ParkourController::clean_cd()
{
	the<GameSocket>().sendUnlessRepeated(ClearRunnerCooldown{});
}

void ParkourController::leave()
{
	if(the<Game>().getSceneType() != SceneType::stParkour)
		return; // the player has already left the run
	the<GameMgr>().returnToMainScene();
	the<GameSpeed>().resume();
}

// Once all prices of the list are used up, its last price applies to each further revival.
std::optional<int> ParkourController::getRebornCost() const
{
	constexpr int MAX_REVIVALS = 3;
	if(revivalCount >= MAX_REVIVALS || !info || info->reborn_gold_list.empty())
		return {};
	const auto &prices = info->reborn_gold_list;
	// With the prices 10 and 20, three revivals cost 10, 20 and 20, and a fourth is refused above.
	// The list isn't empty here, so `size() - 1` can't wrap around.
	const size_t priceIndex = std::min<size_t>(prices.size() - 1, revivalCount);
	return prices[priceIndex];
}

// Blessing reduces the damage that depends on attributes; the highest value cancels it. So a charging enemy costs every
// player the same power.
void ParkourController::adjustHeroAttributes(MainRole &hero)
{
	constexpr int MAX_BLESSING = 10000;
	hero.attr.blessing = MAX_BLESSING;
}

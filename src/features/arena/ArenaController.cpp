/*
 * Keeps the arena's state as the server reports it, sends the player's requests and leads a
 * challenge through to its result. Most requests change nothing here; the replies update the
 * stored state. An accepted challenge is stored, then the arena scene is entered, and the factory
 * registered in start() turns the challenge into a duel. The fight result later finishes that duel
 * and opens the result screen. Worship is the exception among the requests: it records the
 * player's id, which its reply handler takes back.
 */
#include "features/arena/ArenaController.h"
#include "core/MultiLang.h"
#include "features/arena/ArenaDuel.h"
#include "features/arena/ArenaReportUI.h"
#include "features/arena/ArenaResultUI.h"
#include "features/arena/ArenaReward.h"
#include "features/arena/ArenaUI.h"
#include "features/arena/ArenaWorship.h"
#include "features/role/RoleController.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "scene/SceneController.h"
#include "ui/AlertManager.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/Replies.h"
#include "ui/ScreenLock.h"
#include <utility>

namespace {
// Leaves the arena if there is no fight, for example after a reconnect. Otherwise the player couldn't leave.
struct EmptyArena : Bout {
	void onHeroEntered() override { leave(); }
};
}

void ArenaController::start()
{
	auto &screens = the<Screens>();
	screens.registerScreen<ArenaUI>();
	screens.registerScreen<ArenaReportUI>();
	screens.registerScreen<ArenaReward>();
	screens.registerScreen<ArenaWorship>();
	the<Functions>().registerCallbacks(FunctionIDS::Arena, {.anythingToDo = [this] { return any_to_do(); }});

	the<SceneFeatures>().registerMode({SceneType::stArena}, [this]() -> std::shared_ptr<SceneFeature> {
		// Taking the challenge also clears it, so it starts one duel only. Entering the scene
		// again without a new challenge gives an EmptyArena, which leaves at once.
		if(const auto challenge = std::exchange(acceptedChallenge, {}))
			return std::make_shared<ArenaDuel>(*challenge);
		return std::make_shared<EmptyArena>();
	});
	the<SceneFeatures>().reopenOnReturnToTown(ReturnTo::arena, {SceneType::stArena}, [] { ArenaUI::showDlg(); });

	subscribeToFightMessages();
	subscribeToRewardMessages();
}

void ArenaController::subscribeToFightMessages()
{
	auto &socket = the<GameSocket>();
	socket.on<ArenaState>([this](const ArenaState &reply) { onArenaInfo(reply); });
	socket.on<ArenaOpponentChallenged>([this](const ArenaOpponentChallenged &reply) { onChallenge(reply); });
	socket.on<ArenaFightResult>([this](const ArenaFightResult &result) { onFightResult(result); });
	socket.on<ArenaChallengeBought>([this](const ArenaChallengeBought &reply) {
		if(!reportResult(reply))
			return;
		info.remain_buy_times = reply.remain_buy_times;
		info.buy_gold = reply.buy_gold;
		// The bought fight is counted here, while the purchases left and the next price come from
		// the reply.
		info.remain_fight_times++;
		showMsg(text("common.buy_success"));
	});
	socket.on<ArenaNews>([this](const ArenaNews &message) {
		news = message;
		// Runs after the news is stored, because any_to_do() reads it to decide about the notice.
		the<Event>().Trigger(ON_CHECK_FUNCTION_NOTICE_UPDATE);
	});
	socket.on<ArenaCooldownCleared>([this](const ArenaCooldownCleared &reply) {
		if(!reportResult(reply))
			return;
		cooldown = {};
		showFailMsg(text("arena.scmd23011_ret_ok"));
	});
	socket.on<ArenaOpponentsRefreshed>([this](const ArenaOpponentsRefreshed &reply) {
		if(reply.ret != 0) // refused: keep the current opponents
			return;
		info.arena_defenders = reply.arena_defenders;
		// Sorted by rank as in onArenaInfo(), so the opponents have the same order whichever reply
		// brought them.
		std::ranges::sort(info.arena_defenders, {}, &DATA_ARENA_DEFENDER::rank);
		showMsg(text("arena.scmd23012_ret_0"));
	});
}

void ArenaController::subscribeToRewardMessages()
{
	auto &socket = the<GameSocket>();
	socket.on<ArenaRankReward>([this](const ArenaRankReward &reply) { rankReward = reply; });
	socket.on<ArenaRankRewardClaimed>([this](const ArenaRankRewardClaimed &reply) {
		if(!reportResult(reply))
			return;
		// Marks the reward as taken at once, without waiting for another ArenaRankReward.
		rankReward.reward_state = LadderRewards::TAKEN;
		showRewardMsg(reply.reward_items);
		query_info(); // requests the arena points, which this reply doesn't contain
	});
	socket.on<ArenaChampions>([this](const ArenaChampions &reply) { worshipInfo = reply; });
	socket.on<ArenaChampionWorshipped>([this](const ArenaChampionWorshipped &reply) { onWorshipped(reply); });
	// The player has worshipped all of the best players
	socket.on<ArenaCelebrationHeld>([](const ArenaCelebrationHeld &reply) {
		if(reportResult(reply))
			showMsg(text("arena.pttq_suc"));
	});
	socket.on<ArenaShopGoods>([this](const ArenaShopGoods &reply) {
		// Goods are stored by id, so a later reply overwrites the entries it contains and leaves
		// the others as they are.
		for(auto &item : reply.shop_goods_info)
			mall[item.id] = item;
	});
	socket.on<ArenaGoodsBought>([this](const ArenaGoodsBought &reply) {
		if(!reportResult(reply))
			return;
		showMsg(text("mall.buy_mall_goods_suc"));
		info.arena_point = reply.arena_point;
		// Requests the goods again, since the purchase may have changed them. The handler above
		// then replaces the stored entries.
		request_arena_shop();
	});
}

void ArenaController::query_info()
{
	the<GameSocket>().send(RequestArenaState{});
}
void ArenaController::challenge(int rank)
{
	the<GameSocket>().send(ChallengeArenaOpponent{rank});
}
void ArenaController::buy_choice()
{
	// Requests that buy, claim or worship go through sendUnlessRepeated(), so that a second tap
	// doesn't send them twice. Plain queries use send().
	the<GameSocket>().sendUnlessRepeated(BuyArenaChallenge{});
}
void ArenaController::refresh_defender_list()
{
	the<GameSocket>().send(RefreshArenaOpponents{});
}
void ArenaController::clean_cd()
{
	the<GameSocket>().sendUnlessRepeated(ClearArenaCooldown{});
}
void ArenaController::didReadReport()
{
	the<GameSocket>().send(MarkArenaReportsRead{});
}
void ArenaController::requestRankReward()
{
	the<GameSocket>().send(RequestArenaRankReward{});
}
void ArenaController::getArenaReward()
{
	the<GameSocket>().sendUnlessRepeated(ClaimArenaRankReward{});
}
void ArenaController::requestArenaWorship()
{
	the<GameSocket>().send(RequestArenaChampions{});
}
void ArenaController::worship(ObjId player)
{
	// Only a request that was really sent is recorded. An extra id would make onWorshipped()
	// credit a later reply to the wrong player.
	if(the<GameSocket>().sendUnlessRepeated(WorshipArenaChampion{player}))
		worships.addRequest(player);
}
void ArenaController::worshipWithAll()
{
	the<GameSocket>().sendUnlessRepeated(HoldArenaCelebration{});
}
void ArenaController::request_arena_shop()
{
	the<GameSocket>().send(RequestArenaShopGoods{});
}
void ArenaController::buy_arena_mall_good(int shopId, int units)
{
	the<GameSocket>().sendUnlessRepeated(BuyArenaGoods{shopId, units});
}

bool ArenaController::any_to_do() const
{
	// One unread report, or either flag, is enough for a notice.
	return news.unread_report_num > 0 || news.admire_flag == 1 || news.reward_flag == 1;
}

void ArenaController::onArenaInfo(const ArenaState &reply)
{
	info = reply;
	// The reply is constant, so the stored copy is sorted.
	std::ranges::sort(info.arena_defenders, {}, &DATA_ARENA_DEFENDER::rank);
	cooldown = TimeLeft(reply.remain_cd);
}

// ---------------------------------------------------------------- fights

void ArenaController::onChallenge(const ArenaOpponentChallenged &reply)
{
	constexpr int RET_NO_FIGHTS_LEFT = 2;
	if(reply.ret == 0) {
		// Must be stored before the scene is entered, because the factory in start() takes it from
		// there. Without it the player would get an EmptyArena and leave again.
		acceptedChallenge = reply;
		return the<SceneController>().enterScene(ARENA_SCENE_ID);
	}

	// Reached only after a refusal. An accepted challenge returns above without unlocking the
	// screen here.
	the<ScreenLock>().unlockScreen();
	// Having no fights left leads to an offer to buy one. Other refusals are only reported.
	if(reply.ret == RET_NO_FIGHTS_LEFT)
		askToBuyFight();
	else
		reportResult(reply);
}

void ArenaController::askToBuyFight()
{
	// Wait for the reply to the last purchase, since it changes the price.
	if(the<GameSocket>().isReplyPending(ArenaChallengeBought::command))
		return;
	const std::string question = text("arena.buy_challenge_tip", info.buy_gold) + "\n" +
								 text("arena.buy_times_tip", the<RoleController>().get_vip(), info.remain_buy_times);
	// The alert gets the address of buysFightsUnasked, so that variable must outlive the alert.
	showUseGoldAlert({.goldNum = info.buy_gold,
					  .content = question,
					  .buy = [this] { buy_choice(); },
					  .notPrompt = &buysFightsUnasked});
}

// The result screen gets both fighters' ranks from before the fight and calculates the hero's new rank.
void ArenaController::onFightResult(const ArenaFightResult &result)
{
	// Without a running duel, for example in an EmptyArena, there is nothing to finish and the
	// result is dropped.
	auto *duel = the<SceneFeatures>().getCurrentBout<ArenaDuel>();
	if(!duel)
		return;
	const bool isWon = result.result == 1;
	// Everything is captured by value, because the callback may run after `result` is gone and
	// after a new ArenaState has changed info.rank.
	duel->finish(isWon, [=, ownRank = info.rank, opponentRank = duel->opponentRank] {
		ArenaResultUI::showDlg(isWon, ownRank, opponentRank, result.reward_items);
	});
}

// Returns to the screen that led the player to the arena. But if the arena screen has closed because a fight begins, it
// opens again after the fight, so this function does nothing.
void ArenaController::onArenaScreenClosed()
{
	// During a duel returnScreen keeps its value, so that it still applies when the reopened arena
	// screen is closed after the fight.
	if(returnScreen.empty() || the<SceneFeatures>().getCurrentBout<ArenaDuel>())
		return;
	// Cleared as it is used, so that closing the arena again doesn't lead back to the same screen
	// a second time.
	the<Screens>().show(std::exchange(returnScreen, {}));
}

// ---------------------------------------------------------------- worship

void ArenaController::onWorshipped(const ArenaChampionWorshipped &reply)
{
	// Taken before the result is checked, because a refusal answers a request too. If its id
	// stayed behind, the next reply would be matched with the wrong player.
	const ObjId worshippedId = worships.takeAnsweredRequest().value_or(ObjId());
	if(!reportResult(reply))
		return;

	worshipInfo.admire_flag = 1;
	const auto player = std::ranges::find(worshipInfo.admire_infos, worshippedId, &DATA_ARENA_ADMIRE_INFO::player_id);
	// If the player isn't among the stored champions, no count is raised, but the reward message
	// still appears.
	if(player != worshipInfo.admire_infos.end())
		player->admire_times++;

	std::string message = text("arena.mobai_suc");
	for(auto &item : reply.reward_items)
		message += translateRewardItemToString(item) + "X" + std::to_string(item.num) + ",";
	showMsg(message);
}

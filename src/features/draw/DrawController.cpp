/*
 * Sends the player's draws to the server, keeps the latest lottery state and secret prizes from
 * its replies, and hands the results to the lottery screen if that is built. The replies don't
 * name the kind of draw, so draw() queues the kind before it sends the message, and onDrawn()
 * takes it out again when the answer arrives. A successful draw also requests the state anew.
 */
#include "features/draw/DrawController.h"
#include "core/Enums.h"
#include "features/draw/DrawUI.h"
#include "features/reward/RewardController.h"
#include "ui/Functions.h"
#include "ui/Replies.h"

void DrawController::start()
{
	the<Screens>().registerScreen<DrawUI>();
	const auto countBreezeDraws = [] { return the<RewardController>().getGiftCounts().free_draw_breeze_box_num; };
	const auto countGoldenDraws = [] { return the<RewardController>().getGiftCounts().free_draw_golden_box_num; };
	the<Functions>().registerCallbacks(FunctionIDS::Draw, {.timesLeft = countBreezeDraws});
	the<Functions>().registerCallbacks(FunctionIDS::DrawGolden, {.timesLeft = countGoldenDraws});

	auto &socket = the<GameSocket>();
	socket.on<LotteryState>([this](const LotteryState &reply) { onDrawInfo(reply); });
	socket.on<SecretLotteryPrizes>([this](const SecretLotteryPrizes &reply) { secret = reply; });
	socket.on<LotteryDrawn>([this](const LotteryDrawn &reply) {
		onDrawn(pendingPoolDraws, reply,
				{.goods = reply.draw_result, .newWeapons = reply.active_info, .converted = reply.already_active_info});
	});
	socket.on<SecretLotteryDrawn>(
		[this](const SecretLotteryDrawn &reply) { onDrawn(pendingSecretDraws, reply, {.goods = reply.drew_goods}); });
}

void DrawController::requestDrawInfo()
{
	the<GameSocket>().send(RequestLotteryState{});
}

void DrawController::requestSecret()
{
	the<GameSocket>().send(RequestSecretLotteryPrizes{});
}

void DrawController::draw(DrawKind kind)
{
	// The secret pool has its own message and reply. With one queue for both, a reply could take
	// the kind of a request of the other type.
	if(kind == DrawKind::secret) {
		pendingSecretDraws.addRequest(kind);
		return the<GameSocket>().send(DrawSecretLottery{});
	}
	pendingPoolDraws.addRequest(kind);
	the<GameSocket>().send(DrawLottery{uint8_t(kind)});
}

const TimeLeft &DrawController::getTimeToFreeDraw(DrawKind pool) const
{
	switch(pool) {
	case DrawKind::breeze: return breeze;
	case DrawKind::golden: return golden;
	default: return second;
	}
}

void DrawController::onDrawInfo(const LotteryState &reply)
{
	info = reply;
	breeze = TimeLeft(reply.remain_free_draw_breeze_time);
	golden = TimeLeft(reply.remain_free_draw_golden_time);
	second = TimeLeft(reply.remain_free_draw_second_golden_time);
}

template <class Reply>
void DrawController::onDrawn(PendingRequests<DrawKind> &requests, const Reply &reply, DrawResult result)
{
	// Taken before the result is checked, because a refusal answers a request too. A kind left in
	// the queue would be matched with the next reply.
	const auto kind = requests.takeAnsweredRequest();
	DrawUI *screen = DrawUI::getBuiltInstance();
	if(!reportResult(reply)) {
		const ReplyRule *rule = findReplyRule(Reply::command.number); // both replies have one
		const bool lacksMoney = std::ranges::any_of(rule->lacks, [&](auto &lack) { return lack.code == reply.ret; });
		if(screen)
			screen->onDrawRefused(lacksMoney);
		return;
	}

	requestDrawInfo();
	// The state has been requested by now, so it is renewed even if no screen can show the result.
	if(!kind || !screen)
		return;
	result.kind = *kind;
	screen->onRecvDraw(result);
}

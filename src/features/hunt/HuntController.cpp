/*
 * Keeps the state of the current hunt between the server's replies and the screens. A successful
 * start resets the kills and points and opens the scene, which can then add kills. When the hunt
 * ends, they are reported together with the key received at the start. Purchases take effect only
 * when their reply arrives: a net freezes the animals, extra time resumes the scene, and a cleared
 * cooldown lets the player hunt again.
 */
#include "features/hunt/HuntController.h"
#include "core/MultiLang.h"
#include "engine/Theatre.h"
#include "features/hunt/HuntEntrance.h"
#include "features/hunt/HuntResult.h"
#include "features/hunt/HuntScene.h"
#include "features/main/PlayingMethodController.h"
#include "net/GameSocket.h"
#include "ui/FloatingMsg.h"
#include "ui/Replies.h"

void HuntController::start()
{
	the<Screens>().registerScreen<HuntEntrance>();
	auto &socket = the<GameSocket>();
	socket.on<HuntState>([this](const HuntState &reply) {
		info = reply;
		cooldown = TimeLeft(reply.remain_cd);
	});

	socket.on<HuntStarted>([this](const HuntStarted &reply) {
		if(!reportResult(reply))
			return;
		// Counted down here so that the number is right before the next HuntState arrives. It
		// never drops below 0 here.
		if(info.remain_times > 0)
			info.remain_times--;
		cipherKey = reply.cipher_key;
		ground = reply.ground_id;
		// Reset before the scene opens, so that it doesn't start with the points of the last hunt.
		roundPoints = 0;
		killed.clear();
		HuntScene::showDlg(ground, info.duration);
		the<PlayingMethodController>().requestTimes(); // the town shows how many hunts are left
	});

	// HuntResult sends the report, and opens when this reply has arrived.
	socket.on<HuntReported>([](const HuntReported &reply) {
		if(!reportResult(reply))
			HuntEntrance::showDlg(); // there is no result to show
	});

	subscribeToPurchases();
}

void HuntController::subscribeToPurchases()
{
	auto &socket = the<GameSocket>();
	socket.on<HuntNetBought>([this](const HuntNetBought &reply) {
		constexpr double NET_SECONDS = 5;
		// The end is set anew, not extended: a net bought with 3 seconds left gives 5 seconds, not
		// 8.
		if(reportResult(reply))
			freezeEndTime = the<Theatre>().engineTime() + NET_SECONDS;
	});

	socket.on<HuntTimeBought>([](const HuntTimeBought &reply) {
		constexpr double EXTRA_SECONDS = 10;
		const bool hasBought = reportResult(reply);
		HuntScene *hunt = HuntScene::getBuiltInstance();
		const bool isResultOpen = HuntResult::getInstance();
		// The reply may arrive after the hunt has closed or its result has opened. The hunt must
		// not resume then.
		if(!hunt || isResultOpen)
			return;
		if(hasBought)
			hunt->restartScene(EXTRA_SECONDS);
		else
			hunt->showResult();
	});

	socket.on<HuntCooldownCleared>([this](const HuntCooldownCleared &reply) {
		if(!reportResult(reply))
			return;
		cooldown = {};
		showFailMsg(text("hunt.scmd13216_ret_ok")); // in red, like all messages about hunts
	});
}

void HuntController::query_info()
{
	the<GameSocket>().send(RequestHuntState{});
}

void HuntController::start_game(int groundId)
{
	// The id is sent as one byte, so ground ids must not exceed 255.
	the<GameSocket>().sendUnlessReplyPending(StartHunt{uint8_t(groundId)});
}

void HuntController::buy_net()
{
	the<GameSocket>().sendUnlessRepeated(BuyHuntNet{});
}

void HuntController::end_game()
{
	// The kills are not cleared here. They remain until the next hunt starts.
	the<GameSocket>().send(ReportHunt{killed, roundPoints, cipherKey});
}

void HuntController::buy_extra_time()
{
	the<GameSocket>().sendUnlessRepeated(BuyHuntTime{});
}

void HuntController::clean_cd()
{
	the<GameSocket>().sendUnlessRepeated(ClearHuntCooldown{});
}

void HuntController::add_kill(int animalId, int points)
{
	// An id is added for each kill, so killing two animals of one kind lists it twice.
	killed.push_back(animalId);
	roundPoints += points;
}

double HuntController::getFreezeSecondsLeft() const
{
	return std::max(0.0, freezeEndTime - the<Theatre>().engineTime());
}

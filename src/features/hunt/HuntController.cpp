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
	socket.on<SCMD13211>([this](const SCMD13211 &reply) { // remaining hunts and high score
		info = reply;
		cooldown = TimeLeft(reply.remain_cd);
	});

	socket.on<SCMD13212>([this](const SCMD13212 &reply) { // the start of a hunt
		if(!reportResult(reply))
			return;
		if(info.remain_times > 0)
			info.remain_times--;
		cipherKey = reply.cipher_key;
		ground = reply.ground_id;
		roundPoints = 0;
		killed.clear();
		HuntScene::showDlg(ground, info.duration);
		the<PlayingMethodController>().requestTimes(); // the town shows how many hunts are left
	});

	socket.on<SCMD13214>([](const SCMD13214 &reply) { // the end of a hunt
		if(!reportResult(reply))
			HuntEntrance::showDlg(); // there is no result to show
	});

	subscribeToPurchases();
}

void HuntController::subscribeToPurchases()
{
	auto &socket = the<GameSocket>();
	socket.on<SCMD13213>([this](const SCMD13213 &reply) { // a net was bought
		constexpr double NET_SECONDS = 5;
		if(reportResult(reply))
			freezeEndTime = the<Theatre>().engineTime() + NET_SECONDS;
	});

	socket.on<SCMD13215>([](const SCMD13215 &reply) { // more time was bought
		constexpr double EXTRA_SECONDS = 10;
		const bool hasBought = reportResult(reply);
		HuntScene *hunt = HuntScene::getBuiltInstance();
		const bool isResultOpen = HuntResult::getInstance();
		if(!hunt || isResultOpen)
			return;
		if(hasBought)
			hunt->restartScene(EXTRA_SECONDS);
		else
			hunt->showResult();
	});

	socket.on<SCMD13216>([this](const SCMD13216 &reply) { // the cooldown was removed
		if(!reportResult(reply))
			return;
		cooldown = {};
		showFailMsg(text("hunt.scmd13216_ret_ok"));
	});
}

void HuntController::query_info()
{
	the<GameSocket>().send(CCMD13211{});
}

void HuntController::start_game(int groundId)
{
	the<GameSocket>().sendUnlessReplyPending(CCMD13212{uint8_t(groundId)});
}

void HuntController::buy_net()
{
	the<GameSocket>().sendUnlessRepeated(CCMD13213{});
}

void HuntController::end_game()
{
	the<GameSocket>().send(CCMD13214{killed, roundPoints, cipherKey});
}

void HuntController::buy_extra_time()
{
	the<GameSocket>().sendUnlessRepeated(CCMD13215{});
}

void HuntController::clean_cd()
{
	the<GameSocket>().sendUnlessRepeated(CCMD13216{});
}

void HuntController::add_kill(int animalId, int points)
{
	killed.push_back(animalId);
	roundPoints += points;
}

double HuntController::getFreezeSecondsLeft() const
{
	return std::max(0.0, freezeEndTime - the<Theatre>().engineTime());
}

HuntController &huntController()
{
	return the<HuntController>();
}

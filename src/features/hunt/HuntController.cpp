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
	socket.on<SCMD13211>([this](const SCMD13211 &reply) {
		info = reply;
		cooldown = TimeLeft(reply.remain_cd);
	});
	socket.on<SCMD13212>([this](const SCMD13212 &reply) {
		if(!reportResult(reply))
			return;
		info.remain_times -= info.remain_times > 0;
		cipherKey = reply.cipher_key;
		ground = reply.ground_id;
		roundPoints = 0;
		killed.clear();
		HuntScene::showDlg(ground, info.duration);
		the<PlayingMethodController>().requestTimes(); // the town shows how many hunts are left
	});
	socket.on<SCMD13214>([](const SCMD13214 &reply) {
		if(!reportResult(reply))
			HuntEntrance::showDlg(); // there is no result to show
	});
	subscribeToPurchases();
}

void HuntController::subscribeToPurchases()
{
	auto &socket = the<GameSocket>();
	socket.on<SCMD13213>([this](const SCMD13213 &reply) {
		constexpr double LASTS = 5;
		if(reportResult(reply))
			freezeEndTime = the<Theatre>().engineTime() + LASTS;
	});
	socket.on<SCMD13215>([](const SCMD13215 &reply) {
		constexpr double SECONDS = 10;
		const bool bought = reportResult(reply);
		// Do nothing if the result is already open.
		if(HuntScene *gallery = HuntScene::getBuiltInstance(); gallery && !HuntResult::getInstance())
			bought ? gallery->restartScene(SECONDS) : gallery->showResult();
	});
	socket.on<SCMD13216>([this](const SCMD13216 &reply) {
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

void HuntController::start_game(int at)
{
	the<GameSocket>().sendUnlessReplyPending(CCMD13212{uint8_t(at)});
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

void HuntController::add_kill(int animalId, int worth)
{
	killed.push_back(animalId);
	roundPoints += worth;
}

double HuntController::getFreezeSecondsLeft() const
{
	return std::max(0.0, freezeEndTime - the<Theatre>().engineTime());
}

HuntController &huntController()
{
	return the<HuntController>();
}

#include "features/savageassault/GuildSavageAssaultController.h"
#include "app/update/UpdateController.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "features/savageassault/SavageAssaultFight.h"
#include "features/savageassault/SavageAssaultResultUI.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "scene/SceneController.h"
#include "ui/FloatingMsg.h"
#include "ui/Replies.h"
#include "ui/ScreenLock.h"

namespace {
SavageAssaultFight *currentFight() // null until the player has entered the scene
{
	auto *its = the<SceneFeatures>().getCurrentBout<SavageAssaultFight>();
	return its && its->hasEntered() ? its : nullptr;
}
}

void GuildSavageAssaultController::start()
{
	the<SceneFeatures>().registerMode({SceneType::stSavageAssault},
									  [] { return std::make_shared<SavageAssaultFight>(); });
	auto &socket = the<GameSocket>();
	socket.on<SCMD40301>([this](const SCMD40301 &told) { level = told.level; });
	socket.on<SCMD40302>([this](const SCMD40302 &reply) {
		the<ScreenLock>().unlockScreen();
		if(!reportResult(reply))
			return;
		run.token = reply.token;
		run.coeff = reply.coeff;
		run.finish_wave = reply.finish_wave;
		run.timeToStart = TimeLeft(reply.remain_prepare_sec);
		run.timeToRevival = TimeLeft(reply.remain_reborn_sec);
		the<UpdateController>().check_res_by_scene(SAVAGE_ASSAULT_SCENE_ID,
												   [] { the<SceneController>().enterScene(SAVAGE_ASSAULT_SCENE_ID); });
	});
	socket.on<SCMD40303>([this](const SCMD40303 &told) {
		run.timeToEnd = TimeLeft(told.remain_play_sec);
		run.timeToStart = {};
		if(told.remain_play_sec > 0 && currentFight())
			currentFight()->startGame();
	});
	socket.on<SCMD40305>([this](const SCMD40305 &told) {
		constexpr uint8_t FINAL = 1;
		if(told.last_msg != FINAL)
			return currentFight() ? currentFight()->showRanking(told) : void();
		run.damageDealt = 0;
		run.timeToEnd = {}; // If the scene is still loading, this keeps the waves from starting.
		if(currentFight())
			currentFight()->onFightEnded();
		SavageAssaultResultUI::showDlg(told);
	});
	socket.on<SCMD40306>([](const SCMD40306 &reply) {
		constexpr uint8_t WAS_THE_LAST = 2;
		if(reply.ret == WAS_THE_LAST)
			showMsg(text("union.savage_assault_pass_all_wave"));
	});
	socket.on<SCMD40307>([](const SCMD40307 &reply) {
		if(reportResult(reply) && currentFight())
			currentFight()->showReviveCountdown(reply.remain_reborn_sec);
	});
	socket.on<SCMD40308>([this](const SCMD40308 &) {
		run.timeToRevival = {};
		if(currentFight())
			currentFight()->reviveHero();
	});
	socket.on<SCMD40309>([this](const SCMD40309 &told) {
		const bool before = isOpen();
		openState = told.is_open;
		if(isOpen() && !before)
			run.damageDealt = 0; // The end of the last assault resets it, too, but the player may have missed that.
		the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);
	});
}

bool GuildSavageAssaultController::isOpen() const
{
	constexpr int OPEN = 1, ALSO_OPEN = 3;
	return openState == OPEN || openState == ALSO_OPEN;
}

void GuildSavageAssaultController::enterSavageAssault()
{
	if(the<GameSocket>().isReplyPending(SCMD12002::command)) // The scene is already being entered.
		return;
	the<ScreenLock>().showLoadingEffect();
	the<GameSocket>().send(CCMD40302{});
}

/*
 * Connects the server's messages about the savage assault with the fight on the scene. Entering
 * starts with a request; its reply fills the run data and then loads the scene. Later messages
 * update the run data first and then the fight, if the player is already there, so that timers
 * which arrive during loading are not lost. The opening state is kept apart from the run and
 * drives the notices.
 */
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
	auto *fight = the<SceneFeatures>().getCurrentBout<SavageAssaultFight>();
	// A fight that exists but whose scene isn't entered yet counts as absent, so the handlers
	// below leave it alone.
	return fight && fight->hasEntered() ? fight : nullptr;
}
}

void GuildSavageAssaultController::start()
{
	the<SceneFeatures>().registerMode({SceneType::stSavageAssault},
									  [] { return std::make_shared<SavageAssaultFight>(); });

	auto &socket = the<GameSocket>();
	socket.on<SavageAssaultState>([this](const SavageAssaultState &assault) { level = assault.level; });
	socket.on<SavageAssaultEntered>([this](const SavageAssaultEntered &reply) {
		// Done before the result is checked, so that a refused entry releases the screen as well.
		the<ScreenLock>().unlockScreen();
		if(!reportResult(reply))
			return;

		// Stored before the scene is requested, so the values are in place when the factory above
		// creates the fight.
		run.token = reply.token;
		run.coeff = reply.coeff;
		run.finish_wave = reply.finish_wave;
		run.timeToStart = TimeLeft(reply.remain_prepare_sec);
		run.timeToRevival = TimeLeft(reply.remain_reborn_sec);
		the<UpdateController>().check_res_by_scene(SAVAGE_ASSAULT_SCENE_ID,
												   [] { the<SceneController>().enterScene(SAVAGE_ASSAULT_SCENE_ID); });
	});

	socket.on<SavageAssaultStarted>([this](const SavageAssaultStarted &start) {
		run.timeToEnd = TimeLeft(start.remain_play_sec);
		// The preparation is over even if no playing time is left; in that case only the start of
		// the game is skipped.
		run.timeToStart = {};
		if(start.remain_play_sec <= 0)
			return;
		if(SavageAssaultFight *fight = currentFight())
			fight->startGame();
	});

	socket.on<SavageAssaultRanking>([this](const SavageAssaultRanking &ranking) {
		SavageAssaultFight *fight = currentFight();
		// Interim rankings matter only to a fight on the scene. The final one ends the run and
		// shows the result even if the player hasn't entered.
		const bool isFinalRanking = ranking.last_msg == 1;
		if(!isFinalRanking) {
			if(fight)
				fight->showRanking(ranking);
			return;
		}

		run.damageDealt = 0;
		run.timeToEnd = {}; // If the scene is still loading, this keeps the waves from starting.
		if(fight)
			fight->onFightEnded();
		SavageAssaultResultUI::showDlg(ranking);
	});

	socket.on<SavageAssaultWaveReported>([](const SavageAssaultWaveReported &reply) {
		const bool wasLastWave = reply.ret == 2;
		if(wasLastWave)
			showMsg(text("union.savage_assault_pass_all_wave"));
	});

	socket.on<SavageAssaultDefeatReported>([](const SavageAssaultDefeatReported &reply) {
		if(!reportResult(reply))
			return;
		if(SavageAssaultFight *fight = currentFight())
			fight->showReviveCountdown(reply.remain_reborn_sec);
	});
	socket.on<RevivedInSavageAssault>([this](const RevivedInSavageAssault &) {
		// Cleared even without a current fight, so no old countdown remains in the run data.
		run.timeToRevival = {};
		if(SavageAssaultFight *fight = currentFight())
			fight->reviveHero();
	});

	socket.on<SavageAssaultOpen>([this](const SavageAssaultOpen &state) {
		// Must be read before the new state overwrites it. A change from 1 to 3 is no new opening,
		// so the damage counted so far stays.
		const bool wasOpen = isOpen();
		openState = state.is_open;
		if(isOpen() && !wasOpen)
			run.damageDealt = 0; // The end of the last assault resets it, too, but the player may have missed that.
		the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);
	});
}

bool GuildSavageAssaultController::isOpen() const
{
	return openState == 1 || openState == 3; // the server uses both numbers, with the same meaning
}

void GuildSavageAssaultController::enterSavageAssault()
{
	if(the<GameSocket>().isReplyPending(SceneEntered::command)) // The scene is already being entered.
		return;
	// The reply to the request sent below unlocks the screen again.
	the<ScreenLock>().showLoadingEffect();
	the<GameSocket>().send(EnterSavageAssault{});
}

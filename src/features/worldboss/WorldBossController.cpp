/*
 * Links the server's world boss messages with the screens and the running fight. The socket
 * handlers registered in start store the boss list, the ranking and the admission, and hand fight
 * messages on to the current fight if there is one. The request methods just send; their effects
 * come back later through those handlers, so start has to run first. Screens read the stored data
 * through the getters.
 */
#include "features/worldboss/WorldBossController.h"
#include "config/Registry.h"
#include "core/GameClock.h"
#include "core/SoundManager.h"
#include "features/worldboss/WorldBossBattleFailUI.h"
#include "features/worldboss/WorldBossFight.h"
#include "features/worldboss/WorldBossRankUI.h"
#include "features/worldboss/WorldBossUI.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "ui/Functions.h"
#include "ui/Replies.h"

namespace {
WorldBossFight *currentFight()
{
	return the<SceneFeatures>().getCurrentBout<WorldBossFight>();
}
}

void WorldBossController::start()
{
	the<Screens>().registerScreen<WorldBossUI>();
	the<Functions>().registerCallbacks(FunctionIDS::WorldBoss, {.hasLiveEvent = [this] { return bossActive; }});
	// The factory reads the admission when it is called, not when it is registered, so a fight is
	// built from the latest one.
	the<SceneFeatures>().registerMode({SceneType::stWorldBoss}, [this] {
		const WorldBossFightEntered &fight = admission.reply;
		// Turns remaining seconds into a game time: 30 seconds left at an admission at 100 give
		// 130, however late the fight is built. Zero or less gives 0.
		const auto toGameTime = [this](int secondsLeft) { return secondsLeft > 0 ? admission.time + secondsLeft : 0; };
		return std::make_shared<WorldBossFight>(fight.boss_instance_id, fight.boss_hp,
												toGameTime(fight.remain_start_time), toGameTime(fight.remain_end_time));
	});

	auto &socket = the<GameSocket>();
	socket.on<WorldBosses>([this](const WorldBosses &reply) {
		bosses.clear();
		for(auto &boss : reply.ui_data)
			bosses.push_back({boss, TimeLeft(boss.cd)});
	});

	socket.on<WorldBossFightEntered>([this](const WorldBossFightEntered &reply) {
		if(!reportResult(reply))
			return;
		// The remaining times in the reply count from now, so the arrival time has to be stored
		// together with them.
		admission = {reply, the<GameClock>().timeSinceAppStart()};
		WorldBossUI::closeDlg();
		the<SoundManager>().playEffect("sound/ui/start_attack.wav");
	});
	subscribeToFight();
}

void WorldBossController::subscribeToFight()
{
	auto &socket = the<GameSocket>();
	socket.on<RevivedAtWorldBoss>([](const RevivedAtWorldBoss &reply) {
		constexpr int CANT_PAY = 1; // After this refusal the dialog stays open, so that the player can still leave.
		if(reportResult(reply) && currentFight())
			currentFight()->reviveHero(reply.hp);
		if(reply.ret != CANT_PAY)
			WorldBossBattleFailUI::closeDlg();
	});

	socket.on<WorldBossDamageRanking>([this](const WorldBossDamageRanking &message) {
		if(!currentFight())
			return;
		// A fight that is rebuilt from the admission then begins with this hp, not with the hp at
		// entry.
		admission.reply.boss_hp = message.boss_hp;
		currentFight()->showDamageRanking(message);
	});
	socket.on<WorldBossResult>([this](const WorldBossResult &newRanking) {
		ranking = newRanking;
		// The ranking screen shows the first rows as they come, so the order is settled here.
		std::ranges::sort(ranking.rank_list, {}, &DATA_WORLDBOSS_RANK_DETAIL::rank);
		// Outside a fight the ranking is just stored. A ranking screen that is already open
		// refreshes itself on this reply.
		if(currentFight() && !WorldBossRankUI::getInstance())
			WorldBossRankUI::showDlg();
	});

	socket.on<WorldBossRevivalGranted>([](const WorldBossRevivalGranted &message) {
		if(currentFight())
			currentFight()->reviveHero(message.hp);
		WorldBossBattleFailUI::closeDlg();
	});
	socket.on<WorldBossState>([this](const WorldBossState &message) { onBossStateChanged(message.state); });
}

void WorldBossController::onBossStateChanged(int newState)
{
	enum { ACTIVE = 1, OVER };
	// States other than ACTIVE count as inactive. The flag is set before the event because
	// hasLiveEvent reads it.
	bossActive = newState == ACTIVE;
	the<Event>().Trigger(ON_CHECK_FUNCTION_NOTICE_UPDATE);
	if(bossActive && WorldBossUI::getBuiltInstance())
		queryWorldBossInfo(); // A player who is waiting on this screen can enter now.
	if(newState == OVER && currentFight())
		currentFight()->onFightEnded();
}

void WorldBossController::queryWorldBossInfo()
{
	the<GameSocket>().send(RequestWorldBosses{});
}

void WorldBossController::queryRankInfo(int grade)
{
	the<GameSocket>().send(RequestWorldBossResult{int16_t(grade)});
}

void WorldBossController::enter(int grade)
{
	// If an earlier request still awaits its reply, nothing is sent and the grade stays that of
	// the pending request.
	if(the<GameSocket>().sendUnlessReplyPending(EnterWorldBossFight{uint8_t(grade)}))
		lastEnteredGrade = grade;
}

void WorldBossController::revive()
{
	the<GameSocket>().sendUnlessRepeated(ReviveAtWorldBoss{});
}

int WorldBossController::bossIdForGrade(int grade) const
{
	const auto boss = std::ranges::find(bosses, grade, &WorldBoss::boss_lv);
	return boss == bosses.end() ? 0 : boss->boss_id;
}

int WorldBossController::getRevivePrice() const
{
	return the<Registry>().get("worldboss.revive_gold", 0);
}

void WorldBossController::exit()
{
	// With the list empty, bossIdForGrade returns 0 until the server sends the bosses again.
	bosses.clear();
	ranking = {};
	the<GameSocket>().send(LeaveWorldBossFight{});
}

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
	the<SceneFeatures>().registerMode({SceneType::stWorldBoss}, [this] {
		const auto &[told, since] = admission;
		const auto at = [since](int left) { return left > 0 ? since + left : 0; };
		return std::make_shared<WorldBossFight>(told.boss_instance_id, told.boss_hp, at(told.remain_start_time),
												at(told.remain_end_time));
	});
	auto &socket = the<GameSocket>();
	socket.on<SCMD52001>([this](const SCMD52001 &list) {
		bosses.clear();
		for(auto &it : list.ui_data)
			bosses.push_back({it, TimeLeft(it.cd)});
	});
	socket.on<SCMD52002>([this](const SCMD52002 &reply) {
		if(!reportResult(reply))
			return;
		admission = {reply, the<GameClock>().timeSinceAppStart()};
		WorldBossUI::closeDlg();
		the<SoundManager>().playEffect("sound/ui/start_attack.wav");
	});
	subscribeToFight();
}

void WorldBossController::subscribeToFight()
{
	auto &socket = the<GameSocket>();
	socket.on<SCMD52004>([](const SCMD52004 &reply) {
		constexpr int CANT_PAY = 1; // After this refusal the dialog stays open, so that the player can still leave.
		if(reportResult(reply) && currentFight())
			currentFight()->reviveHero(reply.hp);
		if(reply.ret != CANT_PAY)
			WorldBossBattleFailUI::closeDlg();
	});
	socket.on<SCMD52005>([this](const SCMD52005 &told) {
		if(!currentFight())
			return;
		admission.told.boss_hp = told.boss_hp;
		currentFight()->showDamageRanking(told);
	});
	socket.on<SCMD52006>([this](const SCMD52006 &told) {
		ranking = told;
		std::ranges::sort(ranking.rank_list, {}, &DATA_WORLDBOSS_RANK_DETAIL::rank);
		if(currentFight() && !WorldBossRankUI::getInstance())
			WorldBossRankUI::showDlg();
	});
	socket.on<SCMD52007>([](const SCMD52007 &told) {
		if(currentFight())
			currentFight()->reviveHero(told.hp);
		WorldBossBattleFailUI::closeDlg();
	});
	socket.on<SCMD52008>([this](const SCMD52008 &told) {
		enum : uint8_t { UP = 1, OVER };
		bossActive = told.state == UP;
		the<Event>().Trigger(ON_CHECK_FUNCTION_NOTICE_UPDATE);
		if(bossActive && WorldBossUI::getBuiltInstance())
			queryWorldBossInfo(); // A player who is waiting on this screen can enter now.
		if(told.state == OVER && currentFight())
			currentFight()->onFightEnded();
	});
}

void WorldBossController::queryWorldBossInfo()
{
	the<GameSocket>().send(CCMD52001{});
}
void WorldBossController::queryRankInfo(int grade)
{
	the<GameSocket>().send(CCMD52006{int16_t(grade)});
}
void WorldBossController::enter(int grade)
{
	if(the<GameSocket>().sendUnlessReplyPending(CCMD52002{uint8_t(grade)}))
		lastEnteredGrade = grade;
}
void WorldBossController::revive()
{
	the<GameSocket>().sendUnlessRepeated(CCMD52004{});
}

int WorldBossController::bossIdForGrade(int grade) const
{
	const auto it = std::ranges::find(bosses, grade ? grade : lastEnteredGrade, &WorldBoss::boss_lv);
	return it == bosses.end() ? 0 : it->boss_id;
}

int WorldBossController::getRevivePrice() const
{
	return the<Registry>().get("worldboss.revive_gold", 0);
}

void WorldBossController::exit()
{
	bosses.clear();
	ranking = {};
	the<GameSocket>().send(CCMD52003{});
}

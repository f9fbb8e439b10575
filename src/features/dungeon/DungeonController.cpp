#include "features/dungeon/DungeonController.h"
#include "features/dungeon/Campaign.h"
#include "battle/BattleEvent.h"
#include "config/Registry.h"
#include "config/tables/BarrierCfg.h"
#include "config/tables/DungeonCfg.h"
#include "config/tables/SceneCfg.h"
#include "core/Format.h"
#include "core/GameClock.h"
#include "core/Log.h"
#include "features/guide/GuideManager.h"
#include "features/login/LoginEvents.h"
#include "features/role/RoleController.h"
#include "features/skill/SkillController.h"
#include "features/story/StoryMgr.h"
#include "net/GameSocket.h"
#include "net/messages/pt_13.h"
#include "scene/BattleCourse.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneController.h"
#include "scene/SceneEvents.h"
#include "scene/actors/MainRole.h"
#include "scene/map/MapLayer.h"
#include "ui/Screens.h"
#include <cmath>
#include <numeric>

namespace {
constexpr int ALWAYS_WELL_PLAYED = 41000207; // a barrier

std::vector<DATA_REWARD_ITEM> wireOf(const std::vector<PickUp> &items)
{
	std::vector<DATA_REWARD_ITEM> told;
	for(auto &item : items)
		told.push_back({uint8_t(item.type), item.num, item.goods_id});
	return told;
}
}

void DungeonController::start()
{
	the<Campaign>().start();
	the<SceneFeatures>().enter({SceneType::stCopy}, *this);
	readCreateRoleDungeons();
	fights = the<Scene>().events.connect([this](const BattleEvent &event) {
		if(event.type == EventType::eBattleHit && !foughtSince)
			foughtSince = the<GameClock>().timeSinceAppStart();
	});
	cut = the<Event>().Register(ON_SOCKET_DISCONNECTED, [this] { clearDungeonData(); });
	entry = the<Event>().Register(ON_ENTER_SCENE_PREPARE, [this](int64_t scene) {
		collections.clear();
		const SceneRow *row = the<SceneCfg>().get(scene);
		if(!row || row->sceneType != SceneType::stCopy)
			clearDungeonData(); // a barrier that was refused is not fought elsewhere
	});
	the<GameSocket>().on<SCMD12518>([this](const SCMD12518 &reply) {
		rewards = reply.reward_items;
		collections.clear();
		for(auto &item : reply.extra_reward_items)
			collections.push_back({item});
	});
}

// ---------------------------------------------------------------- from map to map

void DungeonController::enterDungeon(int which, int map)
{
	barrier = which;
	order = map;
	if(order == 1)
		collections.clear();
	const DungeonRow *row = the<DungeonCfg>().getBaseDungeon(barrier, order);
	if(!row)
		return ccerr("can't find config for dungeon barrier %d, order %d", barrier, order);
	the<Campaign>().enteredDungeon();
	the<SceneController>().enterScene(row->scene_res_id);
}

bool DungeonController::isLastDungeon() const
{
	const int64_t scene = the<Game>().getSceneID();
	const int type = the<Game>().getSceneType();
	if(isFirstCreateRoleDungeon(scene))
		return false;
	if(isLastCreateRoleDungeon(scene) || type == SceneType::stGuardDungeon || type == SceneType::stTrialDungeon)
		return true;
	return !the<DungeonCfg>().getBaseDungeon(barrier, order + 1);
}

void DungeonController::enterNextDungeon()
{
	const int64_t scene = the<Game>().getSceneID();
	if(!the<Scene>().authority->decides())
		return the<SceneController>().sendRequestNextDungeon();
	if(const int next = getNextCreateRoleDungeon(scene))
		return the<SceneController>().enterScene(next);
	if(the<DungeonCfg>().getBaseDungeon(barrier, order + 1))
		return enterDungeon(barrier, order + 1);
	the<StoryMgr>().playStory(scene, {StoryMoment::afterFight}, [this] { showResult(); });
}

void DungeonController::showResult()
{
	if(the<Screens>().show("DungeonResultUI"))
		return;
	getDungeonScore();
	passBarrier();
	leaveDungeon();
}

void DungeonController::leaveDungeon()
{
	clearDungeonData();
	the<SceneController>().leaveDungeon();
	the<SkillController>().clear_change_weapon();
}

void DungeonController::clearDungeonData()
{
	barrier = order = 0;
	areaTimes.clear();
	score = {};
}

// Neither a barrier without a record nor one that is still to be passed was won before.
bool DungeonController::isCurrentBarrierFirstFight() const
{
	const auto *info = the<Campaign>().getBarrierInfo(barrier);
	return !info || (info->enable == 1 && info->evaluation == DungeonEvaluation::eNotPass);
}

void DungeonController::save_dungeon_check_point()
{
	if(CHECK_POINT_ENABLED && barrier && isCurrentBarrierFirstFight())
		the<GameSocket>().send(CCMD13350{barrier, fill("cp_dungoen_%d_area_%d", {the<Game>().getSceneID(),
																				the<MapLayer>().getCurAreaIndex()})});
}

// ---------------------------------------------------------------- how well it went

// Its time counts from the first blow.
void DungeonController::storeEvaluationPerArea()
{
	const double now = the<GameClock>().timeSinceAppStart();
	areaTimes.push_back(int(std::ceil(now - foughtSince.value_or(now))));
	foughtSince.reset();
}

DungeonScore DungeonController::getDungeonScore()
{
	const MainRole *hero = the<Game>().getMainRole();
	const double life = hero && hero->attr.hpLim > 0 ? std::floor(hero->attr.hp / hero->attr.hpLim * 100) : 0;
	using enum DungeonEvaluation::Value;
	score.grade = life >= 80 || barrier == ALWAYS_WELL_PLAYED ? eFirstGrade : life >= 60 ? eSecondGrade : eThirdGrade;
	score.battleUsedTime = std::accumulate(areaTimes.begin(), areaTimes.end(), 0);
	return score;
}

// The server answers with what the barrier brings.
void DungeonController::prefinishInfo()
{
	rewards.clear();
	the<GameSocket>().send(CCMD12518{barrier, wireOf(collections)});
}

void DungeonController::passBarrier()
{
	if(!barrier && the<RoleController>().get_lv() > 1)
		return;
	the<GuideManager>().finishStep(GuideId::GUIDE_SACRED_WEAPON_3, 1);
	the<GameSocket>().send(CCMD12503{.barrier_id = barrier,
									 .evaluation = uint8_t(score.grade),
									 .reward_items = wireOf(collections),
									 .battle_used_time = score.battleUsedTime});
}

void DungeonController::barrierFailed()
{
	the<GameSocket>().send(CCMD12560{barrier});
}

// ---------------------------------------------------------------- as the mode of a barrier's maps

bool DungeonController::laterMap()
{
	return order > 1;
}

TimeLimit DungeonController::timeLimit()
{
	const BarrierRow *row = the<BarrierCfg>().get(barrier);
	if(!row || row->pass_condition != BarrierPassCondition::eStrike)
		return {};
	return {double(row->time_limit), [this] {
				auto &course = the<BattleCourse>();
				course.stopAutoFight();
				course.alreadyFailed();
				barrierFailed();
				course.showDefeat();
			}};
}

void DungeonController::won()
{
	if(!isLastDungeon())
		return enterNextDungeon();
	cclog("last Dungeon");
	prefinishInfo();
	the<BattleCourse>().victory([this] { enterNextDungeon(); });
}

void DungeonController::heroDied()
{
	barrierFailed();
}

// ---------------------------------------------------------------- the first dungeons of a new role

void DungeonController::readCreateRoleDungeons()
{
	for(const Literal &chain : the<Registry>().getList("scene.create_role_dungeon_ids").list()) {
		const auto scenes = chain.kind() == Literal::Kind::number ? std::vector{chain} : chain.list();
		for(size_t i = 0; i < scenes.size(); i++)
			createRoleDungeons[int(scenes[i].num())] = {i == 0, i + 1 < scenes.size() ? int(scenes[i + 1].num()) : 0};
	}
	createRoleDungeons.erase(0);
	if(!createRoleDungeons.empty())
		return;
	cclog("use hardcoded CREATE_ROLE_DUNGEON_ID");
	createRoleDungeons[CREATE_ROLE_DUNGEON_ID] = {true, 0};
}

const DungeonController::Link *DungeonController::link(int64_t scene) const
{
	const auto it = createRoleDungeons.find(int(scene % 1000000000));
	return it == createRoleDungeons.end() ? nullptr : &it->second;
}

/*
 * Turns kinds and ids into objects through a table of factory functions, and preloads what a scene
 * will need. Requests only collect in containers; `startPreload` turns them, and the objects left
 * from the last scene, into a queue of small steps that the scheduler works off. The finished
 * objects wait in a map under ids reserved from the scene. `clearPreload` moves them to
 * `pendingRemove`, which the next `startPreload` unloads.
 */
#include "scene/ObjMgr.h"
#include "battle/show/ArmCache.h"
#include "battle/show/Marks.h"
#include "battle/show/SkillEffect.h"
#include "config/GameCfg.h"
#include "config/tables/ResCfg.h"
#include "config/tables/RoleTpltCfg.h"
#include "config/tables/SkillCfg.h"
#include "core/FunctionMonitor.h"
#include "core/Log.h"
#include "core/Scheduler.h"
#include "engine/Errors.h"
#include "engine/Process.h"
#include "scene/PreloadUI.h"
#include "scene/Scene.h"
#include "scene/actors/AssistNPC.h"
#include "scene/actors/EscapeNPC.h"
#include "scene/actors/InBattleNPC.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Mount.h"
#include "scene/actors/NPC.h"
#include "scene/actors/Portal.h"
#include "scene/actors/SceneObj.h"
#include "ui/ScreenLock.h"
#include <utility>

namespace {
// For kinds whose `id` is a resource id: the constructor takes it directly, and the result is
// never null.
template <class T> std::shared_ptr<Obj> make(int resId)
{
	return std::make_shared<T>(resId);
}

template <class T> std::shared_ptr<Obj> create(int id)
{
	return T::create(id);
}

// Hidden, because it is attached to a monster before any hit has to display it.
std::shared_ptr<SkillEffect> createHiddenEffect(int resId)
{
	const auto effect = SkillEffect::create(resId, {.startsHidden = true});
	effect->setVisible(false);
	return effect;
}

// A new kind of object needs a row here.
constexpr struct {
	ObjType::Value kind;
	std::shared_ptr<Obj> (*make)(int id);
} MAKERS[] = {
	{ObjType::eRole, make<Role>},
	{ObjType::eMainRole, make<MainRole>},
	{ObjType::eMonster, create<Monster>},
	{ObjType::eInBattleNPC, create<InBattleNPC>},
	{ObjType::eAssistNPC, create<AssistNPC>},
	{ObjType::eEscapeNPC, create<EscapeNPC>},
	{ObjType::eMount, create<Mount>},
	{ObjType::eNPC, create<NPC>},
	{ObjType::ePortal, create<Portal>},
	{ObjType::eSceneObj, create<SceneObj>},
};
}

std::shared_ptr<Obj> ObjMgr::create(ObjType::Value kind, int id)
{
	const Monitored here("ObjMgr::create");
	for(auto &maker : MAKERS) {
		if(maker.kind != kind)
			continue;
		if(auto obj = maker.make(id)) {
			obj->loadAnimate();
			return obj;
		}
	}
	ccwarn("can't create an object of kind %d with id %d", kind, id);
	return nullptr;
}

// ---------------------------------------------------------------- requests

ObjId ObjMgr::requestPreload(ObjType::Value kind, int id)
{
	// The comparison relies on the order of the enum, in which the players' kinds come no later
	// than `eMainRole`. A request during a preload would be lost, since the steps are already
	// listed and `finishPreload` clears the requests.
	if(preloading || kind <= ObjType::eMainRole) {
		ccwarn("preload obj type %d rejected", kind);
		return {};
	}
	// The id is reserved now, so that the caller can refer to the object before it exists.
	return requestedPreloadObj.emplace_back(the<Scene>().reserveId(kind), kind, id).id;
}

void ObjMgr::requestSkillHitEffectsPreload(int skillId, int level)
{
	constexpr int MAX_MOVES = 4; // of a skill
	auto &table = the<SkillCfg>();
	// Moves count from 1, and missing ones are skipped, so a skill may have fewer than four.
	for(int step = 1; step <= MAX_MOVES; step++) {
		const auto *move = table.getSkillMoveLevel(skillId, level, step);
		if(!move)
			continue;
		// For target effects, the third value is the resource id; values below 1 mean that there
		// is none.
		for(auto &effect : table.getEffects(*move))
			if(effect.actType == SkillEffectType::aTargetEffect && effect.actValue1.at(2) >= 1)
				requestHitEffectPreload(effect.actValue1.at(2));
	}
}

void ObjMgr::requestArmCache(int resId, int copies)
{
	// Copies add up: requests for 2 and for 5 copies of the same resource preload 7.
	requestedArmCache[resId] += copies;
}

void ObjMgr::requestRoleAttackLightArmCache(int career, int gender, int copies)
{
	const ResRow *looks = the<ResCfg>().get(the<RoleTpltCfg>().getByCareerGender(career, gender).res_id);
	if(looks && looks->mAttackLightID > 0)
		requestArmCache(looks->mAttackLightID, copies);
}

// ---------------------------------------------------------------- preloading

void ObjMgr::startPreload(Call done)
{
	if(preloading)
		return ccerr("reentry of ObjMgr:startPreload");

	preloading = true;
	const auto steps = std::make_shared<Steps>(listPreloadSteps());
	if(!steps->empty() && !the<GameCfg>().serverMode)
		the<ScreenLock>().showPreloadUI().setTotal(steps->size());
	// Even without steps, this ends in a delayed call, so `done` runs after `startPreload` has
	// returned.
	runSteps(steps, 0, std::move(done));
}

// `requestedMonTargetEffect` gets no step of its own: `createPreloadedObj` reads it while the
// steps run, so it must stay filled until `finishPreload`.
ObjMgr::Steps ObjMgr::listPreloadSteps()
{
	Steps steps;
	for(auto &oldObj : std::exchange(pendingRemove, {}))
		steps.push_back([oldObj = std::move(oldObj)]() mutable {
			// A figure in the cache keeps its animation, since the cache still hands it out.
			if(!the<ArmCache>().isInCache(oldObj->mRes.mPath))
				oldObj->unloadAnimate();
			oldObj = nullptr;
		});
	for(auto &request : requestedPreloadObj)
		steps.push_back([this, request] { createPreloadedObj(request); });
	for(auto [resId, copies] : requestedArmCache)
		steps.push_back([resId, copies] {
			the<ArmCache>().addResourceId(resId, copies);
			cclog("res %d num %d loaded", resId, copies);
		});
	return steps;
}

// One step per frame. A battle host has no frames and does all steps at once.
void ObjMgr::runSteps(std::shared_ptr<Steps> remaining, int doneCount, Call onDone)
{
	constexpr double SECONDS_BETWEEN_STEPS = 0.01, SECONDS_AFTER_LAST_STEP = 0.1;
	const bool isHost = the<GameCfg>().serverMode;
	const size_t stepCount = isHost ? remaining->size() : 1;
	for(size_t i = 0; i < stepCount && !remaining->empty(); i++) {
		callSafely(remaining->front());
		remaining->pop_front();
		doneCount++;
	}
	if(!isHost && doneCount > 0)
		the<ScreenLock>().showPreloadUI().setCurrent(doneCount);

	auto &scheduler = the<Scheduler>();
	// With three steps, the calls come after about 0, 0.01 and 0.02 seconds, and `onDone` follows
	// 0.1 seconds after the last. On a host, the loop above has emptied the queue in the first
	// call.
	if(remaining->empty())
		scheduler.delayCall([this, onDone] { finishPreload(onDone); }, SECONDS_AFTER_LAST_STEP);
	else
		scheduler.delayCall([=, this] { runSteps(remaining, doneCount, onDone); }, SECONDS_BETWEEN_STEPS);
}

void ObjMgr::createPreloadedObj(const Request &request)
{
	const auto obj = create(request.kind, request.number);
	if(!obj)
		return;
	// This is the id that the requester got. `Scene::objJoinScene` keeps it, because it reserves
	// an id only for objects without one.
	obj->setInstID(request.id);
	preloadedObj[request.id] = obj;
	// Each preloaded monster gets its own hidden instance of every requested hit effect.
	if(request.kind == ObjType::eMonster)
		for(int resId : requestedMonTargetEffect)
			obj->attachedData<Marks>().addEffect(*obj, createHiddenEffect(resId));
	cclog("inst %d loaded", request.id.value());
}

void ObjMgr::finishPreload(const Call &onDone)
{
	// The requests and the flag are reset before the callback, so that `onDone` can already make
	// new requests or start another preload.
	requestedPreloadObj.clear();
	requestedMonTargetEffect.clear();
	requestedArmCache.clear();
	preloading = false;
	if(!the<GameCfg>().serverMode)
		the<ScreenLock>().hidePreloadUI();
	cclog("loadDone gcinfo %d", usedMemoryInKilobytes());
	if(onDone)
		onDone();
}

std::shared_ptr<Obj> ObjMgr::getWithInstID(ObjId id) const
{
	const auto it = preloadedObj.find(id);
	return it == preloadedObj.end() ? nullptr : it->second;
}

// Unlike `clearPreload`, this unloads the animation at once instead of leaving it to the next
// preload. Unknown ids are ignored.
void ObjMgr::clearPreloadWithInstID(ObjId id)
{
	const auto node = preloadedObj.extract(id);
	if(node && !the<ArmCache>().isInCache(node.mapped()->mRes.mPath))
		node.mapped()->unloadAnimate();
}

void ObjMgr::clearPreload()
{
	// Nothing is unloaded here. The objects wait for the next preload, which spreads the work over
	// its steps.
	for(auto &[id, obj] : std::exchange(preloadedObj, {}))
		pendingRemove.push_back(std::move(obj));
	requestedPreloadObj.clear();
	requestedMonTargetEffect.clear();
	requestedArmCache.clear();
	the<ArmCache>().removeAllTemp();
}

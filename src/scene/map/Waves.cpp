/*
 * Creates the monsters of a map, wave by wave and area by area. `read` sorts the placed monsters
 * into lists per area and wave, and needs the scene's areas to be complete. `startFirstWave`
 * begins the fight in the current area, and `checkNextWaveInCurArea` moves on to the next wave
 * that has monsters. Obstacles are created with wave 1 and divide the area into sub-areas;
 * fighters are assigned to these, and again when an obstacle is removed.
 */
#include "scene/map/Waves.h"
#include "battle/BattleAuthority.h"
#include "battle/show/ArmCache.h"
#include "config/tables/MonsterCfg.h"
#include "core/Log.h"
#include "scene/Game.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/SceneEvents.h"
#include "scene/SceneFeature.h"
#include "scene/SceneKind.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Mount.h"
#include <utility>

namespace {
// Whether the map lets this monster appear in a special way. All other monsters of later waves walk in from outside.
bool entersByItself(const SceneConfig &config)
{
	using namespace MonsterInitState;
	const int state = MonsterSetup(config).initState.value_or(eNormal);
	return state == eOutOfView || state == eShowUp || state == eFallIn || state == eJumpFromUpsideArea;
}

// Monsters aren't included, since they get their sub-areas when their wave is created or an
// obstacle is removed.
bool mustStayInSubArea(const Obj &obj)
{
	const auto type = obj.getType();
	return obj.isHuman() || type == ObjType::eEscapeNPC || type == ObjType::eAssistNPC;
}

// Modes with too many waves create monsters only when they are needed.
bool preloadsMonsters()
{
	return !sceneKind(the<Game>().getSceneType()).countlessWaves;
}

template <class Kind> std::shared_ptr<Kind> getPreloadedOrCreate(ObjType::Value type, int id, ObjId preloadedId)
{
	std::shared_ptr<Obj> obj;
	// An empty id means that nothing was reserved, as in modes that create monsters on demand. The
	// warning below is therefore limited to modes that preload.
	if(preloadedId)
		obj = the<ObjMgr>().getWithInstID(preloadedId);
	if(!obj) {
		if(preloadsMonsters())
			ccwarn("monster %d not preloaded", id);
		obj = the<ObjMgr>().create(type, id);
	}
	// Null if the object is of another class, so callers have to check the result.
	return std::dynamic_pointer_cast<Kind>(obj);
}
}

void Waves::clear()
{
	byArea.clear();
	all_bosses.clear();
	blockers.clear();
}

void Waves::read(const TileMap &map)
{
	clear();
	// Waves count from 1. An area with 3 waves gets 4 lists: 1 to 3 for the waves, and one for the
	// obstacles.
	for(auto &area : the<Scene>().areas.all())
		byArea.emplace_back(area.waves + 1);
	if(const auto *group = map.findGroup("monster"))
		for(auto &object : group->objects)
			addPlacedMonster(object);
}

void Waves::addPlacedMonster(const TileMap::Object &object)
{
	const auto &areas = the<Scene>().areas;
	const int id = std::atoi(object.name.c_str());
	const Area *area = areas.findAt(object.at);
	const MonsterRow *row = the<MonsterCfg>().get(id);
	if(!area || !row)
		return ccwarn("bad monArea in initMonsters, monId:%d", id);
	if(row->monsterType == MonsterType::eBoss)
		all_bosses.push_back(row);

	const bool isObstacle = row->monsterType == MonsterType::eNonLiving && object.property("isBlocking") == "true";
	// Obstacles ignore `inWave`. For other monsters, a missing number or one below 1 means wave 1.
	const int waveNumber = isObstacle ? OBSTACLES : std::max(1, int(object.numberProperty("inWave", 1)));
	// `byArea` has the same order as the list of areas, so the position of an area in that list is
	// also its index here. The list must not change between `read` and later lookups.
	const size_t areaIndex = area - areas.all().data();
	auto &waves = byArea[areaIndex];
	if(waveNumber >= int(waves.size()))
		return ccwarn("bad data in initMonsters, monId:%d, inWave:%d", id, waveNumber);

	Placed placed{id, object.at, area->bounds, object.properties, int(object.numberProperty("mountId")), {}, {}};
	if(preloadsMonsters()) {
		placed.reserved = the<ObjMgr>().requestPreload(ObjType::eMonster, id);
		if(placed.mount)
			placed.reservedMount = the<ObjMgr>().requestPreload(ObjType::eMount, placed.mount);
	}
	waves[waveNumber].push_back(std::move(placed));
}

const std::vector<Waves::Wave> *Waves::getWavesInCurArea() const
{
	const auto &areas = the<Scene>().areas;
	const Area *area = areas.find(areas.current);
	return area ? &byArea[area - areas.all().data()] : nullptr;
}

// ---------------------------------------------------------------- waves

int Waves::startFirstWave()
{
	// A requested first wave applies once; after that, areas begin with wave 1 again. Requests
	// below 1 are raised to 1.
	currentWave = std::max(1, nextFirstWave.value_or(1));
	nextFirstWave.reset();
	return createWave();
}

bool Waves::moreWavesInCurArea() const
{
	const auto *waves = getWavesInCurArea();
	if(!waves)
		return false;
	// Looks past empty waves: if only wave 4 still has monsters, the answer during wave 1 is true.
	for(size_t i = currentWave + 1; i < waves->size(); i++)
		if(!(*waves)[i].empty())
			return true;
	return false;
}

bool Waves::checkNextWaveInCurArea()
{
	const auto *waves = getWavesInCurArea();
	if(!waves) {
		ccwarn("error mMonstersWavesByArea or mCurArea in checkNextWaveInCurArea");
		return false;
	}
	if(!preloadsMonsters() && currentWave < int(waves->size()))
		releasePreloads((*waves)[currentWave]);

	// Skips empty waves. If wave 2 is empty and wave 3 isn't, a call during wave 1 starts wave 3
	// and triggers the event once. At the end `currentWave` stays at the last wave, so further
	// calls return false.
	while(currentWave + 1 < int(waves->size())) {
		currentWave++;
		const int newMonsterCount = createWave();
		the<Scene>().startMonAI();
		if(newMonsterCount > 0) {
			the<Event>().Trigger(ON_NEXT_MONSTER_WAVE);
			return true;
		}
	}
	return false;
}

int Waves::createWave()
{
	const auto *waves = getWavesInCurArea();
	// Monsters are created only by the side that decides the battle. For others, the result is 0.
	if(!the<Scene>().authority->isBattleDecidedHere() || !waves)
		return 0;

	// The counter is reset before the obstacles are created, because `createMonster` counts them
	// too.
	if(currentWave == 1) {
		monsterCount = 0;
		createObstacles((*waves)[OBSTACLES]);
	}
	if(currentWave >= int(waves->size()))
		return 0;

	// Must come after the obstacles, whose positions determine the sub-areas.
	const auto subAreas = blockers.splitArea(the<Scene>().areas.current);
	for(auto &placed : (*waves)[currentWave])
		if(const auto monster = createMonster(placed))
			monster->assignSubArea(subAreas);
	the<SceneFeatures>().getCurrentFeature().onWaveStarted();
	return (*waves)[currentWave].size();
}

void Waves::createObstacles(const Wave &obstacles)
{
	for(auto &placed : obstacles) {
		const auto obstacle = createMonster(placed);
		if(!obstacle)
			continue;
		obstacle->isBlockingConfig = true;
		// Only an obstacle that really blocks divides the area. Its configured x is used.
		if(obstacle->getIsBlocking())
			blockers.add(*obstacle, placed.at.x);
	}
}

std::shared_ptr<Monster> Waves::createMonster(const Placed &placed)
{
	auto &scene = the<Scene>();
	const auto monster = getPreloadedOrCreate<Monster>(ObjType::eMonster, placed.id, placed.reserved);
	if(!monster)
		return nullptr;

	monster->mTpltID = placed.id;
	monster->setPosition(placed.at);
	monster->actArea = placed.area;
	const MainRole *hero = the<Game>().getMainRole(); // the hero joins the scene only after the first wave
	const bool isHeroToTheRight = hero && hero->position().x >= placed.at.x;
	// Monsters face the hero. As long as there is no hero, they look to the left.
	monster->setOrient(isHeroToTheRight ? ObjOrientation::eRight : ObjOrientation::eLeft);
	// A copy, so that the change below doesn't alter the stored placement.
	SceneConfig config = placed.config;
	// Monsters of wave 1 keep their configured state, as do those with a special entrance. The
	// rest of the later waves walk in from outside the view.
	if(currentWave > 1 && !entersByItself(config))
		config["initState"] = std::to_string(MonsterInitState::eOutOfViewWalkIn);
	monster->initSceneConfig(std::move(config));

	// Position, area and config are set before the monster joins the scene. The event comes last,
	// when the authority knows the monster and any mount has been added, so that listeners find it
	// complete.
	scene.objJoinScene(monster);
	scene.authority->onMonsterAdded(*monster);
	monsterCount++;
	if(placed.mount)
		addMount(*monster, placed);
	the<Event>().Trigger(ON_SCENE_MON_ADDED, *monster);
	return monster;
}

void Waves::addMount(Monster &rider, const Placed &placed)
{
	if(const auto mount = getPreloadedOrCreate<Mount>(ObjType::eMount, placed.mount, placed.reservedMount))
		mount->joinSceneWithRider(rider);
}

void Waves::releasePreloads(const Wave &wave)
{
	constexpr bool KEEP_IN_USE = true;
	for(auto &placed : wave)
		if(placed.reserved)
			the<ObjMgr>().clearPreloadWithInstID(placed.reserved);
	the<ArmCache>().removeAllTemp(KEEP_IN_USE);
}

// ---------------------------------------------------------------- obstacles: monsters that block the way

void Waves::checkAndRemoveBlockingMon(const Obj &monster)
{
	auto &scene = the<Scene>();
	// `remove` returns false for a monster that isn't a registered obstacle, so the work below is
	// done only when the way has really changed.
	if(!scene.authority->isBattleDecidedHere() || !blockers.remove(monster.getInstID()))
		return;

	// Computed after the removal, so that the fighters may use the space that the obstacle had
	// closed off. Lifeless monsters keep their old sub-area.
	const auto subAreas = blockers.splitArea(scene.areas.current);
	for(Obj *obj : scene.findObjsByType(ObjType::eMonster))
		if(!dynamic_cast<Monster &>(*obj).isLifeless())
			obj->assignSubArea(subAreas);
	updateNonMonObjsSubAreas();
}

void Waves::updateNonMonObjsSubAreas() const
{
	// Also splits by the obstacles that are left, so it has to be called after `blockers` has
	// changed.
	const auto subAreas = blockers.splitArea(the<Scene>().areas.current);
	for(Obj *obj : the<Scene>().getObjs())
		if(mustStayInSubArea(*obj))
			obj->assignSubArea(subAreas);
}

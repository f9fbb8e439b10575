/*
 * Loads the map of a scene into the parts that need it, and leads the hero into its areas.
 * changeTiledMap fills the scenery, areas, loops and waves from one TileMap and preloads the
 * townsmen. Entering an area stores its bounds in the scene, and curArea later finds the area by
 * them. If the area has a loop, its id is returned and the caller has to start the area
 * afterwards. Otherwise it is started at once, except when the hero first enters a scene whose
 * kind has ownWaves.
 */
#include "scene/map/MapLayer.h"
#include "core/Log.h"
#include "features/guildbattle/GuildBattleController.h"
#include "scene/AreaFight.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneKind.h"
#include "scene/actors/GuildStatue.h"
#include "scene/actors/MainRole.h"
#include "scene/map/MapChecksum.h"
#include "scene/map/MapView.h"

namespace {
// Takes the first place in the group and ignores others. A map without the group gets no statue.
void createGuildStatue(const TileMap &map)
{
	const auto *places = map.findGroup("guildbattle_statue");
	if(!places || places->objects.empty())
		return;
	const auto &battle = the<GuildBattleController>();
	const auto statue = GuildStatue::create(battle.top_city_owner_career_gender, battle.top_city_owner_guild_name);
	statue->setPosition(places->objects[0].at);
	the<Scene>().objJoinScene(statue);
}
}

MapLayer::MapLayer() = default;
MapLayer::~MapLayer() = default;

// ---------------------------------------------------------------- loading and clearing

bool MapLayer::changeTiledMap(int mapId)
{
	clearTiledMap();
	// Removes a loop or boat view of the previous map before the new one is loaded.
	the<MapView>().changeMapMode(MapMode::eNormal);

	auto &scene = the<Scene>();
	const std::string path = "map/" + std::to_string(mapId) + ".tmx";
	map = the<TileMaps>().load(path);
	if(!map) {
		// clearTiledMap leaves the areas alone, so those of the previous scene would remain
		// without this.
		scene.areas = {};
		ccerr("create tilemap fail. scene_id=%d", mapId);
		return false;
	}
	verifyCheckSum(mapId, path);

	// changeMapMode sets this too, but returns early if the mode was normal already. It has to
	// stay before the change to boat mode, which sets it to true.
	scene.awakeEverywhere = sceneKind(the<Game>().getSceneType()).serverClearsAreas;
	scenery.build(map);
	// Boat mode is refused while there is no map, so this has to wait until loading has succeeded.
	if(mapId == CREATE_ROLE_DUNGEON_ID)
		the<MapView>().changeMapMode(MapMode::eBoat);
	scene.areas.read(*map);
	// The layers created here ask the scenery for the sizes of its backgrounds, so it has to be
	// built first.
	loops.read(*map, scenery);
	waves.read(*map);
	npcs.preload(*map);
	return true;
}

void MapLayer::clearTiledMap()
{
	waves.clear();
	npcs.clear();
	portals.clear();
	scenery.clear();
	loops.clear();
	map = nullptr;
}

void MapLayer::addSceneElement()
{
	scenery.addProps();
}

void MapLayer::clearObjs()
{
	scenery.clearProps();
}

void MapLayer::addSceneElementLate()
{
	if(!map)
		return;
	npcs.create(*map);
	portals.read(*map);
	createGuildStatue(*map);
}

// ---------------------------------------------------------------- entering areas

int MapLayer::mainRoleIn(MainRole &hero)
{
	auto &scene = the<Scene>();
	const Area *area = findAreaToEnter(hero.position());
	// Without areas, the hero gets the whole map as his area, or the design resolution if loading
	// the map has failed.
	const Size mapSize = map ? map->size() : DESIGN_RESOLUTION;
	const Rect bounds = area ? area->bounds : Rect{0, 0, mapSize.width, mapSize.height};
	scene.areas.current = bounds;

	// Monsters that joined the scene before the hero fight in his area. All later ones are created for their own area.
	for(Obj *monster : scene.findObjsByType(ObjType::eMonster))
		monster->actArea = bounds;
	hero.followers->enterArea(bounds, hero.position());

	if(area && area->loopMap)
		return area->loopMap;
	const bool isStartedByMode = sceneKind(the<Game>().getSceneType()).ownWaves;
	// The monsters' AI isn't started here; that is left to readyAll.
	if(!isStartedByMode)
		startArea();
	return NO_LOOP;
}

// A hero outside of all areas enters the first or the last one. Null on a map without areas, where he may go anywhere.
const Area *MapLayer::findAreaToEnter(Vec2 heroPosition) const
{
	const auto &areas = the<Scene>().areas;
	if(const Area *area = areas.findAt(heroPosition))
		return area;
	ccwarn("pos not found in area");
	if(areas.all().empty())
		return nullptr;
	// If the first area begins at 100, a hero at 50 enters it. A hero beyond the last area enters
	// the last one, and so does one in a gap between two areas.
	const bool isLeftOfAllAreas = heroPosition.x < areas.all().front().bounds.x;
	return isLeftOfAllAreas ? &areas.all().front() : &areas.all().back();
}

int MapLayer::goNextArea()
{
	auto &areas = the<Scene>().areas;
	const Area *next = areas.findNext();
	if(!next) {
		ccwarn("can not get nextArea");
		return NO_NEXT_AREA;
	}
	// Must be set before startNormalArea, which looks up the area by these bounds. If there is no
	// next area, the current one stays.
	areas.current = next->bounds;
	if(next->loopMap)
		return next->loopMap;
	startNormalArea();
	return NO_LOOP;
}

void MapLayer::startArea()
{
	const Area *area = curArea();
	portals.createAreaPortal();
	waves.startFirstWave();
	// A map without areas still gets its portal and first wave, but no boss voice and no time
	// limits.
	if(!area)
		return;

	bossVoice.announceBoss(*area, waves.bosses());
	the<AreaFight>().startAreaPassTimer(area->passTime);
	the<AreaFight>().startMonWaveTimer(area->monWaveTimer);
}

void MapLayer::startNormalArea()
{
	// Creates the first monsters, so it has to precede startMonAI for them to be started too.
	startArea();
	the<Scene>().startMonAI();
	waves.updateNonMonObjsSubAreas();
}

// Does the second half of startNormalArea for an area begun with startArea, and also wakes the
// followers.
void MapLayer::readyAll()
{
	the<Scene>().startMonAI();
	waves.updateNonMonObjsSubAreas();
	if(const MainRole *hero = the<Scene>().hero())
		hero->followers->startAI();
}

// ---------------------------------------------------------------- questions about areas

const Area *MapLayer::curArea() const
{
	const auto &areas = the<Scene>().areas;
	// The scene keeps just the bounds, so the other settings are looked up on each call. The
	// result can be null, and the callers have to check it.
	return areas.find(areas.current);
}

std::optional<Rect> MapLayer::getArea(Vec2 point) const
{
	const Area *area = the<Scene>().areas.findAt(point);
	return area ? std::optional(area->bounds) : std::nullopt;
}

std::optional<Rect> MapLayer::getNextArea() const
{
	const Area *area = the<Scene>().areas.findNext();
	return area ? std::optional(area->bounds) : std::nullopt;
}

int MapLayer::getCurAreaIndex() const
{
	return the<Scene>().areas.getCurrentNumber();
}

bool MapLayer::checkOneForAllInCurArea(int monsterId) const
{
	const Area *area = curArea();
	// An area in which oneForAll isn't set gives false for every id.
	return area && area->oneForAll && area->oneForAll == monsterId;
}

std::optional<float> MapLayer::check_empty_area() const
{
	const Area *area = curArea();
	// Empty in two cases: there is no current area, or the area doesn't set this distance.
	return area ? area->emptyArea : std::nullopt;
}

double MapLayer::getMonWaveTimer() const
{
	const Area *area = curArea();
	// The 0 makes hasMonWaveTimer false when there is no current area.
	return area ? area->monWaveTimer : 0;
}

#include "scene/map/MapLayer.h"
#include "config/GameCfg.h"
#include "core/Log.h"
#include "engine/FileSystem.h"
#include "engine/Files.h"
#include "features/guildbattle/GuildBattleController.h"
#include "scene/AreaFight.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneKind.h"
#include "scene/actors/GuildStatue.h"
#include "scene/actors/MainRole.h"
#include "scene/map/MapView.h"

namespace {
std::string mapFilePath(int sceneRow)
{
	return "map/" + std::to_string(sceneRow) + ".tmx";
}

// Returns the checksum that the map's file should have; empty if there is none for this map.
std::optional<uint32_t> findExpectedChecksum(int sceneRow)
{
	const auto checksums = readFile(the<Files>().findPath("tmx_checksum"));
	if(!checksums)
		return {};
	const std::string lines = "\n" + *checksums; // each line is "scene=checksum"
	const std::string key = "\n" + std::to_string(sceneRow) + "=";
	const size_t keyStart = lines.find(key);
	if(keyStart == std::string::npos)
		return {};
	return std::strtoul(lines.c_str() + keyStart + key.size(), nullptr, 10);
}

// A modified map is used anyway, but the log reports it.
void verifyCheckSum(int sceneRow)
{
	if(the<GameCfg>().platform == "test_platform")
		return;
	const auto expected = findExpectedChecksum(sceneRow);
	if(!expected)
		return;
	const uint32_t actual = fileCrc32(the<Files>().findPath(mapFilePath(sceneRow))).value_or(0);
	if(actual != *expected)
		ccerr("detect tmx hacked. scene_id=%d, expected_crc=%d, local_crc=%d", sceneRow, *expected, actual);
}
}

MapLayer::MapLayer() = default;
MapLayer::~MapLayer() = default;

// ---------------------------------------------------------------- loading and clearing

bool MapLayer::changeTiledMap(int sceneRow)
{
	clearTiledMap();
	the<MapView>().changeMapMode(MapMode::eNormal);

	auto &scene = the<Scene>();
	map = the<TileMaps>().load(mapFilePath(sceneRow));
	if(!map) {
		scene.areas = {};
		ccerr("create tilemap fail. scene_id=%d", sceneRow);
		return false;
	}
	verifyCheckSum(sceneRow);

	scene.awakeEverywhere = sceneKind(the<Game>().getSceneType()).serverClearsAreas;
	scenery.build(map);
	if(sceneRow == CREATE_ROLE_DUNGEON_ID)
		the<MapView>().changeMapMode(MapMode::eBoat);
	scene.areas.read(*map);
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
	createGuildStatue();
}

void MapLayer::createGuildStatue() const
{
	const auto *places = map->findGroup("guildbattle_statue");
	if(!places || places->objects.empty())
		return;
	const auto &battle = the<GuildBattleController>();
	const auto statue = GuildStatue::create(battle.top_city_owner_career_gender, battle.top_city_owner_guild_name);
	statue->setPosition(places->objects[0].at);
	the<Scene>().objJoinScene(statue);
}

// ---------------------------------------------------------------- entering areas

int MapLayer::mainRoleIn(MainRole &hero)
{
	auto &scene = the<Scene>();
	const Area *area = findAreaToEnter(hero.position());
	const Size mapSize = map ? map->size() : DESIGN_RESOLUTION;
	const Rect bounds = area ? area->bounds : Rect{0, 0, mapSize.width, mapSize.height};
	scene.areas.current = bounds;

	for(Obj *monster : scene.findObjsByType(ObjType::eMonster))
		monster->actArea = bounds;
	hero.followers->enterArea(bounds, hero.position());

	if(area && area->loopMap)
		return area->loopMap;
	if(!sceneKind(the<Game>().getSceneType()).ownWaves)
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
	if(!area)
		return;

	bossVoice.announceBoss(*area, waves.bosses());
	the<AreaFight>().startAreaPassTimer(area->passTime);
	the<AreaFight>().startMonWaveTimer(area->monWaveTimer);
}

void MapLayer::startNormalArea()
{
	startArea();
	the<Scene>().startMonAI();
	waves.updateNonMonObjsSubAreas();
}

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
	return area && area->oneForAll && area->oneForAll == monsterId;
}

std::optional<float> MapLayer::check_empty_area() const
{
	const Area *area = curArea();
	return area ? area->emptyArea : std::nullopt;
}

double MapLayer::getMonWaveTimer() const
{
	const Area *area = curArea();
	return area ? area->monWaveTimer : 0;
}

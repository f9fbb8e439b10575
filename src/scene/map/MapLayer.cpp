#include "scene/map/MapLayer.h"
#include "battle/show/BattleShow.h"
#include "config/GameCfg.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/NpcCfg.h"
#include "config/tables/PortalCfg.h"
#include "core/Log.h"
#include "core/Random.h"
#include "engine/FileSystem.h"
#include "engine/Files.h"
#include "features/dungeon/DungeonController.h"
#include "features/guildbattle/GuildBattleController.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "scene/BattleCourse.h"
#include "scene/Game.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/SceneEvents.h"
#include "scene/SceneKind.h"
#include "scene/actors/AssistNPC.h"
#include "scene/actors/EscapeNPC.h"
#include "scene/actors/GuildStatue.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/NPC.h"
#include "scene/actors/Portal.h"
#include "scene/actors/Ward.h"
#include "scene/brains/Brain.h"
#include "scene/map/MapView.h"

namespace {
constexpr int MAX_FOLLOWER_DISTANCE = 150; // between the hero and a follower that appears, to either side
constexpr int NPC_LEAVES_EFFECT_ID = 302;
constexpr int MERCHANT_WITH_LIFE_BAR_ID = 42030264;

std::string mapFilePath(int sceneRow)
{
	return "map/" + std::to_string(sceneRow) + ".tmx";
}

// Values of `npcType` in the map's list of NPCs.
enum NpcKind { townsman, escorted, general };
}

// ---------------------------------------------------------------- loading and clearing

MapLayer::MapLayer()
{
	levelSubscription = the<Event>().Register(ON_ROLE_ATTR_UPDATED, [] {
		for(Obj *portal : the<Scene>().findObjsByType(ObjType::ePortal)) {
			const PortalRow *row = the<PortalCfg>().get(portal->mTpltID);
			if(row && row->isShow <= the<RoleController>().get_lv())
				portal->setVisible(true);
		}
	});
}

MapLayer::~MapLayer() = default;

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
	if(const auto *group = map->findGroup("npc"))
		for(auto &object : group->objects)
			preloadTownsman(object);
	return true;
}

void MapLayer::preloadTownsman(const TileMap::Object &object)
{
	const int id = std::atoi(object.name.c_str());
	const int kind = object.numberProperty("npcType");
	if(kind == townsman && the<NpcCfg>().get(id))
		npcIds[object.name] = the<ObjMgr>().requestPreload(ObjType::eNPC, id);
}

// A modified map is used anyway, but the log reports it.
void MapLayer::verifyCheckSum(int sceneRow) const
{
	if(the<GameCfg>().platform == "test_platform")
		return;

	const auto checksums = readFile(the<Files>().findPath("tmx_checksum"));
	if(!checksums)
		return;
	const std::string lines = "\n" + *checksums; // each line is "scene=checksum"
	const std::string key = "\n" + std::to_string(sceneRow) + "=";
	const size_t keyStart = lines.find(key);
	if(keyStart == std::string::npos)
		return;

	const uint32_t expected = std::strtoul(lines.c_str() + keyStart + key.size(), nullptr, 10);
	const uint32_t actual = fileCrc32(the<Files>().findPath(mapFilePath(sceneRow))).value_or(0);
	if(actual != expected)
		ccerr("detect tmx hacked. scene_id=%d, expected_crc=%d, local_crc=%d", sceneRow, expected, actual);
}

void MapLayer::clearTiledMap()
{
	waves.clear();
	npcIds.clear();
	escapePortals.clear();
	dungeonPortal.reset();
	scenery.clear();
	loops.clear();
	map = nullptr;
}

void MapLayer::clearObjs()
{
	scenery.clearProps();
}

void MapLayer::addSceneElement()
{
	scenery.addProps();
}

void MapLayer::addSceneElementLate()
{
	if(!map)
		return;
	if(const auto *group = map->findGroup("npc"))
		for(auto &object : group->objects)
			createNPC(object);
	readPortals();
	createGuildStatue();
}

void MapLayer::createNPC(const TileMap::Object &object)
{
	const int id = std::atoi(object.name.c_str());
	const int kind = object.numberProperty("npcType");
	if(kind == escorted)
		createEscort(object, id);
	else if(kind == general) {
		if(const auto ally = createAssistNPC(object.at, id))
			ally->initSceneConfig(object.properties);
	} else if(kind == townsman && the<NpcCfg>().get(id))
		createTownsman(object, id);
	else
		cclog("can't find config for npc %d", id);
}

void MapLayer::createEscort(const TileMap::Object &object, int id)
{
	const auto escort = createEscapeNPC(object.at, id);
	escort->initSceneConfig(object);
	if(id == MERCHANT_WITH_LIFE_BAR_ID) {
		the<Frames>().addSheet("ui/zhandojiemian");
		addLifeBar(*escort, "zhandojiemian_xuetiao", 10).setScale(0.8f);
	}
}

void MapLayer::createTownsman(const TileMap::Object &object, int id)
{
	std::shared_ptr<Obj> npc = the<ObjMgr>().getWithInstID(npcIds[object.name]);
	if(!npc)
		npc = the<ObjMgr>().create(ObjType::eNPC, id);
	if(!npc)
		return;

	npc->setInstID(ObjId(id));
	npc->mTpltID = id;
	npc->setPosition(object.at);
	npc->setName(the<NpcCfg>().get(id)->name, Color::WHITE);
	the<Scene>().objJoinScene(npc);
}

void MapLayer::createGuildStatue()
{
	const auto *places = map->findGroup("guildbattle_statue");
	if(!places || places->objects.empty())
		return;
	const auto &battle = the<GuildBattleController>();
	const auto statue = GuildStatue::create(battle.top_city_owner_career_gender, battle.top_city_owner_guild_name);
	statue->setPosition(places->objects[0].at);
	the<Scene>().objJoinScene(statue);
}

// ---------------------------------------------------------------- portals

void MapLayer::readPortals()
{
	escapePortals.clear();
	dungeonPortal.reset();
	if(const auto *group = map->findGroup("portal"))
		for(auto &object : group->objects)
			readPortal(object);
}

void MapLayer::readPortal(const TileMap::Object &object)
{
	const PortalRow *row = the<PortalCfg>().get(std::atoi(object.name.c_str()));
	if(!row)
		return;

	PlacedPortal placed{row->portalID, object.at, object.properties.contains("killAllMon"), {}};
	switch(row->portalType) {
	case PortalType::eScenePortal:
	case PortalType::eBarrierPortal: {
		const MainRole *hero = the<Game>().getMainRole();
		if(const auto portal = realCreatePortal(placed))
			portal->setVisible(!hero || hero->mLvl >= row->isShow);
		return;
	}
	case PortalType::eDungeonPortal:
		if(dungeonPortal)
			return ccwarn("more than one dungeon portal configured in the scene");
		dungeonPortal = placed;
		return;
	case PortalType::eNPCEscapePortal:
		placed.area = getArea(object.at);
		if(!placed.area)
			return ccwarn("areaAttr not found");
		return escapePortals.push_back(placed);
	default: ccwarn("unsupported portal type %d", row->portalType);
	}
}

std::shared_ptr<Obj> MapLayer::realCreatePortal(const PlacedPortal &placed)
{
	const auto portal = std::dynamic_pointer_cast<Portal>(the<ObjMgr>().create(ObjType::ePortal, placed.id));
	if(!portal) {
		ccwarn("wrong config for portal id %d", placed.id);
		return nullptr;
	}
	portal->setPosition(placed.at);
	portal->initSceneConfig(placed.killAllMon);
	the<Scene>().objJoinScene(portal);
	return portal;
}

bool MapLayer::createDungeonPortal()
{
	return dungeonPortal && realCreatePortal(*dungeonPortal);
}

// ---------------------------------------------------------------- areas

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

const Area *MapLayer::curArea() const
{
	const auto &areas = the<Scene>().areas;
	return areas.find(areas.current);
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

// A hero outside of all areas enters the first or the last one. On a map without areas, he may go anywhere.
int MapLayer::mainRoleIn(MainRole &hero)
{
	auto &scene = the<Scene>();
	const auto &allAreas = scene.areas.all();
	const Area *area = scene.areas.findAt(hero.position());
	if(!area) {
		ccwarn("pos not found in area");
		if(!allAreas.empty()) {
			const bool isLeftOfAllAreas = hero.position().x < allAreas.front().bounds.x;
			area = isLeftOfAllAreas ? &allAreas.front() : &allAreas.back();
		}
	}
	const Size mapSize = map ? map->size() : DESIGN_RESOLUTION;
	scene.areas.current = area ? area->bounds : Rect{0, 0, mapSize.width, mapSize.height};

	for(Obj *monster : scene.findObjsByType(ObjType::eMonster))
		monster->actArea = scene.areas.current;
	for(auto &follower : std::vector(hero.followers->getFollowers()))
		placeFollower(*follower, hero);

	if(area && area->loopMap)
		return area->loopMap;
	if(!sceneKind(the<Game>().getSceneType()).ownWaves)
		startArea();
	return 0;
}

void MapLayer::placeFollower(Obj &follower, const MainRole &hero) const
{
	auto *general = dynamic_cast<AssistNPC *>(&follower);
	const bool isDead = follower.attr.hp <= 0 && follower.attr.hpLim > 0; // traps have no life, but aren't dead
	if(isDead || (general && !general->checkDuration()))
		return hero.followers->removeFollower(follower);

	std::optional<Vec2> placeOnMap; // set if the map contains this follower
	if(const auto *escort = dynamic_cast<EscapeNPC *>(&follower))
		placeOnMap = escort->ptOrigPos;
	else if(general)
		placeOnMap = general->entrance.getInitialPosition();

	auto &scene = the<Scene>();
	auto &random = the<GameRandom>();
	const Rect &area = *scene.areas.current;
	const float randomX =
		hero.position().x + random.fromOneTo(2 * MAX_FOLLOWER_DISTANCE + 1) - MAX_FOLLOWER_DISTANCE - 1;
	const float randomY = area.y + (area.height >= 1 ? random.fromOneTo(area.height) : 0);
	if(follower.mSpeed > 0 && the<DungeonController>().getCurBarrierOrder() != 1)
		follower.setPosition(placeOnMap.value_or(Vec2{randomX, randomY}));

	if(follower.scene())
		return;
	scene.objJoinScene(std::static_pointer_cast<Obj>(follower.shared_from_this()));
	follower.interruptAndStand(); // the follower may still have an act from the last map
	if(follower.brain)
		follower.brain->reset();
}

void MapLayer::startArea()
{
	const Area *area = curArea();
	for(auto &portal : escapePortals)
		if(portal.area == the<Scene>().areas.current)
			realCreatePortal(portal);
	waves.startFirstWave();
	if(!area)
		return;

	bossVoice.announceBoss(*area, waves.bosses());
	the<BattleCourse>().startAreaPassTimer(area->passTime);
	the<BattleCourse>().startMonWaveTimer(area->monWaveTimer);
}

void MapLayer::startNormalArea()
{
	startArea();
	the<Scene>().startMonAI();
	waves.updateNonMonObjsSubAreas();
}

int MapLayer::goNextArea()
{
	auto &areas = the<Scene>().areas;
	const Area *next = areas.findNext();
	if(!next) {
		ccwarn("can not get nextArea");
		return -1;
	}
	areas.current = next->bounds;
	if(next->loopMap)
		return next->loopMap;
	startNormalArea();
	return 0;
}

void MapLayer::readyAll()
{
	the<Scene>().startMonAI();
	waves.updateNonMonObjsSubAreas();
	if(const MainRole *hero = the<Scene>().hero())
		hero->followers->startAI();
}

double MapLayer::getTMXLoopSpeed(int loopId) const
{
	const Loop *loop = loops.find(loopId);
	return loop ? loop->speed : Loop().speed;
}

std::optional<Rect> MapLayer::getLoopRoleArea(int loopId) const
{
	const Loop *loop = loops.find(loopId);
	return loop ? loop->roleArea : std::nullopt;
}

std::optional<Vec2> MapLayer::getLoopStartPoint(int loopId) const
{
	const Loop *loop = loops.find(loopId);
	return loop ? loop->startPoint : std::nullopt;
}

// ---------------------------------------------------------------- allies: EscapeNPC and AssistNPC

std::shared_ptr<EscapeNPC> MapLayer::createEscapeNPC(Vec2 at, int monsterId, ObjId id, bool joins)
{
	const auto npc = std::dynamic_pointer_cast<EscapeNPC>(the<ObjMgr>().create(ObjType::eEscapeNPC, monsterId));
	npc->mTpltID = monsterId;
	npc->setPosition(at);
	npc->ptOrigPos = at;
	if(id)
		npc->setInstID(id);
	if(joins)
		the<Scene>().objJoinScene(npc);
	if(MainRole *hero = the<Game>().getMainRole())
		hero->followers->addFollower(*npc);
	return npc;
}

void MapLayer::removeEscapeNPC(Obj &npc)
{
	if(BattleShow *show = npc.battleShow())
		show->playEffect(NPC_LEAVES_EFFECT_ID, 0, npc);
	npc.removeSelf();
	if(MainRole *hero = the<Game>().getMainRole())
		hero->followers->removeFollower(npc);
}

std::shared_ptr<AssistNPC> MapLayer::createAssistNPC(Vec2 at, int monsterId, AssistWay how)
{
	if(!the<MonsterCfg>().get(monsterId))
		return nullptr;
	const auto ally = std::dynamic_pointer_cast<AssistNPC>(the<ObjMgr>().create(ObjType::eAssistNPC, monsterId));
	ally->mTpltID = monsterId;
	ally->setPosition(at);
	ally->setInstID(how.id ? how.id : the<Scene>().reserveId(ObjType::eAssistNPC));
	the<Event>().Trigger(ON_SCENE_ROLE_ADDED, *ally);
	if(how.joins)
		the<Scene>().objJoinScene(ally);
	MainRole *hero = the<Game>().getMainRole();
	if(how.follows && hero)
		hero->followers->addFollower(*ally);
	return ally;
}

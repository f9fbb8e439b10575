/*
 * Turns the portal objects of a tile map into portals of the scene, some at once and others on
 * demand. `read` looks up the config row of each object and sorts it by portal type: scene and
 * barrier portals are created immediately, while dungeon and escape portals are only remembered.
 * Later calls create the remembered ones through the same `realCreatePortal`. The scene's areas
 * have to be set before `read`, since an escape portal is bound to the area in which it lies.
 */
#include "scene/map/Portals.h"
#include "config/tables/PortalCfg.h"
#include "core/Log.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "scene/Game.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Portal.h"

Portals::Portals()
{
	// Searches the scene at each level change instead of keeping a list, so portals created later
	// are covered too. It only shows portals and never hides one.
	levelSubscription = the<Event>().Register(ON_ROLE_ATTR_UPDATED, [] {
		for(Obj *portal : the<Scene>().findObjsByType(ObjType::ePortal)) {
			const PortalRow *row = the<PortalCfg>().get(portal->mTpltID);
			if(row && row->isShow <= the<RoleController>().get_lv())
				portal->setVisible(true);
		}
	});
}

void Portals::clear()
{
	escapePortals.clear();
	dungeonPortal.reset();
}

void Portals::read(const TileMap &map)
{
	clear();
	if(const auto *group = map.findGroup("portal"))
		for(auto &object : group->objects)
			readPortal(object);
}

void Portals::readPortal(const TileMap::Object &object)
{
	const PortalRow *row = the<PortalCfg>().get(std::atoi(object.name.c_str()));
	if(!row)
		return;

	// The mere presence of `killAllMon` counts, whatever its value.
	const Placed placed{row->portalID, object.at, object.properties.contains("killAllMon")};
	switch(row->portalType) {
	case PortalType::eScenePortal:
	case PortalType::eBarrierPortal: {
		const MainRole *hero = the<Game>().getMainRole();
		// With `isShow` 20 and a hero of level 19, the portal joins the scene but stays hidden
		// until the level event shows it. Without a hero it is visible.
		if(const auto portal = realCreatePortal(placed))
			portal->setVisible(!hero || hero->mLvl >= row->isShow);
		return;
	}
	case PortalType::eDungeonPortal:
		if(dungeonPortal)
			return ccwarn("more than one dungeon portal configured in the scene");
		dungeonPortal = placed;
		return;
	case PortalType::eNPCEscapePortal: return addEscapePortal(placed);
	default: ccwarn("unsupported portal type %d", row->portalType);
	}
}

void Portals::addEscapePortal(const Placed &placed)
{
	const Area *area = the<Scene>().areas.findAt(placed.at);
	if(!area)
		return ccwarn("areaAttr not found");
	// Keeps the bounds of the area, because `createAreaPortal` compares them with the current
	// area.
	escapePortals.push_back({placed, area->bounds});
}

std::shared_ptr<Portal> Portals::realCreatePortal(const Placed &placed)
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

void Portals::createAreaPortal()
{
	for(auto &portal : escapePortals)
		if(portal.area == the<Scene>().areas.current)
			realCreatePortal(portal);
}

bool Portals::createDungeonPortal()
{
	return dungeonPortal && realCreatePortal(*dungeonPortal);
}

/*
 * Creates the characters in the object group "npc" of a map, in two passes. preload requests the
 * townsmen early and stores the ids of these requests by object name. create later goes through
 * the same objects, chooses by their kind, and uses a preloaded townsman where it finds one.
 */
#include "scene/map/MapNPCs.h"
#include "config/tables/NpcCfg.h"
#include "core/Log.h"
#include "engine/Sprite.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/actors/Allies.h"
#include "scene/actors/AssistNPC.h"
#include "scene/actors/EscapeNPC.h"
#include "scene/actors/Ward.h"

namespace {
// The order matters, since the map stores numbers: 0 is a townsman, 1 is escorted, 2 is a general.
enum NpcKind { townsman, escorted, general }; // values of `npcType` on the map

int getNpcId(const TileMap::Object &object)
{
	return std::atoi(object.name.c_str());
}

int getNpcKind(const TileMap::Object &object)
{
	return object.numberProperty("npcType");
}

// createTownsman reads the name from the config without a check, so it relies on this test.
bool isKnownTownsman(const TileMap::Object &object)
{
	return getNpcKind(object) == townsman && the<NpcCfg>().get(getNpcId(object));
}

void createEscort(const TileMap::Object &object, int id)
{
	constexpr int MERCHANT_WITH_LIFE_BAR_ID = 42030264;
	const auto escort = createEscapeNPC(object.at, id);
	escort->initSceneConfig(object);
	if(id == MERCHANT_WITH_LIFE_BAR_ID) {
		// The sheet has to be added first, since the life bar takes its picture from it.
		the<Frames>().addSheet("ui/zhandojiemian");
		addLifeBar(*escort, "zhandojiemian_xuetiao", 10).setScale(0.8f);
	}
}
}

void MapNPCs::preload(const TileMap &map)
{
	if(const auto *group = map.findGroup("npc"))
		for(auto &object : group->objects)
			if(isKnownTownsman(object))
				preloadedIds[object.name] = the<ObjMgr>().requestPreload(ObjType::eNPC, getNpcId(object));
}

void MapNPCs::create(const TileMap &map)
{
	if(const auto *group = map.findGroup("npc"))
		for(auto &object : group->objects)
			createNPC(object);
}

void MapNPCs::createNPC(const TileMap::Object &object)
{
	const int id = getNpcId(object), kind = getNpcKind(object);
	// Escorts and generals don't need an entry in NpcCfg here; the test for one applies to the
	// remaining kinds.
	if(kind == escorted)
		createEscort(object, id);
	else if(kind == general) {
		if(const auto ally = createAssistNPC(object.at, id))
			ally->initSceneConfig(object.properties);
	} else if(isKnownTownsman(object))
		createTownsman(object, id);
	else
		cclog("can't find config for npc %d", id);
}

void MapNPCs::createTownsman(const TileMap::Object &object, int id)
{
	std::shared_ptr<Obj> npc = the<ObjMgr>().getWithInstID(preloadedIds[object.name]);
	// Covers townsmen that weren't preloaded or can't be found by their stored id.
	if(!npc)
		npc = the<ObjMgr>().create(ObjType::eNPC, id);
	if(!npc)
		return;

	// From here on, the townsman goes by an id made from his number on the map, no longer by the
	// one from preloading.
	npc->setInstID(ObjId(id));
	npc->mTpltID = id;
	npc->setPosition(object.at);
	npc->setName(the<NpcCfg>().get(id)->name, Color::WHITE);
	the<Scene>().objJoinScene(npc);
}
